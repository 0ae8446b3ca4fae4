#pragma once
// What our servers share, and the computers that they may stand on.

#include <QAbstractSocket>
#include <QPointer>

// Connections that have said nothing yet. Who has no password must not use up the files that the program may open:
// nothing could be stored then.
class TFremdeVerbindungen
{
public:
  void Add(QAbstractSocket *socket); // when there are too many, the oldest goes
  void Remove(QAbstractSocket *socket) { FSockets.removeAll(socket); }

private:
  void MakeRoom();
  QList<QPointer<QAbstractSocket>> FSockets; // the oldest first
};

void DropSocket(QAbstractSocket *socket); // at once, and without a line
QString PeerText(const QAbstractSocket &socket);

QString OwnAddresses(); // what others can enter as their server
bool IsDieserComputer(const QString &host);
QStringList BekannteComputer(); // whose folders are open here, or that the hosts file names
