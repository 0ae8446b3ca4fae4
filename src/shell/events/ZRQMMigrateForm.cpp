#include "shell/events/ZRQMMigrateForm.h"

#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "foundation/controls/Style.h"
#include "foundation/settings/AppCfg.h"
#include "foundation/text/LocaleFormats.h"
#include "platform/files/FileError.h"
#include "platform/files/IniFile.h"
#include "shell/events/WKQuestions.h"
#include "shell/forms/VNVerzForm.h"

TZRQMMigrateForm::TZRQMMigrateForm(QWidget *owner, TDatenArt art)
    : TOLWKZielForm(owner, art, {"Es wird ein neuer Wettkampf erzeugt.", "Der aktuelle Wettkampf wird ueberschrieben."})
{
}

void TZRQMMigrateForm::BuildControls(TBuild &page)
{
  setWindowTitle("Wettkampf aus Ravont V10 migrieren");
  HelpContext = 7100;

  TBuild source = page.Panel("gb_WKRavont", "Wettkampf aus Ravont V10");
  source.Add(VN(fld_QMVerz), "Ordner", "Wettkampf-Ordner von Ravont", &TZRQMMigrateForm::fld_QMVerzChange);
  fld_QMVerz->setMinimumWidth(520);
  fld_QMVerz->SetRightButton("Ordner", "Wettkampf-Ordner von Ravont");
  Connect(fld_QMVerz, &TVNTextEdit::RightButtonClick, this, [this] {
    if (QString folder = fld_QMVerz->text(); SelectVerz(this, folder))
      fld_QMVerz->setText(folder);
  });
  source.Add(VN(fld_QMWKBez), "Bezeichnung")->setReadOnly(true);
  source.Add(VN(fld_QMnzDatum), "Datum")->setReadOnly(true);
  source.Beside(VN(fld_QMNullzeit), "Nullzeit")->setReadOnly(true);
  source
      .Add(VN(lbl_QMFormat), "Die Tabellen dieses Wettkampfes haben ein Format, das dieses Programm nicht lesen kann.")
      ->setFont(GetAppFont(true));

  BuildZiel(page.Panel("gb_WK", "Wettkampf in ZR12"));
  BuildProgress(page);
}

void TZRQMMigrateForm::DoInit()
{
  btn_OK->setText(MLTranslate("Start_Action"));
  ShowCancelAsClose();
  if (WKDaten)
    RereadWKCfg();
  const TIniFile ini(GetIniDateiName());
  const QString folder = ini.ReadString(objectName(), "QMFolder");
  Alt = std::make_unique<TQMEvent>(folder); // replaced by each change of the fields
  fld_CreateNewEvent->setChecked(!WKDaten || ini.ReadBool(objectName(), "NewEvent", true));
  fld_CreateNewEvent->setEnabled(bool(WKDaten));
  fld_QMVerz->setText(folder);
  fld_QMVerzChange();
}

void TZRQMMigrateForm::fld_QMVerzChange()
{
  Alt = std::make_unique<TQMEvent>(fld_QMVerz->text());
  const bool isChosen = !Alt->Verz.isEmpty();
  fld_QMWKBez->setText(Alt->Bez.isEmpty() && isChosen ? MLTranslate("Wettkampfdaten sind nicht vollstaendig")
                                                      : Alt->Bez);
  fld_QMnzDatum->setText(isChosen ? Alt->NzDatum.toString(LocaleFormats().ShortDate) : QString());
  fld_QMNullzeit->setText(TWKZeit(Alt->Nullzeit, SSMMSS, 0, true).RptText());
  const bool isOther = Alt->HasOtherFormat();
  lbl_QMFormat->setVisible(isOther);
  btn_OK->setEnabled(!isOther);
  ShowZiel();
}

void TZRQMMigrateForm::EingabePruefen()
{
  CheckZiel(fld_QMVerz->text());
  if (!Alt->CopyTables())
    AddFeldFehler(fld_QMVerz, "Die Daten von Ravont V10 sind unvollstaendig oder fehlerhaft.");
  AbortOnFehler();
  ConfirmOverwrite(this, ZielVerz, Art);
}

void TZRQMMigrateForm::DoOK()
{
  constexpr int FamilyTeams = 2, ScoreTeams = 1;
  RunSaving([this] {
    TIniFile ini(GetIniDateiName());
    ini.WriteBool(objectName(), "NewEvent", IsNewEvent());
    ini.WriteString(objectName(), "QMFolder", fld_QMVerz->text());
    ini.Save();
  });
  Run([this] {
    const auto ziel = Art.NewWKDaten();
    RunDBStep([&] {
      Alt->MigrateTo(*ziel, ZielVerz, fld_WKBez->text(), Art.Kind == TDatenArt::Score ? ScoreTeams : FamilyTeams,
                     [this](const MLText &text, int step, int stepCount) { ShowStep(text, step, stepCount); });
    });
    OpenZiel();
    WKDaten->CheckEtappeStempelZeiten(1);
  });
}
