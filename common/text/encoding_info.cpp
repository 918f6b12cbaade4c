#include "encoding_info.h"

#include <atomic>
#include <forward_list>
#include <mutex>

namespace {

const tEncInfo defaults;
std::atomic<const tEncInfo *> current = &defaults;

} // namespace

const tEncInfo &encodingInfo()
{
    return *current;
}

void setEncodingInfo(const tEncInfo &info)
{
    // Every attribute name asks for this record, so readers take no lock. Former records stay, since a thread may
    // still read them; a program sets one or two.
    static std::mutex lock;
    static std::forward_list<tEncInfo> records;
    std::lock_guard guard(lock);
    current = &records.emplace_front(info);
}
