// The menus of the main window, built from their tables, and what their commands do.

#include "foundation/messages/FormHelpers.h"
#include "platform/windows/Feedback.h"
#include "shell/forms/BaseDlgForm.h"
#include "shell/main/WKMainFensterForm.h"
#include "shell/main/WKMainForm.h"

#include <QLayout>

using namespace Cmd;

namespace {
constexpr int GroupWidth = 160, GroupMargin = 3;
}

// --- building

bool TWKMainForm::HasRow(int rules) const
{
  // Hidden drops a row in both kinds of program. The second bit depends on the program: the
  // product drops FamilyOnly rows, the family drops ProductOnly ones. A dropped row is not built
  // at all, so UpdateMenu cannot bring it back.
  return !(rules & (Hidden | (IsProduct() ? FamilyOnly : ProductOnly)));
}

void TWKMainForm::BuildMenu(TBuild &bar, const TMenu &menu)
{
  if (!HasRow(menu.Rules))
    return;
  // A menu without groups is itself a command in the bar. Own has no case in OpenCommand, so the
  // click does nothing unless a handler was registered under the menu's name.
  if (menu.Groups.isEmpty())
    return BuildCommand(bar, {{menu.Name, menu.Caption, menu.Hint, Own, menu.Rules}});

  TVNMenuItem *item;
  TVNSubMenu *subMenu;
  TBuild columns = bar.SubMenu(item, menu.Name, subMenu, menu.SubMenu, menu.Caption, menu.Hint);
  FMenuParts += {item, menu.Rules};
  std::optional<TBuild> column;
  for (const TMenuGroup &group : menu.Groups) {
    if (!HasRow(group.Rules))
      continue;
    // A group with Below goes under the last group that was built, in the same column. The first
    // group shown in a menu must not carry Below, because there is no column yet.
    if (!(group.Rules & Below)) {
      column = columns.Column();
      column->Container()->layout()->setSpacing(columns.Container()->layout()->spacing());
    }
    TVNGroupbox *box;
    TBuild content = column->Panel(box, group.Name, group.Caption);
    box->setMinimumWidth(GroupWidth);
    box->setSizePolicy(QSizePolicy::Preferred, QSizePolicy::Expanding);
    FMenuParts += {box, group.Rules};
    BuildGroup(group.Name, content);
    if (!group.Commands.isEmpty())
      content.Container()->layout()->setContentsMargins(GroupMargin, GroupMargin, GroupMargin, GroupMargin);
    for (TCommand command : group.Commands) {
      // The command is a copy, so the table keeps its own rules. With the rules of menu and group
      // merged in, HasRow, UpdateMenu and RunCommand need to look at the command only.
      command.Rules |= menu.Rules | group.Rules;
      if (command.How == Heading)
        content.Add<TVNHeaderPanel>(command.Name, command.Caption)->SetHighlightHeader(true);
      else if (HasRow(command.Rules))
        BuildCommand(content, {command, menu.Name, group.Name});
    }
  }
}

void TWKMainForm::BuildCommand(TBuild &group, TMenuEntry entry)
{
  const TCommand &command = entry.Command;
  const MLText hint = HasWindow(entry) ? command.Hint : "In diesem Programm nicht verfuegbar";
  // The click carries the name and not the entry, which is stored one line later. Item has to be
  // set before the insert, since FCommands keeps a copy.
  entry.Item = group.Item(command.Name, command.Caption, hint, "", [this, name = command.Name] { RunCommand(name); });
  FCommands.insert(command.Name, entry);
}

// --- what can be used

bool TWKMainForm::HasWindow(const TMenuEntry &entry) const
{
  if (entry.Command.How == Nothing)
    return false;
  const QString className = FormClass(entry);
  const TReportDef *report = entry.Command.How == Import ? FindReportDef(entry.Command.ReportId) : nullptr;
  // A command without a class counts as usable, because a handler does its work. An import needs
  // two registered forms, its dialog and the window of the report that opens afterwards.
  return className.isEmpty() ||
         (IsFormRegistered(className) && (!report || IsFormRegistered(FormClassOf(*report, IsProduct()))));
}

void TWKMainForm::UpdateMenu()
{
  // This holds every bit that is not met, also bits that are no conditions at all, so it is used
  // only together with ShownRules or EnabledRules.
  const int unmet = ~MetRules();
  const auto apply = [unmet](QWidget *part, int rules, bool hasWindow) {
    // A part without a shown rule keeps the visibility it has.
    if (rules & ShownRules)
      part->setVisible(!(rules & unmet & ShownRules));
    part->setEnabled(hasWindow && !(rules & unmet & (ShownRules | EnabledRules)));
  };
  for (const auto &[part, rules] : std::as_const(FMenuParts))
    apply(part, rules, true);
  // HasWindow is asked again each time because FormClass may name another class for another event.
  for (const TMenuEntry &entry : std::as_const(FCommands))
    apply(entry.Item, entry.Command.Rules, HasWindow(entry));
  FensterForm->UpdateFavoriten(IsWKOpen());
}

// --- running

const TWKMainForm::TMenuEntry *TWKMainForm::FindCommand(const QString &name) const
{
  const auto found = FCommands.constFind(name);
  return found == FCommands.cend() ? nullptr : &*found;
}

void TWKMainForm::OnCommand(const QString &name, const std::function<void(const TMenuEntry &)> &handler)
{
  // A later handler for the same name replaces the earlier one, so a derived class registers its
  // own after calling the inherited InitCommands.
  FHandlers.insert(name, handler);
}

void TWKMainForm::RunCommand(const QString &name)
{
  const TMenuEntry *entry = FindCommand(name);
  if (!entry || !entry->Item->isEnabled() || Closing) // a click may arrive after the one on "Beenden"
    return;
  // This comes before the windows are closed, so a command that is refused here leaves them open.
  // CheckCommand has no result and refuses by not returning.
  CheckCommand(*entry);
  const bool closesAll = entry->Command.Rules & ClosesAll || entry->Command.How == Import;
  if (closesAll && !CloseAllFenster())
    return;
  // Only OpenCommand can set this. After a handler it stays false, whatever the handler opened.
  bool isDone = false;
  RunGuarded([&] {
    if (const auto handler = FHandlers.value(name))
      handler(*entry);
    else
      isDone = OpenCommand(*entry);
  });
  if (Closing)
    return;
  if (closesAll && OpenForms().isEmpty()) // never under a window
    FollowWK(isDone && entry->Command.Rules & OpensEvent);
  else
    UpdateMenu();
}

bool TWKMainForm::OpenCommand(const TMenuEntry &entry)
{
  switch (entry.Command.How) {
  case Dialog:
    return OpenDlg(FormClass(entry), entry.Item) == mrOk;
  case Import:
    return OpenImportDlg(entry);
  case Work:
  case SingleWork:
  case List:
  case SingleList:
    return OpenFenster(FormClass(entry), entry.Item, entry.Command.How, entry.Command.ReportId);
  case NotAvailable:
    Beep();
    MeldungDlg(this, "Function not available", "This function will be implemented soon!\\\\nPlease be patient!");
    return false;
  default:
    return false;
  }
}

int TWKMainForm::OpenDlg(const QString &className, const TVNMenuItem *item, const QVariant &argument)
{
  const auto dialog = CreateDlgByName(className, this, argument);
  if (!dialog)
    throw std::logic_error(className.toStdString() + " is no dialog");
  CopyFormIcon(item, &*dialog);
  return dialog->ShowModal();
}

// The dialog gets the report number as text of nine digits, 5500003 as "005500003". The report
// opens only after OK.
bool TWKMainForm::OpenImportDlg(const TMenuEntry &entry)
{
  const int reportId = entry.Command.ReportId;
  return OpenDlg(FormClass(entry), entry.Item, QString::number(reportId).rightJustified(9, '0')) == mrOk &&
         OpenReportById(reportId);
}
