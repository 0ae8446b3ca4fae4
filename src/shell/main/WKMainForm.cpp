/*
 * Brings the main window from an empty object to a usable program, shows the state of the open
 * event, and ends it all in order. Init runs the start as one fixed sequence: settings, handlers,
 * controls, language, window places, checks, and last the event of the previous run. An event
 * counts as open when both WKDaten and the folder in AppCfg->LAstWKVerz are there. The methods
 * that open or forget an event change these two, and UpdateTitle shows the result. Creating and
 * Closing mark the two ends of the run and keep window events from acting on a half-built or
 * half-stored program.
 */
#include "shell/main/WKMainForm.h"

#include "eventdb/event/TolvaWKDaten.h"
#include "foundation/controls/Pictures.h"
#include "foundation/controls/Style.h"
#include "foundation/messages/FormHelpers.h"
#include "foundation/messages/MessageDlg.h"
#include "foundation/settings/AppCfg.h"
#include "foundation/settings/FormIni.h"
#include "foundation/settings/NetworkCheck.h"
#include "foundation/settings/SystemHelpers.h"
#include "foundation/text/Allgemein.h"
#include "foundation/text/LocaleFormats.h"
#include "foundation/text/MLTranslator.h"
#include "platform/files/FileError.h"
#include "platform/files/IniFile.h"
#include "platform/grid/GridView.h"
#include "platform/windows/AtWork.h"
#include "platform/windows/Feedback.h"
#include "platform/windows/ScreenRoom.h"
#include "shell/events/WKFolders.h"
#include "shell/forms/FormHelp.h"
#include "shell/main/SampleEvents.h"
#include "shell/main/WKMainFensterForm.h"
#include "shell/settings/ProgramInfo.h"

#include <QBoxLayout>
#include <QCloseEvent>
#include <QDeadlineTimer>
#include <QFile>
#include <QGuiApplication>
#include <QScreen>
#include <QTimer>
#include <QWindow>

namespace {
constexpr int OrgWidth = 900, OrgHeight = 400, Gap = 10;
constexpr int LeastWidth = 700; // menus open inside the window

// A height of 0 keeps the size that GetAppFont gives. The palette is copied and put back with one
// colour changed, so the other colours of the label stay.
void SetLook(QWidget *label, const QColor &color, bool bold, int height = 0)
{
  QFont font = GetAppFont(bold);
  if (height > 0)
    font.setPixelSize(height);
  label->setFont(font);
  QPalette colors = label->palette();
  colors.setColor(QPalette::WindowText, color);
  label->setPalette(colors);
}

bool IsWKFolder(const QString &folder)
{
  return TUrWKDaten::CHeckWKApp(folder, AktWKApp);
}
} // namespace

// With CustomizeWindowHint only the listed parts appear, so there is no maximize button. The rest
// waits for Init, because InitApp and other pure virtual methods cannot be called before the
// derived object is complete.
TWKMainForm::TWKMainForm()
{
  setWindowFlags(Qt::Window | Qt::CustomizeWindowHint | Qt::WindowTitleHint | Qt::WindowMinimizeButtonHint |
                 Qt::WindowCloseButtonHint);
}

// Windows stand on the event, and both on the settings.
TWKMainForm::~TWKMainForm()
{
  // Set before any child goes, so that a change of activation during the deletions makes
  // changeEvent return early.
  Closing = true;
  // Direct children that delete themselves on close are destroyed here, while WKDaten still
  // exists. Other children would go only in the QWidget destructor, after the members of this
  // class.
  for (QWidget *child : findChildren<QWidget *>(Qt::FindDirectChildrenOnly))
    if (child->testAttribute(Qt::WA_DeleteOnClose))
      const std::unique_ptr<QWidget> gone(child);
  // FAppCfg is a member and is destroyed only after this body, so the settings outlive the event.
  WKDaten.reset();
}

// --- the start

void TWKMainForm::Init()
{
  const TWaitCursor waiting;
  SetMainForm(this);
  // The class name without its first letter, so TWKMainForm would give "WKMainForm".
  // PlaceMainWindows looks for the stored position under this name.
  setObjectName(QString(metaObject()->className()).mid(1));
  FTranslator = std::make_unique<TMLTranslator>(this);
  FTranslator->SetLanguage(LanguageOfUser()); // until the settings are known
  if (const QString missing = FTranslator->MissingFile(); !missing.isEmpty())
    MeldungDlg(this, "Sprachdatei nicht gefunden",
               MLTranslate("Language file not found:") + " " + missing + "\r\n" +
                   MLTranslate("Please reinstall the application."));
  // Only a file error is turned into a message and an orderly end; another exception leaves Init.
  // AbortStart does not return, so the steps below can use AppCfg.
  try {
    InitApp();
  } catch (const EFileError &error) {
    AbortStart(error.Message);
  }
  InstallHouseStyle(AppCfg->UseWindowsFont);
  InitCommands();
  BuildControls();
  FTranslator->SaveOwnerNative();
  ApplyLanguage();
  UpdateMenu();
  PlaceMainWindows();
  show();
  const QDeadlineTimer patience(200);
  // The events are processed at least once, and for about 200 ms at most when the window does not
  // get exposed.
  do
    ProcessMessages(); // so that it is painted: a server can take its time
  while (!windowHandle()->isExposed() && !patience.hasExpired());
  CheckProgramFolders();
  if (IsHelpInstalled() && !QFile::exists(AppCfg->HelpFile))
    ShowHelpTopic(this, HelpContents); // says what is missing
  // The start can go on without the guarded steps. OpenLastWK is called unguarded because it
  // guards the opening itself.
  RunGuarded([this] { CheckProgramDate(); });
  RunGuarded([] { RemoveKilledCopies(); });
  OpenLastWK();
  UpdateTitle();
  // Written after OpenLastWK, which may have gone back to the local folders or forgotten the
  // event. A language chosen at the first start is stored here too.
  RunGuarded([] { AppCfg->WriteAppCfg(); });
  FinishStart();
}

// Abort has to leave by an exception: the method is declared noreturn, and its callers go on below
// as if it never came back.
void TWKMainForm::AbortStart(const QString &error)
{
  FehlerDlg(this, error);
  MeldungDlg(this, GetAppNameVersion(), "Programm wird abgebrochen");
  Abort();
}

void TWKMainForm::FinishStart()
{
  // Must come before UpdateTitle, which hides the title, the date and the choice of events as long
  // as Creating is set. From here on closeEvent may also accept a close.
  Creating = false;
  lbl_Init->hide();
  mnHauptMenue->setEnabled(true);
  FormTitle->setEnabled(true);
  MainStatusLine->setFocus();
  ReadFavoriten();
  UpdateTitle();
  UpdateMenu();
  FensterForm->show();
  QTimer::singleShot(0, this, Guarded([this] { OpenRecentWindows(); })); // when this window is on the screen
}

// The window list in the corner of the monitor of the last run, this window beside it; both keep their widths.
void TWKMainForm::PlaceMainWindows()
{
  setMinimumWidth(LeastWidth);
  resize(OrgWidth, OrgHeight);
  // Without a stored width, as at the first start, the default size and the list's own size are
  // the starting point.
  if (const QString ini = AppCfg->GetIniDateiName(); TIniFile(ini).HasKey(objectName(), "Width")) {
    ReadFormPosition(this, ini);
    ReadFormPosition(FensterForm, ini);
  }
  // screenAt gives null when the stored centre lies on no monitor, for instance because one was
  // unplugged. The current screen of the window is used then.
  const QScreen *monitor = QGuiApplication::screenAt(geometry().center());
  const QRect room = RoomForWindows(monitor ? *monitor : *screen()).adjusted(Gap, Gap, -Gap, -Gap);
  // The list gets a third of the room at most, and never so much that less than LeastWidth
  // remains. In a room 1004 wide a third is 334, but 1004 - 700 - 10 = 294, so 294 is the limit.
  const int beside = room.width() - LeastWidth - Gap;
  FensterForm->resize(FensterForm->size().boundedTo({std::min(room.width() / 3, beside), room.height()}));
  FensterForm->move(room.topLeft());
  const int taken = FensterForm->width() + Gap;
  // The width is at least what the menu bar asks for, but the room has the last word: with a list
  // of 294, 304 are taken and 700 remain. The height is OrgHeight again, whatever was stored.
  resize(qMin(qMax(width(), mnHauptMenue->sizeHint().width()), room.width() - taken), OrgHeight);
  move(room.left() + taken, room.top());
}

// Called at the start and after each command that may change the language. The table style holds
// copies of the date format and calendar words, so it is read, changed in these two fields and set
// again. A Sprache other than 2 gives English dates.
void TWKMainForm::ApplyLanguage()
{
  FTranslator->SetCfgFileName(GetMLTranslatorIniName());
  FTranslator->SetLanguage(AppCfg->Sprache);
  SetDateLanguage(AppCfg->Sprache == 2 ? QLocale::German : QLocale::English);
  TGridStyle tables = TGridView::Style();
  tables.DateFormat = LocaleFormats().ShortDate;
  tables.Calendar = LocaleFormats().Words;
  TGridView::SetStyle(tables);
  AppCfg->AssignHelpFile();
  TranslateTexts();
  UpdateTitle();
}

// At the first start the user sees where everything will be kept, and may change it.
void TWKMainForm::CheckProgramFolders()
{
  // Both dialogs run while Creating is still set, so ChangeLanguage leaves the writing to Init.
  // The results of FindCommand are used unchecked: both commands must exist by now. The network
  // check below is skipped, as ChangeSettingsPath makes it after an OK.
  if (!AppCfg->VerzRegKeyFound) {
    RunGuarded([this] { ChangeLanguage(*FindCommand("miCfgLanguage")); });
    RunGuarded([this] { ChangeSettingsPath(*FindCommand("miCfgSettingsPath")); });
    return;
  }
  if (const QString locked = AppCfg->CHeckAppSettingsRights(); !locked.isEmpty())
    AbortStart(MLTranslate("Unzureichende Zugriffsrechte auf Programmeinstellungen") + ":\r\n" + locked);
  CheckNetworkSettings();
}

// Another version of the program may bring new demo events.
void TWKMainForm::CheckProgramDate()
{
  TIniFile ini(AppCfg->GetIniDateiName());
  // The dates are compared for equality, so a change to an older program counts as well. Without
  // the data folder nothing is recorded, and the next start tries again.
  if (ini.ReadString("General", "ProgramDate") == ProgramDate || !FolderExists(AppCfg->aktDatenVerz))
    return;
  InstallSampleEvents(this, TSamples::AddMissing);
  ini.WriteString("General", "ProgramDate", ProgramDate);
  ini.Save();
}

// --- the controls

void TWKMainForm::BuildControls()
{
  setWindowIcon(GetPicture("Programm"));
  FensterForm = new TWKMainFensterForm(this);
  // A change by the user is stored at once and does not wait for the end of the program.
  Connect(FensterForm, &TWKMainFensterForm::FavoritenChanged, this, [this] {
    UpdateMenu();
    WriteFensterListe();
  });
  TBuild form(this);
  form.Tight();

  TBuild title = form.Panel(VN(FormTitle)).Row();
  FormTitle->SetFillColor(VNColor::Light);
  // The stretch comes before the menus with Cmd::InTitle, which pushes them to the right end of
  // the title line.
  title.Stretch();
  TBuild bar = form.Panel(VN(mnHauptMenue));
  BuildMenuBar(bar);
  for (const TMenu &menu : MainMenus())
    BuildMenu(menu.Rules & Cmd::InTitle ? title : bar, menu);
  mnHauptMenue->setEnabled(false); // until the start is done
  FormTitle->setEnabled(false);

  form.Add(VN(fld_Logo))->SetFillColor(BackgroundColor);
  fld_Logo->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
  // Has to be set before BuildLogo, which fetches it with fld_Logo->layout() and casts it to a
  // QBoxLayout without a check. The menus are built earlier still, because BuildLogo takes its
  // button texts from their commands.
  auto *page = new QVBoxLayout(fld_Logo);
  page->setContentsMargins(40, 25, 40, 25);
  BuildLogo(TBuild(fld_Logo));
  BuildStatusLine(form.Panel(VN(MainStatusLine)));
}

// What the window shows while no menu is open: the program, and which event is open or how to get one.
void TWKMainForm::BuildLogo(TBuild page)
{
  TBuild logo = page.Row();
  logo.Add(VN(img_Logo))->SetPicture(GetPicture("Programm"), {56, 56});
  SetLook(logo.Add(VN(fld_AppId), "Tolvaro"), VNColor::Glyph, true, 32);
  logo.Stretch();

  auto *column = static_cast<QBoxLayout *>(fld_Logo->layout());
  // One part of the spare height goes above the texts and two parts below: of 90 free pixels, 30
  // stand above and 60 below.
  column->addStretch(1);
  SetLook(page.Add(VN(lbl_Init), "Bitte warten, initialisiere ..."), Qt::blue, true, 19);
  SetLook(page.Add(VN(FormTitleText)), VNColor::Text, true, 24);
  SetLook(page.Add(VN(fld_WKDatum)), VNColor::Glyph, false, 15);
  for (TVNLabel *label : {lbl_Init, FormTitleText, fld_WKDatum}) {
    label->setAlignment(Qt::AlignCenter);
    label->setWordWrap(true);
  }
  TBuild choice = page.Panel(VN(fld_KeinWK)).Row();
  fld_KeinWK->layout()->setContentsMargins(0, Gap, 0, 0);
  choice.Stretch();
  // The lambda copies the pointer to the command name, since the list is gone after the loop while
  // the literal remains. The buttons go through RunCommand and so behave like the menu items.
  for (const auto &[button, command] : {std::pair("btn_WKAuswaehlen", "miWKAuswaehlen"), {"btn_WKNeu", "miWKNeu"}})
    choice.Add<TVNButton>(button, FindCommand(command)->Command.Hint, "", [this, name = command] { RunCommand(name); })
        ->setMinimumSize(190, 34);
  choice.Stretch();
  column->addStretch(2);
}

// Separators that UpdateTitle hides together with their field are members; the others stay visible
// and need only a name.
void TWKMainForm::BuildStatusLine(TBuild status)
{
  status.Add(VN(stf_ChipSystem));
  status.Add(VN(sep_ChipSystem));
  status.Add(VN(stf_WKArt));
  status.Add(VN(sep_WKArt));
  status.Add(VN(stf_WKVerz))->SetEllipsis(ekPath);
  status.Stretch();
  status.Add<TVNMenuSeparator>("sep_IsRemote");
  status.Add(VN(stf_IsRemote));
  status.Add<TVNMenuSeparator>("sep_CopyRight");
  status.Add(VN(stf_CopyRight));
  status.Add<TVNMenuSeparator>("sep_AppDatum");
  status.Add(VN(stf_AppDatum))->setToolTip("Datum dieser Programmversion");
}

// --- the open event

bool TWKMainForm::IsWKOpen() const
{
  return WKDaten && !AppCfg->LAstWKVerz.isEmpty();
}

bool TWKMainForm::IsRemote(const QString &folder) const
{
  return IsRemoteDrive(folder);
}

void TWKMainForm::OpenLastWK()
{
  // A copy, because LAstWKVerz may be replaced below while the last message must still name the
  // folder that was looked for.
  const QString last = AppCfg->LAstWKVerz;
  if (last.isEmpty())
    return;
  bool isFound = IsWKFolder(last);
  // Only a missing network folder leads to the local one. The data folder falls back to the
  // default when no local one is known, and the event folder is then tested again.
  if (!isFound && IsRemote(last)) {
    FehlerDlg(this, "Der zuletzt benutzte Netzwerk-Ordner wurde nicht gefunden.\\\\n"
                    "Es wird auf den lokalen Betrieb zurueckgesetzt.");
    AppCfg->aktDatenVerz =
        AppCfg->LAstDatenVerzLokal.isEmpty() ? AppCfg->GetWKDefaultVerz() : AppCfg->LAstDatenVerzLokal;
    AppCfg->LAstWKVerz = AppCfg->LAstWKVerzLokal;
    isFound = IsWKFolder(AppCfg->LAstWKVerz);
  }
  if (isFound) { // when it cannot be opened, that was said, or the user has said no
    if (OpenWK())
      RunGuarded([] { TUrWKDaten::RemoveObsoleteLogVerz(AppCfg->LAstWKVerz); });
    return;
  }
  ForgetWK();
  FehlerDlg(this, MLTranslate("Zuletzt bearbeiteter Wettkampf wurde nicht gefunden") + ":\r\n" + last);
}

bool TWKMainForm::OpenWK()
{
  const TWaitCursor waiting;
  // The old event is released before the new one is created, so the two are never held together.
  WKDaten.reset();
  if (RunGuarded([this] { CreateWKDaten(); }))
    return true;
  // The folder is taken out of the settings, or the next start would try the same event again.
  ForgetWK();
  return false;
}

void TWKMainForm::ForgetWK()
{
  WKDaten.reset();
  RunGuarded([] { AppCfg->UpdateWKVerz({}); });
}

// An event stays open when its folder is still that of the settings. It is opened anew when reopen
// is set, when the folder differs, or when a command such as RestoreDemos has released WKDaten.
void TWKMainForm::FollowWK(bool reopen)
{
  const QString folder = AppCfg->LAstWKVerz;
  if (folder.isEmpty())
    WKDaten.reset();
  else if (reopen || !WKDaten || !IsSamePath(WKDaten->aktWKVerz, folder))
    OpenWK();
  UpdateTitle();
  UpdateMenu();
}

void TWKMainForm::UpdateTitle()
{
  const bool isOpen = IsWKOpen();
  const QString product = QCoreApplication::applicationName();
  setWindowTitle(isOpen ? WKDaten->Bez + "  -  " + product
                        : product + "  " + MLTranslate("- kein Wettkampf ausgewaehlt -"));
  FormTitleText->setText(isOpen ? WKDaten->Bez : MLTranslate("Kein Wettkampf ausgewaehlt"));
  fld_WKDatum->setText(isOpen ? WKDaten->EtappeNzDatum[1].toString(LocaleFormats().ShortDate) + ", " +
                                    MLTranslate("Nullzeit") + " " +
                                    TWKZeit(WKDaten->EtappeNullZeit[1], SSMM, 0, true).RptText()
                              : MLTranslate("Zum Ausprobieren stehen Demo-Wettkaempfe zur Auswahl."));
  FormTitleText->setVisible(!Creating);
  fld_WKDatum->setVisible(!Creating);
  // Has to run before fld_KeinWK is hidden, while the focus can still be found inside it.
  if (isOpen && fld_KeinWK->isAncestorOf(focusWidget())) // else it would go on to a menu
    MainStatusLine->setFocus();
  fld_KeinWK->setVisible(!Creating && !isOpen);

  for (QWidget *field : std::initializer_list<QWidget *>{stf_ChipSystem, sep_ChipSystem, stf_WKArt, sep_WKArt})
    field->setVisible(isOpen);
  if (isOpen) {
    const QColor colors[] = {Qt::darkGreen, Qt::blue, Qt::darkMagenta};
    stf_ChipSystem->setText(MLTranslate(WKDaten->ChipSystem == 0 ? "cs_Emit" : "cs_SPORTIdent"));
    // The qualified call takes the text of TZRWKDaten itself, even where the class of the open
    // event overrides it.
    stf_WKArt->setText(IsProduct() ? WKDaten->GetWKArtTextKurz(WKDaten->WKArt)
                                   : WKDaten->TZRWKDaten::GetWKArtTextKurz(WKDaten->WKArt));
    // The clamp keeps the index inside the three colours: a WKArt of 5 takes the last one, a
    // negative one the first.
    SetLook(stf_WKArt, colors[std::clamp(WKDaten->WKArt, 0, 2)], false);
  }
  const bool isRemote = isOpen && IsRemote(AppCfg->LAstWKVerz);
  stf_WKVerz->setText(isOpen ? AppCfg->LAstWKVerz : QString());
  stf_IsRemote->setText(MLTranslate(isRemote ? "Netzwerk" : "Lokal"));
  SetLook(stf_IsRemote, isRemote ? Qt::darkMagenta : Qt::darkGreen, isRemote);
  stf_CopyRight->setText(GetAppNameVersion() + " " + NoticeText);
  stf_AppDatum->setText(DotStrToDate(ProgramDate).toString(LocaleFormats().ShortDate));
}

// Other windows may have changed what the menus depend on.
void TWKMainForm::changeEvent(QEvent *event)
{
  TFormMessageReceiver::changeEvent(event);
  if (event->type() != QEvent::ActivationChange || Creating || Closing)
    return;
  if (!isActiveWindow())
    return HideSubMenus(this);
  // Guarded, as an exception must not pass from an event handler into Qt.
  RunGuarded([this] {
    UpdateTitle();
    UpdateMenu();
  });
}

// --- the end

void TWKMainForm::closeEvent(QCloseEvent *event)
{
  // The order matters: a close after the end has begun is accepted without questions, and
  // CloseQuery, which may ask the user, comes only when nothing else forbids closing.
  event->setAccepted(Closing || (!Creating && !IsAtWork(this) && CloseQuery()));
  // The exchange lets only the first accepted close go on, so the settings are saved and Closed is
  // emitted once.
  if (!event->isAccepted() || std::exchange(Closing, true))
    return;
  try {
    SaveMainSettings();
  } catch (...) { // nothing keeps the program from ending
  }
  FensterForm->hide();
  emit Closed();
}
