/*
 * Works out what clubs and runners owe, have paid and still have open: a line for each club, a
 * bill for each club, or one bill for the selected runners. The amounts are gathered in a
 * TRechnung, and ExtrasOf, AbschlussOf and SummenFelder turn it into texts for lists, labels and
 * CSV. While a list loads, LoadRecord adds each bill or runner to FGesamt, and DoAfterLoad writes
 * the totals from it. Both bill forms therefore empty FGesamt in DoBeforeLoad.
 */
#include "entries/lists/ZRRptMldStartgeldForms.h"

#include "entries/lists/ZRRptMldClubsForm.h"
#include "eventdb/event/OLLookups.h"
#include "eventdb/event/TeilnHelpers.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/export/OLExport.h"
#include "foundation/exchange/CSVLine.h"
#include "foundation/text/Allgemein.h"
#include "foundation/text/FieldText.h"

static const TFormRegistration<TZRRptMldStartgeldForm, TZRRptMldStartgeldClubsForm, TZRRptMldStartgeldClubsMTForm,
                               TZRRptMldStartgeldTeilnehmerForm, TZRRptMldStartgeldTeilnehmerMTForm>
    Registration;

namespace {
constexpr QChar Bold(1);

QString Betrag(double betrag)
{
  return VarToCurrStrEx(betrag, true, true);
}

// Leaves out the currency, unlike Betrag, so that the cell holds a bare amount.
QString CSVBetrag(double betrag)
{
  return VarToCurrStrEx(betrag, true, false);
}

// One item of a bill besides the entry fee. Betrag is the sum for all pieces in Anzahl, not the
// price of one.
struct TExtra {
  QString Name;
  int Anzahl;
  double Betrag;
};

// The rent of chips, then each special fee at its number.
QList<TExtra> ExtrasOf(const TRechnung &rechnung)
{
  // The list has the same length and order for any bill, also for an empty one. Callers rely on
  // that: ExtrasOf({}) gives the names for a header, and the amounts of a real bill fall into the
  // same places. The rent stands at position 0, so the special fee nr stands at position nr.
  QList<TExtra> extras{{MLTranslate("Leihgebuehr fuer Chips"), rechnung.MietChips, rechnung.Miete()}};
  for (int nr = 1; nr <= Sondergelder; ++nr)
    extras += {WKDaten->SondergeldName[nr], rechnung.SondergeldAnz[nr], rechnung.Sondergeld(nr)};
  return extras;
}

using TBetraege = QList<std::pair<QString, double>>;

TBetraege AbschlussOf(const TRechnung &rechnung)
{
  return {{MLTranslate("Summe"), rechnung.Summe()},
          {MLTranslate("Bezahlt"), rechnung.Bezahlt},
          {MLTranslate("Offener Betrag"), rechnung.Offen()}};
}

TFelder SummenFelder(const TRechnung &rechnung)
{
  return {{fidStartgeld, Betrag(rechnung.Startgeld)},
          {fidSumme, Betrag(rechnung.Summe())},
          {fidBezahlt, Betrag(rechnung.Bezahlt)},
          {fidOffenerBetrag, Betrag(rechnung.Offen())}};
}

// Below the lines of the runners, and in their columns; on one page.
void WriteRechnung(TVNReportWriter &writer, const TRechnung &rechnung)
{
  // The lines are collected before they are written, because the page check below needs their
  // number. The fee, one extra and the three closing lines make 5. Extras with a count of 0 are
  // left out.
  TBetraege zeilen{{MLTranslate("Startgeld"), rechnung.Startgeld}};
  for (const TExtra &extra : ExtrasOf(rechnung))
    if (extra.Anzahl != 0)
      zeilen += {QString::number(extra.Anzahl) + " x " + extra.Name, extra.Betrag};
  zeilen += AbschlussOf(rechnung);
  writer.WriteLeer();
  writer.WriteCondFF(zeilen.size());
  // The text goes into both name fields, so it shows in whichever of the two columns the layout
  // has.
  for (const auto &[text, betrag] : std::as_const(zeilen))
    TZeile(writer, 1).Set(fidName, text).Set(fidNachname, text).Set(fidStartgeld, Betrag(betrag)).Write();
}
} // namespace

// --- a line for each club

static constexpr int azPreise = 2; // only its captions, below those of the clubs' line

// Each special fee has its number as the index of fidAnzahl. UpdateColumnHeaders uses the same
// index, which brings counts, names and prices into one column.
static TFelder AnzahlFelder(const TRechnung &rechnung)
{
  TFelder felder{{fidGemietet, QString::number(rechnung.MietChips)}};
  for (int nr = 1; nr <= Sondergelder; ++nr)
    felder += {fidAnzahl, QString::number(rechnung.SondergeldAnz[nr]), nr};
  return felder;
}

void TZRRptMldStartgeldForm::InitReport()
{
  TZRRptMldBaseForm::InitReport();
  UseListen({{2010009, "Startgelder - Uebersicht"}});
  UseAuswahl(ClubAuswahl());
  fld_MT->hide();
  ReportLayouts.OnBeforeStore = [this] { ReportWriter.RptLabelListe[azPreise].Clear(); };
}

void TZRRptMldStartgeldForm::UpdateColumnHeaders()
{
  TRptLabelListe &preise = ReportWriter.RptLabelListe[azPreise];
  preise = ReportWriter.RptLabelListe[1];
  preise.HeaderAusgeben = true;
  for (int i = 0; i < preise.Count(); ++i)
    preise.Edit(i).Caption = preise.Edit(i).LabelText = {};
  const auto jePreis = [](double preis) { return MLTranslate("á_per") + ' ' + Betrag(preis); };
  preise.UpdateRptColumnHeader(jePreis(WKDaten->MIetChipPreis), fidGemietet);
  for (int nr = 1; nr <= Sondergelder; ++nr) {
    ReportWriter.UpdateRptColumnHeader(1, WKDaten->SondergeldName[nr], fidAnzahl, nr);
    preise.UpdateRptColumnHeader(jePreis(WKDaten->SondergeldPreis[nr]), fidAnzahl, nr);
  }
  // Comes last, since the captions that were just set are part of what is measured.
  ReportWriter.CalcSizes();
}

void TZRRptMldStartgeldForm::LoadRecord(int clubNr)
{
  if (!ClubDB.Locate("ClubNr", clubNr))
    return;
  const TRechnung rechnung = ClubRechnung(ClubDB, TeilnDB, 0);
  // Clubs that are not found have left above, so the total holds just the clubs that have a line.
  FGesamt += rechnung;
  TZeile zeile = Zeile(1).Add(ClubFelder(ClubDB)).Add(ClubDetailFelder(ClubDB)).Add(AnzahlFelder(rechnung));
  zeile.Set(fidSondergeldBetrag, Betrag(rechnung.Extras())).Add(SummenFelder(rechnung)).Write(clubNr);
}

// Who has no club stands in no selection; with all clubs he counts too.
void TZRRptMldStartgeldForm::LoadOhneVerein()
{
  TRechnung rechnung;
  int anzahl = 0;
  for (TeilnDB.First(); !TeilnDB.Eof(); TeilnDB.Next())
    if (TeilnDB.IsNull("ClubNr")) {
      rechnung.AddTeiln(TeilnDB);
      ++anzahl;
    }
  // With 12 clubs in the grid and 11 selected, this line is left out. The test comes before
  // FGesamt is changed, so the total agrees with the lines shown.
  if (anzahl == 0 || spAuswahl->SelectedKeys().size() < tvReportAuswahl->RowCount())
    return;
  FGesamt += rechnung;
  const QString ohne = MLTranslate("- ohne Verein -");
  Zeile(1)
      .Add({{fidClubName, ohne}, {fidVerein, ohne}, {fidSondergeldBetrag, Betrag(rechnung.Extras())}})
      .Add(AnzahlFelder(rechnung))
      .Add(SummenFelder(rechnung))
      .Write();
}

void TZRRptMldStartgeldForm::DoAfterLoad()
{
  // Must come first: it may still add to FGesamt, which the lines below print.
  LoadOhneVerein();
  // Keeps the four lines together that follow: a blank one, the counts, another blank one and the
  // amounts.
  ReportWriter.WriteCondFF(4);
  WriteLeer();
  Zeile(1).Add(AnzahlFelder(FGesamt)).Write();
  WriteLeer();
  TFelder felder = SummenFelder(FGesamt) + TFelder{{fidClubName, MLTranslate("Gesamt")},
                                                   {fidVerein, MLTranslate("Gesamt")},
                                                   {fidGemietet, Betrag(FGesamt.Miete())},
                                                   {fidSondergeldBetrag, Betrag(FGesamt.Extras())}};
  // In this line the count columns hold amounts, each below the count it belongs to.
  for (int nr = 1; nr <= Sondergelder; ++nr)
    felder += {fidAnzahl, Betrag(FGesamt.Sondergeld(nr)), nr};
  // Done after all fields are collected, so that the whole line is marked.
  for (TFeldWert &feld : felder)
    feld.Text.prepend(Bold);
  Zeile(1).Add(felder).Write();
  WriteLeer();
}

// --- a bill for each club

static TFelder ExtraNamen()
{
  TFelder felder;
  // The index counts from 1 and begins with the chip rent, so special fee 2 has index 3.
  // LoadLabelPrint numbers the amounts in the same way.
  for (int index = 0; const TExtra &extra : ExtrasOf({}))
    felder += {fidSondergeldText, extra.Name, ++index};
  return felder;
}

void TZRRptMldStartgeldClubsForm::InitReport()
{
  TZRRptMldMeldungenBaseForm::InitReport();
  UseListen({{2010010, "Startgelder nach Vereinen", "", 0, 2010010}});
  UseGruppen(NachVereinen, {"Kategorie", "KatNr"});
  UseCSVExport();
  UseEMails(2010210);
  // Labels and export go by club, not by runner: LoadLabelPrint and LoadExportCSVLine both get a
  // club number.
  rpt_ztLabel = rpt_ztExport = ztHeader;
}

void TZRRptMldStartgeldClubsForm::DoBeforeLoad()
{
  TZRRptMldMeldungenBaseForm::DoBeforeLoad();
  // Without this a second build would add its bills to those of the first.
  FGesamt = {};
}

void TZRRptMldStartgeldClubsForm::LoadRecord(int clubNr)
{
  const QList<int> teiln = TeilnDerGruppe();
  // No bill for a club without entries to show, for the vacant club or for one not found. Leaving
  // before the sum keeps them out of the summary as well.
  if (teiln.isEmpty() || clubNr == VakantClubNr || !ClubDB.Locate("ClubNr", clubNr))
    return;
  const TRechnung rechnung = Rechnung();
  FGesamt += rechnung;
  // Asks for room for the start of the bill, not for all of it: 3 runners ask for 5 lines, 20
  // runners for 7.
  ReportWriter.WriteCondFF(qMin(7, int(teiln.size()) + 2));
  LoadGruppe(clubNr, teiln);
  WriteRechnung(ReportWriter, rechnung);
  WriteLeer(3);
}

void TZRRptMldStartgeldClubsForm::DoAfterLoad()
{
  const auto zeile = [this](const QString &text, double betrag) {
    return Zeile(2).Set(fidSondergeldText, text).Set(fidSumme, Betrag(betrag));
  };
  // With SeitenTrennen set no page break is added here.
  if (!ReportWriter.SeitenTrennen)
    ReportWriter.WriteFF();
  Kopf().Write(); // the summary is no part of the last club's bill
  Zeile(2).Set(fidSondergeldText, Bold + MLTranslate("Zusammenfassung")).Write();
  WriteLeer();
  zeile(MLTranslate("Startgeld"), FGesamt.Startgeld).Write();
  // The chip rent gets number 0, so special fee 1 has number 1 and so on, as in the settings of
  // the event.
  for (int nr = 0; const TExtra &extra : ExtrasOf(FGesamt))
    zeile(extra.Name, extra.Betrag).Set(fidNr, VarToIntStrZero(nr++, false)).Write();
  WriteLeer();
  for (const auto &[text, betrag] : AbschlussOf(FGesamt))
    zeile(text, betrag).Write();
  WriteLeer();
}

void TZRRptMldStartgeldClubsForm::DefineLabelFields()
{
  LabelLayout.DefListe += ClubDetailLabelFelder();
  OfferLabelFelder(
      {fidSondergeldText, fidSondergeldBetrag, fidSumme, fidBezahlt, fidStartgeld, fidOffenerBetrag, fidEtappe});
  DefineClubLabelFields(LabelLayout);
  DefineAdressLabelFields(LabelLayout);
}

// While FLeere is printing, it fills the labels itself and gets just the names of the extras; the
// selected clubs are not loaded.
void TZRRptMldStartgeldClubsForm::LoadLabels()
{
  if (FLeere.IsPrinting())
    FLeere.Load(*LabelPrintout, ListenEtappe(), ExtraNamen());
  else
    TZRRptMldMeldungenBaseForm::LoadLabels();
}

void TZRRptMldStartgeldClubsForm::LoadLabelPrint(int clubNr)
{
  if (!ClubDB.Locate("ClubNr", clubNr))
    return;
  const TRechnung rechnung = Rechnung();
  WriteLabelFelder(ClubFelder(ClubDB) + ClubDetailFelder(ClubDB) + SummenFelder(rechnung) + ExtraNamen());
  // Extras with a count of 0 are written too, since their names are already on the label through
  // ExtraNamen.
  for (int index = 0; const TExtra &extra : ExtrasOf(rechnung))
    WriteLabelFelder({{fidSondergeldBetrag, Betrag(extra.Betrag), ++index}});
  LoadLabelAdress(*LabelPrintout, ClubDB.Value("AdressIdNr1"), AdressDB, NameLayout());
}

QString TZRRptMldStartgeldClubsForm::LoadExportCSVLabel()
{
  TCSVLine line;
  line.Add(WKDaten->InitCSVLabel("0006")).Add(LoadExportCSVLabelClub()).Label("Startgeld").Label("Bezahlt");
  // Two columns for each extra, the count and then the amount under its name. LoadExportCSVLine
  // writes its cells in this order, also for extras that the club does not have, so the columns do
  // not shift.
  for (const TExtra &extra : ExtrasOf({}))
    line.Label("Anz").Value(extra.Name);
  return line;
}

QString TZRRptMldStartgeldClubsForm::LoadExportCSVLine(int clubNr)
{
  if (!ClubDB.Locate("ClubNr", clubNr))
    return "???";
  const TRechnung rechnung = Rechnung();
  TCSVLine line;
  line.Add(TUrWKDaten::InitCSVLine()).Add(LoadExportCSVClub(clubNr, ClubDB));
  line.Text(CSVBetrag(rechnung.Startgeld)).Text(CSVBetrag(rechnung.Bezahlt));
  for (const TExtra &extra : ExtrasOf(rechnung))
    line.Value(QString::number(extra.Anzahl)).Text(CSVBetrag(extra.Betrag));
  return line;
}

// --- one bill for some runners

void TZRRptMldStartgeldTeilnehmerForm::InitReport()
{
  TZRRptMldMeldungenBaseForm::InitReport();
  UseListen({{2010011, "Startgelder nach Teilnehmern", "", 0, 2010011}});
  // This list is set up without mlMitTeams, so the call drops the Accept filter of the selection.
  UseEinzelAuswahl();
  UseCSVExport();
}

void TZRRptMldStartgeldTeilnehmerForm::DoBeforeLoad()
{
  TZRRptMldMeldungenTeilnehmerForm::DoBeforeLoad();
  FGesamt = {};
}

void TZRRptMldStartgeldTeilnehmerForm::LoadRecord(int idNr)
{
  // NimmtTeil reads the current row, so Locate has to come first. A runner whom it turns down is
  // missing from the list and from the bill.
  if (!TeilnDB.Locate("IdNr", idNr) || !NimmtTeil())
    return;
  FGesamt.AddTeiln(TeilnDB);
  LoadMeldung(0);
}

// The runners were written one by one without sums; the single bill for all of them follows here.
void TZRRptMldStartgeldTeilnehmerForm::DoAfterLoad()
{
  WriteRechnung(ReportWriter, FGesamt);
  WriteLeer();
}

void TZRRptMldStartgeldTeilnehmerForm::LoadLabels()
{
  if (FLeere.IsPrinting())
    FLeere.Load(*LabelPrintout, ListenEtappe());
  else
    TZRRptMldMeldungenTeilnehmerForm::LoadLabels();
}

// Each member of a team has a receipt of his own.
void TZRRptMldStartgeldTeilnehmerForm::LoadLabelPrint(int idNr)
{
  // The base form fills the label first. For a member of a team his own person fields and name
  // then replace what it wrote.
  TZRRptMldMeldungenTeilnehmerForm::LoadLabelPrint(idNr);
  if (TeilnDB.Locate("IdNr", idNr) && !TeilnDB.IsNull("TeamIdNr"))
    ReplaceLabelFelder(PersonFelder(TeilnDB, FormEtappe) + TFelder{{fidName, GetLayoutName(TeilnDB, NameLayout())}});
}

QString TZRRptMldStartgeldTeilnehmerForm::LoadExportCSVLabel()
{
  // These 11 labels have to keep the order of the 11 cells that LoadExportCSVLine writes.
  const MLText labels[] = {"Stnr",
                           "Nachname",
                           "Vorname",
                           "Jg",
                           "G_Sex",
                           "Verein",
                           "Kategorie",
                           "Startgeld",
                           "Bezahlt",
                           "Chipnr",
                           "Leihgebuehr fuer Chips"};
  TCSVLine line;
  line.Add(WKDaten->InitCSVLabel("0007"));
  for (const MLText &label : labels)
    line.Label(label);
  return QString(line).chopped(1); // this header has no delimiter at its end
}

QString TZRRptMldStartgeldTeilnehmerForm::LoadExportCSVLine(int idNr)
{
  // Both ends of the range are the stage of the form, so just this stage is loaded.
  const TZRTeilnExport teiln = LoadTeilnExport(idNr, Quelle(), {FormEtappe, FormEtappe});
  if (!teiln.TeilnOK)
    return "???";
  TRechnung rechnung;
  // The bill holds this one runner and serves for the chip rent in the last cell. It reads the
  // current row, so TeilnDB has to stand on him after LoadTeilnExport.
  rechnung.AddTeiln(TeilnDB);
  TCSVLine line;
  line.Add(TUrWKDaten::InitCSVLine()).Value(teiln.StartNr).Text(teiln.NachName).Text(teiln.Vorname).Value(teiln.Jgg);
  line.Value(VarToSexLetter(TeilnDB.Value("Maennlich"))).Text(GetClubStr(TeilnDB.Value("ClubNr"), ClubDB, true));
  line.Text(teiln.KatLang).Text(teiln.IstStartgeld).Value(teiln.Bezahlt).Value(teiln.ChipNr[FormEtappe]);
  return line.Text(CSVBetrag(rechnung.Miete()));
}
