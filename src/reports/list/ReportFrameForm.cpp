#include "reports/list/ReportFrameForm.h"

#include "eventdb/event/TolvaWKDaten.h"
#include "foundation/settings/AppCfg.h"
#include "foundation/settings/FormIni.h"
#include "platform/files/IniFile.h"
#include "shell/forms/ColumnChooser.h"

#include <QBoxLayout>

namespace {
constexpr QSize FirstSize(1300, 680);
constexpr int MinZoom = 11, MaxZoom = 150, ZoomStep = 5, LeastSettingsWidth = 200;
} // namespace

TReportFrameForm::TReportFrameForm(QWidget *owner)
    : TWindowForm(owner),
      ReportGrid(new TVNReportGrid(this)),
      ReportWriter(this, ReportGrid),
      LabelLayout(this),
      ReportLayouts(ReportWriter),
      LabelLayouts(LabelLayout)
{
  resize(FirstSize);
}

// --- controls

void TReportFrameForm::BuildFrame()
{
  TBuild form(this);
  form.Tight();
  BuildTitle(form);
  gb_ZeitFormat->hide();
  BuildMenu(form);
  BuildLayoutMenu(form);
  TBuild middle = form.Row().Tight();
  BuildLeft(middle);
  BuildWork(middle);
  BuildStatus(form.Panel(VN(ReportStatusLine)));
  ReportStatusLine->hide();
}

void TReportFrameForm::BuildViewMenu(TBuild &parts)
{
  parts.Add(VN(fld_ShowReportMenue), "Menueleiste");
  parts.Add(VN(fld_ShowLeftSlider), "Einstellungen links");
  parts.Add(VN(fld_ShowStatusbar), "Statuszeile");
  parts.Add(VN(fld_ShowBottomSlider), "Auswahl unten");
  parts.Add(VN(fld_ShowReportMenueCaptions), "Text in Menueleiste");
  parts.Add(VN(fld_ShowLayoutMenue), "Layout-Menue");
  parts.Add(VN(fld_ShowLayoutMenueCaptions), "Text in Layout-Menue");
  for (TVNCheckbox *box : parts.Container()->findChildren<TVNCheckbox *>())
    box->setChecked(true);
}

void TReportFrameForm::BuildTitleMenus(TBuild &title)
{
  title
      .SubMenu(VN(miAuswahlGridColumns), VN(smAuswahlGridColumns), "Spalten", "dx_Click here to show/hide/move columns",
               [this] { FChooser->Fill(tvReportAuswahl); })
      .Panel("gb_AuswahlGridColumns", "Spalten")
      .Add(VN(fld_AuswahlGridColumns));
  FChooser = new TColumnChooser(fld_AuswahlGridColumns);

  TBuild layout = title.SubMenu(VN(miAuswahlGridLayout), VN(smAuswahlGridLayout), "Layout", "Auswahl-Layout")
                      .Panel("gb_AuswahlGridLayout", "Auswahl-Layout");
  layout.Item("miOptimizeAuswahlGrid", "Optimieren", "Spaltenbreiten optimieren", "",
              [this] { tvReportAuswahl->FitColumns(); });
  layout.Item("miRestoreAuswahlGrid", "Zuruecksetzen", "Tabellen-Layout zuruecksetzen", "",
              &TReportFrameForm::miRestoreAuswahlGridClick);
  miAuswahlGridColumns->hide();
  miAuswahlGridLayout->hide();
}

void TReportFrameForm::BuildMenu(TBuild &form)
{
  TBuild menu = form.Panel(VN(mnReportMenue));
  menu.Item(VN(miRefresh), "Aktualisieren", "Bericht aktualisieren", "F5");
  menu.Item(VN(miDrucker), "Drucken", "Bericht drucken");
  menu.Item(VN(miPdf), "PDF", "Bericht als PDF ausgeben");
  menu.Item(VN(miLabel), "Etiketten", "Etiketten drucken");
  menu.Item(VN(miLabelPdf), "Etiketten PDF", "Etiketten als PDF ausgeben");
  menu.Item(VN(miPublish), "Publizieren", "Bericht publizieren");
  menu.Item(VN(miExport), "Exportieren", "Bericht exportieren");
  TBuild mails = menu.SubMenu(VN(miSendEMails), VN(smSendEMails), "EMails", "EMails verschicken")
                     .Panel("gb_SendEMails", "EMails verschicken");
  mails.Item(VN(miSendEMailsHTML), "HTML");
  mails.Item(VN(miSendEMailsPDF), "PDF");
  mails.Item(VN(miSendEMailsLabelsPDF), "Etiketten PDF");
  BuildEtappe(menu);
  miExport->hide();
  miSendEMails->hide();
}

void TReportFrameForm::BuildLayoutMenu(TBuild &form)
{
  TBuild bar = form.Panel(VN(mnReportLayoutMenue));
  ReportLayouts.Build(bar);
  bar.Add(VN(fld_ZoomFaktor), "", "Zoom in %");
  fld_ZoomFaktor->SetRange(MinZoom, MaxZoom);
  fld_ZoomFaktor->setSingleStep(ZoomStep);
  fld_ZoomFaktor->SetPrefix("%", true);
  LabelLayouts.Build(bar);
}

void TReportFrameForm::BuildLeft(TBuild &middle)
{
  middle.Panel(VN(spReportLeft), "Einstellungen").Tight().Add(VN(tbReportLeft));
  tbReportLeft->SetVertical(true);
  spReportLeft->SetSizeLimits(LeastSettingsWidth);
  TBuild settings = TBuild(tbReportLeft).Panel(VN(pnSettings)).Panel(VN(gb_Settings), "Bericht");
  settings.Panel(VN(gb_RptSubIndex), "Teilnehmer sortiert nach").Add(VN(fld_RptSubIndex));
  gb_RptSubIndex->hide();
}

void TReportFrameForm::BuildWork(TBuild &middle)
{
  TBuild work = middle.Panel(VN(WorkPanel)).Tight();
  work.Panel(VN(TopPanel));
  auto *preview = work.Add<TVNMenuPanel>("pnReportGrid");
  work.Panel(VN(BottomPanel));
  work.Add(VN(spAuswahl), "Auswahl");
  tvReportAuswahl = spAuswahl->tvReportAuswahl;

  preview->setLayout(new QVBoxLayout);
  preview->layout()->setContentsMargins({});
  preview->layout()->addWidget(ReportGrid);
  ReportGrid->setObjectName("ReportGrid");
  for (QWidget *part : std::initializer_list<QWidget *>{WorkPanel, preview})
    part->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
  for (QWidget *part : std::initializer_list<QWidget *>{TopPanel, BottomPanel, spAuswahl})
    part->hide();
}

void TReportFrameForm::BuildListControls()
{
  TBuild menu(mnReportMenue), settings(gb_Settings);
  BuildCommands(menu);
  menu.Container()->layout()->removeWidget(fld_MT); // the stage stands last
  menu.Container()->layout()->addWidget(fld_MT);
  BuildSettings(settings);

  QList<TVNGroupbox *> groups = pnSettings->findChildren<TVNGroupbox *>();
  std::ranges::reverse(groups); // the inner ones first
  for (TVNGroupbox *group : groups)
    if (!group->HasVisibleControls())
      group->hide();
  if (std::ranges::any_of(groups, [this](const QWidget *group) { return group->isVisibleTo(pnSettings); }))
    FSliders += spReportLeft;
  else
    spReportLeft->hide();
  ConnectViewMenu();
}

void TReportFrameForm::ConnectViewMenu()
{
  const std::pair<TVNCheckbox *, QWidget *> parts[] = {
      {fld_ShowReportMenue, mnReportMenue},  {fld_ShowLayoutMenue, mnReportLayoutMenue},
      {fld_ShowLeftSlider, spReportLeft},    {fld_ShowBottomSlider, spAuswahl},
      {fld_ShowStatusbar, ReportStatusLine},
  };
  for (const auto &[box, part] : parts) {
    if (!part->isVisibleTo(this))
      box->hide();
    ShowWith(box, part);
  }
  ShowCaptionsWith(fld_ShowReportMenueCaptions, mnReportMenue);
  ShowCaptionsWith(fld_ShowLayoutMenueCaptions, mnReportLayoutMenue);
}

// With their texts the items of two kinds of layouts are wider than a laptop.
void TReportFrameForm::HideMenuCaptions()
{
  fld_ShowLayoutMenueCaptions->setChecked(false);
}

// --- what a list uses

void TReportFrameForm::UseAuswahl(const TAuswahl &auswahl)
{
  spAuswahl->Define(auswahl);
  spAuswahl->show();
  miAuswahlGridLayout->show();
  FSliders += spAuswahl;
}

void TReportFrameForm::UseEtappe()
{
  if (WKDaten)
    SetFormEtappe(WKDaten->aktEtappe);
  CheckEtappeFeld();
}

void TReportFrameForm::UseAufruferEtappe()
{
  SetFormEtappe(qMin(WKDaten->LastWorkFormEtappe, WKDaten->IstEtappenAnz));
  CheckEtappeFeld();
  fld_MT->setEnabled(false);
}

void TReportFrameForm::SetSubIndexes(const QList<TSubIndex> &orders)
{
  for (const TSubIndex &order : orders)
    fld_RptSubIndex->addItem(MLTranslate(order.Name), order.IndexName);
  gb_RptSubIndex->show();
  Optionen.Add(fld_RptSubIndex, {}, "SubIndex", 0);
}

void TReportFrameForm::SetSubIndex(TTable &table) const
{
  table.SetIndexName(fld_RptSubIndex->currentData().toString().replace('#', strEt));
}

void TReportFrameForm::HideLabels()
{
  miLabel->hide();
  miLabelPdf->hide();
  LabelLayouts.Hide();
}

QString TReportFrameForm::ZeitText(int zeit) const
{
  return TWKZeit(zeit, ZeitFormat()).RptText();
}

QString TReportFrameForm::UhrzeitText(int zeit) const
{
  return TWKZeit(zeit, ZeitFormat(), WKDaten->GetAktNullzeit(FormEtappe), fld_ZeitAbs->WKZeitAbs()).RptText();
}

void TReportFrameForm::EnableForm(bool enabled)
{
  if (!enabled)
    FFocusBefore = focusWidget();
  for (QWidget *part : std::initializer_list<QWidget *>{spReportLeft, spAuswahl, mnReportMenue, mnReportLayoutMenue})
    part->setEnabled(enabled);
  if (enabled && FFocusBefore && FFocusBefore->isVisible())
    FFocusBefore->setFocus();
}

// --- settings

QString TReportFrameForm::GetIniDateiName() const
{
  if (!ReportIniDateiName.isEmpty())
    return ReportIniDateiName;
  const QString name = GetReportIniName(ReportWriter.ReportIdStr);
  return IsSpecialFormat ? InsertIniNameSuffix(name, AppCfg->GetSpecialIniText()) : name;
}

void TReportFrameForm::ReadSettings()
{
  TWindowForm::ReadSettings();
  Optionen.Read(TIniFile(FormIniDateiName), objectName());
  if (fld_RptSubIndex->currentIndex() < 0)
    fld_RptSubIndex->setCurrentIndex(0);
}

void TReportFrameForm::WriteSettings()
{
  TWindowForm::WriteSettings();
  TIniFile ini(FormIniDateiName);
  Optionen.Write(ini, objectName());
  if (spAuswahl->IsDefined())
    ini.WriteString(objectName(), "Selections", GetSelections());
  if (Daten())
    ini.WriteString(objectName(), "SelectionsEvent", Daten()->aktWKVerz);
  ini.Save();
}

bool TReportFrameForm::AreSelectionsOfThisEvent() const
{
  const QString folder = Daten()->aktWKVerz;
  return TIniFile(FormIniDateiName).ReadString(objectName(), "SelectionsEvent", folder) == folder;
}

// Class 3 is another one in the next event, whose result must not come out without the others.
void TReportFrameForm::SetSelections(const QString &text)
{
  spAuswahl->SetSelections(AreSelectionsOfThisEvent() ? text : QString());
}

void TReportFrameForm::RestoreLayout()
{
  GridLayouts.Restore(*spAuswahl->ReportAuswahlGrid, FormIniDateiName, *this);
  for (TVNSlidePanel *slider : FSliders)
    slider->ReadFromIni(FormIniDateiName);
}

void TReportFrameForm::SaveLayout()
{
  ReportWriter.SaveGeneralSettings();
  LabelLayout.SaveGeneralSettings();
  GridLayouts.Save(*spAuswahl->ReportAuswahlGrid, FormIniDateiName, *this);
  for (const TVNSlidePanel *slider : FSliders)
    slider->WriteToIni(FormIniDateiName);
}

void TReportFrameForm::miRestoreAuswahlGridClick()
{
  GridLayouts.RestoreOrg(*tvReportAuswahl, FormIniDateiName);
  for (TVNSlidePanel *slider : FSliders)
    slider->SetOpenedSize(slider->MinOpenedSize());
}

// Of the row that holds the work panel, which itself has no size before the window is on the screen.
int TReportFrameForm::WorkHeight() const
{
  return WorkPanel->parentWidget()->height();
}

void TReportFrameForm::CheckSliderSizes()
{
  LimitSlider(spAuswahl, WorkHeight());
  LimitSlider(spReportLeft, width());
}

void TReportFrameForm::resizeEvent(QResizeEvent *event)
{
  TWindowForm::resizeEvent(event);
  const int least = spAuswahl->MinOpenedSize();
  spAuswahl->SetSizeLimits(least, std::max(least, WorkHeight() * 3 / 4));
}

std::optional<TWindowForm::TFormate> TReportFrameForm::StdFormate() const
{
  if (!AppCfg->UseReportStdFormat)
    return {};
  return TFormate{AppCfg->ReportStdZeitAbs, AppCfg->ReportStdZeitFormat, AppCfg->ReportStdNameLayout};
}
