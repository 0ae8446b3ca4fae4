#include "archive/windows/OLArchivBearbeitenForm.h"

#include "entries/StammPruefung.h"
#include "entries/WKCursor.h"
#include "entries/windows/ArchivAnsicht.h"
#include "entries/windows/SettingBox.h"
#include "entries/windows/TeilnPanel.h"
#include "foundation/controls/VNDateEdit.h"
#include "foundation/text/Allgemein.h"
#include "platform/files/IniFile.h"
#include "platform/windows/Feedback.h"

#include <QDir>
#include <QScopeGuard>

static const TFormRegistration<TOLArchivBearbeitenForm> Registration;

// --- controls

void TOLArchivBearbeitenForm::BuildCommands(TBuild &menu)
{
  menu.Item(miNaechster, "miJumpDoublette", "Doublette", "Naechste Doublette suchen", "F12",
            &TOLArchivBearbeitenForm::miJumpDoubletteClick);
  BuildDetailItems(menu, "Adresse", "Adresse anzeigen/schliessen");
}

void TOLArchivBearbeitenForm::BuildViews()
{
  setWindowTitle("Archiv bearbeiten");
  resize(1300, 690);
  HelpContext = 8010;
  BuildPanels();
  spAdresse->HideTeam();
  BuildTeilnView(ArchivTeilnSpalten(Listen));
  BuildStammViews(ArchivClubSpalten(), 8030, ArchivKatSpalten(Listen), 8020);
  Ansicht = new TArchivAnsicht(*tvWorkGridDB, Listen.Kat, Listen.Club);
  Connect(Ansicht, &TArchivAnsicht::ModusChanged, this, &TOLArchivBearbeitenForm::ModusChanged);
  BuildLeft();
}

void TOLArchivBearbeitenForm::BuildLeft()
{
  constexpr int NameLength = 60;
  spWorkLeft->SetSizeLimits(230);
  spWorkLeft->show();
  fld_ShowLeftSlider->show();
  gb_Settings->hide();
  TBuild left(tbWorkLeft);
  TBuild archiv = left.Panel(VN(gb_Archiv), "Archiv");
  archiv.Add(VN(fld_WKBez), "Bezeichnung");
  fld_WKBez->SetMaxLength(NameLength);
  archiv.Add(VN(fld_nzDatum), "Datum");
  Link(fld_WKBez, Archiv->Bez);
  Link(fld_nzDatum, Archiv->NzDatum);
  auto *ordner = archiv.Add<TVNTextEdit>("fld_LastArchivVerz", "Archiv-Ordner");
  ordner->setReadOnly(true);
  ordner->setText(Archiv->aktWKVerz);
  ordner->setToolTip(Archiv->aktWKVerz);
  ordner->ShowTextRight();
  Ansicht->BuildSettings(archiv);
  TBuild teiln = left.Panel("gb_Teiln", "Teilnehmers");
  AddSortMode(teiln, "fld_SortModeTeiln", *tvWorkGridDB);
}

// --- opening and closing

void TOLArchivBearbeitenForm::ReadSettings()
{
  TStammForm::ReadSettings();
  Ansicht->fld_ArchivQuickLoad->setChecked(TIniFile(FormIniDateiName).ReadBool("Settings", "ArchiveQuickLoad", false));
}

void TOLArchivBearbeitenForm::OpenDatabase()
{
  Ansicht->BeforeOpen();
  TStammForm::OpenDatabase();
  Ansicht->AfterOpen();
}

void TOLArchivBearbeitenForm::DoAfterVisible()
{
  Ansicht->Empfehlen();
}

void TOLArchivBearbeitenForm::ModusChanged()
{
  WriteHint("Schalte Archiv-Modus um...");
  const auto done = qScopeGuard([this] {
    WriteHint({});
    UpdateMenu();
  });
  const TWaitCursor waiting;
  fld_GroupBy->setCurrentIndex(0);
  FormTables.Close();
  OpenDatabase();
}

void TOLArchivBearbeitenForm::DoCloseQuery(bool &canClose)
{
  TStammForm::DoCloseQuery(canClose);
  fld_WKBez->setText(fld_WKBez->text().trimmed());
  if (!canClose || !fld_WKBez->text().isEmpty())
    return;
  canClose = Closing = false;
  spWorkLeft->show();
  spWorkLeft->SetOpened(true);
  gb_Archiv->SetIsOpen(true);
  FehlerDlg(this, "Bitte geben Sie eine Bezeichnung fuer das Archiv ein.");
  fld_WKBez->setText(Archiv->Bez.isEmpty() ? QDir(Archiv->aktWKVerz).dirName() : Archiv->Bez); // so he gets out
  fld_WKBez->selectAll();
  fld_WKBez->setFocus();
}

void TOLArchivBearbeitenForm::WriteSettings()
{
  TStammForm::WriteSettings();
  TIniFile ini(FormIniDateiName);
  ini.WriteBool("Settings", "ArchiveQuickLoad", Ansicht->fld_ArchivQuickLoad->isChecked());
  ini.Save();
}

// --- following the user

void TOLArchivBearbeitenForm::UpdateMenuExtra()
{
  TStammForm::UpdateMenuExtra();
  miNaechster->setEnabled(!FGeaendert);
  fld_GroupBy->setEnabled(HasGroups() && !FGeaendert && !Ansicht->fld_ArchivQuickLoad->isChecked());
}

void TOLArchivBearbeitenForm::WorkGridFocusedViewChanged()
{
  miNaechster->setVisible(IsTeilnView());
  TStammForm::WorkGridFocusedViewChanged();
}

void TOLArchivBearbeitenForm::DoSuchen(const QString &text, bool fromStart)
{
  if (!IsTeilnView())
    TStammForm::DoSuchen(text, fromStart);
  else if (!Ansicht->Suchen(text, fromStart))
    Beep();
}

// Rows that are equal in all sorted columns stand together, so sorted by name those who were entered twice do.
void TOLArchivBearbeitenForm::miJumpDoubletteClick()
{
  const QList<TGridColumn *> spalten = tvWorkGridDB->SortedColumns();
  if (spalten.isEmpty())
    return Beep();
  const auto schluessel = [&](int row) {
    QStringList werte;
    for (const TGridColumn *spalte : spalten)
      werte += tvWorkGridDB->Value(row, spalte).toString().toCaseFolded();
    return werte;
  };
  const TWaitCursor waiting;
  QStringList vorige = schluessel(tvWorkGridDB->FocusedRow());
  for (int row = tvWorkGridDB->FocusedRow() + 1; row < tvWorkGridDB->RowCount(); ++row) {
    const QStringList werte = schluessel(row);
    if (werte == vorige && !werte.join("").isEmpty()) {
      tvWorkGridDB->FocusRow(row);
      tvWorkGridDB->ShowFocusedCell();
      return FocusGrid();
    }
    vorige = werte;
  }
  MeldungDlg(this, windowTitle(), "Keine weiteren Doubletten gefunden");
}

// --- checking

void TOLArchivBearbeitenForm::PruefeTeiln()
{
  MarkLeereFelder(WorkDB, {"Name", "Maennlich"}, *this);
  if (!WorkDB.IsNull("Jgg") && !IsInRange(WorkDB.Int("Jgg"), 1900, 2100))
    MarkFeld("Jgg", "Jahrgang unzulaessig, bitte im Format JJJJ eingeben");
  if (!WorkDB.IsNull("ClubNr") && !TWKCursor(*Archiv, "Club").Locate("ClubNr", WorkDB.Value("ClubNr")))
    MarkFeld("ClubNr", "Verein unbekannt");
  AbortOnFehler();
  PruefePanels();
}
