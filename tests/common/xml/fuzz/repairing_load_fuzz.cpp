#include "common/card/scheda_dom_document.h"
#include "common/messages/message_service.h"

#include <cstdint>
#include <cstdlib>

// Whatever the text: it is loaded or refused, and what was loaded can be written and loaded again.
extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t *data, std::size_t size)
{
    setSilentMode(true);
    tSchedaDomDocument document;
    const QString text = QString::fromUtf8(reinterpret_cast<const char *>(data), qsizetype(size));
    if (!document.LoadCustomXml(text, true))
        return 0;
    const QString written = document.toXml();
    XmlDocument again;
    if (!again.load(written) || again.toXml() != written)
        std::abort();
    return 0;
}
