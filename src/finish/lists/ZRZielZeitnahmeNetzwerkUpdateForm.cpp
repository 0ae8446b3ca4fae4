/*
 * Copies picked records of an emergency finish log into the log of the stage and writes one report
 * line for each. FillAuswahl turns the chosen log file into the list that the operator sees, and
 * NeuLaden marks the recent records in it. Nachlesen then receives the picked IdNr values, hands
 * each record it finds to ZielLog and counts it as inserted or found. ZielLog is created in
 * DoAfterVisible and is needed by both the list and the run.
 */
#include "finish/lists/ZRZielZeitnahmeNetzwerkUpdateForm.h"

#include "eventdb/event/OLLookups.h"
#include "eventdb/event/TeilnHelpers.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "foundation/controls/VNGridEdits.h"
#include "foundation/text/FieldText.h"

static const TFormRegistration<TZRZielZeitnahmeNetzwerkUpdateForm> Registration;

static QString TypText(int zTyp)
{
  // Only opStart gives the start text; any other type is shown as a finish.
  return MLTranslate(zTyp == opStart ? "Start" : "Ziel");
}

// The callbacks read FormEtappe when they run, not when the form is built, so they work with the
// stage that is set at that moment.
TZRZielZeitnahmeNetzwerkUpdateForm::TZRZielZeitnahmeNetzwerkUpdateForm(QWidget *owner)
    : TNachlesen(owner),
      Log(this, {.Notfall = [this](TTable &log) { WKDaten->CheckNotfallFinishLogDB(FormEtappe, log); },
                 .Eigene = [this](TTable &log) { log.Bind(WKDaten->aktWKVerz, Tabelle::FinishLog[FormEtappe]); },
                 .Feld = "ZTyp",
                 .OnChanged = [this] { NeuLaden(); },
                 .OffersEigene = false})
{
}

void TZRZielZeitnahmeNetzwerkUpdateForm::InitReport()
{
  TNachlesen::InitReport();
  UseEtappenLog();
  UseListen({{5270001, "Zeitnahme - Netzwerk-Update"}});
  HelpContext = 5270;
}

TNachleseTexte TZRZielZeitnahmeNetzwerkUpdateForm::Texte() const
{
  return {"Falls noetig, waehlen Sie die gewuenschten Zeiten aus der Notfall-Log-Datei.\\\\nKlicken Sie dann auf "
          "Start!",
          "Log-Datei einlesen Beginn",
          "Log-Datei einlesen Ende",
          "Log-Datei einlesen wurde abgebrochen",
          "Log-Datei wurde eingelesen",
          "Log-Datei wird eingelesen...",
          "Keine Zeiten aus der Log-Datei ausgewaehlt"};
}

// ZielLog is created before the log file is chosen, because FillAuswahl leaves the list empty as
// long as it has no value.
void TZRZielZeitnahmeNetzwerkUpdateForm::DoAfterVisible()
{
  ZielLog.emplace(FormEtappe);
  Log.Use(TLogDateiWahl::laNotfall);
}

// --- the records to pick from

TAuswahl TZRZielZeitnahmeNetzwerkUpdateForm::Datensaetze()
{
  using enum TFieldType;
  TAuswahl auswahl;
  // The selected keys are numbers of the emergency log; Nachlesen looks them up there by the same
  // field.
  auswahl.Key = "IdNr";
  auswahl.MemDef = {"FinishLog",
                    {{"IdNr", Int32},
                     {"Zeit", Int32},
                     {"ZTyp", Text},
                     {"StartNr", Int32},
                     {"CodeNr", Int32},
                     {"Stempel", Int32},
                     {"ChipNr", Int32},
                     {"Name", Text},
                     {"Vorname", Text},
                     {"Start", Int32},
                     {"Ziel", Int32},
                     {"Fehler", Text},
                     {"ClubNr", Int32},
                     {"OrtAbk", Text},
                     {"KatNr", Int32},
                     {"KatKurz", Text},
                     {"Team", Text},
                     {"IstNeu", Boolean}},
                    {{"", "IdNr", true}}};
  // IstNeu is missing here on purpose of the selection alone: NeuLaden reads it from the record,
  // and the operator does not see it.
  auswahl.Columns = {{"IdNr", "Eingabereihenfolge", 120, {}, coNone, 1},
                     {"Zeit", "Zeit", 75, GridWKZeit()},
                     {"ZTyp", "Typ", 50},
                     {"StartNr", "Startnr", 60},
                     {"CodeNr", "Codenr", 55},
                     {"Stempel", "Stempel", 75, GridWKZeit()},
                     {"ChipNr", "Chipnr", 70},
                     {"Name", "Nachname", 110},
                     {"Vorname", "Vorname", 90},
                     {"Start", "Start", 75, GridWKZeit()},
                     {"Ziel", "Ziel", 75, GridWKZeit()},
                     {"Fehler", "Fehlertext", 170},
                     {"ClubNr", "Clubnr", 60},
                     {"OrtAbk", "Verein", 140},
                     {"KatNr", "Katnr", 55},
                     {"KatKurz", "Kategorie", 75},
                     {"Team", "Mannschaft", 110}};
  auswahl.NameCols = {{"Name", "Vorname"}};
  auswahl.NoDataText = "Keine Zeiten aufgezeichnet";
  auswahl.Fill = [this](TTable &list, TAuswahlDaten &daten) { FillAuswahl(list, daten); };
  return auswahl;
}

void TZRZielZeitnahmeNetzwerkUpdateForm::FillAuswahl(TTable &list, TAuswahlDaten &daten)
{
  if (!ZielLog)
    return;
  TTable log, &teiln = daten.Table("Teiln");
  Log.Bind(log);
  for (OpenDBTable(log); !log.Eof(); log.Next()) {
    list.Append();
    // These fields have the same name in the log and in the list, so the values are copied
    // unchanged; the times and texts below are converted first.
    for (const char *field : {"IdNr", "StartNr", "CodeNr", "ChipNr"})
      list.Set(field, log.Value(field));
    list.Set("Zeit", ZielLog->ZeitAus(log));
    list.Set("ZTyp", TypText(log.Int("ZTyp")));
    list.Set("Stempel", ZielLog->Stempelzeit(log.Value("ChipStempelTag"), log.Value("ChipStempel")));
    list.Set("Fehler", TOLWKDaten::GetZeitnahmeFehlerText(log.Int("FCode")));
    // Compared by day, with the day itself included: if the date of the stage is the 12th, a
    // record read on the 12th or 13th is new and one read on the 11th is not.
    list.Set("IstNeu", log.Date("ChipLesezeit") >= WKDaten->EtappeNzDatum[FormEtappe]);
    // A record without a matching runner still gets a row, but its name, class, club and team stay
    // unset. The operator can pick it all the same.
    if (ZielLog->LocateTeiln(log, teiln)) {
      for (const char *field : {"Name", "Vorname", "ClubNr", "KatNr"})
        list.Set(field, teiln.Value(field));
      list.Set("Start", teiln.Value(Feld::Start[FormEtappe]));
      list.Set("Ziel", teiln.Value(Feld::Ziel[FormEtappe]));
      list.Set("KatKurz", GetKatKurzStr(teiln.Value("KatNr"), daten.Table("Kat")));
      list.Set("OrtAbk", GetClubStr(teiln.Value("ClubNr"), daten.Table("Club"), false));
      list.Set("Team", GetTeilnTeamName(teiln, daten.Table("Team")));
    }
    list.Post();
  }
}

// The emergency log serves all events, so those of this one are picked.
void TZRZielZeitnahmeNetzwerkUpdateForm::NeuLaden()
{
  spAuswahl->Refresh();
  spAuswahl->SelectWhere([](const TGridRecord &record) { return record.Bool("IstNeu"); });
}

// --- a run

void TZRZielZeitnahmeNetzwerkUpdateForm::Nachlesen(QList<int> nummern)
{
  // Summen reports these counters, so they start at 0 for each run and do not add up over several
  // runs.
  AnzInserts = AnzGef = 0;
  TTable log;
  Log.Bind(log);
  OpenDBTable(log);
  for (int done = 0; const int idNr : nummern) {
    // A number that is no longer in the log is passed over and counts neither as inserted nor as
    // found, but the progress still moves on.
    if (log.Locate("IdNr", idNr)) {
      const TZeitFolge folge = ZielLog->Uebernehmen(log);
      // With five records taken over, three of them new, AnzInserts ends at 3 and AnzGef at 2.
      ++(folge.IsNeu ? AnzInserts : AnzGef);
      // The line shows the record as it stands in the log of ZielLog, found by the number that
      // Uebernehmen returned and not by the picked idNr. ZielLog->Log() is another table than the
      // one bound from the member Log.
      if (TTable &finishLog = ZielLog->Log(); finishLog.Locate("IdNr", folge.IdNr))
        WriteLogZeile(finishLog, folge.IsNeu);
    }
    ShowFortschritt(++done);
  }
}

void TZRZielZeitnahmeNetzwerkUpdateForm::WriteLogZeile(const TTable &record, bool isNeu)
{
  TeilnDB.Refresh();
  // LocateTeiln has to run before PersonZeile, which reads the entry on which TeilnDB stands.
  // Without a runner an empty line is used, and only the fields of the log record set below are
  // filled.
  TZeile zeile = ZielLog->LocateTeiln(record, TeilnDB) ? PersonZeile() : Zeile(1);
  zeile.Set(fidLesezeit, record.DateTime("ChipLesezeit").toString("yyyy-MM-dd HH:mm:ss"))
      .Set(fidTyp, TypText(record.Int("ZTyp")))
      .Set(fidText, TOLWKDaten::GetZeitnahmeFehlerText(record.Int("FCode")))
      .Set(fidStartNr, record.Str("StartNr"))
      .Set(fidChipNr, VarToIntStrZero(record.Value("ChipNr"), false))
      .Set(fidCodeNr, record.Str("CodeNr"))
      .Set(fidZeit, UhrzeitText(ZeitFeld(record, "Zeit")))
      .Set(fidStempel, UhrzeitText(ZielLog->Stempelzeit(record.Value("ChipStempelTag"), record.Value("ChipStempel"))))
      .Set(fidKommentar, isNeu ? MLTranslate("Eingefuegt") : "+++ " + MLTranslate("Gefunden"))
      .WriteOnline();
}
