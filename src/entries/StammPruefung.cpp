#include "entries/StammPruefung.h"

#include "entries/Meldungen.h"
#include "entries/WKCursor.h"
#include "eventdb/event/OLLookups.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "foundation/text/Allgemein.h"
#include "platform/windows/Abort.h"

using enum TVNMsgDlgTyp;

namespace {

// Does an entry have the stored number of the class or club?
bool IsVerwendet(const TUrWKDaten &daten, const TTable &table, const QString &field)
{
  return TWKCursor(daten, "Teiln").Locate(field, table.OldValue(field));
}

bool IsUmnummeriert(const TTable &table, const QString &field)
{
  return table.State() == TTableState::Edit && table.Value(field) != table.OldValue(field);
}

// The program itself gives these a meaning in events.
void PruefeReserviert(const TUrWKDaten &daten, const TTable &table, const MLText &text, IRueckfragen &user)
{
  const QString field = table.FieldDef(0).Name;
  if ((table.State() == TTableState::Insert || IsUmnummeriert(table, field)) &&
      IsReserviert(daten, field, table.Int(field)))
    user.MarkFeld(field, text);
}

bool WarVakant(const TTable &club)
{
  return VarToInt(club.OldValue("ClubNr")) == VakantClubNr;
}

} // namespace

bool IsReserviert(const TUrWKDaten &daten, const QString &field, int nr)
{
  return &daten == WKDaten.get() && (field == "KatNr" ? nr == ReserveKatNr : nr == VakantClubNr || nr == BckChipClubNr);
}

void MarkLeereFelder(const TTable &table, const QStringList &fields, IRueckfragen &user)
{
  for (const QString &field : fields)
    if (table.IsNull(field))
      user.MarkFeld(field, "Eingabe fehlt");
}

void PruefeKat(const TUrWKDaten &daten, TTable &kat, IRueckfragen &user)
{
  MarkLeereFelder(kat, {"KatNr", "KatKurz", "KatLang", "Startgeld"}, user);
  user.StopWennMarkiert();
  if (!IsFieldValueUnique(kat, "KatNr"))
    user.MarkFeld("KatNr", "Kategoriennummer schon vorhanden");
  PruefeReserviert(daten, kat, "Kategoriennummer unzulaessig", user);
  if (!IsFieldValueUnique(kat, "KatKurz"))
    user.MarkFeld("KatKurz", "Kurzbezeichnung schon vorhanden");
  user.StopWennMarkiert();
  PruefeUmnummerieren(daten, kat, user);
  if (kat.Float("Startgeld") == 0 && !user.Frage(mdtFrage, "Kategorien", "Diese Kategorie zahlt kein Startgeld?"))
    user.StopBeiFeld("Startgeld");
}

void FrageWertung(const TTable &kat, IRueckfragen &user)
{
  if (!kat.Bool("KatDoResult") &&
      !user.Frage(mdtFrageIstOK, "Kategorien", "Diese Kategorie wird nicht nach Zeiten klassiert."))
    user.StopBeiFeld("KatDoResult");
}

void PruefeClub(const TUrWKDaten &daten, TTable &club, IRueckfragen &user)
{
  MarkLeereFelder(club, {"ClubNr", "Ort"}, user);
  user.StopWennMarkiert();
  if (!IsFieldValueUnique(club, "ClubNr"))
    user.MarkFeld("ClubNr", "Club-Nr. schon vorhanden");
  PruefeReserviert(daten, club, "Club-Nr. unzulaessig", user);
  if (!IsClubFieldUnique(club, club.Str("Ort"), club.Str("Abk")))
    user.MarkFeld("Ort", "Verein schon vorhanden");
  user.StopWennMarkiert();
  if (IsUmnummeriert(club, "ClubNr") && WarVakant(club))
    user.MarkFeld("ClubNr", "Die Nummer des Vakant-Vereins darf nicht veraendert werden.");
  user.StopWennMarkiert();
  PruefeUmnummerieren(daten, club, user);
}

void FrageVakantName(const TTable &club, IRueckfragen &user)
{
  if (WarVakant(club) && club.Str("Ort") != MLTranslate("Vakant") &&
      !user.Frage(mdtFrage, "Vakant-Verein", "Wollen Sie wirklich den Namen des Vakant-Vereins aendern?"))
    Abort();
}

void PruefeUmnummerieren(const TUrWKDaten &daten, const TTable &table, IRueckfragen &user)
{
  const QString field = table.FieldDef(0).Name;
  if (IsUmnummeriert(table, field) && IsVerwendet(daten, table, field))
    user.MarkFeld(field, field == "KatNr" ? "Kategorie wird noch verwendet" : "Verein wird noch verwendet");
  user.StopWennMarkiert();
}

void PruefeKatLoeschen(const TUrWKDaten &daten, const TTable &kat, IRueckfragen &user)
{
  if (IsVerwendet(daten, kat, "KatNr"))
    user.StopMitFehler("Kategorie wird noch verwendet");
}

void PruefeClubLoeschen(const TUrWKDaten &daten, const TTable &club, IRueckfragen &user)
{
  if (IsVerwendet(daten, club, "ClubNr"))
    user.StopMitFehler("Verein wird noch verwendet");
}

void PruefeTeilnLoeschen(const TTable &teiln, IRueckfragen &user)
{
  if (!teiln.IsNull("StartNr") && IsZusatzChip(teiln))
    user.StopMitFehler("Das ist ein Zusatz-Chip.\\\\nDieser Teilnehmer darf nicht geloescht werden.");
  if (HatZusatzChip(teiln.Value("StartNr")))
    user.StopMitFehler("Dieser Teilnehmer hat einen Zusatz-Chip.\\\\nEr darf nicht geloescht werden.");
  if (HatChipSatz(teiln.Int("IdNr")) && !FrageStempelLoeschen(user))
    Abort();
}

bool FrageStempelLoeschen(IRueckfragen &user)
{
  return user.Frage(mdtFrageNein, "",
                    "Dieser Teilnehmer hatte den Chip bereits ausgelesen.\\\\n"
                    "Die zugehoerigen Stempeldaten werden jetzt geloescht.");
}
