#include "platform/files/SingleInstance.h"

#include <QCryptographicHash>
#include <cstdlib>
#include <cstring>
#include <sys/socket.h>
#include <sys/un.h>
#include <unistd.h>

static int Claim = -1;

bool ClaimSingleInstance(const QString &executablePath)
{
  // A socket name in the abstract name space belongs to one process, needs no file and is free once the process ends.
  const QByteArray name = "tolvaro-" + QByteArray::number(getuid()) + '-' +
                          QCryptographicHash::hash(executablePath.toUtf8(), QCryptographicHash::Sha1).toHex();
  sockaddr_un address = {};
  address.sun_family = AF_UNIX;
  std::memcpy(address.sun_path + 1, name.constData(), name.size());
  const int fd = socket(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0);
  if (fd < 0)
    return true; // without sockets nothing can be told, and nobody is to be kept from working
  const socklen_t size = offsetof(sockaddr_un, sun_path) + 1 + name.size();
  if (bind(fd, reinterpret_cast<sockaddr *>(&address), size) == 0) {
    Claim = fd;
    return true;
  }
  const bool taken = errno == EADDRINUSE;
  close(fd);
  return !taken;
}

void EndProcess(int exitCode)
{
  if (Claim >= 0)
    close(Claim);
  std::_Exit(exitCode);
}
