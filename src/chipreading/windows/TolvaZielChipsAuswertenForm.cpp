#include "chipreading/windows/TolvaZielChipsAuswertenForm.h"

#include "chipreading/slips/Schnellwertung.h"
#include "chipreading/windows/AuslesungPanel.h"
#include "chipreading/windows/OLChipInsCodeForm.h"
#include "entries/Meldungen.h"
#include "eventdb/event/TeilnHelpers.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "foundation/controls/VNGridEdits.h"
#include "foundation/messages/FormHelpers.h"
#include "foundation/messages/MessageDlg.h"
#include "foundation/text/Allgemein.h"
#include "platform/grid/GridPick.h"
#include "scoring/Korrektur.h"
#include "scoring/ScoreAuswertung.h"
#include "scoring/ZeitenDerLinie.h"

#include <QKeyEvent>

static const TFormRegistration<TTolvaZielChipsAuswertenForm> Registration({"TZRZielChipsAuswertenForm"});

namespace {
constexpr int CodeKontrolleId = 5070005, PostenWertenId = 5070006;

const QStringList LeaderSpalten{"GutZeit#", "StrafZeit#", "NCKommentar#", "XtraPunkte#", "XtraPunkteText#"};

TGridEditorFactory Wertungen()
{
  QList<TGridItem> items{TGridItem{int(ncOK), "OK"}};
  for (int ncKen = ncNichtAngetreten; ncKen <= ncUser3; ++ncKen)
    items += TGridItem{ncKen, TWKZeit(KeineZeit, ncKen).RptNCText()};
  return GridList(items);
}
} // namespace

TTolvaZielChipsAuswertenForm::TTolvaZielChipsAuswertenForm(QWidget *owner)
    : TBaseWorkForm(owner)
{
  resize(1320, 680);
  FShowTimer.setSingleShot(true);
  FShowTimer.setInterval(1);
  Connect(&FShowTimer, &QTimer::timeout, this, &TTolvaZielChipsAuswertenForm::ShowAuslesung);
  WorkDB.AddLink(this);
  ChipDB.AddLink(this);
}

TTolvaZielChipsAuswertenForm::~TTolvaZielChipsAuswertenForm()
{
  WorkDB.RemoveLink(this);
  ChipDB.RemoveLink(this);
}

// --- controls

void TTolvaZielChipsAuswertenForm::BuildCommands(TBuild &menu)
{
  using TForm = TTolvaZielChipsAuswertenForm;
  const MLText neu = "Stempel hinzufuegen",
               loeschen = "Chip-Daten des Teilnehmers loeschen, in der Stempelliste den Stempel";
  miInsert->setToolTip(neu);
  miDelete->setToolTip(loeschen);
  menu.Item(VN(miZuordnen), "Chip zuordnen", "Chip-Daten einem anderen Teilnehmer geben", "", &TForm::miZuordnenClick);
  menu.Item(VN(miPostenWerten), "Posten werten", "Fehlenden Posten bei allen Teilnehmern werten", "",
            [this] { OpenReport(PostenWertenId); });
  if (!WKDaten->IsScoreWK())
    menu.Item(VN(miCodeKontrolle), "Code-Kontrolle", "Code-Kontrolle erneut ausfuehren", "",
              [this] { OpenReport(CodeKontrolleId); });
  menu.Item(VN(miSchnellwertung), "Schnellwertung", "Abschnitt des Teilnehmers drucken", "",
            &TForm::miSchnellwertungClick);
}

void TTolvaZielChipsAuswertenForm::BuildViews()
{
  setWindowTitle("Chips auswerten");
  HelpContext = 5050;
  UseTable(WorkDB, "Teiln");
  UseTable(RefTeilnDB, "Teiln");
  UseTable(KatDB, "Kat");
  UseTable(ClubDB, "Club");
  UseTable(TeamDB, "Team");
  UseTable(ChipDB, Tabelle::Chip);
  SetFormEtappe(WKDaten->aktEtappe);
  CheckEtappeFeld();
  BuildTeilnView();
  BuildAuslesung();
}

void TTolvaZielChipsAuswertenForm::BuildTeilnView()
{
  const auto punkte = GridCell<TGridIntegerEditor>([](auto &editor) { editor.NegativErlaubt = true; });
  const int team = coReadOnly | (WKDaten->IsTeamWK() ? coNone : coHidden),
            extra = WKDaten->IsScoreWK() ? coNone : coHidden | coNotOffered;
  tvWorkGridDB =
      AddView({.Name = "tvWorkGridDB",
               .Table = &WorkDB,
               .Columns = {
                   {"IdNr", "Eingabereihenfolge", 110, {}, coReadOnly | coHidden},
                   {"StartNr", "Stnr", 42, {}, coReadOnly},
                   {"ChipNr#", "Chipnr", 64, {}, coReadOnly},
                   {"Name", "Nachname", 95, {}, coReadOnly | coKeep, 1},
                   {"Vorname", "Vorname", 85, {}, coReadOnly, 2},
                   {"KatNr", "Kategorie", 78, GridLookup(&KatDB, "KatNr", "KatKurz"), coReadOnly | coFilter},
                   {"ClubNr", "Verein", 120, GridLookup(&ClubDB, "ClubNr", "Ort"), coReadOnly | coFilter | coHidden},
                   {"TeamIdNr", "Mannschaft", 95, GridLookup(&TeamDB, "IdNr", "Name"), team},
                   {"Start#", "Start", 62, GridWKZeit()},
                   {"Ziel#", "Ziel", 62, GridWKZeit()},
                   {"Zeit#", "Zeit", 58, GridWKZeit(), coReadOnly},
                   {"Ergebnis", "Ergebnis_Score", 58, GridInteger(), coUnbound | coReadOnly | coNoSort},
                   {"NCKen#", "Wertung", 72, Wertungen(), coFilter},
                   {"GutZeit#", "Gutschrift -", 72, GridWKZeit()},
                   {"StrafZeit#", "Zuschlag +", 72, GridWKZeit()},
                   {"XtraPunkte#", "Extra", 45, punkte, extra},
                   {"NCKommentar#", "Kommentar", 90},
                   {"XtraPunkteText#", "Score_Kommentar", 150, {}, extra},
                   {"MergeText#", "Gemischt", 150, GridText(), coReadOnly | coHidden},
               }});
  tvWorkGridDB->SetAppending(false);
  tvWorkGridDB->Column("Name")->SortPartner = tvWorkGridDB->Column("Vorname");
  tvWorkGridDB->Column("Ergebnis")->OnGetText = [this](const TGridRecord &record) {
    if (!FAuswertung || !RefTeilnDB.Locate("IdNr", record.Value("IdNr")))
      return QString();
    const bool isRead = FAuswertung->Evaluate(RefTeilnDB);
    const TWKZeit &zeit = FAuswertung->ErgZeiten.ErgZeit;
    // A status that his times or his team give him is not in the column of his own.
    const bool isHidden = isRead && zeit.ncKen != ncOK && record.Int(Feld::NCKen[FormEtappe]) == ncOK;
    return isHidden ? zeit.RptNCText() : ErgebnisText(isRead);
  };
  tvWorkGridDB->OnDrawCell = [this](TGridCellLook &cell) { DrawCell(cell); };
  tvWorkGridDB->OnCanEdit = [this](const TGridRecord &record, const TGridColumn &column) {
    return !IsAtLeader(record, column);
  };
  Connect(tvWorkGridDB, &TGridView::FocusedRowChanged, this, &TTolvaZielChipsAuswertenForm::ShowAuslesung);
}

void TTolvaZielChipsAuswertenForm::BuildAuslesung()
{
  TBuild(WorkPanel->parentWidget()).Add(VN(spAuslesung), "Stempels");
  spAuslesung->tvStempel->OnKeyDown = [this](const QKeyEvent &key) { return tvStempelKeyDown(key); };
  Connect(spAuslesung, &TAuslesungPanel::Editing, this, &TTolvaZielChipsAuswertenForm::BeginStempelEdit);
}

void TTolvaZielChipsAuswertenForm::RestoreLayout()
{
  TBaseWorkForm::RestoreLayout();
  spAuslesung->ReadFromIni(FormIniDateiName);
  UpdateWKZeitSpalte();
  ShowAuslesung();
}

void TTolvaZielChipsAuswertenForm::SaveLayout()
{
  TBaseWorkForm::SaveLayout();
  spAuslesung->WriteToIni(FormIniDateiName);
}

void TTolvaZielChipsAuswertenForm::UpdateWKZeitSpalte()
{
  for (TGridColumn *uhrzeit :
       {tvWorkGridDB->Column("Start#"), tvWorkGridDB->Column("Ziel#"), spAuslesung->tvStempel->Column("ChipStempel")})
    SetWKZeitSpalteFormat(uhrzeit);
  for (const char *dauer : {"Zeit#", "GutZeit#", "StrafZeit#"})
    tvWorkGridDB->Column(dauer)->EditorAs<TVNDXWKZeitEditProperties>()->WKZeitFormat = fld_ZeitFormat->WKZeitFormat();
}

// --- tables

void TTolvaZielChipsAuswertenForm::OpenDatabase()
{
  WorkDB.SetFilter(Feld::MldKen[FormEtappe] + "=true");
  WorkDB.SetFiltered(true);
  TBaseWorkForm::OpenDatabase();
  FAuswertung = AuswertungDesWettkampfs(FormEtappe);
  FShowTimer.start();
}

void TTolvaZielChipsAuswertenForm::CloseDatabase()
{
  FAuswertung.reset();
  TBaseWorkForm::CloseDatabase();
}

void TTolvaZielChipsAuswertenForm::UpdateForm()
{
  TBaseWorkForm::UpdateForm();
  FAuswertung = AuswertungDesWettkampfs(FormEtappe);
  UpdateWKZeitSpalte();
  ShowAuslesung();
}

void TTolvaZielChipsAuswertenForm::HandleFormMessage(TFormMessage &message)
{
  if (message.Msg == TFormMsg::ReadoutsChanged)
    FShowTimer.start();
  TBaseWorkForm::HandleFormMessage(message);
}

// Another window may have changed a course or a rule.
void TTolvaZielChipsAuswertenForm::changeEvent(QEvent *event)
{
  if (event->type() == QEvent::ActivationChange && isActiveWindow())
    FShowTimer.start();
  TBaseWorkForm::changeEvent(event);
}

// --- showing

// Of the entry that was evaluated last.
QString TTolvaZielChipsAuswertenForm::ErgebnisText(bool isRead) const
{
  const auto *score = dynamic_cast<const TScoreChipSatz *>(&FAuswertung->ChipSatz());
  if (!score)
    return TWKZeit(FAuswertung->ErgZeiten.ErgZeit.Wert, fld_ZeitFormat->WKZeitFormat()).RptText();
  const int punkte = score->ScoreErgebnis;
  return isRead || punkte != 0 ? QString::number(punkte) : QString();
}

void TTolvaZielChipsAuswertenForm::ShowAuslesung()
{
  if (!FAuswertung || FGeaendert)
    return;
  FAuswertung->ForgetCourses();
  const bool isThere = tvWorkGridDB->FocusedRow() >= 0;
  FIsRead = isThere && FAuswertung->Evaluate(WorkDB);
  FGezeigt = Kennung(FAuswertung->ChipSatz());
  if (isThere) {
    const TWKZeit &zeit = FAuswertung->ErgZeiten.ErgZeit;
    spAuslesung->Show(GetLayoutName(WorkDB, fld_NameLayout->NameLayout()),
                      zeit.ncKen == ncOK ? ErgebnisText(FIsRead) : zeit.RptNCText(), FAuswertung->ChipSatz(),
                      FAuswertung->Lauf(WorkDB), MitEntfernten(FAuswertung->ChipSatz(), WorkDB, FAuswertung->Tabellen),
                      FIsRead);
  } else {
    spAuslesung->ShowNobody();
  }
  const bool isMember =
      isThere && IsTeamMember(WorkDB, TeamDB) && RefTeilnDB.Locate("IdNr", GetTeamLeaderIdNr(WorkDB, TeamDB));
  const QString hint =
      MLTranslate("Gutschrift, Zuschlag, Zusatzpunkte und Kommentare der Mannschaft werden bei %1 eingetragen");
  WriteHint(isMember ? hint.arg(GetLayoutName(RefTeilnDB, 0)) : QString());
  UpdateMenuExtra();
  tvWorkGridDB->viewport()->update();
}

// Then RefTeilnDB stands on the leader.
bool TTolvaZielChipsAuswertenForm::IsAtLeader(const TGridRecord &record, const TGridColumn &column)
{
  const QVariant team = record.Value("TeamIdNr");
  return !team.isNull() && LeaderSpalten.contains(column.Name()) && TeamDB.Locate("IdNr", team) &&
         TeamDB.Int("LeaderIdNr") != record.Int("IdNr") && RefTeilnDB.Locate("IdNr", TeamDB.Value("LeaderIdNr"));
}

void TTolvaZielChipsAuswertenForm::DrawCell(TGridCellLook &cell)
{
  const bool isAtLeader = IsAtLeader(cell.Record, cell.Column);
  if (isAtLeader)
    cell.Text = cell.Column.Editor().DisplayText(RefTeilnDB.Value(cell.Column.Field()));
  cell.Bold = cell.Column.Name() == "Ergebnis";
  if (cell.Focused)
    return;
  if (isAtLeader || IsZusatzChip(cell.Record))
    cell.TextColor = Grau;
  else if (cell.Record.Int("KatNr") == ReserveKatNr) // a card that waits for its runner
    cell.TextColor = Rot;
}

void TTolvaZielChipsAuswertenForm::UpdateMenuExtra()
{
  for (TVNMenuItem *item : {miZuordnen, miSchnellwertung})
    item->setEnabled(FIsRead && !FGeaendert);
  for (TVNMenuItem *item : {miPostenWerten, miCodeKontrolle})
    if (item)
      item->setEnabled(!FGeaendert);
  miInsert->setEnabled(tvWorkGridDB->FocusedRow() >= 0);
  miDelete->setEnabled(FIsRead && !FGeaendert);
}

// --- editing

bool TTolvaZielChipsAuswertenForm::IsInStempel() const
{
  const bool isInMenu = mnWorkMenue == focusWidget() || mnWorkMenue->isAncestorOf(focusWidget());
  return spAuslesung->isAncestorOf(isInMenu ? mnWorkMenue->FocusBefore() : focusWidget());
}

bool TTolvaZielChipsAuswertenForm::tvStempelKeyDown(const QKeyEvent &key)
{
  if (key.key() == Qt::Key_Insert)
    DoInsert();
  else if (key.key() == Qt::Key_Delete && key.modifiers() & Qt::ControlModifier)
    spAuslesung->DeleteStempel();
  else
    return tvWorkGridDBEditKeyDown(key);
  return true;
}

void TTolvaZielChipsAuswertenForm::BeginStempelEdit()
{
  if (!WorkDB.IsEditing())
    WorkDB.Edit();
  const QString zeit = Feld::Zeit[FormEtappe];
  if (!WorkDB.Modified()) // else the record could be left without a word
    WorkDB.Set(zeit, WorkDB.Value(zeit));
}

void TTolvaZielChipsAuswertenForm::DoInsert()
{
  spAuslesung->tvStempel->StoreCell();
  if (tvWorkGridDB->FocusedRow() < 0)
    return;
  if (const int codeNr = CreateDlg<TOLChipInsCodeForm>(this)->GetInsCodeNr(GetLayoutName(WorkDB, 0), false); codeNr > 0)
    spAuslesung->AddStempel(codeNr);
}

void TTolvaZielChipsAuswertenForm::DoPost()
{
  spAuslesung->tvStempel->StoreCell();
  TBaseWorkForm::DoPost();
}

void TTolvaZielChipsAuswertenForm::DoCancel()
{
  spAuslesung->tvStempel->CancelCell();
  TBaseWorkForm::DoCancel();
}

void TTolvaZielChipsAuswertenForm::EingabePruefen()
{
  const QString start = Feld::Start[FormEtappe], ziel = Feld::Ziel[FormEtappe];
  if ((IsFeldGeaendert(WorkDB, start) || IsFeldGeaendert(WorkDB, ziel)) && ZeitFeld(WorkDB, start) < KeineZeit &&
      IsZielVorStart(WorkDB, ZeitFeld(WorkDB, ziel), FormEtappe))
    AddSpaltenFehler(tvWorkGridDB->Column("Ziel#"), "Zielzeit frueher als Startzeit");
  if (const auto stempel = spAuslesung->Geaendert(); stempel && stempel->size() > MaxGespeicherteStempel)
    FehlerDlgAbort(this,
                   MLTranslate("Mehr als %1 Stempel koennen nicht gespeichert werden.").arg(MaxGespeicherteStempel));
  AbortOnFehler();
  FTeamFolge = FrageNachTeam(this, WorkDB, WorkDB.Int(Feld::NCKen[FormEtappe]), FormEtappe);
}

void TTolvaZielChipsAuswertenForm::AfterPruefen()
{
  if (!IsInStempel())
    TBaseWorkForm::AfterPruefen();
}

void TTolvaZielChipsAuswertenForm::WriteWithPost()
{
  const auto stempel = spAuslesung->Geaendert();
  TChipSatz jetzt(FAuswertung->ChipSatz(), IdNr());
  jetzt.ReadFromDB(ChipDB);
  if (stempel && Kennung(jetzt) != FGezeigt) // its punches would be lost
    AddSpaltenFehler(tvWorkGridDB->Column("Name"),
                     "Die Chip-Daten wurden inzwischen geaendert. Bitte Zuruecksetzen (Esc)!");
  else {
    if (IsFeldGeaendert(WorkDB, Feld::Start[FormEtappe]))
      HoleZielNach(WorkDB, FormEtappe);
    WriteKorrektur(WorkDB, FAuswertung->Tabellen, stempel ? &*stempel : nullptr);
    FolgeTeam(FTeamFolge, WorkDB);
  }
}

void TTolvaZielChipsAuswertenForm::WorkDBAfterPost(TTable &table)
{
  TBaseWorkForm::WorkDBAfterPost(table);
  ShowAuslesung();
}

void TTolvaZielChipsAuswertenForm::WorkDBAfterCancel(TTable &table)
{
  TBaseWorkForm::WorkDBAfterCancel(table);
  ShowAuslesung();
}

// --- commands. While they ask, cards are read and the cursor may move.

void TTolvaZielChipsAuswertenForm::DoDelete()
{
  if (IsInStempel())
    return spAuslesung->DeleteStempel();
  const int idNr = IdNr();
  const auto gezeigt = FGezeigt;
  if (!FrageNeinDlg(this, GetLayoutName(WorkDB, fld_NameLayout->NameLayout()),
                    "Chip-Daten dieses Teilnehmers wirklich loeschen?"))
    return;
  RunDBStep([&] {
    TZuordnung zuordnung(FormEtappe);
    zuordnung.PruefeGesehen(idNr, gezeigt);
    zuordnung.Loeschen(idNr);
    zuordnung.Commit();
  });
  UpdateForm();
}

void TTolvaZielChipsAuswertenForm::miZuordnenClick()
{
  const int von = IdNr();
  const auto gezeigt = GetKennungen(ChipDB); // the dialog reads what others have changed
  const TGewaehlt an = WaehleTeiln(this, FormEtappe);
  if (an.IdNr <= 0 || !GibAuslesung(this, FormEtappe, gezeigt, von, an))
    return;
  UpdateForm();
  WorkDB.Locate("IdNr", an.IdNr);
}

void TTolvaZielChipsAuswertenForm::miSchnellwertungClick()
{
  PrintAbschnitt(this, IdNr(), FormEtappe,
                 {fld_ZeitFormat->WKZeitFormat(), fld_ZeitAbs->WKZeitAbs(), fld_NameLayout->NameLayout()});
}
