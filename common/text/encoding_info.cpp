/*
 * Keeps one record of the host's encodings for the whole process, with the defaults of tEncInfo
 * until setEncodingInfo() replaces it.
 */
#include "encoding_info.h"

#include "toolkit/core/shared_record.h"

namespace {

toolkit::SharedRecord<tEncInfo> &record()
{
    // Built at the first call, so static objects elsewhere may use it while they are initialized.
    static toolkit::SharedRecord<tEncInfo> info(tEncInfo{});
    return info;
}

} // namespace

const tEncInfo &encodingInfo()
{
    return record().get();
}

void setEncodingInfo(const tEncInfo &info)
{
    record().set(info);
}

QString xmlDeclaration()
{
    return QStringLiteral("<?xml version=\"1.0\" encoding=\"") + encodingInfo().XmlEnc + QStringLiteral("\"?>");
}
