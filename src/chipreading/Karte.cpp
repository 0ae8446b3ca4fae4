#include "chipreading/Karte.h"

#include "entries/WKCursor.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/Felder.h"

namespace {

TChipSatz ReadSatz(const TKarte &karte, const TChipSatzCfg &cfg)
{
  TChipSatz satz(cfg);
  karte.Card.ReadInto(satz);
  satz.RemoveInvalidCodes(); // they are not stored, and a card must be the same when it comes from a log
  if (karte.LeseZeit.isValid())
    satz.LeseZeit = karte.LeseZeit;
  return satz;
}

// The records of a log, in which any field may be missing.
class TLogLeser
{
public:
  explicit TLogLeser(const TTable &log)
      : FLog(log)
  {
    for (int i = 1; i <= PostenJeSatz; ++i)
      FPosten += Felder("ChipStempel", QString::number(i));
  }

  bool IsFirstRecord() const { return Int(FLog.FieldIndex("TbNr"), 1) <= 1; }

  TKarte Kopf() const
  {
    TKarte karte{.Card = {}, .LeseZeit = Value("ChipLesezeit").toDateTime(), .IsFromLog = true};
    const int chipNr = Value("ChipNr").toInt(), version = Value("ChipVersion").toInt();
    if (version == EmitChip) {
      TEmitControlCard card;
      card.ChipNr = chipNr;
      if (Value("ProdDatum").toDateTime().isValid())
        card.TimeStamp = karte.LeseZeit;
      card.Posten[1] = Stempel(Felder("ChipStart"));
      karte.Card.Card = card;
      return karte;
    }
    TSIControlCard card;
    card.ChipNr = card.SNrKarte = chipNr;
    card.SCVersion = version;
    card.PostenZeiger = version < 6 ? 1 : 0;
    card.ProdDatum = Value("ProdDatum").toDateTime();
    card.ClearStempel = Stempel(Felder("ChipClear"));
    card.CHeckStempel = Stempel(Felder("ChipCheck"));
    card.StartStempel = Stempel(Felder("ChipStart"));
    card.LastpostenStempel = Stempel(Felder("ChipLastPosten"));
    card.ZielStempel = Stempel(Felder("ChipZiel"));
    karte.Card.Card = card;
    return karte;
  }

  // Count tells how many punches the card has got so far.
  void AddPosten(TControlCard &card, int &count) const
  {
    for (const TFelder &felder : FPosten) {
      if (felder.Code < 0 || FLog.IsNull(felder.Code) || count >= MaxPosten - 1)
        return;
      ++count;
      if (auto *si = std::get_if<TSIControlCard>(&card.Card)) {
        si->Posten[count] = Stempel(felder);
        ++si->PostenZeiger;
      } else {
        std::get<TEmitControlCard>(card.Card).Posten[count + 1] = Stempel(felder); // behind the start
      }
    }
  }

private:
  struct TFelder {
    int Code, Tag, Zeit;
  };
  TFelder Felder(const QString &name, const QString &nr = {}) const
  {
    return {FLog.FieldIndex(name + "P" + nr), FLog.FieldIndex(name + "Tag" + nr), FLog.FieldIndex(name + nr)};
  }
  QVariant Value(const char *field) const { return FLog.HasField(field) ? FLog.Value(field) : QVariant(); }
  int Int(int field, int ifNull) const { return field < 0 || FLog.IsNull(field) ? ifNull : FLog.Int(field); }
  TStempelRec Stempel(const TFelder &felder) const
  {
    return {Int(felder.Code, 0), Int(felder.Tag, -1) % 7, Int(felder.Zeit, KeineZeit)};
  }

  const TTable &FLog;
  QList<TFelder> FPosten;
};

struct TWochenLauf {
  int Beginn = KeineZeit, Ende = KeineZeit; // on a clock that begins anew each week
  qsizetype Nr = 0;

  TWochenLauf() = default;
  TWochenLauf(const TSIControlCard &card, qsizetype nr)
      : Nr(nr)
  {
    const auto uhr = [](const TStempelRec &stempel) {
      return stempel.CodeTag < 0 || stempel.CodeZeit >= KeineZeit ? KeineZeit
                                                                  : stempel.CodeTag % 7 * ZeitTag + stempel.CodeZeit;
    };
    if (card.SCVersion < 6 || card.PostenZeiger < 1) // a card 5 knows no day
      return;
    Beginn = uhr(card.StartStempel.CodeZeit < KeineZeit ? card.StartStempel : card.Posten[1]);
    Ende = uhr(card.Posten[card.PostenZeiger]);
    if (const int ziel = uhr(card.ZielStempel); ziel < KeineZeit && Dauer(Ende, ziel) < ZeitTag / 2) // else an old one
      Ende = ziel;
  }

  static int Dauer(int von, int bis) { return (bis - von + 7 * ZeitTag) % (7 * ZeitTag); }
  bool IsBekannt() const { return Beginn < KeineZeit && Ende < KeineZeit; }
  // It ended at a time of the day at which the next one of its card was already on its way.
  bool IstWocheVor(const TWochenLauf &naechster) const
  {
    constexpr int Uhren = 10 * ZeitMinute; // may differ by so much
    const int zuSpaet = IsBekannt() ? Dauer(naechster.Beginn, Ende) : 0;
    return Beginn != naechster.Beginn && zuSpaet > Uhren && zuSpaet < ZeitTag / 2;
  }
};

} // namespace

TFruehereWochen::TFruehereWochen(const QList<TKarte> &karten)
{
  QHash<int, TWochenLauf> vorige; // by card
  for (qsizetype i = 0; i < karten.size(); ++i) {
    const TSIControlCard *card = karten[i].Card.SI();
    const TWochenLauf lauf = card ? TWochenLauf(*card, i) : TWochenLauf();
    Erstmals += i;
    if (!lauf.IsBekannt())
      continue;
    TWochenLauf &voriger = vorige[karten[i].ChipNr()];
    if (lauf.Beginn == voriger.Beginn && lauf.Ende == voriger.Ende) {
      Erstmals.last() = voriger.Nr;
      continue;
    }
    if (voriger.IstWocheVor(lauf)) {
      if (voriger.Nr >= Neue) // the others were two weeks ago
        Neue = i;
      Alte = qMax(Alte, voriger.Nr + 1);
    }
    voriger = lauf;
  }
}

TKarte TKarte::JustRead(const TControlCard &card, int etappe)
{
  TKarte karte{.Card = card, .LeseZeit = {}};
  karte.LeseZeit = karte.Satz(etappe).LeseZeit.DateTime();
  return karte;
}

TChipSatz TKarte::Satz(int etappe) const
{
  return ReadSatz(*this, TChipSatzCfg(etappe));
}

TWettkampfDauer::TWettkampfDauer(int etappe)
    : Tage{WKDaten->EtappeNzDatum[etappe]}
{
  constexpr int Starten = ZeitTag / 2; // from the first to the last one
  int limit = 0;
  for (TWKCursor kat("Kat"); !kat.Eof(); kat.Next())
    if (const int zeit = ZeitFeld(kat, Feld::ZeitLimit[etappe]); zeit < KeineZeit)
      limit = qMax(limit, zeit);
  QHash<QDate, int> gelesen;
  for (TWKCursor chip(Tabelle::Chip[etappe], {{"TbNr", "=", 1}}); !chip.Eof(); chip.Next())
    ++gelesen[chip.Date("ChipLesezeit")];
  if (!gelesen.isEmpty())
    Tage += std::max_element(gelesen.cbegin(), gelesen.cend()).key();
  const QDate datum = WKDaten->EtappeNzDatum[etappe];
  const TWKZeit ende(Starten + limit, SSMMSS, WKDaten->EtappeNullZeit[etappe], true);
  Ende = TMoment(ende.GetDateTime(datum.isValid() ? datum : QDate::currentDate())).DateTime();
}

void WriteKartenLog(TTable &log, const TKarte &karte, int etappe)
{
  if (karte.IsFromLog && log.Locate("ChipNr;ChipLesezeit", QVariantList{karte.ChipNr(), karte.LeseZeit}))
    return;
  TChipSatzCfg cfg(etappe);
  cfg.ChipOptions.WKDauerSI = 24; // else the days of the week would be lost
  TChipSatz satz = ReadSatz(karte, cfg);
  if (satz.IsEmit() && !karte.HatGeraeteZeit())
    satz.ProdDatum = {}; // tells it
  satz.WriteToDBOrThrow(log, true);
}

QList<TKarte> ReadKartenLog(TTable &log)
{
  QList<TKarte> karten;
  const TLogLeser leser(log);
  int count = 0;
  for (log.First(); !log.Eof(); log.Next()) {
    if (leser.IsFirstRecord()) {
      karten += leser.Kopf();
      count = 0;
    }
    if (!karten.isEmpty())
      leser.AddPosten(karten.last().Card, count);
  }
  return karten;
}
