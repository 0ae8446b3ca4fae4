#include "chipreading/net/ReaderProtokoll.h"

#include "foundation/text/Allgemein.h"
#include "scoring/Korrektur.h"

#include <QDataStream>
#include <QDeadlineTimer>
#include <QHostInfo>
#include <QPasswordDigestor>
#include <QScopeGuard>
#include <QSslCipher>
#include <QSslConfiguration>
#include <QSslPreSharedKeyAuthenticator>
#include <QTimer>
#include <QtEndian>

namespace {

constexpr int LengthSize = 4, LongestMessage = 8 * 1024, LongestText = 300;
enum TFunction { fnHello = 1, fnSIKarte, fnEmitKarte, fnAntwort };

// The layout of each record is written once: the same function writes it or, checking every value, reads it.
class TValues
{
public:
  TValues(QByteArray &bytes, bool isReading)
      : FStream(&bytes, isReading ? QIODevice::ReadOnly : QIODevice::WriteOnly),
        FIsReading(isReading)
  {
  }
  bool IsValid() const { return FIsValid && FStream.status() == QDataStream::Ok && FStream.atEnd(); }

  template <class T> void Number(T &value, qint64 min, qint64 max)
  {
    qint32 number = qint32(value);
    if (!FIsReading) {
      FStream << number;
      return;
    }
    FStream >> number;
    const bool fits = number >= min && number <= max;
    FIsValid &= fits;
    value = T(fits ? number : min);
  }

  void Text(QString &text)
  {
    QByteArray bytes = text.left(LongestText).toUtf8();
    int size = int(bytes.size());
    Number(size, 0, 4 * LongestText);
    if (!FIsReading) {
      FStream.writeRawData(bytes.constData(), size);
      return;
    }
    bytes.resize(size);
    FIsValid &= FStream.readRawData(bytes.data(), size) == size;
    text = QString::fromUtf8(bytes);
  }

  // As the clock on the wall shows it; day 0 is none.
  void Time(QDateTime &time)
  {
    qint64 day = time.isValid() ? time.date().toJulianDay() : 0;
    int msecs = time.isValid() ? time.time().msecsSinceStartOfDay() : 0;
    Number(day, 0, QDate(9999, 12, 31).toJulianDay());
    Number(msecs, 0, ZeitTag * 10 - 1);
    time = day == 0 ? QDateTime() : QDateTime(QDate::fromJulianDay(day), QTime::fromMSecsSinceStartOfDay(msecs));
  }

  void Stempel(TStempelRec &stempel, int longest = 2 * ZeitTag)
  {
    constexpr int Marken = 1000;
    Number(stempel.CodeNr, 0, SHRT_MAX);
    Number(stempel.CodeTag, -1, 7);
    Number(stempel.CodeZeit, 0, ZeitMarken + Marken);
    Require(stempel.CodeZeit < longest || stempel.CodeZeit >= ZeitMarken);
  }

  void Require(bool condition) { FIsValid &= condition; }

private:
  QDataStream FStream;
  const bool FIsReading;
  bool FIsValid = true;
};

void Layout(TValues &values, TEmitControlCard &card)
{
  values.Number(card.ChipNr, 1, INT_MAX);
  values.Number(card.emTyp, 0, 255);
  values.Time(card.TimeStamp);
  for (TStempelRec &stempel : card.Posten)
    values.Stempel(stempel, ZeitMarken); // one that was not cleared counts on for days
}

void Layout(TValues &values, TSIControlCard &card)
{
  values.Number(card.ChipNr, 1, INT_MAX);
  for (TStempelRec &stempel : card.Posten)
    values.Stempel(stempel);
  card.SNrKarte = card.ChipNr;
  values.Number(card.SCVersion, 5, 255);
  values.Number(card.PostenZeiger, 0, MaxGespeicherteStempel);
  values.Time(card.ProdDatum);
  for (TStempelRec *stempel :
       {&card.ClearStempel, &card.CHeckStempel, &card.StartStempel, &card.ZielStempel, &card.LastpostenStempel})
    values.Stempel(*stempel);
}

// The clock stands behind the version, so that a program which knows of no clock can still tell that the versions
// differ.
void Layout(TValues &values, TReaderHello &hello)
{
  QString text = hello.Version + ' ' + hello.Uhr.toString(Qt::ISODateWithMs);
  values.Text(text);
  values.Number(hello.IsEmit, 0, 1);
  hello.Version = text.section(' ', 0, 0);
  hello.Uhr = QDateTime::fromString(text.section(' ', 1), Qt::ISODateWithMs);
  values.Require(hello.Uhr.isValid() || hello.Version != TReaderHello().Version);
}

void Layout(TValues &values, TReaderKarte &karte)
{
  values.Number(karte.Serial, 0, INT_MAX);
  values.Time(karte.Karte.LeseZeit);
  values.Require(karte.Karte.LeseZeit.isValid());
  std::visit([&](auto &card) { Layout(values, card); }, karte.Karte.Card.Card);
}

void Layout(TValues &values, TReaderAntwort &antwort)
{
  TChipAnzeige &anzeige = antwort.Anzeige;
  values.Number(antwort.Serial, 0, INT_MAX);
  values.Number(antwort.IsStored, 0, 1);
  values.Number(anzeige.Farbe, TChipAnzeige::Gruen, TChipAnzeige::Notfall);
  values.Number(anzeige.IsLeihchip, 0, 1);
  for (QString *text : {&anzeige.Name, &anzeige.StartNr, &anzeige.Kat, &anzeige.Ergebnis, &anzeige.Bemerkung})
    values.Text(*text);
}

TFunction FunctionOf(const TReaderMessage &message)
{
  if (const auto *karte = std::get_if<TReaderKarte>(&message))
    return karte->Karte.Card.SI() ? fnSIKarte : fnEmitKarte;
  return std::holds_alternative<TReaderHello>(message) ? fnHello : fnAntwort;
}

std::optional<TReaderMessage> EmptyMessage(int function)
{
  TReaderKarte karte;
  switch (function) {
  case fnHello:
    return TReaderHello();
  case fnEmitKarte:
    karte.Karte.Card.Card = TEmitControlCard();
    return karte;
  case fnSIKarte:
    return karte;
  case fnAntwort:
    return TReaderAntwort();
  }
  return {};
}

} // namespace

QByteArray EncodeReaderMessage(const TReaderMessage &message)
{
  static const QByteArray sender = QHostInfo::localHostName().remove('#').left(64).toUtf8();
  QByteArray body;
  TValues values(body, false);
  TReaderMessage copy = message;
  std::visit([&](auto &record) { Layout(values, record); }, copy);
  const QByteArray bytes = sender + '#' + QByteArray::number(FunctionOf(message)) + '#' + body;
  QByteArray length(LengthSize, 0);
  qToBigEndian(qint32(bytes.size()), length.data());
  return length + bytes;
}

std::optional<TReaderMessage> DecodeReaderMessage(const QByteArray &afterLength)
{
  const qsizetype first = afterLength.indexOf('#'), second = afterLength.indexOf('#', first + 1);
  auto message = second < 0 ? std::nullopt : EmptyMessage(afterLength.mid(first + 1, second - first - 1).toInt());
  if (!message)
    return {};
  QByteArray body = afterLength.mid(second + 1);
  TValues values(body, true);
  std::visit([&](auto &record) { Layout(values, record); }, *message);
  return values.IsValid() ? message : std::nullopt;
}

QByteArray ReaderKey(const QString &password)
{
  constexpr int Rounds = 10'000, Size = 32; // each guess at the password costs that much
  return QPasswordDigestor::deriveKeyPbkdf2(QCryptographicHash::Sha256, password.toUtf8(), "Chip Reader Server", Rounds,
                                            Size);
}

// --- a connection

// What a clock on the wall shows now, less the time since this computer was started, asleep or not: it changes only
// when the clock is set.
static qint64 UhrSeitStart(const QDateTime &uhr)
{
  timespec seitStart;
  clock_gettime(CLOCK_BOOTTIME, &seitStart);
  return QDateTime(uhr.date(), uhr.time(), Qt::UTC).toMSecsSinceEpoch() - seitStart.tv_sec * 1000 -
         seitStart.tv_nsec / 1'000'000;
}

TReaderSocket::TReaderSocket(QObject *owner, const QByteArray &key, bool isEmit)
    : QSslSocket(owner),
      FIsEmit(isEmit)
{
  // No certificates: this cipher works only between two who know the key.
  QSslConfiguration tls = sslConfiguration();
  tls.setProtocol(QSsl::TlsV1_2);
  tls.setCiphers({QSslCipher("ECDHE-PSK-CHACHA20-POLY1305")});
  tls.setPeerVerifyMode(VerifyNone);
  tls.setCaCertificates({});
  setSslConfiguration(tls);
  Connect(this, &QSslSocket::preSharedKeyAuthenticationRequired, this, [key](QSslPreSharedKeyAuthenticator *psk) {
    psk->setIdentity("reader");
    psk->setPreSharedKey(key);
  });
  Connect(this, &QSslSocket::encrypted, this, [this] {
    if (!sessionCipher().name().contains("PSK"))
      return End(MLTranslate("Das Passwort stimmt nicht"));
    setSocketOption(LowDelayOption, 1);
    Greet();
  });
  Connect(this, &QIODevice::readyRead, this, &TReaderSocket::Receive);
  Connect(this, &QAbstractSocket::errorOccurred, this, &TReaderSocket::Failed);
}

void TReaderSocket::Greet()
{
  const TReaderHello hello{.IsEmit = FIsEmit};
  FEigeneUhr = UhrSeitStart(hello.Uhr);
  Send(hello);
}

void TReaderSocket::GreetAgain()
{
  constexpr int UngenauMs = 500;
  if (qAbs(UhrSeitStart(QDateTime::currentDateTime()) - FEigeneUhr) > UngenauMs)
    Greet();
}

qint64 TReaderSocket::Vorsprung() const
{
  return UhrSeitStart(QDateTime::currentDateTime()) - FFremdeUhr;
}

void TReaderSocket::Send(const TReaderMessage &message)
{
  write(EncodeReaderMessage(message));
  flush(); // also in the middle of a long row of cards
}

// Sending an answer reads as well, and thousands of cards may have come at once: they are worked off one after the
// other, and other events get their turn.
void TReaderSocket::Receive()
{
  constexpr int TurnMs = 100;
  if (std::exchange(FIsReceiving, true))
    return;
  const auto done = qScopeGuard([this] { FIsReceiving = false; });
  for (const QDeadlineTimer turn(TurnMs); ReceiveOne();)
    if (turn.hasExpired()) {
      QTimer::singleShot(1, this, Guarded([this] { Receive(); }));
      return;
    }
  if (FFailure)
    End(*FFailure);
}

bool TReaderSocket::ReceiveOne()
{
  if (FHasEnded || bytesAvailable() < LengthSize)
    return false;
  const quint32 size = qFromBigEndian<quint32>(peek(LengthSize).constData());
  if (size <= LongestMessage && bytesAvailable() < LengthSize + size)
    return false;
  const auto message =
      size <= LongestMessage ? DecodeReaderMessage(read(LengthSize + size).mid(LengthSize)) : std::nullopt;
  const auto *hello = message ? std::get_if<TReaderHello>(&*message) : nullptr;
  if (!message || (!hello && !FIsGreeted))
    End(MLTranslate("Ungueltige Daten empfangen"));
  else if (hello && (hello->Version != TReaderHello().Version || hello->IsEmit != FIsEmit))
    End(MLTranslate("Andere Programmversion oder anderes Chip-System"));
  else if (hello) {
    FIsGreeted = true;
    FFremdeUhr = UhrSeitStart(hello->Uhr);
    OnHello();
  } else {
    OnMessage(*message);
  }
  return true;
}

void TReaderSocket::Failed(SocketError error)
{
  if (error == SslHandshakeFailedError)
    FFailure = MLTranslate("Das Passwort stimmt nicht");
  else
    FFailure = error == RemoteHostClosedError && FIsGreeted ? QString() : errorString();
  Receive();
}

void TReaderSocket::End(const QString &reason)
{
  if (std::exchange(FHasEnded, true))
    return;
  deleteLater();
  OnEnd(reason);
}
