/*
 * Keeps a tool window with three groups of entries: favourites, open work windows and open
 * reports. Each entry ties a menu item to buttons, and in the two open groups also to a form. The
 * groups themselves are the only list: EntriesOf reads the child widgets, so adding or removing an
 * entry is a change of parent. UpdateMarks must follow each such change to bring the indicators,
 * the hint label and the close buttons back in line.
 */
#include "shell/main/WKMainFensterForm.h"

#include "foundation/controls/Build.h"
#include "foundation/messages/MessageDlg.h"
#include "platform/windows/Feedback.h"

#include <QBoxLayout>
#include <QCloseEvent>

namespace {
// The message in btnFavClick spells out the limit as 10, so the two change together.
constexpr int NarrowWidth = 245, NarrowHeight = 665, Margin = 4, MaxFavoriten = 10;

// Many commands are called "Kategorien"; outside of its menu the hint tells which one it is.
QString CaptionOutsideMenu(const TVNMenuItem &item)
{
  const QList<TVNMenuItem *> items = item.window()->findChildren<TVNMenuItem *>();
  const auto isAlike = [&](const TVNMenuItem *other) { return !other->SubMenu() && other->text() == item.text(); };
  // An item without a submenu counts itself, so 1 means its text is unique. With two items called
  // "Kategorien" the hint is used, unless it is empty.
  return std::ranges::count_if(items, isAlike) < 2 || item.toolTip().isEmpty() ? item.text() : item.toolTip();
}
} // namespace

TWKMainFensterForm::TWKMainFensterForm(QWidget *mainForm)
    : QWidget(mainForm, Qt::Tool | Qt::CustomizeWindowHint | Qt::WindowTitleHint)
{
  setObjectName("WKMainFensterForm");
  setWindowTitle("Fensters");
  // Showing this window must not take the focus from the one being worked in; the next attribute
  // keeps its hints visible while it is inactive.
  setAttribute(Qt::WA_ShowWithoutActivating);
  setAttribute(Qt::WA_AlwaysShowToolTips);
  resize(NarrowWidth, NarrowHeight);

  TBuild(this).Add(VN(tbFenster));
  layout()->setContentsMargins(Margin, Margin, Margin, Margin);
  tbFenster->SetVertical(true);
  TBuild groups(tbFenster);
  groups.Add(VN(fld_Favoriten), "Favoriten");
  groups.Add(VN(fld_OpenWorks), "Work_Forms");
  groups.Add(VN(fld_OpenReports), "Berichte");
  for (TVNGroupbox *group : {fld_Favoriten, fld_OpenWorks, fld_OpenReports}) {
    group->SetShowOpenButton(true);
    auto *entries = new QVBoxLayout(group->Content());
    entries->setContentsMargins(Margin, Margin, Margin, Margin);
    entries->setSpacing(1);
  }
  TBuild(fld_Favoriten)
      .Add(VN(lbl_KeineFavoriten), "Der Stern an einem offenen Fenster macht es zum Favoriten.")
      ->setWordWrap(true);
  lbl_KeineFavoriten->setEnabled(false);
  lbl_KeineFavoriten->setMargin(Margin);
  TBuild(fld_OpenWorks).Add(VN(miCloseWorkForms), "Alle schliessen", "Alle offenen Arbeitsfenster schliessen", [this] {
    CloseAll(fld_OpenWorks);
  });
  TBuild(fld_OpenReports).Add(VN(miCloseReportForms), "Alle schliessen", "Alle offenen Berichte schliessen", [this] {
    CloseAll(fld_OpenReports);
  });
  UpdateMarks();
}

// It ends with the main window.
void TWKMainFensterForm::closeEvent(QCloseEvent *event)
{
  // A spontaneous event comes from the window system, such as Alt+F4, and is refused with a beep.
  // A close() from the program is accepted.
  event->setAccepted(!event->spontaneous());
  if (event->spontaneous())
    Beep(TBeep::Warning);
}

// --- entries

QList<TVNFensterMenuItem *> TWKMainFensterForm::EntriesOf(TVNGroupbox *group)
{
  return group->findChildren<TVNFensterMenuItem *>();
}

QList<TVNMenuItem *> TWKMainFensterForm::ItemsOf(TVNGroupbox *group)
{
  QList<TVNMenuItem *> items;
  for (const TVNFensterMenuItem *entry : EntriesOf(group))
    items += entry->OrgMenuItem;
  return items;
}

TVNFensterMenuItem *TWKMainFensterForm::AddEntry(TVNGroupbox *group, TVNMenuItem *item)
{
  auto *entry = TBuild(group).Add<TVNFensterMenuItem>("");
  entry->OrgMenuItem = item;
  entry->btnForm->setIcon(item->icon());
  entry->btnForm->setToolTip(item->toolTip());
  return entry;
}

// One of its own buttons may be at work.
void TWKMainFensterForm::RemoveEntry(TVNFensterMenuItem *entry)
{
  entry->hide();
  // Takes the entry out of its group at once. Deletion waits for the event loop, and until then
  // EntriesOf would still find it and UpdateMarks would count it.
  entry->setParent(this);
  entry->deleteLater();
  UpdateMarks();
}

void TWKMainFensterForm::UpdateMarks()
{
  const QList<TVNMenuItem *> open = ItemsOf(fld_OpenWorks) + ItemsOf(fld_OpenReports);
  // A favourite counts as open when its menu item also belongs to an entry in one of the two other
  // groups.
  for (TVNFensterMenuItem *favorit : EntriesOf(fld_Favoriten))
    favorit->ShowOpenIndicator(open.contains(favorit->OrgMenuItem));
  lbl_KeineFavoriten->setVisible(Favoriten().isEmpty());
  miCloseWorkForms->setEnabled(!EntriesOf(fld_OpenWorks).isEmpty());
  miCloseReportForms->setEnabled(!EntriesOf(fld_OpenReports).isEmpty());
}

// --- open windows

void TWKMainFensterForm::AddFenster(TVNMenuItem *item, QWidget *form, bool isReport)
{
  TVNFensterMenuItem *entry = AddEntry(isReport ? fld_OpenReports : fld_OpenWorks, item);
  entry->OrgForm = form;
  entry->SetCaption(form->windowTitle());
  entry->btnClose->setToolTip(MLTranslate("Dieses Fenster schliessen"));
  entry->btnFav->setToolTip(MLTranslate("Dieses Fenster zu Favoriten hinzufuegen"));
  // With the form as context, these two connections end when it is destroyed, so the captured
  // pointer is not used afterwards.
  Connect(entry->btnForm, &QAbstractButton::clicked, form, [form] { BringBack(form); });
  Connect(entry->btnClose, &QAbstractButton::clicked, form, [form] { form->close(); });
  Connect(entry->btnFav, &QAbstractButton::clicked, this, [this, item] { btnFavClick(item); });
  // Covers forms that are deleted without a call of RemoveFenster. The entry is the context, so
  // once it has been deleted itself, the form's end no longer reaches it.
  connect(form, &QObject::destroyed, entry, [this, entry] { RemoveEntry(entry); });
  UpdateMarks();
}

TVNFensterMenuItem *TWKMainFensterForm::FindFenster(const QWidget *form) const
{
  for (TVNFensterMenuItem *entry : EntriesOf(fld_OpenWorks) + EntriesOf(fld_OpenReports))
    if (entry->OrgForm == form)
      return entry;
  return nullptr;
}

void TWKMainFensterForm::RemoveFenster(const QWidget *form)
{
  if (TVNFensterMenuItem *entry = FindFenster(form))
    RemoveEntry(entry);
}

void TWKMainFensterForm::BringBack(QWidget *form)
{
  // Clears only the minimized flag, so a window that was maximized before comes back maximized.
  form->setWindowState(form->windowState() & ~Qt::WindowMinimized);
  form->show();
  form->raise();
  form->activateWindow();
}

void TWKMainFensterForm::CloseAll(TVNGroupbox *group)
{
  // Closing a form may delete it, and with it its entry, so the loop runs over a copy. QPointer
  // turns null for forms that vanished while an earlier one was closing. Entries A, B, C are
  // closed as C, B, A.
  QList<QPointer<QWidget>> forms;
  for (const TVNFensterMenuItem *entry : EntriesOf(group))
    forms.prepend(entry->OrgForm);
  for (const QPointer<QWidget> &form : forms)
    if (form)
      form->close();
}

// --- favourites

void TWKMainFensterForm::btnFavClick(TVNMenuItem *item)
{
  // The limit is tested before the duplicate, so with ten favourites even a repeated click gets
  // this message instead of the beep.
  if (Favoriten().size() >= MaxFavoriten)
    FehlerDlgAbort(this, "Es duerfen maximal 10 Favoriten angelegt werden.");
  if (Favoriten().contains(item))
    return Beep(TBeep::Warning);
  AddFavorit(item);
  emit FavoritenChanged();
}

// Adds without testing the limit and without emitting FavoritenChanged; both belong to the click
// in btnFavClick. A duplicate is ignored silently.
void TWKMainFensterForm::AddFavorit(TVNMenuItem *item)
{
  if (Favoriten().contains(item))
    return;
  TVNFensterMenuItem *entry = AddEntry(fld_Favoriten, item);
  entry->SwitchToFav();
  // Opening a favourite goes through the menu item itself, so it takes the same path as a click in
  // the menu.
  Connect(entry->btnForm, &QAbstractButton::clicked, item, [item] { item->click(); });
  Connect(entry->btnFav, &QAbstractButton::clicked, this, [this, entry] {
    RemoveEntry(entry);
    emit FavoritenChanged();
  });
  UpdateMarks();
}

// Brings captions, hints and enabled states of the favourites up to date with their menu items;
// AddFavorit sets no caption, so this has to run after it. The items are dereferenced unchecked
// and must outlive their entries.
void TWKMainFensterForm::UpdateFavoriten(bool isWKOpen)
{
  for (TVNFensterMenuItem *entry : EntriesOf(fld_Favoriten)) {
    const TVNMenuItem *item = entry->OrgMenuItem;
    entry->SetCaption(CaptionOutsideMenu(*item));
    entry->btnForm->setToolTip(item->toolTip());
    // Both conditions must hold: with no event open the button is off even if the menu item is
    // enabled.
    entry->btnForm->setEnabled(isWKOpen && item->isEnabled());
    entry->btnClose->setToolTip(MLTranslate("Dieses Fenster ist bereits geoeffnet"));
    entry->btnFav->setToolTip(MLTranslate("Dieses Fenster aus den Favoriten entfernen"));
  }
}
