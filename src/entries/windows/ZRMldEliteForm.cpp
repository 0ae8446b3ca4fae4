#include "entries/windows/ZRMldEliteForm.h"

#include "entries/Meldungen.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "foundation/controls/VNCheckCombobox.h"
#include "foundation/messages/FormHelpers.h"
#include "platform/files/IniFile.h"
#include "platform/grid/GridPick.h"

#include <QLayout>

static const TFormRegistration<TZRMldEliteForm> Registration;

namespace {
constexpr int RptUebersicht = 2170001, RptVerteilen = 2170002;
constexpr char Section[] = "MldElite";

QString TypKey(int position)
{
  return "Ct_" + QString::number(position);
}
} // namespace

void TZRMldEliteForm::BuildCommands(TBuild &menu)
{
  miInsert->hide();
  miDelete->hide();
  menu.Separator();
  menu.Item(VN(miEliteVerteilen), "Verteilen", "Verteilung ausfuehren", "", [this] { OpenReport(RptVerteilen); });
  menu.Item(VN(miRptUebersicht), "Uebersicht", "Uebersicht", "", [this] { OpenReport(RptUebersicht); });
}

void TZRMldEliteForm::BuildViews()
{
  setWindowTitle("Elite-Meldungen verteilen");
  resize(800, 500);
  HelpContext = 2170;
  miFormate->hide();
  UseTable(KatDB, "Kat");
  UseTable(TeilnDB, "Teiln");
  UseTable(WorkDB, "Kat");

  TBuild top = TBuild(TopPanel).Row();
  top.Add(VN(fld_KatTyp), "", "Schnellauswahl mit Kategorientypen")->setFixedWidth(180);
  top.Add<TVNLabel>("lbl_TopPanel",
                    "Beachte: In dieser Tabelle werden nur die links ausgewaehlten Kategorien gezeigt.");
  TopPanel->layout()->setContentsMargins(6, 4, 6, 4);
  TopPanel->show();
  Connect(fld_KatTyp, &TVNCombobox::CloseUp, this, &TZRMldEliteForm::UpdateForm);
  WorkDB.OnFilterRecord = [this](TTable &kat) {
    return kat.Int("KatNr") != ReserveKatNr && (fld_KatTyp->IsChecked(0) || fld_KatTyp->IsChecked(kat.Int("KatTyp1")));
  };
  WorkDB.SetFiltered(true);

  const TGridColumns katListe{{"KatNr", "Nr", 50}, {"KatKurz", "Kategorie", 110, {}, coNone, 1}};
  tvWorkGridDB = AddView({
      .Name = "tvWorkGridDB",
      .Table = &WorkDB,
      .Columns =
          {
              {"KatNr", "Nr", 55, {}, coNoFocus, 1},
              {"KatKurz", "Kurz", 90, {}, coReadOnly},
              {"KatLang", "Lang", 200, {}, coReadOnly},
              {"Anz", "Anz", 70, GridInteger(), coUnbound | coReadOnly | coNoSort},
              {"KatAnzTeiln1", "Max. Teilnehmer", 110, {}, coKeep},
              {"Num3", "Ersatzkategorie", 120, GridLookup(&KatDB, "KatNr", "KatKurz", katListe), coKeep},
          },
      .NoDataText = "Keine Kategorien gefunden",
  });
  tvWorkGridDB->Column("Anz")->OnGetText = [this](const TGridRecord &kat) {
    return FKatAnz.value(kat.Int("KatNr"), "???");
  };
}

void TZRMldEliteForm::ReadSettings()
{
  const TIniFile ini(FormIniDateiName);
  fld_KatTyp->ClearCheckItems();
  fld_KatTyp->SetChecked(0, ini.ReadBool(Section, TypKey(0), false));
  for (const QString &name : WKDaten->GetKatTypList())
    fld_KatTyp->AddCheckItem(name, ini.ReadBool(Section, TypKey(fld_KatTyp->count()), false));
  fld_KatTyp->CheckAlleIfNone();
}

void TZRMldEliteForm::WriteSettings()
{
  TIniFile ini(FormIniDateiName);
  ini.EraseSection(Section);
  for (int position = 0; position < fld_KatTyp->count(); ++position)
    ini.WriteBool(Section, TypKey(position), fld_KatTyp->IsChecked(position));
  ini.Save();
}

void TZRMldEliteForm::CalcKatAnz()
{
  FKatAnz.clear();
  for (KatDB.First(); !KatDB.Eof(); KatDB.Next())
    FKatAnz.insert(KatDB.Int("KatNr"), CountElite(KatDB).Text());
}

void TZRMldEliteForm::UpdateForm()
{
  fld_KatTyp->CheckAlleIfNone();
  TBaseWorkForm::UpdateForm();
  CalcKatAnz();
}

// The lists work with what is stored.
void TZRMldEliteForm::UpdateMenuExtra()
{
  for (QWidget *control : std::initializer_list<QWidget *>{miEliteVerteilen, miRptUebersicht, fld_KatTyp})
    control->setEnabled(!FGeaendert);
}

void TZRMldEliteForm::EingabePruefen()
{
  if (WorkDB.IsNull("Num3"))
    return;
  CheckSpalteEingabe(tvWorkGridDB->Column("KatAnzTeiln1"));
  AbortOnFehler();
  if (WorkDB.Int("Num3") == WorkDB.Int("KatNr"))
    AddSpaltenFehler(tvWorkGridDB->Column("Num3"), "Die beiden Kategorien muessen unterschiedlich sein.");
}

void TZRMldEliteForm::WorkDBAfterPost(TTable &table)
{
  TBaseWorkForm::WorkDBAfterPost(table);
  UpdateForm();
}
