#pragma once

#include "foundation/settings/AppCfg.h"
#include "kit/WindowKit.h"
#include "platform/files/Paths.h"

// A test with a real server on loopback (servers.py).
class TTransferTest : public TAppTest
{
protected:
  TTransferTest() { qputenv("no_proxy", "*"); }
  ~TTransferTest() override { StopServer(); }

  QString StartServer(const QStringList &arguments) // answers host and port
  {
    StopServer();
    Server.setProcessChannelMode(QProcess::ForwardedErrorChannel);
    Server.start("/usr/bin/python3", QStringList{SourceFolder() + "/tests/transfer/servers.py"} + arguments);
    while (!Server.canReadLine())
      if (!Server.waitForReadyRead(60000))
        throw std::runtime_error("the server did not start");
    return "127.0.0.1:" + QString::fromLatin1(Server.readLine().trimmed());
  }

  void StopServer()
  {
    if (Server.state() == QProcess::NotRunning)
      return;
    Server.closeWriteChannel();
    Server.waitForFinished();
  }

  QString NewCertificate() const // that nobody has signed
  {
    const QString file = JoinPath(Folder("Server"), "certificate.pem");
    QProcess openssl;
    openssl.start("openssl", {"req", "-x509", "-newkey", "ec", "-pkeyopt", "ec_paramgen_curve:P-256", "-nodes", "-subj",
                              "/CN=somebody.example", "-keyout", file, "-out", file});
    EXPECT_TRUE(openssl.waitForFinished() && openssl.exitCode() == 0);
    return file;
  }

  QString LocalFile(const QString &name, const QByteArray &content) const
  {
    const QString file = JoinPath(Folder("Local"), name);
    WriteFileAtomic(file, content);
    return file;
  }

  TTolvaAppCfg Cfg;
  QProcess Server;
};
