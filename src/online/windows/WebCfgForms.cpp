/*
 * Gives each service its access controls and its search on top of TWebCfgForm. With Eventor, ORIS
 * and SportIdent Center the user picks one of the events of a period; with the key forms the key
 * itself leads to the event. Eventor and ORIS also let him pick his club, which limits the search.
 * These three call StoreZugang before they ask for events, so the access can be kept even if the
 * dialog is cancelled later. Eventor and ORIS put account or club into AppCfg as well.
 */
#include "online/windows/WebCfgForms.h"

#include "eventdb/export/OLExport.h"
#include "foundation/controls/VNPasswordEdit.h"
#include "foundation/text/Allgemein.h"
#include "foundation/text/FieldText.h"
#include "online/WebAntwort.h"
#include "online/windows/WebAnzeige.h"
#include "platform/windows/Feedback.h"

static const TFormRegistration<TOLEventorCfgForm, TOLOrisCfgForm, TOLSICenterCfgForm, TOLolEventsCfgForm,
                               TOLOresultsCfgForm>
    Registration;

namespace {

// Nat is filled for Eventor and Kurz for ORIS; the other one stays empty.
struct TVerein {
  int Nr;
  QString Name, Nat, Kurz;
};

// The one that the user chooses; none when he cancels.
std::optional<TVerein> WaehleVerein(QWidget *form, int helpContext, const QList<TVerein> &vereine,
                                    const TGridColumnDef &nummer, const TGridColumnDef &letzte)
{
  TWebAuswahl auswahl{.Name = "ClubListe",
                      .Titel = "Waehlen Sie Ihren Verein aus!",
                      .OhneZeilen = "Kein Verein gefunden",
                      .HelpContext = helpContext,
                      .Spalten = {nummer, {"Ort", "Verein", 300, {}, coNone, 1}, letzte}};
  // The name of the last column decides what it shows: "Nat" gives the nation, any other name the
  // abbreviation. The rows keep the order of vereine, so Gewaehlt can be used as its index.
  for (const TVerein &verein : vereine)
    auswahl.Zeilen += QVariantList{verein.Nr, verein.Name, letzte.Name == "Nat" ? verein.Nat : verein.Kurz};
  const auto dialog = CreateDlg<TWebAuswahlForm>(form, auswahl);
  if (dialog->ShowModal() != mrOk)
    return {};
  return vereine[dialog->Gewaehlt()];
}

TVNTextEdit *NurLesen(TVNTextEdit *feld, int breite)
{
  feld->setReadOnly(true);
  feld->setMinimumWidth(breite);
  return feld;
}

} // namespace

// --- Eventor

void TOLEventorCfgForm::BuildZugang(TBuild &page)
{
  TBuild server = page.Panel("gb_EventorInstall", "Eventor-Installation auswaehlen");
  server.Add(VN(fld_EvInstallId), "Eventor-Installation");
  // The position in the list is used as the installation number, both in setCurrentIndex and in
  // LeseZugang. The order here must therefore follow the values of these constants.
  for (const int nr : {eviIOF, eviSWE, eviAUS})
    fld_EvInstallId->addItem(GetInstallationName(nr));
  server.Beside(VN(fld_UseTestEventor), "Mit TestEventor arbeiten");

  TBuild konto = page.Panel("gb_EventorCfg", "Eventor Zugangsdaten");
  konto.Add(VN(fld_Username), "Benutzername");
  konto.Beside(VN(fld_Password), "Passwort");
  NurLesen(konto.Add(VN(fld_EvOrganisationId), "Eventor Organisations-Id des Vereins"), 70);
  konto.Beside<TVNButton>("btn_EvClub", "Suchen", "Verein in Eventor suchen", [this] { btn_EvClubClick(); });
  NurLesen(konto.Beside(VN(fld_EvClub), "Verein"), 220);
  BuildZeitraum(page);

  fld_EvInstallId->setCurrentIndex(WK.Installation);
  fld_UseTestEventor->setChecked(WK.IstTest);
  ShowClub();
  fld_Username->setText(AppCfg->EvUsername[WK.Installation]);
  fld_Password->setText(AppCfg->EvPassword[WK.Installation]);
  // Connected only after the controls have their first values. Otherwise filling them would run
  // the handlers while the form is still being built.
  Connect(fld_EvInstallId, &TVNCombobox::Changed, this, &TOLEventorCfgForm::fld_EvInstallIdChange);
  Connect(fld_UseTestEventor, &TVNCheckbox::Changed, this, [this] { ServerGeaendert(); });
}

void TOLEventorCfgForm::ShowClub()
{
  fld_EvOrganisationId->setText(VarToIntStrZero(WK.ClubId, false));
  fld_EvClub->setText(WK.Club);
}

// Its clubs have other numbers, too.
void TOLEventorCfgForm::fld_EvInstallIdChange()
{
  // WK.Installation is still the former one here, so its club is put aside under the right number.
  // ServerGeaendert then reads the new number, and only after that can its club be looked up.
  // Going from 0 to 1 and back to 0 thus restores the club of 0; an installation not visited
  // before starts with club -1.
  FVereine[WK.Installation] = {WK.ClubId, WK.Club};
  ServerGeaendert();
  std::tie(WK.ClubId, WK.Club) = FVereine.value(WK.Installation, {-1, QString()});
  ShowClub();
  fld_Username->setText(AppCfg->EvUsername[WK.Installation]);
  fld_Password->setText(AppCfg->EvPassword[WK.Installation]);
}

void TOLEventorCfgForm::LeseZugang()
{
  // With nothing selected the index is -1; it is raised to 0, because the number is an index into
  // the accounts in AppCfg.
  WK.Installation = qMax(0, fld_EvInstallId->currentIndex());
  WK.IstTest = fld_UseTestEventor->isChecked();
}

void TOLEventorCfgForm::CheckZugang()
{
  for (QWidget *feld : std::initializer_list<QWidget *>{fld_EvOrganisationId, fld_Username, fld_Password})
    CheckFeldEingabe(feld);
}

// The account is kept for each installation separately and written at once. The user name loses
// blanks at its ends, the password is kept exactly as typed.
void TOLEventorCfgForm::StoreKonto()
{
  AppCfg->LAstEvInstallId = TEventorInstall(WK.Installation);
  AppCfg->EvUsername[WK.Installation] = fld_Username->text().trimmed();
  AppCfg->EvPassword[WK.Installation] = fld_Password->text();
  AppCfg->LAstEvOrganisationId = WK.ClubId;
  AppCfg->LastEvClub = WK.Club;
  AppCfg->WriteAppCfgEventor();
}

// Name and password do not go into WK, so StoreKonto puts them into AppCfg before the request is
// made. Suche ignores the text returned and calls this for the request alone; btn_EvClubClick
// reads the user's own clubs from it.
QString TOLEventorCfgForm::CheckKonto()
{
  StoreKonto();
  StoreZugang();
  return Abfrage().Get(TAufruf::Konto);
}

void TOLEventorCfgForm::Suche()
{
  CheckKonto();
  TWebWerte werte = Zeitraum("fromDate", "toDate");
  werte.emplaceBack("organisationIds", QString::number(WK.ClubId));
  QList<TWebWK> liste = LadeWettkaempfe(werte);
  QList<QDateTime> beginn; // in UTC, which has no summer time
  // Nullzeit counts hundredths of a second: 10:00 is 3600000, times 10 gives 36000000 ms. The
  // entries match those of liste by index. An event without a date gives an invalid time, which is
  // shown and taken over unshifted.
  for (const TWebWK &wk : liste)
    beginn += QDateTime(wk.NzDatum.date(), QTime::fromMSecsSinceStartOfDay(wk.Nullzeit * 10), Qt::UTC);

  // The dialog writes date and start time itself under the names WKNzDatum and WKNullzeit. The
  // column for the time must exist with that name, but its value can stay empty here.
  const auto dialog = CreateDlg<TOLEventorWKAssignForm>(
      this,
      WKAuswahl(liste, {{{"WKNullzeit", "Nullzeit", 80}, [](const TWebWK &) { return QVariant(); }},
                        {{"EvWKTyp", "Typ", 120}, [](const TWebWK &wk) { return QVariant(wk.Typ); }}}),
      beginn);
  if (dialog->ShowModal() != mrOk)
    return;
  TWebWK wk = liste[dialog->Gewaehlt()];
  // Shifted only after the dialog has closed, as the user may have changed the difference in it.
  // With 2 hours, 22:30 becomes 00:30: NzDatum moves to the next day, at midnight, and Nullzeit is
  // 1800000 ms / 10 = 180000.
  if (const QDateTime zeit = beginn[dialog->Gewaehlt()]; zeit.isValid()) {
    const QDateTime verschoben = TOLEventorWKAssignForm::Verschoben(zeit);
    wk.NzDatum = QDateTime(verschoben.date(), QTime(0, 0));
    wk.Nullzeit = verschoben.time().msecsSinceStartOfDay() / 10;
  }
  Zeige(wk);
}

// Those in which the user has a role, also when the list of all clubs lacks one.
void TOLEventorCfgForm::btn_EvClubClick()
{
  ClearFehler();
  CheckFeldEingabe(fld_Username);
  CheckFeldEingabe(fld_Password);
  AbortOnFehler();
  LeseZugang();
  const TWaitCursor wartend;
  // The account comes first: it is stored and queried before the list of clubs is fetched.
  const QString konto = CheckKonto(), clubs = Abfrage().Get(TAufruf::Vereine);
  QSet<int> eigene = LiesAntwort(this, [&] { return ReadEigeneVereine(konto); });
  QList<TVerein> vereine;
  // remove is true only for a club of the user and takes it out of the set, so a number listed
  // twice is added once. What remains has no name in the list. With own clubs 5 and 9 and a list
  // that has only 5, the 9 is left over and is offered as "Verband", translated, with _9.
  for (const TOLClubExport &club : LiesAntwort(this, [&] { return ReadVereine(clubs); }))
    if (const int nr = TextToInt(club.ClubNr); eigene.remove(nr))
      vereine += {nr, club.Ort, club.Nat, {}};
  QList<int> namenlose(eigene.begin(), eigene.end());
  // A QSet has no fixed order; sorting keeps the rows the same from one call to the next.
  std::ranges::sort(namenlose);
  for (const int nr : namenlose)
    vereine += {nr, MLTranslate("Verband") + "_" + QString::number(nr), {}, {}};

  const auto verein = WaehleVerein(this, HelpContext, vereine, {"ClubNr", "Clubnr", 80}, {"Nat", "", 60});
  if (!verein)
    return;
  WK.ClubId = verein->Nr;
  WK.Club = verein->Name;
  ShowClub();
  // The club is stored at once, as default in AppCfg and, where StoreZugang allows it, with the
  // event. A later cancel does not take it back.
  StoreKonto();
  StoreZugang();
}

void TOLEventorCfgForm::DoOK()
{
  // Stores also what was typed after the last search, which would otherwise not reach AppCfg.
  StoreKonto();
  TWebCfgForm::DoOK();
}

// --- ORIS

void TOLOrisCfgForm::BuildZugang(TBuild &page)
{
  TBuild club = page.Panel("gb_OrisCfg", "ORIS Zugangsdaten");
  NurLesen(club.Add(VN(fld_OrisOrganisationId), "ORIS Club-Id des Vereins"), 70);
  club.Beside<TVNButton>("btn_OrisClub", "Suchen", "Verein in ORIS suchen", [this] { btn_OrisClubClick(); });
  NurLesen(club.Beside(VN(fld_OrisClub), "Verein"), 220);
  NurLesen(club.Beside(VN(fld_OrisClubShort)), 60);
  // BuildZeitraum returns its group, so the checkbox lands in the search panel. It must be called
  // here, as the base fills the dates only if they exist.
  BuildZeitraum(page).Add(VN(fld_ShowAll), "Alle anzeigen", "Alle Wettkaempfe von allen Vereinen anzeigen");
  ShowClub();
}

void TOLOrisCfgForm::ShowClub()
{
  fld_OrisOrganisationId->setText(VarToIntStrZero(WK.ClubId, false));
  fld_OrisClub->setText(WK.Club);
  fld_OrisClubShort->setText(WK.ClubKurz);
}

// Stored twice: with the event for this dialog, and in AppCfg as the club last used.
void TOLOrisCfgForm::StoreClub()
{
  StoreZugang();
  AppCfg->LAstOrisOrganisationId = WK.ClubId;
  AppCfg->LastOrisClub = WK.Club;
  AppCfg->LastOrisClubShort = WK.ClubKurz;
  AppCfg->WriteAppCfgOris();
}

void TOLOrisCfgForm::CheckZugang()
{
  // A club is needed only if the search is limited to it. Suche tests the same checkbox before it
  // adds the club to the query.
  if (!fld_ShowAll->isChecked())
    CheckFeldEingabe(fld_OrisOrganisationId);
}

void TOLOrisCfgForm::Suche()
{
  StoreClub();
  TWebWerte werte = Zeitraum("datefrom", "dateto");
  if (!fld_ShowAll->isChecked())
    werte.emplaceBack("club", QString::number(WK.ClubId));
  WaehleWettkampf(LadeWettkaempfe(werte),
                  {{{"OrisWKTyp", "ol_Discipline", 120}, [](const TWebWK &wk) { return QVariant(wk.Typ); }},
                   {{"SportId", "ol_Sport", 80}, [](const TWebWK &wk) { return QVariant(wk.Sport); }}});
}

// Foreign clubs have a number in place of an abbreviation.
void TOLOrisCfgForm::btn_OrisClubClick()
{
  ClearFehler();
  const TWaitCursor wartend;
  const QString datei = Abfrage().Get(TAufruf::ArchivVereine);
  QList<TVerein> vereine;
  for (const TOLClubExport &club : LiesAntwort(this, [&] { return ReadVereine(datei); }))
    if (const int nr = TextToInt(club.ClubNr); nr >= 0 && StartsWithLetter(club.Region))
      vereine += {nr, club.Ort, {}, club.Region};
  // The last column must not be called "Nat", or WaehleVerein would show the empty nation instead
  // of the abbreviation.
  const auto verein = WaehleVerein(this, HelpContext, vereine, {"ClubNr", "ORIS Id", 80},
                                   {"Abk", "oris_ClubShort", 80, {}, coNotOffered});
  if (!verein)
    return;
  WK.ClubId = verein->Nr;
  WK.Club = verein->Name;
  WK.ClubKurz = verein->Kurz;
  ShowClub();
  StoreClub();
}

// --- SportIdent Center

void TOLSICenterCfgForm::BuildZugang(TBuild &page)
{
  TBuild token = page.Panel("gb_Token", "Token");
  token.Add(VN(fld_SICWKToken))->SetMaxLength(96);
  token.Add(VN(fld_UseStaging), "Auf Staging (Test-Portal) arbeiten");
  BuildZeitraum(page);
  fld_SICWKToken->setText(WK.Key);
  fld_UseStaging->setChecked(WK.IstTest);
  Connect(fld_UseStaging, &TVNCheckbox::Changed, this, [this] { ServerGeaendert(); });
}

void TOLSICenterCfgForm::LeseZugang()
{
  // Blanks around the token are dropped, as they easily come along when it is pasted.
  WK.Key = fld_SICWKToken->text().trimmed();
  WK.IstTest = fld_UseStaging->isChecked();
}

void TOLSICenterCfgForm::Suche()
{
  StoreZugang();
  TWebWerte werte = Zeitraum("dateFrom", "dateTo");
  werte.emplaceBack("projection", "detail");
  WaehleWettkampf(LadeWettkaempfe(werte),
                  {{{"Location", "event_Location", 130}, [](const TWebWK &wk) { return QVariant(wk.Ort); }},
                   {{"WKTyp", "Typ", 100}, [](const TWebWK &wk) { return QVariant(wk.Typ); }}});
}

void TOLSICenterCfgForm::EingabePruefen()
{
  // The base checks only the event on OK, so the access is checked here. If something is missing
  // there, the method ends before the event is marked, too.
  CheckZugang();
  AbortOnFehler();
  TWebCfgForm::EingabePruefen();
}

// --- ol-events and OResults

void TWebKeyCfgForm::BuildKey(TBuild &page, const char *name, const MLText &caption)
{
  // There is no period in these forms, so the date fields of the base stay null and it neither
  // reads nor saves them. The derived form passes the object name of its key field.
  TBuild group = page.Panel("gb_Token", caption);
  group.Add(fld_Key, name);
  fld_Key->SetMaxLength(96);
  fld_Key->setMinimumWidth(420);
  fld_Key->setText(WK.Key);
  group.Beside<TVNButton>("btn_TokenSuchen", "Suchen", Dienst.FuerDienst("Wettkampfdaten von Eventor anzeigen"),
                          [this] { btn_SuchenClick(); });
}

void TWebKeyCfgForm::Suche()
{
  const QList<TWebWK> liste = LadeWettkaempfe();
  // The query has no values of its own; the key goes along in WK. An empty list has to end here,
  // since first() needs an entry.
  if (liste.isEmpty())
    FehlerDlgAbort(this, "Falsches Format der Import-Datei");
  Zeige(liste.first());
}

// A key that was typed after the search may be that of another event. The user sees it before it counts.
void TWebKeyCfgForm::EingabePruefen()
{
  LeseZugang();
  // Suche goes through Zeige, which notes the key in FGefunden when an event is found. If the new
  // key leads from event 7 to event 12, the first OK stops with the question; on the second the
  // keys are equal, no search is made and the check goes on. If the number is the same as before,
  // the first OK is enough.
  if (!WK.Key.isEmpty() && WK.Key != FGefunden.Key) {
    // To be kept before the search, which replaces WK.
    const int vorher = WK.IdNr;
    Suche();
    if (WK.IstZugeordnet() && WK.IdNr != vorher)
      AddFeldFehler(FindWebWKFeld(*this, Dienst, "Bez"),
                    "Ist das der richtige Wettkampf? Dann klicken Sie noch einmal auf OK.");
    AbortOnFehler();
  }
  CheckZugang(); // on another computer the event is there, and the key is not
  // Without a key the event is marked at once, even if it would pass the checks of the base.
  if (WK.Key.isEmpty())
    MarkiereWettkampf();
  else
    TWebCfgForm::EingabePruefen();
}
