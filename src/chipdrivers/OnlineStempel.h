#pragma once
// Punches as stations send them by themselves, and the record in which they go from one program to another.

#include "eventdb/tables/PostenHelpers.h"
#include "foundation/text/WKZeit.h"

#include <QRecursiveMutex>
#include <memory>
#include <vector>

inline constexpr int OnlineStempelRecSize = 36, StempelPort = 10000;

// Our clients and their server encipher the record and answer each one; all others send it as it is.
enum class TStempelArt { Chiffriert, Offen };

struct TOnlineStempelRec {
  QString ClientName; // 20 characters of it travel
  quint8 opTyp = opControl;
  quint16 CodeNr = 0;
  qint32 ChipNr = 0;
  qint32 CodeTag = -1;         // 0 = Sunday
  qint32 CodeZeit = KeineZeit; // after midnight

  QByteArray ToBytes() const;
  static TOnlineStempelRec FromBytes(const QByteArray &bytes); // a name that is too long is cut
  // Can it be one? Of a plain record only code, card and time count.
  bool IsValid(TStempelArt art) const;
  bool operator==(const TOnlineStempelRec &) const = default;
};

// For timing: the same bytes, with two numbers in the place of the day.
struct TOnlineStempelRecExt : TOnlineStempelRec {
  void SetNummern(qint16 startNr, qint16 lNr) { CodeTag = qint32(quint32(quint16(lNr)) << 16 | quint16(startNr)); }
};

// With the password of the event; without one, with the key that every copy of this program knows.
void EncodeStempelBytes(QByteArray &bytes, const QString &password = {});
void DecodeStempelBytes(QByteArray &bytes, const QString &password = {});

struct TBaseOnlineStempel {
  virtual ~TBaseOnlineStempel() = default;
  virtual void CopyToRec(TOnlineStempelRec &rec) const;
  int opTyp = opControl, CodeNr = 0, ChipNr = 0, CodeTag = -1, CodeZeit = KeineZeit;
};

struct TSIOnlineStempel : TBaseOnlineStempel {
};

struct TEmitOnlineStempel : TBaseOnlineStempel {
  QDateTime Uhrzeit;
  int ProdWoche = 0, ProdJahr = 0;
};

struct TTimeOnlineStempel : TBaseOnlineStempel { // of a timing driver
  int zTyp = 0, StartNr = 0, LNr = 0;
};

class TBAseOnlineStempelList
{
public:
  using TList = std::vector<std::unique_ptr<TBaseOnlineStempel>>;

  void Add(std::unique_ptr<TBaseOnlineStempel> stempel);
  int GetCount() const;
  TList &LockList(); // whoever lets events run meanwhile walks it by index: punches may be added
  void UnlockList();
  static void ClearTempList(TList &list, int count); // the first ones; all when the count is 0 or too large

private:
  mutable QRecursiveMutex FMutex;
  TList FList;
};

QString GetStationModeText(int modeId);
