#include "chipdrivers/net/Verbindungen.h"

#include <QFile>
#include <QHostInfo>
#include <QNetworkInterface>
#include <QRegularExpression>
#include <QStorageInfo>

static constexpr int MostStrangers = 32;

void TFremdeVerbindungen::Add(QAbstractSocket *socket)
{
  MakeRoom();
  FSockets += socket;
}

void TFremdeVerbindungen::MakeRoom()
{
  FSockets.removeAll(nullptr);
  if (FSockets.size() >= MostStrangers)
    DropSocket(FSockets.takeFirst());
}

void DropSocket(QAbstractSocket *socket)
{
  socket->disconnect();
  const std::unique_ptr<QAbstractSocket> gone(socket);
}

QString PeerText(const QAbstractSocket &socket)
{
  return socket.peerAddress().toString().remove("::ffff:");
}

QString OwnAddresses()
{
  QStringList names{QHostInfo::localHostName()};
  for (const QHostAddress &address : QNetworkInterface::allAddresses())
    if (!address.isLoopback() && address.protocol() == QAbstractSocket::IPv4Protocol)
      names += address.toString();
  return names.join(", ");
}

bool IsDieserComputer(const QString &host)
{
  const QHostAddress address(host);
  return address.isNull() ? host == "localhost" || host == QHostInfo::localHostName()
                          : address.isLoopback() || QNetworkInterface::allAddresses().contains(address);
}

QStringList BekannteComputer()
{
  static const QRegularExpression share("^(?://([^/]+)/|([^/:]+):/)"), blanks("\\s+");
  QStringList names;
  for (const QStorageInfo &volume : QStorageInfo::mountedVolumes())
    if (const auto match = share.match(QFile::decodeName(volume.device())); match.hasMatch())
      names += match.captured(1) + match.captured(2);
  QFile hosts("/etc/hosts");
  if (hosts.open(QIODevice::ReadOnly | QIODevice::Text))
    for (const QByteArray &line : hosts.readAll().split('\n')) {
      const QStringList words = QString::fromUtf8(line).section('#', 0, 0).trimmed().split(blanks, Qt::SkipEmptyParts);
      if (words.size() > 1 && !QHostAddress(words[0]).isLoopback() && !QHostAddress(words[0]).isMulticast())
        names += words[1];
    }
  names.removeAll(QHostInfo::localHostName());
  names.removeDuplicates();
  return names;
}
