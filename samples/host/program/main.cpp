/*
 * Runs the sample host as a console program. It reads the options, starts the host and then either
 * launches KorTray with both port numbers or prints them for a start by hand. After that the event
 * loop does the work: the host answers messages and prints them. A KorTray launched here also ends
 * this program when it finishes.
 */
#include "samples/host/free_port.h"
#include "samples/host/sample_host.h"

#include <QCommandLineParser>
#include <QCoreApplication>
#include <QProcess>
#include <QTextStream>

int main(int argc, char **argv)
{
    QCoreApplication application(argc, argv);
    QCommandLineParser parser;
    parser.setApplicationDescription(
        QStringLiteral("Plays the host client: starts KorTray, serves its cards and prints every message."));
    parser.addHelpOption();
    const QCommandLineOption card(QStringLiteral("card"), QStringLiteral("Name of the first card."),
        QStringLiteral("name"), QStringLiteral("CLIENTI"));
    const QCommandLineOption port(QStringLiteral("port"),
        QStringLiteral("Port to listen on; a free one when not given."), QStringLiteral("port"));
    const QCommandLineOption wait(QStringLiteral("wait"),
        QStringLiteral("Start nothing: KorTray is started by hand and listens on this port."), QStringLiteral("port"));
    parser.addOptions({card, port, wait});
    parser.process(application);

    SampleHost::Options options;
    // Without the option the text is empty and converts to 0, which lets the system choose a free
    // port.
    options.ownPort = quint16(parser.value(port).toUInt());
    options.graphicPort = parser.isSet(wait) ? quint16(parser.value(wait).toUInt()) : freePort();
    options.firstCard = parser.value(card);
    options.tell = [](const QString &line) { QTextStream(stdout) << line << Qt::endl; };
    SampleHost host(options);
    // The port is 0 when listening failed, since a listening server reports the real number even
    // if 0 was asked for.
    if (!host.port()) {
        QTextStream(stderr) << "Port " << options.ownPort << " is taken.\n";
        return 1;
    }

    QProcess korTray;
    if (parser.isSet(wait)) {
        QTextStream(stdout) << "Waiting for KorTray /MYPORT=" << options.graphicPort << " /SERVERPORT=" << host.port()
                            << Qt::endl;
    } else {
        korTray.setProcessChannelMode(QProcess::ForwardedChannels);
        // KorTray's exit code becomes the exit code of this program.
        QObject::connect(&korTray, &QProcess::finished, &application, &QCoreApplication::exit);
        // A process that could not be started does not emit finished, so the loop would otherwise
        // run on with nothing to wait for.
        QObject::connect(&korTray, &QProcess::errorOccurred, &application, [&](QProcess::ProcessError error) {
            if (error == QProcess::FailedToStart)
                QCoreApplication::exit(1);
        });
        // The names are from KorTray's side: MYPORT is where it listens, and SERVERPORT is where
        // this host does.
        korTray.start(QCoreApplication::applicationDirPath() + QStringLiteral("/KorTray"),
            {QStringLiteral("/MYPORT=%1").arg(options.graphicPort), QStringLiteral("/SERVERPORT=%1").arg(host.port())});
    }
    return QCoreApplication::exec();
}
