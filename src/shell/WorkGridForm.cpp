#include "shell/WorkGridForm.h"

#include "eventdb/TolvaWKDaten.h"
#include "foundation/AppCfg.h"
#include "foundation/FormHelpers.h"
#include "foundation/FormIni.h"
#include "foundation/controls/Style.h"
#include "foundation/controls/VNGridEdits.h"
#include "platform/files/IniFile.h"
#include "platform/grid/GridFilterList.h"
#include "platform/windows/Feedback.h"
#include "shell/ColumnChooser.h"
#include "shell/FormHelp.h"

namespace {
constexpr char SettingsSection[] = "Settings";
constexpr int SearchWidth = 180;

// At most three quarters of the room are a slider's.
void LimitSlider(TVNSlidePanel *slider, int room)
{
  if (!slider->isHidden() && slider->IsOpened() && slider->OpenedSize() > room * 3 / 4)
    slider->SetOpenedSize(slider->MinOpenedSize());
}
} // namespace

TWorkGridForm::TWorkGridForm(QWidget *owner)
    : TFormMessageReceiver<QWidget>(owner ? owner->window() : nullptr, Qt::Window),
      TFeldPruefung(this)
{
  setAttribute(Qt::WA_DeleteOnClose);
}

QString TWorkGridForm::GetIniDateiName() const
{
  const QString name = GetFormIniName(HelpContext);
  return IsSpecialFormat ? InsertIniNameSuffix(name, AppCfg->GetSpecialIniText()) : name;
}

// --- controls

void TWorkGridForm::BuildFrame()
{
  TBuild form(this);
  form.Tight();
  BuildTitle(form);
  BuildMenu(form);
  TBuild middle = form.Row().Tight();
  BuildSettings(middle);
  BuildWork(middle);
  TBuild status = form.Panel(VN(WorkStatusLine));
  status.Add(VN(stf_Geaendert));
  status.Separator();
  status.Add(VN(stf_Hint));
  ConnectControls();
}

void TWorkGridForm::BuildTitle(TBuild &form)
{
  TBuild title = form.Panel(VN(FormTitle)).Row();
  FormTitle->SetFillColor(VNColor::Light);
  title.Add(VN(FormIcon));
  title.Stretch();

  TBuild view = title.SubMenu(VN(miAnsicht), VN(smAnsicht), "Ansicht", "Menues und Panels verbergen/anzeigen");
  TBuild parts = view.Panel("gb_Ansicht", "Ansicht");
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

  TBuild formats = title.SubMenu(VN(miFormate), VN(smFormate), "Formate", "Anzeige-Formate");
  formats.Panel(VN(gb_NameLayout), "Namen").Add(VN(fld_NameLayout));
  TBuild times = formats.Panel(VN(gb_ZeitFormat), "Zeitformat");
  times.Add(VN(fld_ZeitFormat));
  times.Add(VN(fld_ZeitAbs));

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

  title.Item(VN(miHilfe), "Hilfe", "Hilfe zu dieser Funktion", "F1", [this] { ShowHelpTopic(this, HelpContext); });
  miHilfe->setVisible(IsHelpInstalled());
}

void TWorkGridForm::BuildMenu(TBuild &form)
{
  TBuild menu = form.Panel(VN(mnWorkMenue));
  menu.Item(VN(miRefresh), "Aktualisieren", "Tabelle aktualisieren", "F5");
  menu.Item(VN(miInsert), "Neu", "Neueingabe", "key_Ins");
  menu.Item(VN(miDelete), "LoeschenDel", "Satz loeschen", "key_Ctrl+key_Del");
  menu.Item(VN(miPost), "Speichern", "Eingabe pruefen und speichern", "key_Enter");
  menu.Item(VN(miCancel), "Zuruecksetzen", "Alten Inhalt wiederherstellen", "key_Esc");
  menu.Panel(VN(mpSuchen)).Add(VN(miSuchen));
  miSuchen->setPlaceholderText("Suchen");
  miSuchen->SetLeftButton("Suchen", "Weiter suchen");
  miSuchen->setFixedWidth(SearchWidth);
  menu.Panel(VN(fld_MT)).Add(VN(fld_Etappe), "", "Aktuelle Etappe");
  fld_Etappe->SetRange(1, MaxEtappen);
  fld_Etappe->SetPrefix(MLTranslate("E_Stage"));
  fld_Etappe->findChild<QLineEdit *>()->setReadOnly(true); // a stage is stepped to, half a number is none
  for (QWidget *panel : {mpSuchen, fld_MT})
    panel->layout()->setContentsMargins(10, 0, 0, 0);
  fld_MT->hide();
}

void TWorkGridForm::BuildSettings(TBuild &middle)
{
  TBuild left = middle.Panel(VN(spWorkLeft), "Einstellungen");
  left.Panel(VN(gb_Settings), "Einstellungen");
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
  WorkGrid->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
  WorkPanel->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
  spWorkBottom->SetPlacement(TVNSlidePanel::Bottom);
  spWorkBottom->SetSizeLimits(150);
  for (QWidget *part : std::initializer_list<QWidget *>{TopPanel, WorkTabs, BottomPanel, spWorkBottom})
    part->hide();
}

void TWorkGridForm::ConnectControls()
{
  Connect(new QShortcut(Qt::Key_F1, this), &QShortcut::activated, this, [this] { miHilfe->click(); });
  Connect(fld_ShowWorkMenue, &TVNCheckbox::Changed, this,
          [this] { mnWorkMenue->setVisible(fld_ShowWorkMenue->isChecked()); });
  Connect(fld_ShowStatusbar, &TVNCheckbox::Changed, this,
          [this] { WorkStatusLine->setVisible(fld_ShowStatusbar->isChecked()); });
  Connect(fld_ShowLeftSlider, &TVNCheckbox::Changed, this,
          [this] { ShowSlider(spWorkLeft, fld_ShowLeftSlider->isChecked()); });
  Connect(fld_ShowBottomSlider, &TVNCheckbox::Changed, this,
          [this] { ShowSlider(spWorkBottom, fld_ShowBottomSlider->isChecked()); });
  Connect(fld_ShowWorkMenueCaptions, &TVNCheckbox::Changed, this,
          [this] { ShowMenuCaptions(fld_ShowWorkMenueCaptions->isChecked()); });
  Connect(fld_ZeitFormat, &TVNCombobox::Changed, this, &TWorkGridForm::ZeitFormatChange);
  Connect(fld_ZeitAbs, &TVNCombobox::Changed, this, &TWorkGridForm::ZeitFormatChange);
  Connect(fld_Etappe, &TVNSpinEdit::Changed, this, &TWorkGridForm::fld_EtappeChange);
  Connect(fld_GroupBy, &TVNCombobox::Changed, this, &TWorkGridForm::fld_GroupByChange);
  Connect(miSuchen, &TVNTextEdit::Changed, this, [this] { DoSuchen(miSuchen->text(), true); });
  Connect(miSuchen, &TVNTextEdit::LeftButtonClick, this, [this] { DoSuchen(miSuchen->text(), false); });
  Connect(spWorkBottom, &TVNSlidePanel::Closed, this, [this] { WorkGrid->setFocus(); });
}

void TWorkGridForm::ShowSlider(TVNSlidePanel *slider, bool show)
{
  slider->setVisible(show);
  if (show)
    slider->SetOpened(true);
}

void TWorkGridForm::ShowMenuCaptions(bool show)
{
  for (TVNMenuItem *item : mnWorkMenue->findChildren<TVNMenuItem *>())
    if (show)
      item->setText(FMenuCaptions.value(item, item->text()));
    else if (!item->icon().isNull()) { // else nothing would be left of it
      FMenuCaptions.insert(item, item->text());
      item->setText({});
    }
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
  TFormMessageReceiver::resizeEvent(event);
  const int least = spWorkBottom->MinOpenedSize();
  spWorkBottom->SetSizeLimits(least, std::max(least, WorkPanel->height() * 3 / 4));
}

void TWorkGridForm::miWorkGridColumnsClick()
{
  FChooser->Fill(ActiveView(), WorkGridColCustomizeBandIndex);
}

// --- formats

void TWorkGridForm::ReadSettings()
{
  if (miFormate->isHidden())
    return;
  const TIniFile ini(FormIniDateiName);
  const bool shared = AppCfg->UseWorkStdFormat;
  if (!gb_ZeitFormat->isHidden()) {
    fld_ZeitAbs->SetWKZeitAbs(shared ? AppCfg->WorkStdZeitAbs : ini.ReadBool(SettingsSection, "TimeAbs", true));
    fld_ZeitFormat->SetWKZeitFormat(shared ? AppCfg->WorkStdZeitFormat
                                           : TWKZeitFormat(ini.ReadInteger(SettingsSection, "TimeFormat", SSMMSS)));
  }
  if (!gb_NameLayout->isHidden())
    fld_NameLayout->SetNameLayout(shared ? AppCfg->WorkStdNameLayout
                                         : ini.ReadInteger(SettingsSection, "NameLayout", 0));
}

void TWorkGridForm::WriteSettings()
{
  if (miFormate->isHidden())
    return;
  TIniFile ini(FormIniDateiName);
  if (!gb_ZeitFormat->isHidden()) {
    ini.WriteBool(SettingsSection, "TimeAbs", fld_ZeitAbs->WKZeitAbs());
    ini.WriteInteger(SettingsSection, "TimeFormat", fld_ZeitFormat->WKZeitFormat());
  }
  if (!gb_NameLayout->isHidden())
    ini.WriteInteger(SettingsSection, "NameLayout", fld_NameLayout->NameLayout());
  ini.Save();
}

void TWorkGridForm::ZeitFormatChange()
{
  if (fld_ZeitAbs->WKZeitAbs())
    fld_ZeitFormat->CheckAbsolutFormat();
  if (!Creating)
    UpdateWKZeitSpalte();
}

void TWorkGridForm::UpdateWKZeitSpalte()
{
  SetWKZeitSpalteFormat(FindWKZeitSpalte());
}

void TWorkGridForm::SetWKZeitSpalteFormat(TGridColumn *column)
{
  auto *zeit = column ? column->EditorAs<TVNDXWKZeitEditProperties>() : nullptr;
  if (!zeit)
    return;
  zeit->SetFormat(fld_ZeitFormat->WKZeitFormat(), fld_ZeitAbs->WKZeitAbs(),
                  WKDaten ? WKDaten->GetAktNullzeit(FormEtappe) : KeineZeit);
  zeit->NegativErlaubt = !fld_ZeitAbs->WKZeitAbs();
  column->View()->viewport()->update();
}

// --- searching, stages, groups

void TWorkGridForm::DoSuchen(const QString &text, bool fromStart)
{
  const TWaitCursor waiting;
  if (!ActiveView()->Search(text, fromStart))
    Beep();
}

void TWorkGridForm::CheckEtappeFeld()
{
  fld_MT->setVisible(WKDaten && WKDaten->IsMTWK());
  if (!WKDaten)
    return;
  const QSignalBlocker filling(fld_Etappe);
  fld_Etappe->SetRange(1, WKDaten->IstEtappenAnz);
  fld_Etappe->SetValue(FormEtappe);
}

void TWorkGridForm::fld_EtappeChange()
{
  if (Creating)
    return;
  const TWaitCursor waiting;
  FormEtappe = fld_Etappe->Value();
  strEt = QString::number(FormEtappe);
  DoEtappeChange();
  UpdateWKZeitSpalte();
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
  if (message.Msg == TFormMsg::CloseSubMenus)
    HideSubMenus(this);
  else if (message.Msg == TFormMsg::RestoreSelection)
    DoRestoreSelection(message);
  else if (message.Msg == TFormMsg::GridFilter)
    if (TGridFilterList *list = ActiveView()->FilterList(); list && ActiveView()->FocusedRow() >= 0) {
      const QString text = ActiveView()->Text(ActiveView()->FocusedRow(), &list->Column());
      if (!list->Ticked().contains(text) && list->Toggle(text))
        list->Place(); // the text of the filter moved the header
    }
}
