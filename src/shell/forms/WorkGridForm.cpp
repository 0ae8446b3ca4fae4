#include "shell/forms/WorkGridForm.h"

#include "foundation/settings/AppCfg.h"
#include "platform/grid/GridFilterList.h"
#include "platform/windows/Feedback.h"
#include "shell/forms/ColumnChooser.h"

#include <QLayout>

namespace {
constexpr int SearchWidth = 90; // at least
} // namespace

// --- controls

void TWorkGridForm::BuildFrame()
{
  TBuild form(this);
  form.Tight();
  BuildTitle(form);
  BuildMenu(form);
  TBuild middle = form.Row().Tight();
  BuildLeft(middle);
  BuildWork(middle);
  BuildStatus(form.Panel(VN(WorkStatusLine)));
  ConnectControls();
  TBuild settings(gb_Settings);
  BuildSettings(settings);
}

void TWorkGridForm::BuildViewMenu(TBuild &parts)
{
  parts.Add(VN(fld_ShowWorkMenue), "Menueleiste");
  parts.Add(VN(fld_ShowLeftSlider), "Slider links", "Slider mit den Einstellungen");
  parts.Add(VN(fld_ShowStatusbar), "Statuszeile");
  parts.Add(VN(fld_ShowBottomSlider), "Slider unten");
  parts.Add(VN(fld_ShowWorkMenueCaptions), "Text in Menueleiste");
  for (TVNCheckbox *box : {fld_ShowWorkMenue, fld_ShowLeftSlider, fld_ShowStatusbar, fld_ShowBottomSlider}) {
    box->setChecked(true);
    box->hide();
  }
  fld_ShowWorkMenueCaptions->setChecked(true);
}

void TWorkGridForm::BuildTitleMenus(TBuild &title)
{
  title
      .SubMenu(VN(miWorkGridColumns), VN(smWorkGridColumns), "Spalten", "dx_Click here to show/hide/move columns",
               &TWorkGridForm::miWorkGridColumnsClick)
      .Panel("gb_WorkGridColumns", "Spalten")
      .Add(VN(fld_WorkGridColumns));
  FChooser = new TColumnChooser(fld_WorkGridColumns);

  TBuild layout = title.SubMenu(VN(miWorkGridLayout), VN(smWorkGridLayout), "Layout",
                                "Tabellen-Layout\\\\nOptimieren, Zuruecksetzen");
  TBuild table = layout.Panel("gb_WorkGridLayout", "Tabellen-Layout");
  table.Item(VN(miOptimizeWorkGrid), "Optimieren", "Spaltenbreiten optimieren", "", [this] {
    const TWaitCursor waiting;
    OptimizeGrid();
  });
  table.Item(VN(miRestoreWorkGrid), "Zuruecksetzen", "Tabellen-Layout zuruecksetzen", "",
             &TWorkGridForm::miRestoreWorkGridClick);
  table.Add(VN(fld_GroupBy), "Gruppieren");
  fld_GroupBy->hide();
}

void TWorkGridForm::BuildMenu(TBuild &form)
{
  TBuild menu = form.Panel(VN(mnWorkMenue));
  menu.Item(VN(miRefresh), "Aktualisieren", "Tabelle aktualisieren", "F5");
  menu.Item(VN(miInsert), "Neu", "Neueingabe", "key_Ins");
  menu.Item(VN(miDelete), "LoeschenDel", "Satz loeschen", "key_Ctrl+key_Del");
  menu.Item(VN(miPost), "Speichern", "Eingabe pruefen und speichern", "key_Enter");
  menu.Item(VN(miCancel), "Zuruecksetzen", "Alten Inhalt wiederherstellen", "key_Esc");
  BuildCommands(menu);
  menu.Panel(VN(mpSuchen)).Add(VN(miSuchen));
  miSuchen->setPlaceholderText("Suchen");
  miSuchen->SetLeftButton("Suchen", "Weiter suchen");
  miSuchen->setMinimumWidth(SearchWidth);
  miSuchen->setSizePolicy(QSizePolicy::Preferred, QSizePolicy::Fixed);
  mpSuchen->setSizePolicy(QSizePolicy::Preferred, QSizePolicy::Fixed);
  mpSuchen->layout()->setContentsMargins(10, 0, 8, 0);
  BuildEtappe(menu);
}

void TWorkGridForm::BuildLeft(TBuild &middle)
{
  middle.Panel(VN(spWorkLeft), "Einstellungen").Add(VN(tbWorkLeft));
  tbWorkLeft->SetVertical(true);
  TBuild(tbWorkLeft).Panel(VN(gb_Settings), "Einstellungen");
  spWorkLeft->SetSizeLimits(200);
  spWorkLeft->SetOpenedSize(230);
  spWorkLeft->hide();
}

void TWorkGridForm::BuildWork(TBuild &middle)
{
  TBuild work = middle.Panel(VN(WorkPanel)).Tight();
  work.Panel(VN(TopPanel));
  work.Add(VN(WorkTabs));
  work.Add(VN(WorkGrid));
  work.Panel(VN(BottomPanel));
  work.Panel(VN(spWorkBottom));
  WorkPanel->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
  spWorkBottom->SetPlacement(TVNSlidePanel::Bottom);
  spWorkBottom->SetSizeLimits(150);
  for (QWidget *part : std::initializer_list<QWidget *>{TopPanel, WorkTabs, BottomPanel, spWorkBottom})
    part->hide();
}

void TWorkGridForm::ConnectControls()
{
  ShowWith(fld_ShowWorkMenue, mnWorkMenue);
  ShowWith(fld_ShowStatusbar, WorkStatusLine);
  ShowWith(fld_ShowLeftSlider, spWorkLeft);
  ShowWith(fld_ShowBottomSlider, spWorkBottom);
  ShowCaptionsWith(fld_ShowWorkMenueCaptions, mnWorkMenue);
  Connect(fld_GroupBy, &TVNCombobox::Changed, this, &TWorkGridForm::fld_GroupByChange);
  Connect(miSuchen, &TVNTextEdit::Changed, this, [this] { DoSuchen(miSuchen->text(), true); });
  Connect(miSuchen, &TVNTextEdit::LeftButtonClick, this, [this] { DoSuchen(miSuchen->text(), false); });
  Connect(spWorkBottom, &TVNSlidePanel::Closed, this, [this] { WorkGrid->setFocus(); });
}

void TWorkGridForm::SetSpaltePosition(TGridColumn *column, bool visible, int &index)
{
  if (!column)
    return;
  column->SetVisible(visible);
  column->View()->MoveColumn(column->Index(), index++);
}

// --- layouts

void TWorkGridForm::SaveOrgLayout()
{
  GridLayouts.SaveOrg(*WorkGrid, FormIniDateiName);
}

void TWorkGridForm::RestoreLayout()
{
  const QString &ini = FormIniDateiName;
  GridLayouts.Restore(*WorkGrid, ini, *this);
  for (TVNSlidePanel *slider : {spWorkLeft, spWorkBottom})
    if (!slider->isHidden())
      slider->ReadFromIni(ini);
}

void TWorkGridForm::SaveLayout()
{
  if (!SAveLayout)
    return;
  const QString &ini = FormIniDateiName;
  GridLayouts.Save(*WorkGrid, ini, *this);
  for (const TVNSlidePanel *slider : {spWorkLeft, spWorkBottom})
    if (!slider->isHidden())
      slider->WriteToIni(ini);
}

void TWorkGridForm::RestoreOrgLayout()
{
  GridLayouts.RestoreOrg(*ActiveView(), FormIniDateiName);
}

void TWorkGridForm::miRestoreWorkGridClick()
{
  RestoreOrgLayout();
  for (TVNSlidePanel *slider : {spWorkLeft, spWorkBottom})
    slider->SetOpenedSize(slider->MinOpenedSize());
}

void TWorkGridForm::OptimizeGrid()
{
  ActiveView()->FitColumns();
}

void TWorkGridForm::CheckSliderSizes()
{
  LimitSlider(spWorkBottom, WorkPanel->height());
  LimitSlider(spWorkLeft, width());
}

void TWorkGridForm::resizeEvent(QResizeEvent *event)
{
  TWindowForm::resizeEvent(event);
  if (!isVisible()) // the parts have no sizes yet
    return;
  const int least = spWorkBottom->MinOpenedSize();
  spWorkBottom->SetSizeLimits(least, std::max(least, WorkPanel->height() * 3 / 4));
}

void TWorkGridForm::miWorkGridColumnsClick()
{
  FChooser->Fill(ActiveView(), WorkGridColCustomizeBandIndex);
}

std::optional<TWindowForm::TFormate> TWorkGridForm::StdFormate() const
{
  if (!AppCfg->UseWorkStdFormat)
    return {};
  return TFormate{AppCfg->WorkStdZeitAbs, AppCfg->WorkStdZeitFormat, AppCfg->WorkStdNameLayout};
}

// --- searching and groups

void TWorkGridForm::DoSuchen(const QString &text, bool fromStart)
{
  const TWaitCursor waiting;
  if (!ActiveView()->Search(text, fromStart))
    Beep();
}

void TWorkGridForm::AddGroup(const MLText &caption, TGridColumn *column)
{
  FGroups += column;
  fld_GroupBy->addItem(MLTranslate(caption));
  fld_GroupBy->show();
}

bool TWorkGridForm::HasGroups() const
{
  return std::ranges::any_of(FGroups,
                             [this](const TGridColumn *column) { return column && column->View() == ActiveView(); });
}

void TWorkGridForm::DoGroupByChange()
{
  ActiveView()->ClearSorting();
  ActiveView()->GroupBy(FGroups.value(fld_GroupBy->currentIndex()));
}

void TWorkGridForm::fld_GroupByChange()
{
  if (Creating)
    return;
  const auto update = qScopeGuard([this] { UpdateMenu(); });
  const TWaitCursor waiting;
  DoGroupByChange();
}

// The header's list opens with the value of the focused row ticked, so that one click shows the rows of its kind.
void TWorkGridForm::HandleFormMessage(TFormMessage &message)
{
  TWindowForm::HandleFormMessage(message);
  if (message.Msg == TFormMsg::GridFilter)
    if (TGridFilterList *list = ActiveView()->FilterList(); list && ActiveView()->FocusedRow() >= 0) {
      const QString text = ActiveView()->Text(ActiveView()->FocusedRow(), &list->Column());
      if (!list->Ticked().contains(text, Qt::CaseInsensitive) && list->Toggle(text))
        list->Place(); // the text of the filter moved the header
    }
}
