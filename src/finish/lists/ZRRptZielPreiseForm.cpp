#include "finish/lists/ZRRptZielPreiseForm.h"

#include "entries/Meldungen.h"
#include "eventdb/event/OLLookups.h"
#include "eventdb/event/TeilnHelpers.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "finish/lists/ZielReportForm.h"
#include "foundation/controls/VNWKZeitEdit.h"
#include "foundation/settings/AppCfg.h"
#include "foundation/text/FieldText.h"
#include "foundation/text/LocaleFormats.h"
#include "platform/tables/Folder.h"

#include <QLayout>

static const TFormRegistration<TZRRptZielPreiseForm> Registration;

static TAuswahl PreisAuswahl()
{
  TAuswahl auswahl = KatTypAuswahl();
  auswahl.Columns += TGridColumns{{"PreisAnz#", "Anz Preise", 80}, {"EhrungZeit#", "Ehrung Zeit", 90, GridTimeOfDay()}};
  auswahl.Column("KatLang").Width = 180;
  auswahl.Accept = [](const TTable &kat, TAuswahlDaten &daten) { return !kat.IsNull(Feld::PreisAnz[daten.Etappe]); };
  auswahl.NoDataText = "Keine Kategorien fuer die Siegerehrung geplant";
  return auswahl;
}

// --- the window

void TZRRptZielPreiseForm::InitReport()
{
  TTeilnReportForm::InitReport();
  HelpContext = 5160;
  UseListen({{5160001, "Siegerehrung"}});
  UseGruppierung(NachKategorien, PreisAuswahl());
  UseTable(KatTypDB, "KatTyp");
  fld_Etappe->setEnabled(false);
  BuildEhrungzeit();
  BuildSchnellauswahl();
}

void TZRRptZielPreiseForm::BuildEhrungzeit()
{
  TBuild row = TBuild(BottomPanel).Row();
  row.Add(VN(btn_SetEhrungzeit), "Siegerehrung", "Zeit der Siegerehrung fuer die angezeigten Kategorien setzen",
          &TZRRptZielPreiseForm::btn_SetEhrungzeitClick);
  row.Add(VN(fld_SetEhrungzeit))->setFixedWidth(70);
  row.Add(VN(fld_ShowGesamtzeit), "Gesamtzeit")->setVisible(WKDaten->IsMTWK());
  row.Stretch();
  BottomPanel->layout()->setContentsMargins(6, 4, 6, 4);
  BottomPanel->show();
  if (WKDaten->IsMTWK())
    Optionen.Add(fld_ShowGesamtzeit, "Display", "ShowOverall", false);
  fld_SetEhrungzeit->SetWKZeitFormat(SSMM);
  fld_SetEhrungzeit->SetWKNullzeit(0);
  fld_SetEhrungzeit->SetWKZeitAbs(true);
  fld_SetEhrungzeit->SetWert(QTime::currentTime().msecsSinceStartOfDay() / 10 / ZeitMinute * ZeitMinute);
}

void TZRRptZielPreiseForm::BuildSchnellauswahl()
{
  TVNCheckCombobox *typen = spAuswahl->fld_KatTyp;
  TBuild choice = TBuild(spAuswahl->AuswahlMenu).Column().Tight();
  auto *nachfolgende = choice.Add<TVNRadioButton>("rb_KatEhrungzeit", "Nachfolgende Ehrungen",
                                                  "Waehlt alle Ehrungen in der Zukunft aus");
  auto *nachTyp = choice.Add<TVNRadioButton>("rb_KatTyp", "Cat_type");
  choice.Container()->layout()->addWidget(typen);
  nachfolgende->setChecked(true);
  typen->setEnabled(false);
  Connect(nachfolgende, &QAbstractButton::clicked, this, &TZRRptZielPreiseForm::SelectNachfolgende);
  Connect(nachTyp, &QAbstractButton::clicked, typen, &TVNCombobox::CloseUp);
  Connect(nachTyp, &QAbstractButton::toggled, this, [=] { typen->setEnabled(nachTyp->isChecked()); });
}

void TZRRptZielPreiseForm::BuildSettings(TBuild &panel)
{
  panel.Panel("gb_Ausgabe", "Ausgabe")
      .Add(VN(fld_FinishedOnly), "Nur fertige Kategorien", "Nur die Kategorien mit Status Bereit ausgeben");
  panel.Panel(VN(gb_Beginner), "Kategorien ohne Wertung").Add(VN(fld_BeginnerShowTime), "Laufzeiten anzeigen");
  Optionen.Add(fld_BeginnerShowTime, "Beginner", "ShowTime", false);
  gb_Beginner->setVisible(HatKatOhneWertung());
}

void TZRRptZielPreiseForm::DoAfterCreate()
{
  SelectNachfolgende();
}

void TZRRptZielPreiseForm::EnableForm(bool enabled)
{
  TTeilnReportForm::EnableForm(enabled);
  btn_SetEhrungzeit->setEnabled(enabled);
}

// The overall result gives a team places in other classes too.
void TZRRptZielPreiseForm::SetListTitel()
{
  TTeilnReportForm::SetListTitel();
  if (WKDaten->IsRogaineWK())
    ReportWriter.ListTitel += " - " + MLTranslate("jedes Team nur in seiner Kategorie");
}

// --- the time of the prize giving

void TZRRptZielPreiseForm::SelectNachfolgende()
{
  spAuswahl->SelectWhere([this, now = QTime::currentTime()](const TGridRecord &kat) {
    const QVariant ehrung = kat.Value(Feld::EhrungZeit[FormEtappe]);
    return ehrung.isNull() || ehrung.toTime() >= now;
  });
}

void TZRRptZielPreiseForm::btn_SetEhrungzeitClick()
{
  ClearFehler();
  CheckEditFelder();
  CheckFeldEingabe(fld_SetEhrungzeit);
  AbortOnFehler();
  const QTime ehrung = QTime(0, 0).addSecs(fld_SetEhrungzeit->Wert() / ZeitMinute * 60);
  TTable kat = WKDaten->CreateWKTable("Kat");
  OpenDBTable(kat);
  RunDBStep([&] {
    TBatch batch(WKDaten->aktWKVerz);
    for (const QVariant &katNr : spAuswahl->SelectedKeys())
      if (kat.Locate("KatNr", katNr)) {
        kat.Edit();
        kat.Set(Feld::EhrungZeit[FormEtappe], ehrung);
        kat.Post();
      }
    batch.Commit();
  });
  DoRefresh();
  if (AppCfg->HLAstZRZielPreiseForm)
    PostFormMessage(AppCfg->HLAstZRZielPreiseForm, TFormMsg::PrizeListDone);
}

// --- a build

void TZRRptZielPreiseForm::DoBeforeLoad()
{
  TWKZeit now;
  now.Init(QDateTime::currentDateTime(), ZeitFormat(), WKDaten->EtappeNzDatum[FormEtappe],
           WKDaten->GetAktNullzeit(FormEtappe));
  aktReportZiel = now.Wert;
  NotFinishedListe.clear();
}

void TZRRptZielPreiseForm::LoadRecord(int katNr)
{
  const QList<int> teiln = TeilnDerGruppe();
  if (!KatDB.Locate("KatNr", katNr))
    return;
  TKlasse klasse{katNr, KatDB.Int(Feld::PreisAnz[FormEtappe]), KatDB.Bool("KatDoResult"),
                 KatDB.Bool(Feld::EtOK[FormEtappe])};
  for (const int idNr : teiln)
    if (TeilnDB.Locate("IdNr", idNr))
      AddBewerber(klasse);
  const TPreisListe liste = Verteilen(klasse);
  if (!liste.Bereit && fld_FinishedOnly->isChecked()) {
    NotFinishedListe += katNr;
    return;
  }

  ReportWriter.WriteCondFF(5);
  LoadKatHeader(klasse, liste.Bereit);
  for (const TPreisZeile &zeile : liste.Gewinner)
    LoadTeilnLine(klasse, zeile);
  if (!liste.Gewinner.isEmpty() && liste.Gewinner.size() < klasse.Bewerber.ImZiel.size() + liste.Unterwegs.size())
    WriteLeer();
  for (const TPreisZeile &zeile : liste.Unterwegs)
    LoadTeilnLine(klasse, zeile);
  WriteLeer(3);
}

// The time of the prize giving is then set for just the classes that were printed.
void TZRRptZielPreiseForm::DoAfterLoad()
{
  if (NotFinishedListe.isEmpty())
    return;
  const QVariantList selected = spAuswahl->SelectedKeys();
  tvReportAuswahl->SelectWhere([&](const TGridRecord &kat) {
    return selected.contains(kat.Value("KatNr")) && !NotFinishedListe.contains(kat.Int("KatNr"));
  });
}

// --- the ranking

// Where runners punch at the start, the start time comes only with the card: until then anybody may be out.
bool TZRRptZielPreiseForm::HatGestartet(const TErgZeiten &zeiten)
{
  return zeiten.Start != KeineZeit ||
         (zeiten.Ziel == KeineZeit &&
          WKDaten->EtappeChipOptions[FormEtappe].StartpunchValid(FormEtappe, TeilnDB, KatDB));
}

bool TZRRptZielPreiseForm::ZaehltBisher() const
{
  for (int etappe = 1; etappe < FormEtappe && fld_ShowGesamtzeit->isChecked(); ++etappe)
    if (KatDB.Bool(Feld::EtOK[etappe]))
      return true;
  return false;
}

// Of the stages before this one, as far as they count; none when one of them has no valid result.
int TZRRptZielPreiseForm::ZeitBisher()
{
  if (!ZaehltBisher())
    return 0;
  const TWKZeit zeit =
      WKDaten->CalcGesamtErgZeiten(FormEtappe - 1, KatDB, TeilnDB, RefTeilnDB, RefTeamDB, ZeitFormat()).ErgZeit;
  return zeit.ncKen == ncOK ? zeit.Wert : KeineZeit;
}

TErgZeiten TZRRptZielPreiseForm::NachZeit()
{
  return WKDaten->CalcErgZeiten(true, TeilnDB, RefTeilnDB, RefTeamDB, FormEtappe, TErgRegeln::NachZeit);
}

void TZRRptZielPreiseForm::AddBewerber(TKlasse &klasse)
{
  const TErgZeiten zeiten = NachZeit();
  const int idNr = TeilnDB.Int("IdNr"), bisher = ZeitBisher();
  const bool hatZeit = zeiten.ErgZeit.Wert != KeineZeit, hatGestartet = HatGestartet(zeiten);
  if (!klasse.EtOK && ZaehltBisher()) { // the total is complete without this stage
    if (bisher == KeineZeit)
      return;
    ++klasse.Gemeldet;
    ++klasse.Fertig;
    klasse.Bewerber.ImZiel += TErgebnis{{idNr, klasse.DoResult ? bisher : 0}};
    return;
  }
  if (bisher == KeineZeit || (fld_ShowGesamtzeit->isChecked() && !hatGestartet))
    return;
  const bool isFertig = hatZeit || zeiten.ErgZeit.ncKen != ncOK;
  klasse.Gemeldet += isFertig || !IsVakant(TeilnDB); // nobody waits for a vacant place
  klasse.Fertig += isFertig;
  if (zeiten.AKKen || RangZeit(zeiten).ncKen != ncOK || !hatGestartet)
    return;
  if (hatZeit) {
    klasse.Bewerber.ImZiel += TErgebnis{{idNr, klasse.DoResult ? WKZeitAdd(bisher, zeiten.ErgZeit.Wert) : 0}};
  } else if (!IsVakant(TeilnDB)) {
    const int seit = zeiten.Start == KeineZeit ? 0 : WKZeitSub(aktReportZiel, zeiten.Start);
    klasse.Bewerber.Unterwegs += TErgebnis{{idNr, seit > 0 ? WKZeitAdd(bisher, seit) : seit}};
  }
}

// --- lines

TFelder TZRRptZielPreiseForm::KopfFelder()
{
  const QTime ehrung = KatDB.Value(Feld::EhrungZeit[FormEtappe]).toTime();
  return {{fidKatTyp, GetKatTypName(KatDB.Value("KatTyp1"), KatTypDB)},
          {fidPreise, KatDB.Str(Feld::PreisAnz[FormEtappe])},
          {fidEhrungZeit, LocaleFormats().Locale.toString(ehrung, QLocale::ShortFormat)}};
}

void TZRRptZielPreiseForm::LoadKatHeader(const TKlasse &klasse, bool bereit)
{
  QString anzahl = QString("  (%1/%2)").arg(klasse.Fertig).arg(klasse.Gemeldet);
  if (!klasse.EtOK)
    anzahl += "  " + MLTranslate("Anulliert");
  TZeile kopf = Kopf().Add(GruppenFelder(anzahl));
  kopf.Set(fidText, bereit ? MLTranslate("Siegerehrung: Bereit") : MLTranslate("*** Siegerehrung: Nicht bereit"));
  kopf.Add(KopfFelder()).Write(klasse.KatNr);
}

TFelder TZRRptZielPreiseForm::ErgebnisFelder(const TKlasse &klasse, const TPreisZeile &zeile)
{
  if (klasse.DoResult || zeile.Platz == 0)
    return {{fidZeit, ZeitText(zeile.Ergebnis.Zeit)}};
  if (!fld_BeginnerShowTime->isChecked())
    return {{fidZeit, MLTranslate("Beg_Res_OK")}};
  const TErgZeiten zeiten = NachZeit();
  return {{fidZeit, ZeitText(zeiten.ErgZeit.Wert)}}; // in the ranking they all have the same
}

void TZRRptZielPreiseForm::LoadTeilnLine(const TKlasse &klasse, const TPreisZeile &zeile)
{
  const int idNr = zeile.Ergebnis.IdNr;
  if (!TeilnDB.Locate("IdNr", idNr))
    return Zeile(1).Set(fidName, "???").Set(fidNachname, "???").Write(idNr);
  TZeile line = Zeile(1).Add(TeilnFelder(Quelle(true), FormEtappe)).Add(PersonFelder(TeilnDB, FormEtappe));
  MannschaftZuerst(line);
  line.Set(fidRang, TeilnDB.Str("Rang")).Set(fidRangPunkte, VarToFloatStr(TeilnDB.Value("RangPunkte"), 3));
  if (!TeilnDB.IsNull("AdressIdNr") && AdressDB.Locate("IdNr", TeilnDB.Value("AdressIdNr")))
    line.Set(fidWohnort, AdressDB.Str("Ort"));
  if (zeile.Platz == 0)
    line.Set(fidPlatz, zeile.HatChance ? "+" : "***");
  else if (klasse.DoResult && (klasse.EtOK || ZaehltBisher()))
    line.Set(fidPlatz, zeile.Platz);
  line.Add(ErgebnisFelder(klasse, zeile)).Write(idNr);
}
