#pragma once

#include "kit/TestKit.h"
#include "platform/files/Paths.h"

#include <QTcpServer>

inline int FreePort()
{
  QTcpServer probe;
  probe.listen(QHostAddress::LocalHost);
  return probe.serverPort();
}

// For a test with a real server on loopback (servers.py).
class TLoopbackServer
{
protected:
  TLoopbackServer() { qputenv("no_proxy", "*"); }
  ~TLoopbackServer() { StopServer(); }

  QString StartServer(const QStringList &arguments) // answers host and port
  {
    StopServer();
    Server.setProcessChannelMode(QProcess::ForwardedErrorChannel);
    Server.start("/usr/bin/python3", QStringList{SourceFolder() + "/tests/kit/servers.py"} + arguments);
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

  // That nobody has signed, with its key.
  static QString MakeCertificate(const QString &folder, const QString &host)
  {
    const QString file = JoinPath(folder, host + ".pem");
    QProcess openssl;
    openssl.start("openssl", {"req", "-x509", "-newkey", "ec", "-pkeyopt", "ec_paramgen_curve:P-256", "-nodes", "-subj",
                              "/CN=" + host, "-keyout", file, "-out", file});
    EXPECT_TRUE(openssl.waitForFinished() && openssl.exitCode() == 0);
    return file;
  }

  QProcess Server;
};
