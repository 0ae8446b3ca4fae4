#pragma once
// All menus and commands of the main window, and the lists that other windows open by their report id, as tables
// (MenuTables.cpp). A window only registers its class (TFormRegistration); until then its command is disabled.

#include "foundation/text/MLTranslate.h"

#include <QList>

namespace Cmd {
// What a command does. The window finds in its FormArgument: a list its report id, where the row has one; an import
// dialog the id of its report as a text of nine digits.
enum THow {
  Dialog,
  Import, // a dialog and, after OK, the list of the report id
  Work,   // a new window among the work windows
  SingleWork,
  List, // a new window among the lists
  SingleList,
  Own, // a handler of the main window
  NotAvailable,
  Nothing,
  Heading, // no command: stands above the next ones
};

// Those of a menu hold for its groups, those of a group for its commands.
enum TRule {
  Always = 0,
  // who has it at all
  FamilyOnly = 1 << 0,
  ProductOnly = 1 << 1,
  Hidden = 1 << 2,
  // when it is shown
  OnlyMT = 1 << 3,
  OnlySI = 1 << 4,
  OnlyEmit = 1 << 5,
  OnlyTeams = 1 << 6,
  OnlyRogaine = 1 << 7,
  OnlyWithLive = 1 << 8,
  OnlyWithoutLive = 1 << 9,
  // when it is enabled
  NeedsEvent = 1 << 10,
  NeedsArchiv = 1 << 11,
  NeedsNoTeams = 1 << 12,
  NeedsJagdstart = 1 << 13,
  NeedsStoredLive = 1 << 14,
  NeedsEventor = 1 << 15,
  // how it runs
  ClosesAll = 1 << 16,  // all windows, after a question
  OpensEvent = 1 << 17, // after OK the settings name the event to open
  WithMT = 1 << 18,     // the family's class has a twin "...MTForm" for all stages
  Assigned = 1 << 19,   // the event must be known to the web service of the group
  IntoArchiv = 1 << 20, // a download that needs an archive
  Anew = 1 << 21,       // an open window of the class is closed first
  // where it stands
  Below = 1 << 22,   // a group: under the one before, not in a column of its own
  InTitle = 1 << 23, // a menu: in the row above the menu bar

  ShownRules = OnlyMT | OnlySI | OnlyEmit | OnlyTeams | OnlyRogaine | OnlyWithLive | OnlyWithoutLive,
  EnabledRules = NeedsEvent | NeedsArchiv | NeedsNoTeams | NeedsJagdstart | NeedsStoredLive | NeedsEventor,
};
} // namespace Cmd

struct TCommand {
  const char *Name; // of its menu item; favourites and the windows of the last run are stored by it
  MLText Caption, Hint;
  Cmd::THow How;
  int Rules = Cmd::Always;
  const char *Family = "";
  const char *Product = ""; // empty: the product opens the family's class too
  int ReportId = 0;
};

struct TMenuGroup {
  const char *Name;
  MLText Caption;
  int Rules;
  QList<TCommand> Commands;
};

// Without a sub-menu it is a command itself.
struct TMenu {
  const char *Name;
  const char *SubMenu;
  MLText Caption, Hint;
  int Rules;
  QList<TMenuGroup> Groups;
};

struct TReportDef {
  int ReportId;
  const char *Item; // gives the picture, and is the command of a favourite
  Cmd::THow How;
  int Rules;
  const char *Family;
  const char *Product = "";
};

const QList<TMenu> &MainMenus();
const QList<TReportDef> &ReportDefs();

// The commands of all menus, each with the rules of its menu and group.
QList<TCommand> AllCommands();
const TReportDef *FindReportDef(int reportId);

// Of a TCommand or TReportDef.
template <class TRow> QString FormClassOf(const TRow &row, bool isProduct)
{
  return isProduct && *row.Product ? row.Product : row.Family;
}
