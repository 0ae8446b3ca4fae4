#include "shell/main/MenuCommands.h"

QList<TCommand> AllCommands()
{
  QList<TCommand> commands;
  for (const TMenu &menu : MainMenus())
    for (const TMenuGroup &group : menu.Groups)
      for (TCommand command : group.Commands)
        if (command.How != Cmd::Heading) {
          command.Rules |= menu.Rules | group.Rules;
          commands += command;
        }
  return commands;
}

const TReportDef *FindReportDef(int reportId)
{
  for (const TReportDef &report : ReportDefs())
    if (report.ReportId == reportId)
      return &report;
  return nullptr;
}
