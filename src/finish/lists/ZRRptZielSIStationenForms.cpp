#include "finish/lists/ZRRptZielSIStationenForms.h"

#include "chipdrivers/OnlineStempel.h"
#include "eventdb/event/OLLookups.h"
#include "eventdb/event/TeilnHelpers.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "finish/StationsStempel.h"
#include "foundation/controls/VNGridEdits.h"
#include "foundation/text/LocaleFormats.h"

namespace {
const TFormRegistration<TZRRptZielSIStationenForm, TZRRptZielSIStationenStempelForm> Registration;

QString LesezeitText(const QDateTime &zeit)
{
  return zeit.isValid() ? zeit.date().toString(LocaleFormats().ShortDate) + ' ' + LongTimeText(zeit.time()) : QString();
}

QString FunktionText(const TGridRecord &record, TAuswahlDaten &)
{
  return GetStationModeText(record.Int("ModeId"));
}

TAuswahl StationsAuswahl()
{
  TAuswahl auswahl{"SIStation#", "IdNr"};
  auswahl.Columns = {
      {"IdNr", "Eingabereihenfolge", 120, {}, coNone, 1},
      {"CodeNr", "Codenr", 70},
      {"ModeId", "Funktion", 110},
      {"Boardnumber", "Ser.-Nr.", 90},
      {"SILesezeit", "Gelesen um", 130},
      {"BoardVersion", "Hardware", 80},
      {"SoftVersion", "Software", 80},
      {"ProdDate", "Datum", 90, GridDate()},
  };
  auswahl.Texte["ModeId"] = FunktionText;
  auswahl.Texte["SILesezeit"] = [](const TGridRecord &station, TAuswahlDaten &) {
    return LesezeitText(station.Value("SILesezeit").toDateTime());
  };
  auswahl.Texte["BoardVersion"] = [](const TGridRecord &station, TAuswahlDaten &) {
    return "BSF" + station.Str("BoardVersion");
  };
  return auswahl;
}

// Opens the table of entries on the runner of the card; null when it belongs to nobody.
TTable *FindTeiln(const TGridRecord &punch, TAuswahlDaten &daten, const QHash<int, int> &inhaber)
{
  TTable &teiln = daten.Table("Teiln");
  const int idNr = inhaber.value(punch.Int("ChipNr"));
  return idNr > 0 && (teiln.Int("IdNr") == idNr || teiln.Locate("IdNr", idNr)) ? &teiln : nullptr;
}

TAuswahl StempelAuswahl(const QHash<int, int> &inhaber, const std::function<QString(int)> &zeitText)
{
  TAuswahl auswahl{"SIPunch#", "IdNr"};
  constexpr int Computed = coUnbound;
  auswahl.Columns = {
      {"IdNr", "Eingabereihenfolge", 120, {}, coNone, 1},
      {"ChipStempelP", "Codenr", 60},
      {"ModeId", "Funktion", 90},
      {"WKZeit", "Zeit", 75, GridWKZeit()},
      {"ChipNr", "Chip", 75},
      {"Name", "Nachname", 120, {}, Computed},
      {"Vorname", "Vorname", 90, {}, Computed},
      {"Club", "Verein", 140, {}, Computed},
      {"Kat", "Kategorie", 75, {}, Computed},
      {"StartNr", "Startnr", 65, {}, Computed},
      {"Start", "Start", 75, {}, Computed},
      {"Ziel", "Ziel", 75, {}, Computed},
      {"Bahn", "Bahn", 90, {}, Computed},
      {"Team", "Mannschaft", 120, {}, Computed},
      {"Boardnumber", "SI-Station", 80},
  };
  auswahl.Texte["ModeId"] = FunktionText;
  const auto show = [&](const QString &column, std::function<QString(const TTable &, TAuswahlDaten &)> text,
                        const QString &otherwise = {}) {
    auswahl.Texte[column] = [=, &inhaber](const TGridRecord &punch, TAuswahlDaten &daten) {
      const TTable *teiln = FindTeiln(punch, daten, inhaber);
      return teiln ? text(*teiln, daten) : otherwise;
    };
  };
  show(
      "Name", [](const TTable &teiln, auto &) { return teiln.Str("Name"); },
      "--- " + MLTranslate("Chip nicht gefunden"));
  show("Vorname", [](const TTable &teiln, auto &) { return teiln.Str("Vorname"); });
  show("StartNr", [](const TTable &teiln, auto &) { return teiln.Str("StartNr"); });
  for (const auto &[column, feld] : {std::pair("Start", Feld::Start), std::pair("Ziel", Feld::Ziel)})
    show(column, [feld, zeitText](const TTable &teiln, TAuswahlDaten &daten) {
      return zeitText(ZeitFeld(teiln, feld[daten.Etappe]));
    });
  show("Club", [](const TTable &teiln, TAuswahlDaten &daten) {
    return GetClubStr(teiln.Value("ClubNr"), daten.Table("Club"), false);
  });
  show("Kat", [](const TTable &teiln, TAuswahlDaten &daten) {
    return GetKatKurzStr(teiln.Value("KatNr"), daten.Table("Kat"));
  });
  show("Team", [](const TTable &teiln, TAuswahlDaten &daten) { return GetTeilnTeamName(teiln, daten.Table("Team")); });
  show("Bahn", [](const TTable &teiln, TAuswahlDaten &daten) {
    return BahnBez(GetTeilnBahnNr(teiln, daten.Table("Kat"), daten.Etappe), daten);
  });
  auswahl.ZeitSpalte = "WKZeit";
  return auswahl;
}

} // namespace

// --- the stations

void TZRRptZielSIStationenForm::InitReport()
{
  HelpContext = 5090;
  UseListen({{5090002, "SI-Stationen"}});
  UseTable(SIStationDB, Tabelle::SIStation);
  UseTable(SIPunchDB, Tabelle::SIPunch);
  UseAufruferEtappe();
  UseAuswahl(StationsAuswahl());
}

void TZRRptZielSIStationenForm::DoBeforeLoad()
{
  AnzStempel.clear();
  for (SIPunchDB.First(); !SIPunchDB.Eof(); SIPunchDB.Next())
    ++AnzStempel[SIPunchDB.Int("Boardnumber")];
}

void TZRRptZielSIStationenForm::LoadRecord(int idNr)
{
  if (!SIStationDB.Locate("IdNr", idNr))
    return;
  const int boardNr = SIStationDB.Int("Boardnumber");
  Zeile(1)
      .Set(fidAnzahl, AnzStempel.value(boardNr))
      .Set(fidSIStation, boardNr)
      .Set(fidStempelCode, SIStationDB.Str("CodeNr"))
      .Set(fidFunktion, GetStationModeText(SIStationDB.Int("ModeId")))
      .Set(fidLesezeit, LesezeitText(SIStationDB.DateTime("SILesezeit")))
      .Set(fidProdDatum, SIStationDB.DateTime("ProdDate").date().toString(LocaleFormats().ShortDate))
      .Set(fidHardware, "BSF" + QString::number(SIStationDB.Bool("CfgValid") ? SIStationDB.Int("BoardVersion") : 3))
      .Set(fidSoftware, SIStationDB.Str("SoftVersion"))
      .Write(idNr);
}

void TZRRptZielSIStationenForm::DoAfterLoad()
{
  WriteLeer();
  ReportWriter.WriteLog(MLTranslate("Anzahl SI-Stationen") + ":  " + spAuswahl->fld_Anz->text());
  WriteLeer();
}

// --- the punches

void TZRRptZielSIStationenStempelForm::InitReport()
{
  TZielReportForm::InitReport();
  HelpContext = 5090;
  UseListen({{5090001, "SI-Stationen auswerten"}});
  UseTable(SIPunchDB, Tabelle::SIPunch);
  UseAufruferEtappe();
  Inhaber = TeilnNachChip(FormEtappe);
  UseAuswahl(StempelAuswahl(Inhaber, [this](int zeit) { return UhrzeitText(zeit); }));
  tvReportAuswahl->Column("WKZeit")->EditorAs<TVNDXWKZeitEditProperties>()->ShowSIErrText = true;
  ReportMainTable = &SIPunchDB;
}

void TZRRptZielSIStationenStempelForm::DoBeforeLoad()
{
  Inhaber = TeilnNachChip(FormEtappe);
}

void TZRRptZielSIStationenStempelForm::LoadRecord(int idNr)
{
  if (!SIPunchDB.Locate("IdNr", idNr) || !TeilnDB.Locate("IdNr", Inhaber.value(SIPunchDB.Int("ChipNr"))))
    return;
  TWKZeit zeit(ZeitFeld(SIPunchDB, "WKZeit"), ZeitFormat(), WKDaten->GetAktNullzeit(FormEtappe),
               fld_ZeitAbs->WKZeitAbs());
  zeit.ShowSIErrText = true;
  PersonZeile()
      .Add(BahnFelder(GetTeilnBahnNr(TeilnDB, KatDB, FormEtappe), BahnenDB))
      .Set(fidChipNr, SIPunchDB.Int("ChipNr"))
      .Set(fidStempel, zeit.RptText())
      .Set(fidSIStation, SIPunchDB.Int("Boardnumber"))
      .Set(fidStempelCode, SIPunchDB.Int("ChipStempelP"))
      .Set(fidFunktion, GetStationModeText(SIPunchDB.Int("ModeId")))
      .Write(idNr);
}

void TZRRptZielSIStationenStempelForm::DoAfterLoad()
{
  WriteLeer();
  ReportWriter.WriteLog(MLTranslate("Anzahl Stempel") + ":  " + spAuswahl->fld_Anz->text());
  WriteLeer();
}
