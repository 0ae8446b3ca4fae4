#include "chipreading/windows/ChipFragen.h"

#include "chipreading/windows/ChipDialoge.h"
#include "entries/Meldungen.h"
#include "entries/Rueckfragen.h"
#include "entries/WKCursor.h"
#include "eventdb/event/Merkzettel.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "foundation/text/Allgemein.h"
#include "platform/windows/Feedback.h"

namespace {

std::optional<TChipSatz> ReadAuslesung(int idNr, int etappe)
{
  TTable chip = WKDaten->CreateWKTable(Tabelle::Chip[etappe]);
  OpenDBTable(chip);
  TChipSatz satz(TChipSatzCfg(etappe), idNr);
  return satz.ReadFromDB(chip) ? std::optional(satz) : std::nullopt;
}

TGewaehlt MitNamen(int idNr)
{
  TTable teiln = WKDaten->CreateWKTable("Teiln");
  OpenDBTable(teiln);
  return {idNr, teiln.Locate("IdNr", idNr) ? GetLayoutName(teiln, 0) : QString()};
}

// While a question waits or is open, its card may come again or be given away elsewhere, and the number of its reserve
// entry may go to another card.
bool IsStillOpen(const TLesung &lesung, int etappe)
{
  TTable teiln = WKDaten->CreateWKTable("Teiln");
  OpenDBTable(teiln);
  const auto satz = ReadAuslesung(lesung.IdNr, etappe);
  return satz && satz->ChipNr == lesung.ChipNr && teiln.Locate("IdNr", lesung.IdNr) && IsReserveTeiln(teiln);
}

// It is disabled for teams, and makes sense only where everybody punches his start.
bool MitRegistration(int etappe)
{
  const TChipOptions &options = WKDaten->EtappeChipOptions[etappe];
  return !WKDaten->IsTeamWK() && options.PunchStartzeit && options.StartpostenTyp == 0;
}

// Does what the user has chosen, when the entry of the question still has the card.
TLesung Ausfuehren(int etappe, const TLesung &frage, int laeufer,
                   const std::function<void(TZuordnung &, TLesung &)> &step)
{
  TLesung lesung;
  RunDBStep([&] {
    TZuordnung zuordnung(etappe);
    const auto satz = zuordnung.Auslesung(frage.IdNr);
    if (!satz || satz->ChipNr != frage.ChipNr)
      ThrowChanged();
    lesung.Karte = frage.Karte;
    lesung.ChipNr = satz->ChipNr;
    lesung.LeseZeit = satz->LeseZeit.DateTime();
    lesung.Ablage = TLesung::Gespeichert;
    lesung.IsNeu = true;
    step(zuordnung, lesung);
    BeurteileLaeufer(lesung, zuordnung, laeufer);
    zuordnung.Commit();
  });
  return lesung;
}

// Without "gezeigt" he decides by what the dialog here shows.
std::optional<TLesung> Geben(QWidget *owner, int etappe, TLesung frage, const TGewaehlt &laeufer,
                             const QHash<int, TKennung> *gezeigt, bool *istAnderer = nullptr)
{
  const int von = frage.IdNr, an = laeufer.IdNr;
  if (von == an)
    return {};
  const auto neu = ReadAuslesung(von, etappe), bisher = ReadAuslesung(an, etappe);
  frage.ChipNr = neu ? neu->ChipNr : -1;
  auto wahl = TChipKonfliktForm::Lassen;
  if (neu && bisher) {
    const auto dialog = CreateDlg<TChipKonfliktForm>(owner, laeufer.Name, *bisher, *neu, istAnderer != nullptr);
    if (dialog->ShowModal() == mrOk)
      wahl = dialog->Wahl;
    if (wahl == TChipKonfliktForm::Anderer)
      *istAnderer = true;
    if (wahl == TChipKonfliktForm::Lassen || wahl == TChipKonfliktForm::Anderer)
      return {};
  }
  return Ausfuehren(etappe, frage, an, [&](TZuordnung &zuordnung, TLesung &lesung) {
    if (GetLayoutName(zuordnung.Teiln(an), 0) != laeufer.Name)
      ThrowChanged();
    if (gezeigt)
      zuordnung.PruefeGesehen(von, gezeigt->value(von));
    zuordnung.PruefeGesehen(an, gezeigt ? gezeigt->value(an) : bisher ? Kennung(*bisher) : TKennung());
    if (wahl == TChipKonfliktForm::Mischen)
      lesung.Hinweise += GemischtText(zuordnung.Mischen(von, an));
    else if (wahl == TChipKonfliktForm::Tauschen)
      zuordnung.Tauschen(von, an);
    else
      zuordnung.Zuordnen(von, an);
  });
}

std::optional<TLesung> Antworten(QWidget *owner, int etappe, const TLesung &frage, const TGewaehlt &an,
                                 bool *istAnderer = nullptr)
{
  if (IsStillOpen(frage, etappe))
    return Geben(owner, etappe, frage, an, nullptr, istAnderer);
  MeldungDlg(owner, MLTranslate("Chip") + " " + QString::number(frage.ChipNr),
             "Dieser Chip wurde inzwischen an anderer Stelle zugeordnet oder geloescht.\\\\n"
             "Aktualisieren zeigt, was jetzt fuer ihn gilt.");
  return {};
}

} // namespace

TGewaehlt WaehleTeiln(QWidget *owner, int etappe, const MLText &titel, const MLText &hinweis, const QList<int> &zuerst)
{
  const auto dialog = CreateDlg<TChipTeilnWahlForm>(owner, etappe, titel, hinweis, zuerst);
  return dialog->ShowModal() == mrOk ? dialog->Gewaehlt : TGewaehlt();
}

std::optional<TLesung> GibAuslesung(QWidget *owner, int etappe, const QHash<int, TKennung> &gezeigt, int von,
                                    const TGewaehlt &an)
{
  TLesung frage;
  frage.IdNr = von;
  return Geben(owner, etappe, frage, an, &gezeigt);
}

bool FrageObZaehlt(QWidget *owner, int etappe, const TLesung &lesung)
{
  if (!IsStillOpen(lesung, etappe))
    return false;
  const QDateTime beginn =
      TWKZeit(0, SSMMSS, WKDaten->EtappeNullZeit[etappe], true).GetDateTime(WKDaten->EtappeNzDatum[etappe]);
  return FrageNeinDlg(
      owner, MLTranslate("Chip") + " " + QString::number(lesung.ChipNr),
      lesung.Fehler.first() + '\n' +
          MLTranslate("Der Wettkampf beginnt am %1. Zaehlt der Lauf trotzdem? Vielleicht ist er frueher gestartet, "
                      "oder eine Uhr geht falsch."
                      "\\\\nMit Nein bleibt der Chip als Reserve gespeichert. Stimmen Datum oder "
                      "Nullzeit nicht, berichtigen Sie sie: Dann werden die Chips von selbst zugeordnet.")
              .arg(beginn.toString("dd.MM.yyyy HH:mm")));
}

std::optional<TLesung> FrageNachLaeufer(QWidget *owner, int etappe, const TLesung &lesung, bool *istAnderer)
{
  if (!IsStillOpen(lesung, etappe))
    return {};
  TGewaehlt laeufer = MitNamen(lesung.LaeuferIdNr);
  if (laeufer.IdNr < 0) {
    TTable teiln = WKDaten->CreateWKTable("Teiln");
    OpenDBTable(teiln);
    const QList<int> besitzer = GetKartenBesitzer(lesung.ChipNr, etappe, teiln);
    const MLText grund = besitzer.size() > 1 ? "Chipnummer nicht eindeutig" : "Chip nicht gefunden";
    const QString titel = MLTranslate(grund) + ": " + QString::number(lesung.ChipNr);
    QString hinweis = MLTranslate(
        "Seine Stempel sind gespeichert.\\\\nSie koennen sie auch spaeter in \"Chips auswerten\" zuordnen.");
    hinweis += '\n' + MLTranslate("Wer nicht gemeldet ist, wird in \"%1\" angemeldet.")
                          .arg(MLTranslate(MitRegistration(etappe) ? MLText("Chips einlesen - Registration")
                                                                   : MLText("Tagesmeldungen")));
    Beep();
    laeufer = WaehleTeiln(owner, etappe, titel, hinweis, besitzer);
  }
  return laeufer.IdNr > 0 ? Antworten(owner, etappe, lesung, laeufer, istAnderer) : std::nullopt;
}

std::optional<TLesung> FrageNachAnmeldung(QWidget *owner, int etappe, const TLesung &lesung, TAnmeldung &anmeldung)
{
  if (!IsStillOpen(lesung, etappe))
    return {};
  Beep();
  const auto dialog = CreateDlg<TChipAnmeldungForm>(owner, etappe, lesung.ChipNr, anmeldung);
  if (dialog->ShowModal() != mrOk)
    return {};
  if (dialog->Gewaehlt.IdNr > 0)
    return Antworten(owner, etappe, lesung, dialog->Gewaehlt);
  return Ausfuehren(etappe, lesung, lesung.IdNr,
                    [&](TZuordnung &zuordnung, TLesung &) { zuordnung.Anmelden(lesung.IdNr, anmeldung); });
}

// The one that he left with a status, while it is there; else -1.
static int VerlassenesTeam(const TTable &teiln)
{
  const QList<TMerk> merke = GetGemerkt(mkTeam, 0, teiln.Int("IdNr"));
  const int team = merke.size() > 1 && teiln.IsNull("TeamIdNr") ? merke[1].Nr : -1;
  return TWKCursor("Team").Locate("IdNr;KatNr", QVariantList{team, teiln.Value("KatNr")}) ? team : -1;
}

static TTeamFolge FrageNachRueckkehr(QWidget *owner, const TTable &teiln)
{
  const int nr = VerlassenesTeam(teiln);
  TWKCursor team("Team");
  const bool kommtZurueck =
      nr > 0 && FrageDlg(owner, GetLayoutName(teiln, 0),
                         MLTranslate("Gehoert er jetzt wieder zur Mannschaft %1?").arg(GetTeamName(nr, team)));
  return kommtZurueck ? TTeamFolge::WiederMitIhm : TTeamFolge::Keine;
}

TTeamFolge FrageNachTeam(QWidget *owner, const TTable &teiln, int neuerStatus, int etappe)
{
  if (teiln.OldValue(Feld::NCKen[etappe]) == neuerStatus)
    return TTeamFolge::Keine;
  if (neuerStatus == ncOK)
    return FrageNachRueckkehr(owner, teiln);
  if (teiln.IsNull("TeamIdNr"))
    return TTeamFolge::Keine;
  const TWKCursor team("Team", {{"IdNr", "=", teiln.Value("TeamIdNr")}}),
      mitglieder("Teiln", {{"TeamIdNr", "=", teiln.Value("TeamIdNr")}}),
      leader("Teiln", {{"IdNr", "=", team.Value("LeaderIdNr")}});
  const bool hatAufgehoert = !leader.IsEmpty() && leader.Int(Feld::NCKen[etappe]) == neuerStatus; // as was answered
  if (mitglieder.RecordCount() < 2 || hatAufgehoert)
    return TTeamFolge::Keine;
  const int answer = FrageAbbruchDlg(owner, GetLayoutName(teiln, 0), FrageFuersTeam);
  if (answer == mrCancel)
    Abort();
  return answer == mrYes ? TTeamFolge::HoertAuf : TTeamFolge::OhneIhn;
}

void FolgeTeam(TTeamFolge folge, TTable &teiln)
{
  if (folge == TTeamFolge::HoertAuf) // the team has the status of its leader
    return LeadTeam(teiln);
  if (folge == TTeamFolge::Keine)
    return;
  const int idNr = teiln.Int("IdNr");
  if (folge == TTeamFolge::WiederMitIhm) {
    if (const int team = VerlassenesTeam(teiln); team > 0) {
      teiln.Set("TeamIdNr", team);
      Merke(mkTeam, 0, idNr, {{.Nr = team}});
    }
    return;
  }
  const int team = teiln.Int("TeamIdNr");
  teiln.Clear("TeamIdNr");
  Merke(mkTeam, 0, idNr, {{.Nr = 0}, {.Nr = team}});
  LeaveTeam(teiln, team);
}
