#include "samples/host/sample_host.h"

#include <QCommandLineParser>
#include <QCoreApplication>
#include <QTextStream>

int main(int argc, char **argv)
{
    QCoreApplication application(argc, argv);
    QCommandLineParser parser;
    parser.setApplicationDescription(
        QStringLiteral("Plays the host client for KorTray: serves cards and prints every message."));
    parser.addHelpOption();
    const QCommandLineOption own(
        QStringLiteral("port"), QStringLiteral("Port to listen on."), QStringLiteral("port"), QStringLiteral("6162"));
    const QCommandLineOption graphic(QStringLiteral("graphic-port"), QStringLiteral("Port of KorTray."),
        QStringLiteral("port"), QStringLiteral("6161"));
    const QCommandLineOption card(QStringLiteral("card"), QStringLiteral("Name of the first card."),
        QStringLiteral("name"), QStringLiteral("CLIENTI"));
    parser.addOptions({own, graphic, card});
    parser.process(application);

    SampleHost::Options options;
    options.ownPort = quint16(parser.value(own).toUInt());
    options.graphicPort = quint16(parser.value(graphic).toUInt());
    options.firstCard = parser.value(card);
    options.tell = [](const QString &line) { QTextStream(stdout) << line << Qt::endl; };
    SampleHost host(options);
    if (!host.port()) {
        QTextStream(stderr) << "Port " << options.ownPort << " is taken.\n";
        return 1;
    }
    return QCoreApplication::exec();
}
