#pragma once
// The punch log of a client: what came from its source, and the queue from which it is sent. A punch that has not
// arrived has no TransOK.

#include "chipdrivers/OnlineStempel.h"
#include "platform/tables/Table.h"

// Which punches are sent again. Times are those of the clock.
struct TStempelFilter {
  bool NurFehlende = true; // then the others do not count
  int Von = KeineZeit, Bis = KeineZeit;
  int CodeNr = -1, ChipNr = -1, StartNr = -1; // -1 = all

  // A time before the zero time belongs to the next day.
  bool NimmtZeit(int uhrzeit, int nullzeit) const;
};

struct TLogStempel {
  int IdNr;
  TOnlineStempelRec Rec;
};

class TPunchLog
{
public:
  void Open(int etappe);                    // that of the stage
  bool OpenAndere(const QString &fileName); // false: it is none. Only TransOK is ever written there.
  void Close() { FLog.Close(); }

  QList<TLogStempel> Add(const QList<TOnlineStempelRec> &stempel); // as not sent; all or none
  void SetGesendet(const QList<int> &idNrs, bool gesendet = true);
  QList<TLogStempel> Read(const TStempelFilter &filter, int nullzeit); // the oldest first
  void Clear();

  int Anzahl() const { return FLog.RecordCount(); }
  int AnzahlFehlende();
  QString DateiName() const;

private:
  TTable FLog;
};
