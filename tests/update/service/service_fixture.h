#pragma once

#include "update/common/service_client.h"
#include "update/common/service_requests.h"
#include "update/service/engine/service_engine.h"

#include <QTemporaryDir>
#include <gtest/gtest.h>

// A service that runs in the test and protects folders of the test only:
//   system/     with all that lies in it, in place of the operating system's folders
//   programs/   itself, not the folders in it
// Beside them lies work/, where everything is allowed.
class ServiceTest : public testing::Test
{
protected:
    ServiceTest();
    void startService();

    QString path(const QString &name) const { return m_folder.filePath(name); }
    // Writes a file with the folders that it needs; answers its path.
    QString file(const QString &name, const QByteArray &text = "text") const;
    // "missing" when there is no such file.
    QByteArray read(const QString &name) const;

    // Each on a connection of its own.
    ServiceAnswer ask(const ServiceMessage &request) const;
    QMap<QString, QString> answerTo(const QMap<QString, QString> &values) const;

    QTemporaryDir m_folder;
    std::unique_ptr<TKorvoSvcMainEngine> m_engine;
};
