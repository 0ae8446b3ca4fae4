#include "startlists/windows/StartboxForm.h"

#include "entries/Meldungen.h"
#include "entries/WKCursor.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "foundation/controls/InputControl.h"
#include "foundation/controls/Pictures.h"
#include "foundation/messages/FormHelpers.h"
#include "foundation/messages/MessageDlg.h"
#include "platform/windows/Feedback.h"
#include "startlists/Startplan.h"

#include <QKeyEvent>
#include <QLayout>

// --- controls

void TStartboxForm::BuildBoxen(const MLText &noDataText, const MLText &caption)
{
  tvWorkGridDB = AddView({.Name = "tvOrg", .Caption = caption, .NoDataText = noDataText});
  Boxen = new TBoxGrid(tvWorkGridDB);
  Connect(Boxen, &TBoxGrid::ZelleChanged, this, &TStartboxForm::ZelleChanged);
  tvWorkGridDB->installEventFilter(this);
}

TGridView *TStartboxForm::BuildListe(const QString &viewName, const MLText &caption, const MLText &noDataText)
{
  constexpr int LeastWidth = 150;
  TBuild panel = TBuild(WorkPanel->parentWidget()).Panel(VN(spListe), caption);
  spListe->SetPlacement(TVNSlidePanel::Right);
  spListe->SetSizeLimits(LeastWidth);
  auto *grid = panel.Add<TGrid>("KatGrid");
  grid->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
  Liste = grid->AddView(viewName);
  Liste->SetNoDataText(noDataText);
  Liste->SetAppending(false);
  Liste->installEventFilter(this);
  Liste->OnKeyDown = [this](const QKeyEvent &key) { return tvWorkGridDBEditKeyDown(key); };
  Connect(Liste, &TGridView::FocusedRowChanged, this, &TStartboxForm::ListeChanged);
  return Liste;
}

TBuild TStartboxForm::BuildPanel(const char *name, const MLText &caption)
{
  BottomPanel->show();
  TBuild panel = TBuild(BottomPanel).Panel(FPanel, name, caption);
  FPanel->installEventFilter(this);
  return panel;
}

TVNTextEdit *TStartboxForm::NurLesen(TVNTextEdit *field, int width)
{
  field->setReadOnly(true);
  field->setFixedWidth(width);
  return field;
}

void TStartboxForm::BuildKnoepfe(TBuild &row)
{
  row.Add(VN(btn_Post), "Speichern", "", [this] { miPostClick(); });
  row.Add(VN(btn_Cancel), "Zuruecksetzen", "", [this] { miCancelClick(); });
  SetDiscardsInput(btn_Cancel);
}

void TStartboxForm::BuildPfeile(TBuild &row, const QString &name, const MLText &vorher, const MLText &naechste)
{
  const auto add = [&](TVNButton *&button, const QString &art, const MLText &hint, const QString &picture, int step) {
    row.Add(button, ("btn_" + art + name).toUtf8().constData(), "", hint, [this, step] {
      SelectInZelle(FIndex + step);
      FocusPanel();
    });
    button->setIcon(GetPicture(picture));
  };
  add(FVorher, "Prev", vorher, "MonatZurueck", -1);
  add(FNaechste, "Next", naechste, "MonatVor", 1);
}

void TStartboxForm::RestoreLayout()
{
  TBaseWorkForm::RestoreLayout();
  if (spListe)
    spListe->ReadFromIni(FormIniDateiName);
}

void TStartboxForm::SaveLayout()
{
  TBaseWorkForm::SaveLayout();
  if (spListe)
    spListe->WriteToIni(FormIniDateiName);
}

// --- what is in the panel

void TStartboxForm::LoadQuietly(const std::function<void()> &load)
{
  const bool was = std::exchange(FLoading, true);
  const auto done = qScopeGuard([&] { FLoading = was; });
  load();
}

void TStartboxForm::ShowInPanel(int nr)
{
  FNr = nr;
  ClearFehler();
  LoadQuietly([&] { LoadPanel(nr); });
  SetGeaendert(false);
  UpdateMenu();
}

void TStartboxForm::SelectInZelle(int index)
{
  if (!CheckGeaendert())
    Abort();
  const TBoxZelle &zelle = Boxen->Zelle();
  FIndex = std::clamp(index, 0, std::max(0, int(zelle.size()) - 1));
  FOrt = {Boxen->Box(), Boxen->Zeit()};
  ShowInPanel(zelle.value(FIndex).Nr);
}

void TStartboxForm::SelectNr(int nr)
{
  const TBoxZelle &zelle = Boxen->Zelle();
  const auto start = std::ranges::find(zelle, nr, &TBoxStart::Nr);
  if (start == zelle.end() && nr > 0 && nr == NrInListe())
    ShowInPanel(nr);
  else
    SelectInZelle(start == zelle.end() ? 0 : int(start - zelle.begin()));
}

void TStartboxForm::RefreshBoxen(int nr)
{
  const TWaitCursor waiting;
  LoadQuietly([this] { RunDBStep([this] { ShowBoxen(); }); });
  SelectNr(nr);
}

void TStartboxForm::ZelleChanged()
{
  if (Creating || FLoading || IsDragging)
    return;
  if (FGeaendert) { // back to where the change belongs
    Boxen->FocusZelle(FOrt.first, FOrt.second);
    CheckGeaendert();
  } else {
    SelectInZelle(0);
  }
}

void TStartboxForm::ListeChanged()
{
  if (Creating || FLoading || IsDragging || !Liste->hasFocus())
    return;
  if (CheckGeaendert())
    ListeGewaehlt(true);
}

void TStartboxForm::FocusPanel()
{
  FFelder.value(0)->setFocus(Qt::TabFocusReason); // what is typed replaces it
}

// --- changing it

void TStartboxForm::PanelChanged()
{
  if (Creating || FLoading || FGeaendert)
    return;
  SetGeaendert(true);
  UpdateMenu();
}

bool TStartboxForm::CheckGeaendert()
{
  if (!FGeaendert)
    return true;
  ClearFehler();
  AddFeldFehler(FFelder.value(0), "Bitte Aenderungen Speichern (Eingabe) oder Zuruecksetzen (Esc)!");
  FocusGrid();
  Beep(TBeep::Error);
  return false;
}

void TStartboxForm::DoPost()
{
  ClearFehler();
  CheckEditFelder();
  if (!CheckActiveInput(this))
    Abort();
  EingabePruefen();
  AbortOnFehler();
  RunDBStep([this] { StorePanel(); });
  SetGeaendert(false);
  LoadQuietly([this] { FocusGrid(); }); // else the panel would show what the grid has focused
  RefreshBoxen(FNr);
}

void TStartboxForm::DoCancel()
{
  ShowInPanel(FNr); // first: a field does not let go what is no time or number
  LoadQuietly([this] { FocusGrid(); });
}

void TStartboxForm::UpdateForm()
{
  TBaseWorkForm::UpdateForm();
  UpdateWKZeitSpalte();
  RefreshBoxen(FNr);
}

void TStartboxForm::UpdateWKZeitSpalte()
{
  TBaseWorkForm::UpdateWKZeitSpalte();
  const TWKZeitFormat format = fld_ZeitFormat->WKZeitFormat();
  const int nullzeit = WKDaten->EtappeNullZeit[FormEtappe];
  Boxen->OnGetZeit = [=, isAbs = fld_ZeitAbs->WKZeitAbs()](int zeit) {
    return TWKZeit(zeit, format, nullzeit, isAbs).RptText();
  };
  const bool isLang = format == SSMMSSZ || format == SSMMSSHH;
  Boxen->SetZeitBreite(isLang ? 85 : 65);
}

// --- by course

void TStartboxForm::CheckVakantplaetze()
{
  TVakantStand stand;
  RunDBStep([&] { stand = PruefeVakantplaetze(); });
  if (stand.OhneAngabe)
    MeldungDlg(this, windowTitle(), "Fuer einige Kategorien wurden keine Vakantplaetze definiert.");
  if (!stand.Abweichend ||
      !FrageNeinDlg(this, windowTitle(),
                    "In einigen Kategorien fehlen Vakantplaetze.\\\\nDiese werden jetzt erzeugt bzw. angepasst."))
    return;
  TVakantAnz anz;
  RunDBStep([&] { anz = GleicheVakantplaetzeAb(); });
  MeldungDlg(this, windowTitle(),
             MLTranslate("Anzahl einfuegte Vakantplaetze") + ": " + QString::number(anz.Neu) + "\r\n" +
                 MLTranslate("Anzahl geloeschte Vakantplaetze") + ": " + QString::number(anz.Geloescht));
}

void TStartboxForm::CheckBahnZuordnung()
{
  const MLText fehlt = FehlendeBahnen(FormEtappe);
  if (!fehlt.isEmpty())
    MeldungDlg(this, windowTitle(), fehlt);
}

// --- keys and menus

bool TStartboxForm::eventFilter(QObject *watched, QEvent *event)
{
  if (event->type() == QEvent::FocusIn && isVisible() && !Creating && !FLoading && !FGeaendert && !IsDragging) {
    if (watched == tvWorkGridDB)
      RunGuarded([this] { SelectInZelle(FIndex); });
    else if (watched == Liste)
      RunGuarded([this] { ListeGewaehlt(false); });
  }
  if (watched == FPanel && event->type() == QEvent::MouseButtonPress)
    FocusPanel();
  if (event->type() != QEvent::KeyPress || !FFelder.contains(watched))
    return TBaseWorkForm::eventFilter(watched, event);
  const int key = static_cast<QKeyEvent *>(event)->key();
  const bool isEnter = key == Qt::Key_Return || key == Qt::Key_Enter;
  if (!isEnter && key != Qt::Key_Escape)
    return false;
  RunGuarded([&] {
    if (!isEnter)
      miCancelClick();
    else if (FGeaendert)
      miPostClick();
    else
      FocusGrid();
  });
  return true;
}

// Enter leads from the grids to the panel. A change that is there it stores, and Escape takes it back.
bool TStartboxForm::tvWorkGridDBEditKeyDown(const QKeyEvent &key)
{
  const bool isEnter = key.key() == Qt::Key_Return || key.key() == Qt::Key_Enter;
  if (FGeaendert && (isEnter || key.key() == Qt::Key_Escape)) {
    isEnter ? miPostClick() : miCancelClick();
    return true;
  }
  if (!isEnter || FNr == 0)
    return TBaseWorkForm::tvWorkGridDBEditKeyDown(key);
  FocusPanel();
  return true;
}

void TStartboxForm::UpdateMenuExtra()
{
  for (TVNButton *button : {btn_Post, btn_Cancel})
    button->setEnabled(FGeaendert);
  for (QWidget *field : FFelder)
    field->setEnabled(FNr > 0);
  const TBoxZelle &zelle = Boxen->Zelle();
  const int letzter = int(zelle.size()) - 1;
  const bool isInZelle = ActiveView() == Boxen->View && std::ranges::find(zelle, FNr, &TBoxStart::Nr) != zelle.end();
  for (TVNButton *button : {FVorher, FNaechste})
    button->setVisible(isInZelle && letzter > 0);
  FVorher->setEnabled(FIndex > 0 && !FGeaendert);
  FNaechste->setEnabled(FIndex < letzter && !FGeaendert);
}
