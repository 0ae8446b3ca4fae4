/*
 * Evaluates a score event once, on construction, and writes the same sorted lists as report, CSV
 * or XML. The constructor opens the tables of the current event, has the places computed into a
 * table in memory and then reads class by class; the three writers only go through the stored
 * lists. Place, names and club are looked up again by entry number while writing. All methods
 * share the table cursors, so each looks up its record before it reads from it.
 */
#pragma once
// The result of a score event by classes, as report, CSV and IOF XML: how a list uses the parts.

#include "eventdb/event/OLLookups.h"
#include "eventdb/event/TeilnHelpers.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/export/TeilnExport.h"
#include "eventdb/tables/DBTable.h"
#include "eventdb/tables/Felder.h"
#include "foundation/exchange/CSVLine.h"
#include "foundation/exchange/IOFXml.h"
#include "foundation/exchange/XMLText.h"
#include "foundation/report/VNReportWriter.h"
#include "foundation/settings/AppCfg.h"
#include "scoring/ScoreAuswertung.h"
#include "scoring/ScoreZeitListe.h"

// WKDaten must be open before an object is made, as the constructor links its tables to it. Later
// changes of the event do not get into the stored results.
class TErgebnisListe
{
public:
  TErgebnisListe()
  {
    for (TTable *table : {&TeilnDB, &RefTeilnDB, &TeamDB, &KatDB, &ClubDB, &AdressDB, &BahnenDB})
      WKDaten->LinkDB(*table);
    // This table belongs to no event folder, so it gets its fields here instead of a link.
    PlatzMemDB.BindList(TZRWKDaten::PlatzMemDef());
    for (TTable *table : {&TeilnDB, &RefTeilnDB, &TeamDB, &KatDB, &ClubDB, &AdressDB, &BahnenDB, &PlatzMemDB})
      OpenDBTable(*table);
    // Needs the opened tables and fills PlatzMemDB, where Platz looks later.
    WKDaten->RechneTagesErgebnisse(KatDB, TeilnDB, Etappe, PlatzMemDB);
    // Walks KatDB while ReadKat runs, so ReadKat must not move that cursor. A class without
    // results is kept with an empty list and still gets its header.
    for (KatDB.First(); !KatDB.Eof(); KatDB.Next())
      if (KatDB.Int("KatNr") != ReserveKatNr)
        Klassen += {KatDB.Int("KatNr"), ReadKat(KatDB.Int("KatNr"))};
  }

  void WriteReport(TVNReportWriter &writer)
  {
    DefineLayout(writer);
    writer.BeginUpdate();
    for (const auto &[katNr, liste] : std::as_const(Klassen)) {
      TRptZeile header = writer.InitHeaderZeile();
      writer.WriteHeaderColumn(header, GetKatLangStr(katNr, KatDB), fidKat);
      writer.WriteHeader(header, katNr);
      for (const TScoreZeit &erg : liste)
        WriteTeiln(writer, erg);
      writer.WriteLeer();
    }
    writer.EndUpdate();
  }

  QString CSV()
  {
    // The labels have to be in the same order as the values below. Each line brings its line break
    // in front, so the text does not end with one.
    QString text = TCSVLine()
                       .Add(WKDaten->InitCSVLabel("0012_V12"))
                       .Add(LoadExportCSVLabelTeilnTag())
                       .Label("Platz")
                       .Label("Score Ergebnis");
    for (const auto &[katNr, liste] : std::as_const(Klassen))
      for (const TScoreZeit &erg : liste)
        text += "\r\n" + TCSVLine()
                             .Add(WKDaten->InitCSVLine())
                             .Add(LoadExportCSVTeilnTag(erg.IdNr, Etappe, Quelle))
                             .Value(Platz(erg.IdNr))
                             .Value(QString::number(erg.Punkte));
    return text;
  }

  QString XML()
  {
    // A global setting, made before the parts are loaded; it keeps this value afterwards.
    AppCfg->XMLListenTyp = "ResultList";
    TXMLText xml;
    xml.Add(WriteXMLPrologIOF3("ResultList", true));
    xml.Add(WKDaten->LoadExportXMLV3WK(Etappe));
    for (const auto &[katNr, liste] : std::as_const(Klassen))
      xml.Element("ClassResult", [&] {
        xml.Add(LoadExportXMLV3KatExt(katNr, Etappe, KatDB));
        // Collected first, because InXMLV3Order needs all entries of the class to arrange them.
        QStringList entries;
        for (const TScoreZeit &erg : liste)
          entries += LoadXMLTeiln(erg);
        for (const QString &entry : InXMLV3Order(entries))
          xml.Add(entry);
      });
    // The root element is closed by hand, as it spans the prolog and all classes.
    xml.Add(XMLEndTag("ResultList"));
    return xml.Text();
  }

private:
  // The ids tie each column in WriteTeiln to its label in DefineLayout.
  enum { fidName = 1, fidVerein = 2, fidKat = 3, fidZeit = 16, fidPlatz = 26, fidErgebnis = 127 };

  // The entries that were read, in the order of their results; a team is listed through its leader.
  TScoreZeitListe ReadKat(int katNr)
  {
    TScoreZeitListe liste;
    // Limits TeilnDB to the class for as long as this method runs; WriteTeiln later searches
    // without it.
    const TFilterScope klasse(TeilnDB, "KatNr=" + QString::number(katNr));
    for (TeilnDB.First(); !TeilnDB.Eof(); TeilnDB.Next())
      if (IsTeamLeaderOrEinzel(TeilnDB, TeamDB) && Auswertung.Evaluate(TeilnDB)) {
        // Auswertung is used for one entry after the other, so its results are stored before the
        // next one is evaluated.
        const TWKZeit &zeit = Auswertung.ErgZeiten.ErgZeit;
        liste.AddObject(TeilnDB.Int("IdNr"), zeit.Wert, zeit.ncKen, Auswertung.Satz.ScoreErgebnis);
      }
    liste.SortList();
    return liste;
  }

  // Without a row of his own the runner has an empty place, not that of the row where the cursor
  // stands.
  QString Platz(int idNr) { return PlatzMemDB.Locate("IdNr", idNr) ? PlatzMemDB.Str("Pl1") : QString(); }

  static void DefineLayout(TVNReportWriter &writer)
  {
    writer.ListTitel = "Ergebnis";
    writer.WriteHeaderLabel("Kategorie (lang)", true, 0, 900, tfLeft, fidKat, TFont{"ARIAL", 12, fsBold});
    // Each column starts where the one before ends: 120 + 700 = 820, 820 + 400 = 1220.
    writer.WriteLabel(1, "Platz", true, 0, 120, tfRight, fidPlatz);
    writer.WriteLabel(1, "Name", true, 120, 700, tfLeft, fidName);
    writer.WriteLabel(1, "Verein", true, 820, 400, tfLeft, fidVerein);
    writer.WriteLabel(1, "Zeit", true, 1220, 200, tfRight, fidZeit);
    writer.WriteLabel(1, "Score Ergebnis", true, 1420, 300, tfRight, fidErgebnis);
    writer.ShowRptLabel(1);
  }

  void WriteTeiln(TVNReportWriter &writer, const TScoreZeit &erg)
  {
    // Names and club below are read from the current record, so this has to come first.
    TeilnDB.Locate("IdNr", erg.IdNr);
    const QString status = TWKZeit(erg.Zeit, erg.ncKen).RptText();
    TRptZeile line = writer.InitRptZeile(1);
    writer.WriteRptColumn(1, line, Platz(erg.IdNr), fidPlatz);
    writer.WriteRptColumn(1, line, GetTeamNamesStr(TeilnDB, RefTeilnDB, 0), fidName);
    writer.WriteRptColumn(1, line, GetClubStr(TeilnDB.Value("ClubNr"), ClubDB, true), fidVerein);
    // The time is shown without the status. With ncKen above 0 the status text stands in the last
    // column instead of the points.
    writer.WriteRptColumn(1, line, TWKZeit(erg.Zeit).RptText(), fidZeit);
    writer.WriteRptColumn(1, line, erg.ncKen > 0 ? status : QString::number(erg.Punkte), fidErgebnis);
    writer.WriteList(1, line, erg.IdNr);
  }

  QString LoadXMLTeiln(const TScoreZeit &erg)
  {
    QString xml = LoadExportXMLV3TeilnTag(erg.IdNr, Etappe, Quelle, BahnenDB);
    // The loaded text has placeholders for what only the list knows. Those for time behind and
    // split times are filled with nothing, so that they do not remain in the output.
    SetXMLPlatzhalter(xml, XMLPosition, Platz(erg.IdNr));
    SetXMLPlatzhalter(xml, XMLTimeBehind, {});
    SetXMLPlatzhalter(xml, XMLScore, XMLTag("Score", QString::number(erg.Punkte)) + "\r\n");
    SetXMLPlatzhalter(xml, XMLSplitTime, {});
    return xml;
  }

  static constexpr int Etappe = 1;
  // Two tables on Teiln, so that team mates can be looked up in one while the other stays on its
  // record.
  TTable TeilnDB{"", "Teiln"}, RefTeilnDB{"", "Teiln"}, TeamDB{"", "Team"}, KatDB{"", "Kat"}, ClubDB{"", "Club"},
      AdressDB{"", "Adress"}, BahnenDB{"", "Bahnen1"}, PlatzMemDB;
  // Members are initialised in the order of their declaration, so this must stay below the tables
  // it is built from.
  const TTeilnQuelle Quelle{TeilnDB, RefTeilnDB, TeamDB, KatDB, ClubDB, AdressDB, SSMMSS, true};
  TScoreAuswertung Auswertung{Etappe};
  QList<std::pair<int, TScoreZeitListe>> Klassen; // by number
};
