// The lists for a club, a nation or a newspaper: class by class, its own entries among the best of the others.

#include "results/lists/RptErgBaseForm.h"

#include <set>

void TRptErgBaseForm::AddErsteDerAnderen(TBuild &group)
{
  auto *label = group.Add<TVNLabel>("lbl_ExtAnzKat1", "Zeige die ersten");
  TBuild anzahl = group.Indented().Row();
  anzahl.Add(VN(fld_ExtAnzKat))->setFixedWidth(50);
  anzahl.Add<TVNLabel>("lbl_ExtAnzKat2", "pro Kategorie")->SetControl(fld_ExtAnzKat);
  label->SetControl(fld_ExtAnzKat);
  Optionen.Add(fld_ExtAnzKat, "Extended", "Number", 1);
}

void TRptErgBaseForm::AddAuszug(TBuild &panel)
{
  TBuild group = panel.Panel("gb_OffzExt", "Layout");
  AddErsteDerAnderen(group);
  if (Ist(elPresse))
    Wieviele.Build(panel, Optionen, "Extended", "Teilnehmer der Vereine");
}

void TRptErgBaseForm::LoadAuszug(const QList<int> &eigene, int gruppeNr, bool mitNichtAngetretenen)
{
  std::set<int> klassen;
  for (const int idNr : MitErgebnis(eigene))
    if (TeilnDB.Locate("IdNr", idNr) && KatDB.Locate("KatNr", TeilnDB.Value("KatNr")))
      klassen.insert(KatDB.Int("KatNr"));
  if (klassen.empty())
    return;
  Kopf().Add(GruppenFelder()).Write(gruppeNr);
  WriteLeer();
  const QSet<int> unsere(eigene.begin(), eigene.end());
  for (const int katNr : klassen)
    LoadKatAuszug(azKat, katNr, KatAuszug(katNr, unsere, {.MitNichtAngetretenen = mitNichtAngetretenen}));
  ReportWriter.WriteFF();
}

void TRptErgBaseForm::LoadPresse()
{
  QSet<int> eigene;
  for (const QVariant &key : spAuswahl->SelectedKeys()) {
    AuswahlKey = key;
    for (const int idNr : TeilnDerGruppe())
      eigene += idNr;
  }
  QList<int> klassen;
  for (KatDB.First(); !KatDB.Eof(); KatDB.Next())
    klassen += KatDB.Int("KatNr");
  TRangOptionen wer = Wieviele.Wahl();
  wer.MitNichtAngetretenen &= Wertung->Eigenheiten().MitNichtAngetretenen;
  for (const int katNr : klassen) {
    const QList<TRangZeile> zeilen = KatAuszug(katNr, eigene, wer);
    if (!zeilen.isEmpty())
      LoadKatAuszug(TZeile::Kopf, katNr, zeilen);
  }
}

QList<TRangZeile> TRptErgBaseForm::KatAuszug(int katNr, const QSet<int> &eigene, const TRangOptionen &wer)
{
  QList<TRangZeile> zeilen = EigeneUndErste(KatRangfolge(katNr), eigene, fld_ExtAnzKat->Value().toInt());
  zeilen.removeIf([&](const TRangZeile &zeile) {
    const TErgebnis ergebnis = WertungOf(zeile.IdNr).Ergebnis;
    return (ergebnis.ncKen != ncOK && !wer.MitUnplatzierten) ||
           (ergebnis.IstNichtAngetreten() && !wer.MitNichtAngetretenen);
  });
  return zeilen;
}

void TRptErgBaseForm::LoadKatAuszug(int aznr, int katNr, const QList<TRangZeile> &zeilen)
{
  constexpr int KeptTogether = 10;
  ReportWriter.WriteCondFF(std::min<int>(zeilen.size(), KeptTogether) + 2);
  KatZeile(aznr, katNr, AnzahlText(KatRangfolge(katNr), KatInfo(katNr))).Write(katNr);
  WriteLeer();
  for (const TRangZeile &zeile : zeilen) // the best of these may not be that of the class
    LoadTeiln(zeile.IdNr, {zeile.Platz, WKZeitSub(zeile.Rueckstand, zeilen.first().Rueckstand)});
  WriteLeer(3);
}
