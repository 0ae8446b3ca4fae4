#include "courses/lists/ZRRptBahnBahnenForms.h"

#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/export/TeilnExport.h"
#include "foundation/exchange/CSVLine.h"
#include "foundation/text/Allgemein.h"
#include "foundation/text/FieldText.h"
#include "platform/tables/Collation.h"
#include "scoring/BahnPosten.h"

static const TFormRegistration<TZRRptBahnBahnenForm, TZRRptBahnBahnenTzForm, TTolvaRptBahnBahnenForm,
                               TTolvaRptBahnBahnenTzForm>
    Registration;

// --- courses

void TZRRptBahnBahnenForm::InitReport()
{
  UseBahnen({3020001, "Bahnen"});
  UseCSVExport();
}

void TZRRptBahnBahnenForm::UseBahnen(const TListe &liste)
{
  TAuswahl auswahl = BahnAuswahl();
  if (!MitPunkten())
    auswahl.Columns += TGridColumns{{"BahnKm", "Laenge", 70, GridFloat(3)}, {"BahnHm", "Steigung", 70}};
  auswahl.Columns += TGridColumns{{"StartCodeNr", "Start", 60}};
  UseBahnListe(liste, auswahl);
  ColorRecords = true;
}

void TZRRptBahnBahnenForm::LoadRecord(int bahnNr)
{
  if (!LocateBahn(bahnNr))
    return;
  ++Anz;
  ReportWriter.WriteCondFF(4);
  Zeile(1)
      .Add(BahnMitPunkten(bahnNr))
      .Set(fidStartCode, VarToIntStrZero(BahnenDB.Value("StartCodeNr"), false))
      .Set(fidCodeKontrolle, CodeCheckText(BahnenDB.Int("CodeCheckTyp")))
      .Set(fidTeiler, VarToIntStrZero(BahnenDB.Value("PNrEnde1"), false))
      .Write(bahnNr);
  LoadBahnKatLines(2, bahnNr);
  QStringList folge = PostenFolge(BahnenDB, PostenOf(bahnNr));
  for (QString &entry : folge)
    entry = PostenText(entry);
  LoadReihe(3, fidCodeNr, folge, {}, true);
  WriteLeer();
}

QString TZRRptBahnBahnenForm::PostenText(const QString &entry)
{
  if (!MitPunkten() || !PosbesDB.Locate("CodeNr", TextToInt(entry)))
    return entry;
  return entry + QString("(%1)").arg(std::max(0, PosbesDB.Int("Score")));
}

QString TZRRptBahnBahnenForm::LoadExportCSVLabel()
{
  TCSVLine line;
  line.Add(WKDaten->InitCSVLabel("0015_V12")).Add(LoadExportCSVLabelBahn());
  for (int i = 1; MitPunkten() && i <= MaxPostenInBahn; ++i)
    line.Label("Score_Punkte_Short", QString::number(i));
  return line;
}

QString TZRRptBahnBahnenForm::LoadExportCSVLine(int bahnNr)
{
  if (!LocateBahn(bahnNr))
    return "???";
  const auto number = [this](const char *field, bool showZero) {
    return VarToIntStrZero(BahnenDB.Value(field), showZero);
  };
  TCSVLine line;
  line.Add(WKDaten->InitCSVLine()).Value(number("BahnNr", false)).Text(BahnenDB.Str("Bez"));
  line.Text(VarToFloatStr(BahnenDB.Value("BahnKm"), 1)).Value(number("BahnHm", true));
  line.Value(number("StartCodeNr", false)).Value(number("ZielStr", true));
  line.Value(number("CodeCheckTyp", true)).Value(number("PNrEnde1", false));

  const QList<int> posten = PostenOf(bahnNr);
  const int free = MaxPostenInBahn - static_cast<int>(posten.size());
  for (const int code : posten)
    line.Value(QString::number(code));
  line.Empty(free);
  if (!MitPunkten())
    return line;
  for (const int code : posten)
    line.Value(PosbesDB.Locate("CodeNr", code) ? QString::number(VarToInt(PosbesDB.Value("Score"))) : QString());
  return line.Empty(free);
}

// --- their runners

void TZRRptBahnBahnenTzForm::BuildSettings(TBuild &panel)
{
  panel.Add(VN(fld_KatEinzeln), "Kategorien einzeln")->setChecked(true);
}

void TZRRptBahnBahnenTzForm::DoBeforeLoad()
{
  TZRRptBahnBahnenForm::DoBeforeLoad();
  FZahlen = ZaehleBahnTeilnehmer(FormEtappe);
}

void TZRRptBahnBahnenTzForm::LoadRecord(int bahnNr)
{
  if (!LocateBahn(bahnNr))
    return;
  ++Anz;
  QList<TKatZahl> kategorien = FZahlen.value(bahnNr);
  if (fld_KatEinzeln->isChecked())
    ReportWriter.WriteCondFF(static_cast<int>(kategorien.size()) + 1);
  Zeile(1).Add(BahnMitPunkten(bahnNr)).Set(fidAnzahl, Summe(kategorien)).Write(bahnNr);
  if (!fld_KatEinzeln->isChecked())
    return;
  const TCollation *order = TCollation::Find(KatDB.LocaleId());
  std::ranges::stable_sort(kategorien, {}, [order](const TKatZahl &kat) { return order->Key(kat.KatLang); });
  for (const TKatZahl &kat : std::as_const(kategorien))
    Zeile(2).Set(fidKatLang, kat.KatLang).Set(fidAnzahl, kat.Anzahl).Write();
  WriteLeer();
}
