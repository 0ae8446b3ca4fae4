#include "results/lists/TolvaRptErgRogaineForm.h"

#include "eventdb/event/OLLookups.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "foundation/messages/MessageDlg.h"
#include "foundation/text/FieldText.h"

static const TFormRegistration<TTolvaRptErgRogaineForm> Registration;

void TTolvaRptErgRogaineForm::InitReport()
{
  TRptErgBaseForm::InitReport();
  HelpContext = 5540;
  UseErgListen({{5500035, "Rogaining Gesamtergebnis"}});
  UseGruppierung(NachBahnen);
  UseTable(KatTypDB, "KatTyp");
  HideLabels();
}

void TTolvaRptErgRogaineForm::BuildSettings(TBuild &panel)
{
  AddWieviele(panel);
  Automatik.Build(panel);
}

// The prize list counts each team in the class that it entered.
void TTolvaRptErgRogaineForm::SetListTitel()
{
  TRptErgBaseForm::SetListTitel();
  ReportWriter.ListTitel += " - " + MLTranslate("jedes Team in allen Kategorien seines Alters");
}

TRogaineKlassen TTolvaRptErgRogaineForm::LoadKatMem(int bahnNr)
{
  TRogaineKlassen klassen;
  for (KatDB.First(); !KatDB.Eof(); KatDB.Next()) {
    const bool isComplete = !KatDB.IsNull("KatTyp1") && !KatDB.IsNull("AlterVon") && !KatDB.IsNull("AlterBis");
    if (isComplete && KatDB.Int("KatNr") != ReserveKatNr && KatDB.Int(Feld::BahnNr[FormEtappe]) == bahnNr)
      klassen.Add(KatDB.Value("Maennlich"), {KatDB.Int("KatNr"), KatDB.Int("KatTyp1"), KatDB.Int("AlterVon"),
                                             KatDB.Int("AlterBis"), KatDB.Str("KatKurz"), KatDB.Str("KatLang")});
  }
  return klassen;
}

// --- the check of the classes

void TTolvaRptErgRogaineForm::LoadSelectedRecords()
{
  bool isOK = true;
  int maxKatTypCount = 0;
  for (const QVariant &bahnNr : spAuswahl->SelectedKeys())
    if (BahnenDB.Locate("BahnNr;TbNr", QVariantList{bahnNr, 1})) {
      const TRogaineKlassen klassen = LoadKatMem(bahnNr.toInt());
      isOK &= CheckBahnKategorien(BahnenDB.Str("Bez"), klassen);
      maxKatTypCount = std::max<int>(maxKatTypCount, klassen.Maenner().Klassen.size());
    }
  if (!isOK || maxKatTypCount == 0)
    return;
  CheckSpaltenAnzahl(maxKatTypCount);
  TRptErgBaseForm::LoadSelectedRecords();
}

bool TTolvaRptErgRogaineForm::CheckBahnKategorien(const QString &bahn, const TRogaineKlassen &klassen)
{
  const auto isOK = [](const TRogaineGruppe &gruppe) { return gruppe.Fehler().isEmpty(); };
  const qsizetype spalten = klassen.Maenner().Klassen.size();
  if (std::ranges::all_of(klassen.Gruppen, isOK) && klassen.HasGleicheTypen() && spalten <= TRogaineKlassen::MaxSpalten)
    return true;

  ReportWriter.WriteLog("\1### " + MLTranslate("Kategorien-Definitionen fehlerhaft") + ":   " + bahn);
  WriteLeer();
  for (const TRogaineGruppe &gruppe : klassen.Gruppen)
    if (!isOK(gruppe))
      WriteKatGruppe(gruppe, gruppe.Fehler());
  if (!klassen.HasGleicheTypen()) {
    for (const TRogaineGruppe &gruppe : klassen.Gruppen)
      if (isOK(gruppe))
        WriteKatGruppe(gruppe);
    ReportWriter.WriteLog("***** " + MLTranslate("Unterschiedliche Kategorientypen gefunden"));
    WriteLeer();
  }
  const QString hilfe = "##### " + MLTranslate("Weitere Details lesen Sie bitte in der Kontexthilfe!");
  if (!isOK(klassen.Maenner()))
    ReportWriter.WriteLog(hilfe);
  if (spalten > TRogaineKlassen::MaxSpalten) {
    WriteKatGruppe(klassen.Maenner());
    ReportWriter.WriteLog("***** " + MLTranslate("Zuviele Spalten im Ergebnis, max. 10 erlaubt") + ": " +
                          QString::number(spalten));
    WriteLeer();
    ReportWriter.WriteLog(hilfe);
  }
  return false;
}

void TTolvaRptErgRogaineForm::WriteKatGruppe(const TRogaineGruppe &gruppe, const QList<MLText> &fehler)
{
  const QString geschlecht = VarToSexLongStr(gruppe.Maennlich);
  ReportWriter.WriteLog("\1----- " + geschlecht + " ---------------------");
  for (const TRogaineKat &kat : gruppe.Klassen) {
    TZeile zeile = Zeile(azKat);
    zeile.Set(fidKatNr, VarToIntStrZero(kat.KatNr, false)).Set(fidKatKurz, kat.KatKurz).Set(fidKatLang, kat.KatLang);
    zeile.Set(fidKatTyp, GetKatTypName(kat.KatTyp, KatTypDB)).Set(fidGeschlecht, geschlecht);
    zeile.Set(fidAlterVon, kat.AlterVon).Set(fidAlterBis, kat.AlterBis).Write();
  }
  for (const MLText &text : fehler)
    ReportWriter.WriteLog("***** " + MLTranslate(text));
  WriteLeer();
}

// An automatic report shows no box; it has the message in its status line.
void TTolvaRptErgRogaineForm::CheckSpaltenAnzahl(int anzahl)
{
  if (ReportWriter.GetAnzReihenFelder(azTeiln, fidKatPlatz) == anzahl)
    return;
  if (!IsAutoReport) {
    if (FToldLayouts.contains(ReportWriter.aktLAyoutId))
      return;
    FToldLayouts += ReportWriter.aktLAyoutId;
  }
  MeldungDlg(this, "Ueberpruefen Sie die Spaltenanzahl",
             "Die Anzahl der Platz-Spalten im Layout entspricht nicht den Kategoriendefinitionen.\\\\n"
             "Sie sollten ggf. ein neues Berichtslayout erzeugen und dieses anpassen.");
}

// --- the result

void TTolvaRptErgRogaineForm::WriteSpaltenTitel(const TRogaineKlassen &klassen)
{
  const QList<TRogaineKat> spalten = klassen.Maenner().Spalten();
  for (int i = 0; i < spalten.size(); ++i)
    if (ReportWriter.IsDefaultHeader(azTeiln, fidKatPlatz, i + 1))
      ReportWriter.UpdateRptColumnHeader(azTeiln, GetKatTypName(spalten[i].KatTyp, KatTypDB), fidKatPlatz, i + 1);
}

void TTolvaRptErgRogaineForm::LoadRecord(int bahnNr)
{
  const TRogaineKlassen klassen = LoadKatMem(bahnNr);
  WriteSpaltenTitel(klassen);
  QList<int> teiln;
  QHash<int, QList<TErgebnis>> jeKat;
  for (const int idNr : TeilnDerGruppe())
    if (TeilnDB.Locate("IdNr", idNr) && klassen.Contains(TeilnDB.Int("KatNr"))) {
      const int katNr = TeilnDB.Int("KatNr");
      teiln += idNr;
      jeKat[katNr] += WertungOf(idNr).Ergebnis;
    }
  const TRangfolge rang = Rangieren(ErgebnisseOf(teiln), Wieviele.Wahl());
  if (rang.MitErgebnis == 0)
    return;
  const TKatInfo kat = KatDerBahn(teiln);
  FKatTypPlaetze.clear();
  if (kat.EtOK)
    FKatTypPlaetze = klassen.Plaetze(jeKat);
  CheckKatPageBreak(bahnNr);
  BahnKopf(bahnNr, rang, kat).Write(bahnNr);
  LoadPlatzListe(rang, kat.EtOK);
}

TZeile TTolvaRptErgRogaineForm::TeilnZeile(int aznr, int idNr, const TPlatz &platz)
{
  constexpr int Podest = 3;
  TZeile zeile = TRptErgBaseForm::TeilnZeile(aznr, idNr, platz);
  for (const TRogainePlatz &p : FKatTypPlaetze.value(idNr))
    zeile.Set(fidKatPlatz, (p.Platz <= Podest ? "\1" : "") + p.KatKurz + ':' + QString::number(p.Platz), p.Spalte);
  return zeile;
}
