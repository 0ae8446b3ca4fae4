#include "startlists/windows/StlErstellenForm.h"

#include "eventdb/event/OLLookups.h"
#include "eventdb/event/TeilnHelpers.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "foundation/controls/Pictures.h"
#include "foundation/controls/VNGridEdits.h"
#include "foundation/messages/MessageDlg.h"
#include "foundation/text/Allgemein.h"
#include "foundation/text/FieldText.h"
#include "platform/files/IniFile.h"
#include "platform/tables/Folder.h"
#include "platform/windows/Feedback.h"

static const TFormRegistration<TZRStlErstellenKatForm> AuslosungKat;
static const TFormRegistration<TZRStlErstellenBahnForm> AuslosungBahn;

namespace {
constexpr int BoxBreiteMitNamen = 100;
} // namespace

// --- controls

void TZRStlErstellenKatForm::BuildCommands(TBuild &menu)
{
  using TForm = TZRStlErstellenKatForm;
  for (TVNMenuItem *item : {miInsert, miDelete, miPost, miCancel})
    item->hide();
  const MLText alle = JeArt("Alle Kategorien", "Alle Bahnen"), eine = JeArt("Nur diese Kategorie", "Nur diese Bahn");
  TBuild zeiten = menu.SubMenu(VN(miStlZeiten), VN(smStlZeiten), "Startzeiten", "Startzeiten auslosen");
  zeiten.Item(VN(miStlVerschiebenKat), JeArt("Kategorie verschieben", "Bahn verschieben"),
              JeArt("Startzeiten der aktuellen Kategorie auf neue 1. Startzeit anpassen",
                    "Startzeiten der aktuellen Bahn auf neue 1. Startzeit anpassen"),
              "", &TForm::VerschiebeKat);
  zeiten.Item(VN(miStlZeitenAlle), alle, JeArt("Alle Kategorien neu auslosen", "Alle Bahnen neu auslosen"), "",
              [this] { LoseAus(0); });
  zeiten.Item(VN(miStlZeitenKat), eine, JeArt("Diese Kategorie neu auslosen", "Diese Bahn neu auslosen"), "",
              [this] { LoseAus(Gruppe()); });
  TBuild nummern = menu.SubMenu(VN(miStlStartNr), VN(smStlStartNr), "Startnummern", "Startnummern vergeben");
  nummern.Item(VN(miStlXStartNr), "X-Startnummern", "X-Startnummern vergeben", "", &TForm::VergebeXStartNr);
  nummern.Item(VN(miStlStartNrAlle), alle,
               JeArt("Startnummern kategorienweise vergeben", "Startnummern bahnenweise vergeben"), "",
               &TForm::NummeriereAlle);
  nummern.Item(
      VN(miStlStartNrKat), eine,
      JeArt("Neue Startnummern nur fuer diese Kategorie vergeben", "Neue Startnummern nur fuer diese Bahn vergeben"),
      "", &TForm::NummeriereKat);
  nummern.Separator();
  nummern.Item(VN(miStlStartNrClub), "Vereine", "Startnummern vereinsweise vergeben", "", &TForm::NummeriereClubs);
  nummern.Item(VN(miStlXStartNrDel), "Loeschen", "X-Startnummern loeschen", "", &TForm::LoescheXStartNr);
  TBuild trennen = menu.SubMenu(VN(miStlClubTrennen), VN(smStlClubTrennen), "Trennen", "Verein trennen");
  trennen.Item(VN(miStlClubTrennenAlle), alle,
               JeArt("Teilnehmer des gleichen Vereins trennen in allen Kategorien",
                     "Teilnehmer des gleichen Vereins trennen in allen Bahnen"),
               "", [this] { Trenne(0); });
  trennen.Item(VN(miStlClubTrennenKat), eine,
               JeArt("Teilnehmer des gleichen Vereins trennen in dieser Kategorie",
                     "Teilnehmer des gleichen Vereins trennen in dieser Bahn"),
               "", [this] { Trenne(Gruppe()); });
  menu.Item(VN(miStlPruefen), "Pruefen", "Startlisten-Auslosung pruefen", "", &TForm::ShowPruefBericht);
}

void TZRStlErstellenKatForm::BuildSettings(TBuild &panel)
{
  TBuild sortierung = panel.Panel(VN(gb_StBlock), "Vorsortierung");
  sortierung.Add(VN(fld_StlSortItem));
  fld_StlSortItem->addItems({MLTranslate("Startblock"), MLTranslate("Ranglistenpunkte"),
                             MLTranslate("IOF Ranglistenpunkte"), MLTranslate("Rang"), MLTranslate("IOF Rang")});
  sortierung.Add(VN(fld_StlSortOrder));
  fld_StlSortOrder->addItems({MLTranslate("aufsteigend"), MLTranslate("absteigend")});
  TBuild trennen = panel.Panel(VN(gb_ClubTrennen), "Verein trennen");
  trennen.Add(VN(fld_ClubTrennenAuto), "Automatisch trennen",
              "Teilnehmer des gleichen Vereins automatisch trennen nach der Auslosung");
  fld_ClubTrennenAuto->setChecked(true);
  trennen.Add(VN(fld_ClubTrennenVorwaerts), "Vom ersten zum letzten", "Von vorne nach hinten trennen");
  trennen.Add(VN(fld_ClubTrennenRueckwaerts), "Vom letzten zum ersten", "Von hinten nach vorne trennen");
  panel.Panel(VN(gb_StlVakant), "Vakantplaetze plazieren").Add(VN(fld_StlVakant));
  fld_StlVakant->addItems({MLTranslate("Vorne"), MLTranslate("Auslosen"), MLTranslate("Hinten")});
  TBuild bloecke = panel.Panel(VN(gb_Zeitblock), "Zeitbloecke");
  bloecke.Add(VN(fld_StlOrgZeitblockAnz), "AnzahlNr")->setReadOnly(true);
  bloecke.Add(VN(fld_StlOrgZeitblockLaenge), "Laenge")->setReadOnly(true);
  bloecke.Add(VN(fld_LastStartzeit), "Letzte Startzeit")->setReadOnly(true);
  Link(fld_StlSortItem, WKDaten->StlSortItem);
  Link(fld_StlSortOrder, WKDaten->StlSortOrder);
  Link(fld_StlVakant, WKDaten->StlVakant);
  gb_Settings->SetCaption("Startliste");
  spWorkLeft->show();
}

void TZRStlErstellenKatForm::BuildViews()
{
  setWindowTitle(JeArt("Startliste erstellen - Kategorien", "Startliste erstellen - Bahnen"));
  resize(1320, 680);
  mpSuchen->hide();
  HelpContext = IstBahn() ? 4080 : 4070;
  SetFormEtappe(WKDaten->aktEtappe);
  UseTable(TeilnDB, "Teiln");
  UseTable(RefTeilnDB, "Teiln");
  UseTable(TeamDB, "Team");
  UseTable(ClubDB, "Club");
  UseTable(KatDB, "Kat");
  BuildBoxen("- Keine Startzeiten -", "Startboxen");
  Boxen->View->Column("Box1")->SetWidth(BoxBreiteMitNamen);
  Starter = new TStarterGrid(AddView({.Name = "tvKat",
                                      .Caption = "Teilnehmer",
                                      .NoDataText = JeArt("Keine Teilnehmer oder Vakante in dieser Kategorie",
                                                          "Keine Teilnehmer oder Vakante mit dieser Bahn")}),
                             IstBahn());
  BuildListe("tvAuswKat", JeArt("Kategorien", "Bahnen"), "");
  Liste->AddColumns({{"Nr", "Nr", 34, GridInteger(), coReadOnly | coNoSort},
                     {"Name", JeArt("Kategorie", "Bahn"), 90, {}, coReadOnly | coNoSort},
                     {"Status", "Status", 48, {}, coReadOnly | coNoSort}});
  Liste->OnDrawCell = [](TGridCellLook &cell) {
    if (cell.Column.Name() != "Status")
      return;
    const int status = cell.Record.Int("Status");
    const bool istGut = status == StlKatOK || status == StlLeer,
               istFest = status == StlZielDa || status == StlJagdstart;
    cell.Text.clear();
    cell.Picture = GetPicture(istGut ? "btn_OK" : istFest ? "msg_Meldung" : "msg_Warnung");
  };
  BuildTeilnPanel();
  BuildDragging();
  Connect(Starter->View, &TGridView::FocusedRowChanged, this, &TZRStlErstellenKatForm::StarterRowChanged);
}

void TZRStlErstellenKatForm::BuildTeilnPanel()
{
  TBuild teiln = BuildPanel("gb_Teiln", "Teilnehmer");
  TBuild wer = teiln.Row();
  NurLesen(wer.Add(VN(fld_StartNr), "Stnr"), 50);
  NurLesen(wer.Add(VN(fld_KatKurz), JeArt("Kategorie", "Bahn")), 90);
  NurLesen(wer.Add(VN(fld_Name), "Name"), 220);
  NurLesen(wer.Add(VN(fld_Club), "Verein"), 200);
  NurLesen(wer.Add(VN(fld_StartBlock), "Block"), 35);
  NurLesen(wer.Add(VN(fld_Vakant), "Vakant", "Anzahl Vakante (geplant)"), 35);
  fld_Vakant->setVisible(!IstBahn());
  wer.Stretch();
  TBuild start = teiln.Row();
  start.Add(VN(fld_Start), "Startzeit")->setFixedWidth(80);
  Watch(fld_Start);
  BuildKnoepfe(start);
  BuildPfeile(start, "Teiln", "Ueberschneidung: vorheriger Teilnehmer", "Ueberschneidung: naechster Teilnehmer");
  start.Add(VN(fld_TeilnStatus), "Teilnehmer hat bereits eine Zielzeit");
  start.Add(VN(fld_StlStatus));
  for (TVNLabel *label : {fld_TeilnStatus, fld_StlStatus}) {
    QPalette colors = label->palette();
    colors.setColor(QPalette::WindowText, Qt::red);
    label->setPalette(colors);
    label->hide();
  }
  start.Stretch();
}

// --- opening and closing

void TZRStlErstellenKatForm::OpenDatabase()
{
  FIstExklusiv = CanOpenExclusive(WKDaten->aktWKVerz, "Teiln");
  TStartboxForm::OpenDatabase();
}

void TZRStlErstellenKatForm::ReadSettings()
{
  TStartboxForm::ReadSettings();
  const bool vorwaerts = TIniFile(FormIniDateiName).ReadBool(objectName(), "SepClub1", false);
  (vorwaerts ? fld_ClubTrennenVorwaerts : fld_ClubTrennenRueckwaerts)->setChecked(true);
}

void TZRStlErstellenKatForm::WriteSettings()
{
  TStartboxForm::WriteSettings();
  TIniFile ini(FormIniDateiName);
  ini.WriteBool(objectName(), "SepClub1", fld_ClubTrennenVorwaerts->isChecked());
  ini.Save();
}

void TZRStlErstellenKatForm::DoAfterCreate()
{
  CheckEtappeFeld();
  Connect(fld_NameLayout, &TVNCombobox::Changed, this, [this] {
    if (CheckGeaendert())
      RefreshBoxen(Nr());
  });
}

void TZRStlErstellenKatForm::DoAfterVisible()
{
  UpdateForm();
  ShowHinweise();
}

void TZRStlErstellenKatForm::DoEtappeChange()
{
  TStartboxForm::DoEtappeChange();
  UpdateForm();
  ShowHinweise();
}

void TZRStlErstellenKatForm::ShowHinweise()
{
  const bool istFehlerhaft = !FFeld->Plan.IstInOrdnung(), hatZiel = FFeld->HatZielzeit();
  QStringList texte;
  if (!FIstExklusiv)
    texte += MLTranslate("Ein exklusiver Datenzugriff waere sinnvoll, ist aber im Moment nicht gewaehrleistet.");
  if (istFehlerhaft)
    texte += MLTranslate("Die Startlisten-Organisation ist fehlerhaft.");
  if (hatZiel)
    texte += MLTranslate("Einige Teilnehmer haben bereits Zielzeiten.");
  texte += MLTranslate("Die Startlisten-Auslosung ist deshalb nur eingeschraenkt moeglich.");
  if (istFehlerhaft || hatZiel)
    MeldungDlg(this, windowTitle(), texte.join("\r\n"));
  if (FFeld->Plan.Zeitbloecke && TWKCursor("Club", {{Feld::StBlock[FormEtappe], ">", 0}}).IsEmpty())
    MeldungDlg(this, "Hinweis",
               "Die Startliste wird mit Zeitbloecken erstellt.\\\\nEs hat jedoch kein Verein einen Zeitblock "
               "eingetragen.");
  if (WKDaten->IsJagdstartEtappe(FormEtappe))
    MeldungDlg(this, "Hinweis",
               "Diese Etappe ist fuer den Jagdstart vorgesehen.\\\\nSeien Sie deshalb vorsichtig bei der Auslosung "
               "hier!");
}

void TZRStlErstellenKatForm::DoCloseQuery(bool &canClose)
{
  TStartboxForm::DoCloseQuery(canClose);
  if (!canClose || !FMitBericht ||
      !FrageIstOKDlg(this, windowTitle(),
                     "Sie haben Startzeiten/Startnummern neu vergeben.\\\\nZur Sicherheit sollten Sie jetzt den "
                     "Pruefbericht anschauen."))
    return;
  canClose = false;
  ShowPruefBericht();
}

void TZRStlErstellenKatForm::ShowPruefBericht()
{
  StoreLinks();
  FMitBericht = false;
  OpenReport(IstBahn() ? 4080001 : 4070001);
}

// --- showing the starts

void TZRStlErstellenKatForm::UpdateForm()
{
  bool hatZiel = true;
  if (IstBahn() && !IstStarterAnsicht())
    RunDBStep([&] { hatZiel = TStartfeld(Art(), FormEtappe).HatZielzeit(); });
  if (!hatZiel)
    CheckVakantplaetze();
  TStartboxForm::UpdateForm();
  if (IstBahn() && !IstStarterAnsicht())
    CheckBahnZuordnung();
}

void TZRStlErstellenKatForm::UpdateWKZeitSpalte()
{
  TStartboxForm::UpdateWKZeitSpalte();
  SetWKZeitSpalteFormat(Starter->View->Column("Ziel"));
  Starter->OnGetZeit = Boxen->OnGetZeit;
  Starter->View->SetIndicatorWidth(Boxen->View->IndicatorWidth());
  const TWKZeitFormat format = fld_ZeitFormat->WKZeitFormat();
  const int nullzeit = WKDaten->EtappeNullZeit[FormEtappe];
  LoadQuietly([&] {
    for (TVNWKZeitEdit *zeit : {fld_StlOrgZeitblockLaenge, fld_LastStartzeit, fld_Start})
      zeit->SetWKZeitFormat(format);
    fld_StlOrgZeitblockLaenge->SetWKNullzeit(0);
    for (TVNWKZeitEdit *zeit : {fld_LastStartzeit, fld_Start}) {
      zeit->SetWKNullzeit(nullzeit);
      zeit->SetWKZeitAbs(fld_ZeitAbs->WKZeitAbs());
    }
  });
}

void TZRStlErstellenKatForm::ShowBoxen()
{
  for (TTable *table : {&TeilnDB, &RefTeilnDB, &TeamDB, &ClubDB, &KatDB})
    table->Refresh();
  FFeld.emplace(Art(), FormEtappe);
  const bool bloecke = FFeld->Plan.Zeitbloecke;
  for (QWidget *group : {gb_StBlock, gb_StlVakant})
    group->setVisible(!bloecke);
  gb_Zeitblock->setVisible(bloecke);
  fld_StlOrgZeitblockAnz->SetValue(WKDaten->StlOrgZeitBlockAnz);
  fld_StlOrgZeitblockLaenge->SetWert(WKDaten->StlOrgZeitBlockLaenge);
  fld_LastStartzeit->SetWert(WKDaten->StlOrgZeitBlockAnz * WKDaten->StlOrgZeitBlockLaenge);
  FStatus.clear();
  for (const TPlanGruppe &gruppe : FFeld->Plan.Gruppen)
    FStatus[gruppe.Nr] = FFeld->Reihe(gruppe).Status;
  FillListe();
  if (IstStarterAnsicht())
    FillStarter();
  else
    FillBoxen();
}

void TZRStlErstellenKatForm::FillListe()
{
  const int nr = Gruppe();
  const TGridUpdate update(Liste);
  Liste->ClearRows();
  for (const TPlanGruppe &gruppe : FFeld->Plan.Gruppen)
    Liste->AppendRow({gruppe.Nr, gruppe.Name, FStatus.value(gruppe.Nr)});
  Liste->FocusRow(std::max(0, Liste->FindRow("Nr", nr)));
}

// Each class of a mass start stands once in its cell.
void TZRStlErstellenKatForm::FillBoxen()
{
  TBoxInhalt inhalt;
  for (const TPlanGruppe &gruppe : FFeld->Plan.Gruppen) {
    const int box = std::max(1, gruppe.Box);
    if (gruppe.IstJagdstart || box > MaxBoxen)
      continue;
    QList<std::pair<int, TBoxStart>> starts;
    QSet<int> massenstarts;
    for (const TStarter &each : FFeld->Starter.value(gruppe.Nr)) {
      if (!each.Gemeldet || !each.HatStart())
        continue;
      if (!gruppe.IstMassenstart())
        starts += {each.Start, {each.IdNr, gruppe.Name + ' ' + NameOf(each.IdNr)}};
      else if (!massenstarts.contains(each.Start))
        starts += {each.Start, {-gruppe.Nr, gruppe.Name + " ***", false}};
      massenstarts += each.Start;
    }
    inhalt.Add(box, starts);
  }
  if (FFeld->Plan.Zeitbloecke)
    inhalt.Zeiten[fld_LastStartzeit->Wert()];
  Boxen->Show(inhalt);
}

void TZRStlErstellenKatForm::FillStarter()
{
  const TPlanGruppe *gruppe = GruppeOf(Gruppe());
  Starter->Name = gruppe ? gruppe->Name : QString();
  Starter->Show(gruppe ? FFeld->Reihe(*gruppe) : TStartreihe(), FFeld->Starter.value(Gruppe()), FFeld->Plan.Zeitbloecke,
                [this](int idNr) { return StarterZeile(idNr); });
}

QString TZRStlErstellenKatForm::NameOf(int idNr)
{
  if (!TeilnDB.Locate("IdNr", idNr))
    return {};
  const QString name = GetTeamNamesStr(TeilnDB, RefTeilnDB, fld_NameLayout->NameLayout());
  return TeilnDB.Bool(Feld::AKKen[FormEtappe]) ? MLTranslate("AK_notclass") + ' ' + name : name;
}

QVariantList TZRStlErstellenKatForm::StarterZeile(int idNr)
{
  const QString name = NameOf(idNr); // the table stands on the entry
  const TStarterListe &starter = FFeld->Starter[Gruppe()];
  const auto each = std::ranges::find(starter, idNr, &TStarter::IdNr);
  return {TeilnDB.Value("StartNr"),
          GetNLStartNrStr(TeilnDB, FormEtappe),
          name,
          GetClubStr(TeilnDB.Value("ClubNr"), ClubDB, true),
          GetKatKurzStr(TeilnDB.Value("KatNr"), KatDB),
          GetTeilnTeamName(TeilnDB, TeamDB),
          each->ErlaubterBlock() > 0 ? QVariant(each->ErlaubterBlock()) : QVariant(),
          TeilnDB.Value("RangPunkte"),
          TeilnDB.Value("Rang"),
          TeilnDB.Value("RangPunkteIOF"),
          TeilnDB.Value("RangIOF"),
          each->Ziel};
}

// --- what is in use

int TZRStlErstellenKatForm::Gruppe() const
{
  return Liste->Value(Liste->FocusedRow(), "Nr").toInt();
}

MLText TZRStlErstellenKatForm::StatusText(int status) const
{
  switch (status) {
  case StlNichtGelost:
    return JeArt("Diese Kategorie wurde nicht vollstaendig ausgelost",
                 "Diese Bahn wurde nicht vollstaendig ausgelost.");
  case StlLeer:
    return JeArt("Kein Teilnehmer in dieser Kategorie", "Kein Teilnehmer in dieser Bahn");
  case StlManuell:
    return JeArt("Eine oder mehrere Startzeiten dieser Kategorie entsprechen nicht der Startlisten-Organisation.",
                 "Eine oder mehrere Startzeiten dieser Bahn entsprechen nicht der Startlisten-Organisation.");
  case StlZielDa:
    return JeArt("Teilnehmer dieser Kategorie haben bereits Zielzeiten",
                 "Teilnehmer dieser Bahn haben bereits Zielzeiten.");
  case StlOrgUnvollstaendig:
    return JeArt("Fuer diese Kategorie ist keine 1. Startzeit definiert",
                 "Fuer diese Bahn ist keine 1. Startzeit definiert.");
  case StlZeitblockFalsch:
    return "Einige Teilnehmer sind nicht im richtigen Zeitblock.";
  case StlJagdstart:
    return JeArt("Fuer diese Kategorie wurde ein Jagdstart definiert.",
                 "Fuer diese Bahn wurde ein Jagdstart definiert.");
  case StlVakantFalsch:
    return "Bitte ueberpruefen Sie die Anzahl Vakantplaetze.";
  default:
    return {};
  }
}

void TZRStlErstellenKatForm::LoadPanel(int nr)
{
  for (TVNTextEdit *field : {fld_StartNr, fld_KatKurz, fld_Name, fld_Vakant, fld_Club, fld_StartBlock})
    field->clear();
  fld_Start->SetWert(KeineZeit);
  fld_TeilnStatus->hide();
  fld_StlStatus->hide();
  if (!FFeld || nr == 0 || !TeilnDB.Active()) // closed while a change of the stage waits for the server
    return;
  int gruppeNr = -nr;
  if (nr > 0)
    for (auto liste = FFeld->Starter.cbegin(); liste != FFeld->Starter.cend(); ++liste)
      if (const auto each = std::ranges::find(*liste, nr, &TStarter::IdNr); each != liste->end()) {
        gruppeNr = liste.key();
        fld_Name->setText(NameOf(nr));
        fld_StartNr->setText(VarToIntStrZero(each->StartNr, false));
        fld_StartBlock->setText(VarToIntStrZero(each->ErlaubterBlock(), false));
        fld_Club->setText(TeilnDB.IsNull("TeamIdNr") ? GetClubStr(TeilnDB.Value("ClubNr"), ClubDB, true)
                                                     : GetTeilnTeamName(TeilnDB, TeamDB));
        fld_Start->SetWert(each->Start);
        fld_TeilnStatus->setVisible(each->HatZiel());
      }
  const TPlanGruppe *gruppe = GruppeOf(gruppeNr);
  if (!gruppe)
    return;
  fld_KatKurz->setText(gruppe->Name);
  fld_Vakant->setText(gruppe->Vakant.toString());
  if (nr < 0 && gruppe->IstMassenstart() && !IstStarterAnsicht())
    fld_Name->setText("*** " + MLTranslate("Massenstart"));
  const MLText status = StatusText(FStatus.value(gruppeNr));
  fld_StlStatus->setText(MLTranslate(status));
  fld_StlStatus->setVisible(!status.isEmpty());
  Liste->FocusRow(Liste->FindRow("Nr", gruppeNr));
}

void TZRStlErstellenKatForm::SelectNr(int nr)
{
  if (IstStarterAnsicht()) {
    if (const int row = Starter->RowOf(nr); nr > 0 && row >= 0)
      LoadQuietly([&] { Starter->View->FocusRow(row); });
    return StarterRowChanged();
  }
  if (nr > 0 && TeilnDB.Locate("IdNr", nr))
    for (const TPlanGruppe &gruppe : FFeld->Plan.Gruppen)
      if (const TStarterListe starter = FFeld->Starter.value(gruppe.Nr);
          std::ranges::find(starter, nr, &TStarter::IdNr) != starter.end())
        LoadQuietly([&] { Boxen->FocusZelle(std::max(1, gruppe.Box), ZeitFeld(TeilnDB, Feld::Start[FormEtappe])); });
  TStartboxForm::SelectNr(nr);
}

void TZRStlErstellenKatForm::StarterRowChanged()
{
  if (Creating || IsDragging || !IstStarterAnsicht())
    return;
  const int idNr = Starter->IdNr(Starter->View->FocusedRow());
  if (!FGeaendert)
    return ShowInPanel(idNr > 0 ? idNr : -Gruppe());
  if (idNr != Nr()) { // back to where the change belongs
    Starter->View->FocusRow(Starter->RowOf(Nr()));
    CheckGeaendert();
  }
}

void TZRStlErstellenKatForm::ListeGewaehlt(bool zeileChanged)
{
  if (!IstStarterAnsicht())
    return FocusGruppe(Gruppe(), zeileChanged);
  if (!zeileChanged)
    return;
  LoadQuietly([this] {
    FillStarter();
    Starter->View->FocusRow(0);
  });
  StarterRowChanged();
}

// Where it starts, or why it does not.
void TZRStlErstellenKatForm::FocusGruppe(int nr, bool mitMeldung)
{
  const TPlanGruppe *gruppe = GruppeOf(nr);
  int erster = KeineZeit, idNr = -nr;
  if (gruppe && !gruppe->IstJagdstart && gruppe->StartZ1 < KeineZeit)
    for (const TStarter &each : FFeld->Starter.value(nr))
      if (each.Gemeldet && each.Start < erster)
        std::tie(erster, idNr) = std::pair(each.Start, gruppe->IstMassenstart() ? -nr : each.IdNr);
  if (erster < KeineZeit)
    LoadQuietly([&] { Boxen->FocusZelle(std::max(1, gruppe->Box), erster, true); });
  ShowInPanel(idNr);
  if (erster < KeineZeit || !gruppe || !mitMeldung)
    return;
  if (gruppe->IstJagdstart)
    MeldungDlg(this, "Hinweis", StatusText(StlJagdstart));
  else
    FehlerDlg(this, StatusText(StlNichtGelost));
}

void TZRStlErstellenKatForm::WorkGridFocusedViewChanged()
{
  TStartboxForm::WorkGridFocusedViewChanged();
  if (Creating || !FFeld)
    return;
  const bool nachStartern = IstStarterAnsicht();
  const int row = Starter->View->FocusedRow(), nr = Nr();
  const int zeit = nachStartern ? Boxen->Zeit() : Starter->Zeit(row);
  RefreshBoxen(nr);
  if (nachStartern && Starter->RowOf(nr) < 0)
    Starter->FocusZeit(zeit);
  else if (!nachStartern && nr <= 0 && zeit < KeineZeit)
    if (const TPlanGruppe *gruppe = GruppeOf(Gruppe()))
      Boxen->FocusZelle(std::max(1, gruppe->Box), zeit, true);
}

void TZRStlErstellenKatForm::UpdateMenuExtra()
{
  TStartboxForm::UpdateMenuExtra();
  const bool kat = IstStarterAnsicht();
  fld_Start->setEnabled(Nr() > 0 && fld_TeilnStatus->isHidden());
  miWorkGridColumns->setEnabled(kat && !FGeaendert);
  miWorkGridLayout->setEnabled(kat && !FGeaendert);
  fld_MT->setEnabled(!kat && !FGeaendert);
  for (QWidget *item : {miStlZeiten, miStlStartNr, miStlClubTrennen, miStlPruefen})
    item->setEnabled(!FGeaendert);
  if (!FFeld)
    return;
  const int status = FStatus.value(Gruppe(), StlLeer);
  const bool losbar =
      kat && QList<int>{StlKatOK, StlNichtGelost, StlManuell, StlZeitblockFalsch, StlVakantFalsch}.contains(status);
  for (QWidget *item : {miStlZeitenKat, miStlVerschiebenKat})
    item->setEnabled(losbar);
  miStlClubTrennenKat->setEnabled(losbar && status != StlNichtGelost);
  miStlStartNrKat->setEnabled(losbar && WKDaten->StlStartNrKat);
  for (QWidget *item : {miStlXStartNr, miStlXStartNrDel})
    item->setEnabled(kat);
  const bool alle = !kat && !FFeld->HatZielzeit();
  for (QWidget *item : {miStlZeitenAlle, miStlClubTrennenAlle, miStlStartNrClub, miStlStartNrAlle})
    item->setEnabled(alle);
}

// --- a start by hand

void TZRStlErstellenKatForm::EingabePruefen()
{
  CheckFeldEingabe(fld_Start);
}

void TZRStlErstellenKatForm::SetzeStarts(const QHash<int, int> &starts)
{
  bool ok = false;
  RunDBStep([&] { ok = SetzeStartzeiten(FormEtappe, starts); });
  if (ok)
    return;
  MeldungDlg(this, windowTitle(), "Einige Teilnehmer haben bereits Zielzeiten.");
  Abort();
}

void TZRStlErstellenKatForm::StorePanel()
{
  SetzeStarts({{Nr(), fld_Start->Wert()}});
}

void TZRStlErstellenKatForm::BuildDragging()
{
  for (TGridView *view : {Boxen->View, Starter->View}) {
    view->OnStartDrag = [this, view] { return StartDrag(view == Starter->View ? view->FocusedRow() : -1); };
    view->OnEndDrag = [this] {
      if (std::exchange(IsDragging, false))
        SelectNr(FDragNr); // it was let go elsewhere
    };
  }
  Boxen->View->OnDragOver = [this](TGridView *source, int row, TGridColumn *column) {
    const bool istZiel = source == Boxen->View && row >= 0 && column && column->Tag == FDragBox;
    if (istZiel)
      Boxen->View->FocusCell(row, column);
    return istZiel;
  };
  Starter->View->OnDragOver = [this](TGridView *source, int row, TGridColumn *) {
    const bool istZiel = source == Starter->View && row >= 0 && row != FDragRow && Starter->PasstInPlan(row);
    if (istZiel)
      Starter->View->FocusRow(row);
    return istZiel;
  };
  Boxen->View->OnDragDrop = [this](TGridView *, int row, TGridColumn *) { DropInBox(row); };
  Starter->View->OnDragDrop = [this](TGridView *, int row, TGridColumn *) { DropInKat(row); };
}

QString TZRStlErstellenKatForm::StartDrag(int vonRow)
{
  const bool hatZiel = vonRow >= 0 && FStatus.value(Gruppe()) == StlZielDa;
  if (!CheckGeaendert() || Nr() <= 0 || !fld_Start->isEnabled() || hatZiel) {
    Beep();
    Abort();
  }
  IsDragging = true;
  FDragRow = vonRow;
  FDragBox = Boxen->Box();
  FDragNr = Nr();
  return vonRow >= 0 ? fld_Name->text() : fld_KatKurz->text() + ' ' + fld_Name->text();
}

void TZRStlErstellenKatForm::DropInBox(int row)
{
  SetzeStarts({{FDragNr, Boxen->View->Value(row, "Zeit").toInt()}});
  IsDragging = false;
  RefreshBoxen(FDragNr);
}

// He takes the start of the row; those between make room. In a mass start only the order for the numbers changes.
void TZRStlErstellenKatForm::DropInKat(int row)
{
  const TPlanGruppe *gruppe = GruppeOf(Gruppe());
  IsDragging = false;
  if (!gruppe)
    return;
  if (gruppe->IstMassenstart() && Starter->IdNr(row) > 0) {
    LoadQuietly([&] { Starter->Verschiebe(FDragRow, row); });
    return SelectNr(FDragNr);
  }
  QHash<int, int> starts{{FDragNr, Starter->Zeit(row)}};
  const int schritt = row < FDragRow ? 1 : -1;
  if (Starter->IdNr(row) > 0)
    for (int each = row; each != FDragRow; each += schritt)
      if (const int idNr = Starter->IdNr(each); idNr > 0 && Starter->Zeit(each) < KeineZeit)
        starts.insert(idNr, Starter->Zeit(each) + schritt * gruppe->StartInt);
  SetzeStarts(starts);
  RefreshBoxen(FDragNr);
}
