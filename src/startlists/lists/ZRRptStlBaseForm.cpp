/*
 * Common base of the start lists of runners and teams: it prints each group with its heading and
 * rows, and fills the labels and the CSV and XML exports. LoadRecord sorts out who has a start,
 * writes the heading and gives the runners to LoadMeldungen, while TeilnZeile adds the class and
 * course fields to a row. These methods read the runner on which TeilnDB stands and move KatDB to
 * his class. Course fields come from FBahnen, a cache that lasts for one build. IsSpecialFormat
 * marks the list of all stages, which leaves out much that belongs to a single stage.
 */
#include "startlists/lists/ZRRptStlBaseForm.h"

#include "courses/Startorte.h"
#include "eventdb/event/TeilnHelpers.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/event/Zeitlimit.h"
#include "eventdb/export/OLExport.h"
#include "foundation/exchange/CSVLine.h"
#include "foundation/exchange/IOFXml.h"
#include "foundation/text/FieldText.h"
#include "reports/list/ScoreBahnCSV.h"

namespace {
constexpr int StartLabelId = 4090900, azText = 2;
}

TZRRptStlBaseForm::TZRRptStlBaseForm(QWidget *owner, TStlArt art)
    : TLaeuferReportForm(owner),
      FArt(art)
{
  IsSpecialFormat = art == slAlleEtappen;
}

void TZRRptStlBaseForm::InitReport()
{
  TLaeuferReportForm::InitReport();
  HelpContext = 4090;
  UseTable(RefBahnenDB, Tabelle::Bahnen);
  UseTable(PosbesDB, Tabelle::PosBes);
  EtappenSpalten = {{fidStartzeit, "E_Stage", true}};
  UseCSVExport();
}

void TZRRptStlBaseForm::UseListe(int reportId, const MLText &caption, int art)
{
  UseListen({{reportId, caption, "", mlMitTeams | art, StartLabelId}});
}

// The order by start times is that of no index.
void TZRRptStlBaseForm::UseOrdnungen(const TSubIndex &ownOrder, bool zeitZuerst)
{
  QList<TSubIndex> orders{
      {"Eingabereihenfolge", ""}, {"Startnr", "StartNr"}, {"Name", "Name"}, ownOrder, {"Chipnr", "ChipNr#"}};
  // The start time goes first, or to index 4, behind the list's own order and before the chip
  // number. LoadRecord compares the chosen entry with FStartzeitItem, so this position has to be
  // kept right when the orders change.
  FStartzeitItem = zeitZuerst ? 0 : 4;
  orders.insert(FStartzeitItem, {"Startzeit", ""});
  SetSubIndexes(orders);
}

// --- a build

void TZRRptStlBaseForm::OpenDatabase()
{
  TLaeuferReportForm::OpenDatabase();
  // Courses may have been edited since the last build, so none of its fields are kept.
  FBahnen.clear();
}

QList<int> TZRRptStlBaseForm::NachStartzeit(const QList<int> &teiln)
{
  struct TStart {
    // The order of these members is the order of the sort, as the defaulted comparison goes
    // through them from first to last. 10:00 with number 12 comes before 10:00 with number 30, and
    // both before 10:05 with number 3.
    int Zeit, StartNr, IdNr;
    auto operator<=>(const TStart &) const = default;
  };
  QList<TStart> starts;
  for (const int idNr : teiln)
    if (TeilnDB.Locate("IdNr", idNr))
      if (const int zeit = TZRWKDaten::CalcTeamStartzeit(TeilnDB, RefTeilnDB, FormEtappe);
          zeit != KeineZeit || IsSpecialFormat)
        starts += {zeit, TeilnDB.Int("StartNr"), idNr};
  std::ranges::sort(starts);
  QList<int> sorted;
  for (const TStart &start : std::as_const(starts))
    sorted += start.IdNr;
  return sorted;
}

void TZRRptStlBaseForm::LoadRecord(int key)
{
  const QList<int> alle = TeilnDerGruppe(), mitStart = NachStartzeit(alle);
  // A group in which nobody is left after NachStartzeit is not printed at all, not even its
  // heading.
  if (mitStart.isEmpty() || GruppenFelder().isEmpty())
    return;
  // The heading counts mitStart, not the rows: with 20 runners of whom 18 have a start it says 18,
  // even where all 20 are listed.
  const TFelder kopf = GruppenKopf(AnzahlText(mitStart.size()));
  const QString text = ReportWriter.RptLabelListe[azText].IsVisible() ? GruppenText() : QString();
  // Comes before the heading is written and counts one more line if a group text follows it.
  CheckPlatz(mitStart.size(), text.isEmpty() ? 0 : 1);
  Kopf().Add(kopf).Write(key);
  if (!text.isEmpty())
    Zeile(azText).Set(fidKatText, text).Write();
  // mitStart is in the order of the start times, alle in that of the group. So the order by start
  // time leaves out whom NachStartzeit dropped even without slNurMitStart. In the other orders
  // that option removes them, and the rest keep their order.
  QList<int> reihe = fld_RptSubIndex->currentIndex() == FStartzeitItem ? mitStart : alle;
  if (Ist(slNurMitStart))
    reihe.removeIf([starter = QSet(mitStart.begin(), mitStart.end())](int idNr) { return !starter.contains(idNr); });
  LoadMeldungen(reihe);
  WriteLeer(2);
}

TFelder TZRRptStlBaseForm::BahnFelderOf(const QVariant &bahnNr, bool mitPunkten)
{
  if (bahnNr.isNull())
    return {};
  // One hash holds both forms of a course: course 12 is kept under 12 with its plain fields and
  // under -12 with those for a score course.
  const int key = mitPunkten ? -bahnNr.toInt() : bahnNr.toInt();
  if (!FBahnen.contains(key))
    FBahnen[key] = mitPunkten ? ScoreBahnFelder(bahnNr, RefBahnenDB, PosbesDB) : BahnFelder(bahnNr, RefBahnenDB);
  return FBahnen[key];
}

QString TZRRptStlBaseForm::PostenText(const QVariant &bahnNr)
{
  // The text stays empty when there is no course or its fields hold no controls.
  for (const TFeldWert &feld : BahnFelderOf(bahnNr, MitPunkten()))
    if (feld.FeldId == fidBahnPosten)
      return feld.Text;
  return {};
}

QVariant TZRRptStlBaseForm::BahnNrOfTeiln()
{
  return IsTeamReport() ? NachBahnen.GruppeOf(Quelle(), FormEtappe) : GetTeilnBahnNr(TeilnDB, KatDB, FormEtappe);
}

TZeile TZRRptStlBaseForm::TeilnZeile(int lfdNr)
{
  TZeile zeile = TLaeuferReportForm::TeilnZeile(lfdNr);
  if (!IsTeamReport() && AdressDB.Locate("IdNr", TeilnDB.Value("AdressIdNr")))
    zeile.Set(fidWohnort, AdressDB.Str("Ort"));
  const bool mitPunkten = MitPunkten() && Ist(slPunkteInZeilen);
  const QVariant bahnNr = BahnNrOfTeiln(); // leaves KatDB on the class
  // For single runners the list of all stages ends here, as the fields below belong to one stage.
  // A team report goes on in both formats, provided that the class is found.
  if ((IsSpecialFormat && !IsTeamReport()) || !KatDB.Locate("KatNr", TeilnDB.Value("KatNr")))
    return zeile;
  zeile.Add(BahnFelderOf(bahnNr, mitPunkten))
      .Set(fidStartPlatz, VarToIntStrZero(KatDB.Value(Feld::StartPlatz[FormEtappe]), false))
      .Set(fidStartbox, GetStartbox(KatDB, BahnenDB, FormEtappe))
      .Set(fidStartblock, TeilnDB.Str(Feld::StBlock[FormEtappe]));
  return mitPunkten ? zeile.Set(fidZeitlimit, ZeitlimitText(KatDB, FormEtappe, ZeitFormat())) : zeile;
}

QString TZRRptStlBaseForm::ErsterStart(const TTable &table) const
{
  // In a chasing start the first start is in JagdStartZ1, not in the column of the stage. With no
  // time the text is empty, so no bare caption is printed.
  const bool isJagdstart = WKDaten->IsJagdstart(table, FormEtappe);
  const QString start = UhrzeitText(ZeitFeld(table, isJagdstart ? "JagdStartZ1" : Feld::StartZ1[FormEtappe]));
  return start.isEmpty() ? start : MLTranslate("Start") + ": " + start;
}

// --- labels

void TZRRptStlBaseForm::DefineLabelFields()
{
  OfferLabelFelder({fidStartPlatz, fidStartbox, fidAdrOrt});
  if (MitPunkten())
    OfferLabelFelder({fidZeitlimit});
  DefineTeilnLabelFields(LabelLayout, IsSpecialFormat);
  WKDaten->DefineBahnLabelFields(LabelLayout);
  DefineClubLabelFields(LabelLayout);
}

// A team starts with the first of its members, not with its leader.
void TZRRptStlBaseForm::LoadLabelPrint(int idNr)
{
  TLaeuferReportForm::LoadLabelPrint(idNr);
  if (!IsSpecialFormat && TeilnDB.Locate("IdNr", idNr))
    ReplaceLabelFelder({{fidStartzeit, Startzeit(FormEtappe).RptText()}});
}

TFelder TZRRptStlBaseForm::EtappenLabelFelder(int etappe, TTable &bahnen)
{
  const QVariant bahnNr = BahnNrOfTeiln();
  // The fields below read the class record, so a runner whose class is not found gets none of
  // them.
  if (!KatDB.Locate("KatNr", TeilnDB.Value("KatNr")))
    return {};
  TFelder felder{{fidStartPlatz, VarToIntStrZero(KatDB.Value(Feld::StartPlatz[etappe]), false)},
                 {fidStartbox, QString::number(GetStartbox(KatDB, bahnen, etappe))}};
  if (MitPunkten())
    felder += {{fidZeitlimit, ZeitlimitText(KatDB, etappe, ZeitFormat())}, {fidBahnPosten, PostenText(bahnNr)}};
  return felder;
}

// --- export

QString TZRRptStlBaseForm::LoadExportCSVLabel()
{
  // The headings branch like LoadExportCSVLine: first the points, then all stages or one. A change
  // in one method needs the same in the other, or headings and values no longer match.
  if (MitPunkten())
    return WKDaten->InitCSVLabel("0009_V12") + LoadExportCSVLabelTeilnTag() + ScoreBahnCSVLabel();
  TCSVLine line;
  line.Add(TLaeuferReportForm::LoadExportCSVLabel());
  return IsSpecialFormat ? line : line.Add(BahnCSVLabel());
}

QString TZRRptStlBaseForm::LoadExportCSVLine(int idNr)
{
  TCSVLine line;
  line.Add(TLaeuferReportForm::LoadExportCSVLine(idNr));
  const QVariant katBahn = NachBahnen.GruppeOf(Quelle(), FormEtappe), bahnNr = BahnNrOfTeiln();
  if (MitPunkten())
    return line.Add(
        ScoreBahnCSV(katBahn, ZeitText(ZeitFeld(KatDB, Feld::ZeitLimit[FormEtappe])), RefBahnenDB, PosbesDB));
  return IsSpecialFormat ? line : line.Add(BahnCSV(bahnNr, RefBahnenDB));
}

void TZRRptStlBaseForm::UseStartXML()
{
  UseXMLExport("StartList", "ClassStart");
  ReportWriter.AllowXML = true;
}

// Version 2.0.3 has the length of the course with each start.
QString TZRRptStlBaseForm::LoadExportXMLLine(int idNr)
{
  QString xml = TLaeuferReportForm::LoadExportXMLLine(idNr);
  // The course length goes in right before the first end tag of Start. For other export types, for
  // the list of all stages and for a text without that tag, where end is -1, the line is returned
  // unchanged.
  const qsizetype end = xml.indexOf(XMLEndTag("Start"));
  if (ReportWriter.ExportTyp != TExportTyp::XML || IsSpecialFormat || end < 0)
    return xml;
  return xml.insert(end, LoadExportXMLBahnLaenge(BahnNrOfTeiln(), BahnenDB) + "\r\n");
}
