#include "toolkit/core/error.h"
#include "update/service/engine/korvo_main_service.h"

#include <QCoreApplication>
#include <cstdio>

using namespace Qt::StringLiterals;

namespace {

constexpr const char *usage = "KorvoSvc              serves from this terminal\n"
                              "KorvoSvc /INSTALL     installs the service and starts it\n"
                              "KorvoSvc /UNINSTALL   stops the service and removes it\n";

int run(const QString &option)
{
    TKorvoMainService service;
    if (option.isEmpty()) {
        service.run();
    } else if (option == u"INSTALL"_s) {
        service.install(QCoreApplication::applicationFilePath());
    } else if (option == u"UNINSTALL"_s) {
        service.uninstall();
    } else {
        std::fputs(usage, stderr);
        return 2;
    }
    return 0;
}

} // namespace

int main(int argc, char **argv)
{
    QCoreApplication application(argc, argv);
    // "/INSTALL" and "-install" are the same.
    QString option = application.arguments().value(1).toUpper();
    while (option.startsWith(u'/') || option.startsWith(u'-'))
        option.remove(0, 1);
    try {
        return run(option);
    } catch (const std::exception &error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
