// The work windows and lists of the main window: opening, closing, and bringing them back at the next start.

#include "eventdb/tables/DBTable.h"
#include "foundation/messages/FormHelpers.h"
#include "foundation/messages/MessageDlg.h"
#include "foundation/settings/AppCfg.h"
#include "foundation/settings/FormIni.h"
#include "platform/files/IniFile.h"
#include "platform/windows/Feedback.h"
#include "shell/forms/WindowForm.h"
#include "shell/main/WKMainFensterForm.h"
#include "shell/main/WKMainForm.h"
#include "shell/settings/VNNetzwerkFehlerForm.h"

#include <QGuiApplication>
#include <QScopeGuard>

using namespace Cmd;

namespace {
constexpr char RecentSection[] = "RecentWindows", FavouritesSection[] = "Favourites";

// The keys are the positions 0, 1, 2 and so on. Without the erasing, a list that shrinks from
// three values to two would keep its old key 2. The caller has to save the file.
void WriteValues(TIniFile &ini, const QString &section, const QStringList &values)
{
  ini.EraseSection(section);
  for (int i = 0; i < values.size(); ++i)
    ini.WriteString(section, QString::number(i), values[i]);
}

// Keeps what stands before the first semicolon: "miExit;Caption;Hint" gives "miExit". Recent
// windows are stored without semicolons and come back whole.
QStringList ReadNames(const TIniFile &ini, const QString &section)
{
  QStringList names;
  for (const QString &key : ini.Keys(section))
    names += ini.ReadString(section, key).section(';', 0, 0);
  return names;
}

void ShowNoSuchList(QWidget *owner, const MLText &caption, qint64 reportId)
{
  const QString title = MLTranslate(caption) + ": " + QString::number(reportId);
  MeldungDlg(owner, title, "Please keep patient!\\\\nThis function will be implemented soon after the first release.");
}
} // namespace

// --- opening

QList<QPointer<TWindowForm>> TWKMainForm::OpenForms(const QString &className) const
{
  QList<QPointer<TWindowForm>> forms; // the newest first
  // A hidden window still counts when it has an entry in the window list. Object names lack the
  // first letter of the class, so "TOLRptSendEMailsForm" finds "OLRptSendEMailsForm". The
  // QPointers turn null when a window goes while a caller works through the list.
  for (TWindowForm *form : findChildren<TWindowForm *>())
    if ((!form->isHidden() || FensterForm->FindFenster(form)) &&
        (className.isEmpty() || form->objectName() == QStringView(className).mid(1)))
      forms.prepend(form);
  return forms;
}

TWindowForm *TWKMainForm::CreateFenster(const QString &className, const TVNMenuItem *item, const QVariant &argument)
{
  const TWaitCursor waiting;
  // Owns the form until it is set up, so an exception on the way, such as the one for a wrong
  // class, deletes it.
  std::unique_ptr<QWidget> created(CreateFormByName(className, this, argument));
  auto *form = qobject_cast<TWindowForm *>(created.get());
  if (!form)
    throw std::logic_error(className.toStdString() + " is no work window or list");
  CopyFormIcon(item, form);
  // Both coordinates below 1 are taken to mean that the form has no place yet. One at 0, 300 stays
  // where it is.
  if (form->x() < 1 && form->y() < 1)
    CenterFormOnMonitor(form, -1);
  return static_cast<TWindowForm *>(created.release());
}

bool TWKMainForm::OpenFenster(const QString &className, TVNMenuItem *item, THow how, int reportId)
{
  CheckNetzwerkFehler();
  HideSubMenus();
  // The single kinds reuse the newest open window of the class and return false, since nothing was
  // created. A list chosen from the menu has reportId 0 and is shown afresh; one asked for by its
  // id is only brought back.
  if (how == SingleWork || how == SingleList)
    if (const QPointer<TWindowForm> open = OpenForms(className).value(0)) {
      TWKMainFensterForm::BringBack(open);
      if (how == SingleList && reportId == 0) // whoever chooses it once more wants to see how things are now
        open->ShowWindow();
      return false;
    }
  TWindowForm *form = CreateFenster(className, item, reportId ? QVariant(reportId) : QVariant());
  // The entry is made before the window is shown, because changes of caption or status are ignored
  // for a window that has none.
  FensterForm->AddFenster(item, form, how == List || how == SingleList);
  form->ShowWindow();
  return true;
}

bool TWKMainForm::OpenReportById(int reportId)
{
  const TReportDef *report = FindReportDef(reportId);
  const TMenuEntry *entry = report ? FindCommand(report->Item) : nullptr;
  // An unknown id or command leaves the name empty. The check for a registered class must then
  // fail, as entry is used unchecked below.
  const QString className = entry ? FormClassOf(*report, IsProduct()) : QString();
  if (!IsFormRegistered(className))
    return false;
  // With Anew the open window is closed first, so that the list can be built again for this id.
  if (const QPointer<TWindowForm> open = OpenForms(className).value(0); open && report->Rules & Anew)
    open->close();
  OpenFenster(className, entry->Item, report->How, reportId);
  return true;
}

// The window finds the list that it sends in its FormArgument, as a QObject. It stands in no window list.
bool TWKMainForm::OpenSendEMails(int reportId, QObject *source)
{
  const QString className = "TOLRptSendEMailsForm";
  // Only these ids are accepted; another one returns false, and HandleFormMessage then tells the
  // user.
  if (!QList{2010203, 2010210, 4090202, 5500200}.contains(reportId) || !IsFormRegistered(className))
    return false;
  CheckNetzwerkFehler();
  CreateFenster(className, nullptr, QVariant::fromValue(source))->ShowWindow();
  return true;
}

void TWKMainForm::HandleFormMessage(TFormMessage &message)
{
  // The opening happens inside the conditions, so a branch is entered only when it failed. After a
  // success the later tests do not match, as the message has another Msg.
  if (message.Msg == TFormMsg::OpenReport && !OpenReportById(int(message.WParam)))
    ShowNoSuchList(this, "Bericht", message.WParam);
  else if (message.Msg == TFormMsg::EMailReport && !OpenSendEMails(int(message.WParam), message.Sender))
    ShowNoSuchList(this, "EMails verschicken", message.WParam);
  else if (message.Msg == TFormMsg::CloseSubMenus)
    HideSubMenus(message.WParam == 1 ? nullptr : this);
}

// --- the window list

void TWKMainForm::ChangeFensterItemCaption(QWidget *form, bool, const QString &caption)
{
  // A window without an entry, such as the one of OpenSendEMails, is passed over.
  if (TVNFensterMenuItem *entry = FensterForm->FindFenster(form))
    entry->SetCaption(caption);
}

void TWKMainForm::ChangeFensterItemStatus(QWidget *form, bool, bool isMinimized)
{
  if (TVNFensterMenuItem *entry = FensterForm->FindFenster(form))
    entry->btnForm->SetHighlightLink(isMinimized);
}

void TWKMainForm::RemoveFensterFromItems(QWidget *form, bool)
{
  FensterForm->RemoveFenster(form);
}

// Stores the work windows and the favourites, but not the open lists. The object name of an item
// is its command name, which is how both are found again; ReadNames drops the caption and hint.
void TWKMainForm::WriteFensterListe()
{
  QStringList recent, favourites;
  for (const TVNMenuItem *item : FensterForm->OpenWorks())
    recent += item->objectName();
  for (const TVNMenuItem *item : FensterForm->Favoriten()) {
    const TCommand &command = FindCommand(item->objectName())->Command;
    favourites += item->objectName() + ';' + command.Caption + ';' + command.Hint;
  }
  TIniFile ini(AppCfg->GetIniDateiName());
  WriteValues(ini, RecentSection, recent);
  WriteValues(ini, FavouritesSection, favourites);
  ini.Save();
}

void TWKMainForm::ReadFavoriten()
{
  // A name that has no command in this program is skipped.
  for (const QString &name : ReadNames(TIniFile(AppCfg->GetIniDateiName()), FavouritesSection))
    if (const TMenuEntry *entry = FindCommand(name))
      FensterForm->AddFavorit(entry->Item);
}

// A window that brings the program down must not do so at every start: it is stored again only once it is open.
void TWKMainForm::OpenRecentWindows()
{
  // Leaves before the section is erased, so without an event the stored names are not lost here.
  if (!IsWKOpen() || Closing)
    return;
  TIniFile ini(AppCfg->GetIniDateiName());
  const QStringList names = ReadNames(ini, RecentSection);
  ini.EraseSection(RecentSection);
  ini.Save();
  // Each name is guarded by itself, so one window that fails does not keep the others from
  // opening.
  for (const QString &name : names)
    RunGuarded([&] { RunCommand(name); });
  // When the program was closed meanwhile, SaveMainSettings has stored the list and closed the
  // windows; writing now would replace it with an empty one.
  if (!Closing)
    WriteFensterListe();
}

// --- closing

bool TWKMainForm::CloseAllFenster()
{
  if (!OpenForms().isEmpty() &&
      !FrageIstOKDlg(this, "Hinweis",
                     "Um diese Funktion ausfuehren zu koennen, muessen alle Fenster geschlossen werden."))
    return false;
  // The first test skips a window that went with an earlier one, the second one that was deleted
  // by close itself. A deletion that is only posted is carried out at once.
  for (const QPointer<TWindowForm> &form : OpenForms())
    if (form && form->close() && form) // gone before the event is
      QCoreApplication::sendPostedEvents(form, QEvent::DeferredDelete);
  // False when a window refused to close.
  return OpenForms().isEmpty();
}

// No window closes unless all agree.
bool TWKMainForm::CloseQuery()
{
  const QList<QPointer<TWindowForm>> forms = OpenForms();
  // The windows are only asked here, and the first refusal ends the questions. A window that
  // disappears during them arrives as null and counts as agreed.
  return std::all_of(forms.begin(), forms.end(), [](TWindowForm *form) { return !form || form->AgreesToClose(); });
}

void TWKMainForm::SaveMainSettings()
{
  // Runs when the method is left, so the windows are still open while WriteFensterListe records
  // them. They were asked in CloseQuery and close without a question, before the database engine
  // stops.
  const auto stop = qScopeGuard([this] { // also when the settings cannot be written
    for (const QPointer<TWindowForm> &form : OpenForms())
      if (form)
        form->CloseWithoutQuery();
    StopDBEngine();
  });
  WriteFensterListe();
  const QString iniName = AppCfg->GetIniDateiName();
  WriteFormPosition(FensterForm, iniName);
  WriteFormPosition(this, iniName);
  TIniFile ini(iniName);
  ini.WriteInteger("Splash", "MainLeft", x());
  ini.WriteInteger("Splash", "MainWidth", width());
  // The monitor is stored as its position in Qt's list of screens, counted from 0.
  ini.WriteInteger("Splash", "MainMonitor", int(QGuiApplication::screens().indexOf(screen())));
  ini.Save();
  AppCfg->WriteAppCfg();
}
