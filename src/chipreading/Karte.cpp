#include "chipreading/Karte.h"

#include "entries/WKCursor.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/Felder.h"

#include <ranges>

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

} // namespace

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

bool DatiereAlteLaeufe(QList<TKarte> &karten, int etappe)
{
  TChipSatzCfg cfg(etappe);
  cfg.ChipOptions.WKDauerSI = 24;            // else the days of the week would be lost
  QHash<int, int> naechste;                  // by card: when its next run began
  QMultiHash<QList<int>, TKarte *> lesungen; // of each run: some try out their card before they start
  int spaetestens = KeineZeit;               // all up to here were read before
  bool hatAlte = false;
  for (TKarte &karte : karten | std::views::reverse) {
    const TChipSatz satz = ReadSatz(karte, cfg);
    if (satz.IsEmit() || satz.IsChip5() || satz.Stempel.isEmpty() || satz.IsVorWettkampf())
      continue;
    // The start, the finish or a control may have a wrong clock: the later beginning and the earlier end are sure.
    const int start = satz.StartStempel.CodeZeit, erster = satz.Stempel.first().CodeZeit;
    const int beginn = start < KeineZeit ? qMax(start, erster) : erster;
    const int ende = qMin(satz.Stempel.last().CodeZeit, satz.ZielStempel.CodeZeit);
    if (const int naechster = naechste.value(satz.ChipNr, KeineZeit); naechster != beginn)
      spaetestens = qMin(spaetestens, naechster);
    naechste[satz.ChipNr] = beginn;
    const QList lauf{satz.ChipNr, beginn, ende};
    lesungen.insert(lauf, &karte);
    if (ende >= KeineZeit || ende <= spaetestens)
      continue;
    hatAlte = true;
    for (const QDateTime frueher = karte.LeseZeit.addDays(-7); TKarte * lesung : lesungen.values(lauf))
      lesung->LeseZeit = frueher;
  }
  return hatAlte;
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
