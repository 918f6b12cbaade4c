#include "file_operations.h"

#include <system_error>

namespace platform {

QString FileOutcome::errorText() const
{
    return QString::fromStdString(std::system_category().message(systemError));
}

namespace FileOperations {

static Fault currentFault;

void setFault(Fault fault)
{
    currentFault = std::move(fault);
}

const Fault &fault()
{
    return currentFault;
}

} // namespace FileOperations

} // namespace platform
