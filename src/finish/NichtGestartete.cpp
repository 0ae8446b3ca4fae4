#include "finish/NichtGestartete.h"

#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "eventdb/tables/Felder.h"
#include "platform/tables/Folder.h"

TStartPruefung::TStartPruefung(int etappe, int startArten, bool isZurueck)
    : FEtappe(etappe),
      FStartArten(startArten | StempelArt(opControl) | StempelArt(opFinish)),
      FIsZurueck(isZurueck),
      FStempel(etappe),
      FVerbleib(FindVerbleib(etappe, FStempel, FStartArten))
{
}

bool TStartPruefung::Fehlt(const TTeilnVerbleib &verbleib, const TTable &teiln) const
{
  return verbleib.IsGemeldet && !verbleib.HatSpur && teiln.Int(Feld::NCKen[FEtappe]) == ncOK;
}

bool TStartPruefung::Trifft(const TTeilnVerbleib &verbleib, const TTable &teiln) const
{
  if (!FIsZurueck) // as the leader of a team he would take its result away
    return Fehlt(verbleib, teiln) && !verbleib.HatTeamSpur;
  return verbleib.IsPerson && !verbleib.HatSpur && teiln.Int(Feld::NCKen[FEtappe]) == ncNichtAngetreten;
}

QList<int> TStartPruefung::Suche(const QList<int> &teiln, const TVerbleib &verbleib, const TRegel &regel) const
{
  TTable table = WKDaten->CreateWKTable("Teiln");
  OpenDBTable(table);
  QList<int> gefunden;
  for (const int idNr : teiln)
    if (table.Locate("IdNr", idNr) && regel(verbleib.Teiln.value(idNr), table))
      gefunden += idNr;
  return gefunden;
}

QList<int> TStartPruefung::Find(const QList<int> &teiln) const
{
  return Suche(teiln, FVerbleib, [this](const auto &verbleib, const TTable &table) { return Trifft(verbleib, table); });
}

QList<int> TStartPruefung::FindOhneMannschaft(const QList<int> &teiln) const
{
  return Suche(teiln, FVerbleib, [this](const auto &verbleib, const TTable &table) {
    return !FIsZurueck && Fehlt(verbleib, table) && verbleib.HatTeamSpur;
  });
}

int TStartPruefung::Aendere(const QList<int> &teiln, const TRegel &regel, int ncKen) const
{
  const TThrowDBErrors throwing;
  TBatch batch(WKDaten->aktWKVerz);
  const TVerbleib jetzt = FindVerbleib(FEtappe, TStationsStempel(FEtappe), FStartArten);
  const QList<int> gefunden = Suche(teiln, jetzt, regel);
  TTable table = WKDaten->CreateWKTable("Teiln");
  OpenDBTable(table);
  for (const int idNr : gefunden)
    if (table.Locate("IdNr", idNr)) {
      table.Edit();
      table.Set(Feld::NCKen[FEtappe], ncKen);
      if (ncKen == ncOK && !FIsZurueck)
        table.Set(Feld::MldKen[FEtappe], true);
      table.Post();
    }
  batch.Commit();
  return int(gefunden.size());
}

int TStartPruefung::Store(const QList<int> &teiln) const
{
  return Aendere(
      teiln, [this](const auto &verbleib, const TTable &table) { return Trifft(verbleib, table); },
      FIsZurueck ? ncOK : ncNichtAngetreten);
}

int TStartPruefung::StoreGestartete(const QList<int> &teiln) const
{
  const auto istDoch = [this](const TTeilnVerbleib &verbleib, const TTable &table) {
    const int ncKen = table.Int(Feld::NCKen[FEtappe]);
    return verbleib.IsPerson && verbleib.HatGestempelt && verbleib.Art == vbFehlt &&
           (ncKen == ncNichtAngetreten || (ncKen == ncOK && !verbleib.IsGemeldet));
  };
  if (Suche(teiln, FVerbleib, istDoch).isEmpty())
    return 0;
  return Aendere(teiln, istDoch, ncOK);
}
