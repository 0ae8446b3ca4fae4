#include "shell/forms/WindowForm.h"

#include "eventdb/event/TolvaWKDaten.h"
#include "foundation/controls/InputControl.h"
#include "foundation/controls/Style.h"
#include "foundation/controls/VNGridEdits.h"
#include "foundation/messages/FormHelpers.h"
#include "foundation/settings/AppCfg.h"
#include "foundation/settings/FormIni.h"
#include "platform/files/IniFile.h"
#include "platform/grid/GridView.h"
#include "platform/windows/AtWork.h"
#include "platform/windows/Feedback.h"
#include "platform/windows/ScreenRoom.h"
#include "shell/forms/FensterListe.h"
#include "shell/forms/FormHelp.h"

#include <QLayout>
#include <QScopeGuard>
#include <QScopedValueRollback>
#include <QShortcut>

namespace {
constexpr char SettingsSection[] = "Settings";
}

TWindowForm::TWindowForm(QWidget *owner)
    : TFormMessageReceiver<QWidget>(owner ? owner->window() : nullptr, Qt::Window),
      TFormCore(this)
{
  setAttribute(Qt::WA_DeleteOnClose);
}

// --- the frame

void TWindowForm::BuildTitle(TBuild &form)
{
  TBuild title = form.Panel(VN(FormTitle)).Row();
  FormTitle->SetFillColor(VNColor::Light);
  title.Add(VN(FormIcon));
  title.Stretch();

  TBuild parts = title.SubMenu(VN(miAnsicht), VN(smAnsicht), "Ansicht", "Menues und Panels verbergen/anzeigen")
                     .Panel("gb_Ansicht", "Ansicht");
  BuildViewMenu(parts);

  TBuild formats = title.SubMenu(VN(miFormate), VN(smFormate), "Formate", "Anzeige-Formate");
  formats.Panel(VN(gb_NameLayout), "Namen").Add(VN(fld_NameLayout));
  TBuild times = formats.Panel(VN(gb_ZeitFormat), "Zeitformat");
  times.Add(VN(fld_ZeitFormat), "", "", &TWindowForm::ZeitFormatChange);
  times.Add(VN(fld_ZeitAbs), "", "", &TWindowForm::ZeitFormatChange);

  BuildTitleMenus(title);
  title.Item(VN(miHilfe), "Hilfe", "Hilfe zu dieser Funktion", "F1", [this] { ShowHelpTopic(this, HelpContext); });
  miHilfe->setVisible(IsHelpInstalled());
  Connect(new QShortcut(Qt::Key_F1, this), &QShortcut::activated, this, [this] { miHilfe->click(); });
}

void TWindowForm::BuildEtappe(TBuild &menu)
{
  menu.Panel(VN(fld_MT)).Add(VN(fld_Etappe), "", "Aktuelle Etappe", &TWindowForm::fld_EtappeChange);
  fld_Etappe->SetRange(1, MaxEtappen);
  fld_Etappe->SetPrefix(MLTranslate("E_Stage"));
  fld_Etappe->findChild<QLineEdit *>()->setReadOnly(true); // a stage is stepped to, half a number is none
  fld_MT->layout()->setContentsMargins(10, 0, 0, 0);
  fld_MT->hide();
}

void TWindowForm::BuildStatus(TBuild status)
{
  status.Add(VN(stf_Geaendert));
  status.Separator();
  status.Add(VN(stf_Hint));
}

void TWindowForm::ShowWith(TVNCheckbox *box, QWidget *part)
{
  Connect(box, &TVNCheckbox::Changed, this, [box, part] {
    part->setVisible(box->isChecked());
    if (auto *slider = qobject_cast<TVNSlidePanel *>(part); slider && box->isChecked())
      slider->SetOpened(true);
  });
}

void TWindowForm::ShowCaptionsWith(TVNCheckbox *box, QWidget *menuBar)
{
  Connect(box, &TVNCheckbox::Changed, this, [this, box, menuBar] {
    for (TVNMenuItem *item : menuBar->findChildren<TVNMenuItem *>())
      if (box->isChecked())
        item->setText(FMenuCaptions.value(item, item->text()));
      else if (!item->icon().isNull()) { // else nothing would be left of it
        FMenuCaptions.insert(item, item->text());
        item->setText({});
      }
  });
}

void TWindowForm::LimitSlider(TVNSlidePanel *slider, int room)
{
  if (!slider->isHidden() && slider->IsOpened() && slider->OpenedSize() > room * 3 / 4)
    slider->SetOpenedSize(slider->MinOpenedSize());
}

void TWindowForm::WriteHint(const MLText &text)
{
  if (text.isEmpty() && stf_Hint->text().isEmpty())
    return;
  stf_Hint->setText(MLTranslate(text));
  stf_Hint->repaint(); // also in the middle of long work
}

void TWindowForm::WriteGeaendert(const MLText &text)
{
  stf_Geaendert->setText(MLTranslate(text));
}

void TWindowForm::FocusForm()
{
  if (Creating)
    return;
  raise();
  activateWindow();
  FocusGrid();
}

// --- showing and closing

void TWindowForm::ShowWindow()
{
  show();
  raise();
  activateWindow();
  SendFormMessage(this, TFormMsg::AfterVisible);
}

void TWindowForm::showEvent(QShowEvent *event)
{
  TFormMessageReceiver::showEvent(event);
  if (!event->spontaneous() && !std::exchange(FWasShown, true))
    RunGuarded([this] { AfterFirstShow(); });
}

void TWindowForm::AfterFirstShow()
{
  RestoreLayout();
  CheckSliderSizes();
  KeepOnScreen(*this);
  ArrangeControls();
  DoAfterShow();
  FocusGrid();
}

void TWindowForm::HandleFormMessage(TFormMessage &message)
{
  if (message.Msg == TFormMsg::AfterVisible) {
    const QScopedValueRollback<bool> doing(DoingAfterVisible, true);
    AfterVisible();
  } else if (message.Msg == TFormMsg::CloseSubMenus)
    HideSubMenus(this);
}

void TWindowForm::DoCloseQuery(bool &canClose)
{
  canClose = Closing = !DoingAfterVisible;
}

bool TWindowForm::AgreesToClose()
{
  bool canClose = false;
  raise(); // it may ask a question
  if (!IsAtWork(this))
    RunGuarded([&] { DoCloseQuery(canClose); });
  Closing = false; // another window may refuse
  return canClose;
}

void TWindowForm::CloseWithoutQuery()
{
  Closing = true;
  CanCloseQuery = false;
  close();
}

void TWindowForm::closeEvent(QCloseEvent *event)
{
  bool canClose = FWasClosed || !CanCloseQuery;
  if (!canClose && !IsAtWork(this))
    RunGuarded([&] { DoCloseQuery(canClose); });
  event->setAccepted(canClose);
  if (!canClose || std::exchange(FWasClosed, true))
    return;
  const TWaitCursor waiting;
  RunGuarded([this] { DoBeforeClose(); });
  RunSaving([this] { StoreLinks(); });
  RunSaving([this] { SaveLayout(); });
  RunSaving([this] { WriteSettings(); });
  RunSaving([this] { WriteFormPosition(this, FormIniDateiName); });
  RunSaving([] { AppCfg->WriteAppCfg(); });
  RunGuarded([this] { CloseDatabase(); });
  if (IFensterListe *list = FensterListe())
    list->RemoveFensterFromItems(this, IsReportInFensterListe());
  RunGuarded([this] { DoDestroy(); });
}

// --- the window list

IFensterListe *TWindowForm::FensterListe() const
{
  return parentWidget() && parentWidget() == MainForm() ? dynamic_cast<IFensterListe *>(MainForm()) : nullptr;
}

void TWindowForm::UpdateFensterItem()
{
  if (IFensterListe *list = FensterListe())
    list->ChangeFensterItemCaption(this, IsReportInFensterListe(), windowTitle());
}

void TWindowForm::changeEvent(QEvent *event)
{
  TFormMessageReceiver::changeEvent(event);
  if (IFensterListe *list = FensterListe(); list && event->type() == QEvent::WindowStateChange)
    list->ChangeFensterItemStatus(this, IsReportInFensterListe(), isMinimized());
}

// --- formats and stage

void TWindowForm::ReadSettings()
{
  if (miFormate->isHidden())
    return;
  const TIniFile ini(FormIniDateiName);
  const TFormate formate =
      StdFormate().value_or(TFormate{ini.ReadBool(SettingsSection, "TimeAbs", true),
                                     TWKZeitFormat(ini.ReadInteger(SettingsSection, "TimeFormat", SSMMSS)),
                                     ini.ReadInteger(SettingsSection, "NameLayout", 0)});
  if (!gb_ZeitFormat->isHidden()) {
    fld_ZeitAbs->SetWKZeitAbs(formate.ZeitAbs);
    fld_ZeitFormat->SetWKZeitFormat(formate.ZeitFormat);
  }
  if (!gb_NameLayout->isHidden())
    fld_NameLayout->SetNameLayout(formate.NameLayout);
}

void TWindowForm::WriteSettings()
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

void TWindowForm::ZeitFormatChange()
{
  if (fld_ZeitAbs->WKZeitAbs())
    fld_ZeitFormat->CheckAbsolutFormat();
  if (!Creating)
    UpdateWKZeitSpalte();
}

void TWindowForm::UpdateWKZeitSpalte()
{
  SetWKZeitSpalteFormat(FindWKZeitSpalte());
}

void TWindowForm::SetWKZeitSpalteFormat(TGridColumn *column)
{
  auto *zeit = column ? column->EditorAs<TVNDXWKZeitEditProperties>() : nullptr;
  if (!zeit)
    return;
  zeit->SetFormat(fld_ZeitFormat->WKZeitFormat(), fld_ZeitAbs->WKZeitAbs(),
                  WKDaten ? WKDaten->GetAktNullzeit(FormEtappe) : KeineZeit);
  zeit->NegativErlaubt = !fld_ZeitAbs->WKZeitAbs();
  column->View()->viewport()->update();
}

void TWindowForm::CheckEtappeFeld()
{
  fld_MT->setVisible(WKDaten && WKDaten->IsMTWK());
  if (!WKDaten)
    return;
  const QSignalBlocker filling(fld_Etappe);
  fld_Etappe->SetRange(1, WKDaten->IstEtappenAnz);
  fld_Etappe->SetValue(FormEtappe);
}

void TWindowForm::fld_EtappeChange()
{
  if (Creating)
    return;
  const TWaitCursor waiting;
  const int etappe = fld_Etappe->Value();
  auto refused = qScopeGuard([this] {
    const QSignalBlocker back(fld_Etappe);
    fld_Etappe->SetValue(FormEtappe);
  });
  if (Daten())
    Daten()->ReadWKCfg(); // out of reach: it aborts, and the window goes on with the old stage
  refused.dismiss();
  FIsEtappeHalb = false;
  auto failed = qScopeGuard([this] { FIsEtappeHalb = true; });
  ChangeEtappe(etappe);
  UpdateWKZeitSpalte();
  failed.dismiss();
}

void TWindowForm::FinishEtappe()
{
  if (FIsEtappeHalb)
    fld_EtappeChange();
}
