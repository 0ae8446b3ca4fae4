#pragma once

#include "kit/TestKit.h"
#include "platform/files/Paths.h"

#include <QTcpServer>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

// For a server that comes later. It is none of those that the system gives to others, and the datagram socket, which
// stays until this program ends, keeps it from the other tests.
inline int FreePort()
{
  constexpr int First = 10'000, Range = 20'000;
  for (int i = 0; i < Range; ++i) {
    const int port = First + (getpid() * 10 + i) % Range;
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_port = htons(quint16(port));
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    const int claim = socket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC, 0);
    if (bind(claim, reinterpret_cast<sockaddr *>(&address), sizeof address) == 0 &&
        QTcpServer().listen(QHostAddress::LocalHost, quint16(port)))
      return port;
    close(claim);
  }
  throw std::runtime_error("no free port");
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
    Server.waitForFinished(-1);
  }

  // That nobody has signed, with its key.
  static QString MakeCertificate(const QString &folder, const QString &host)
  {
    const QString file = JoinPath(folder, host + ".pem");
    QProcess openssl;
    openssl.start("openssl", {"req", "-x509", "-newkey", "ec", "-pkeyopt", "ec_paramgen_curve:P-256", "-nodes", "-subj",
                              "/CN=" + host, "-keyout", file, "-out", file});
    EXPECT_TRUE(openssl.waitForFinished(-1) && openssl.exitCode() == 0);
    return file;
  }

  QProcess Server;
};
