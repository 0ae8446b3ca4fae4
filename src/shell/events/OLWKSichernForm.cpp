#include "shell/events/OLWKSichernForm.h"

#include "eventdb/event/UrWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "foundation/messages/MessageDlg.h"
#include "foundation/settings/AppCfg.h"
#include "foundation/settings/SystemHelpers.h"
#include "platform/files/FileError.h"
#include "shell/events/WKFolders.h"
#include "shell/forms/VNFileForm.h"

#include <QDir>

static const TFormRegistration<TOLWKSichernForm> Registration;

TOLWKSichernForm::TOLWKSichernForm(QWidget *owner, TDatenArt art)
    : TBaseDlgForm(owner),
      Art(art)
{
}

void TOLWKSichernForm::BuildControls(TBuild &page)
{
  setWindowTitle(Art.IsArchiv() ? "Archiv sichern" : "Wettkampf sichern");
  HelpContext = Art.IsArchiv() ? 8070 : 1140;
  if (Art.IsArchiv())
    AddArchivBez(page);
  TBuild file = page.Panel("gb_Datei", "Datei fuer die Daten-Sicherung");
  fld_Dateiname = AddBackupFileField(file, AppCfg->GetAutoBackupFile({}, Art.IsArchiv()));
  TBuild below = file.Row();
  below.Stretch(); // where the mark for a missing name does not cover the button
  below.Add<TVNButton>("btn_AutoBackup", "Dateinamen automatisch erzeugen", "", &TOLWKSichernForm::btn_AutoBackupClick);
}

void TOLWKSichernForm::DoInit()
{
  const QString last = Art.Settings().BackupFile;
  OfferBackupFile(fld_Dateiname, last.isEmpty() ? AutoBackupVerz() : last);
}

void TOLWKSichernForm::btn_AutoBackupClick()
{
  ClearFehler();
  const QString typed = BackupFileOf(fld_Dateiname);
  const QString folder = !QDir::isAbsolutePath(typed) ? AutoBackupVerz()
                         : FolderExists(typed)        ? typed
                                                      : QFileInfo(typed).path();
  MakeFolder(folder);
  fld_Dateiname->setText(AppCfg->GetAutoBackupFile(folder, Art.IsArchiv()));
}

void TOLWKSichernForm::EingabePruefen()
{
  QString name = BackupFileOf(fld_Dateiname);
  if (name.isEmpty())
    AddFeldFehler(fld_Dateiname, "Eingabe fehlt");
  else if (FolderExists(name))
    AddFeldFehler(fld_Dateiname, "Geben Sie bitte einen Dateinamen an!");
  else if (!QDir::isAbsolutePath(name) || !FolderExists(QFileInfo(name).path()))
    AddFeldFehler(fld_Dateiname, "Ordner nicht gefunden");
  AbortOnFehler();
  if (!name.endsWith(BackupExtension, Qt::CaseInsensitive))
    name += BackupExtension;
  fld_Dateiname->setText(name);
  if (!IsFileFree(name))
    FehlerDlgAbort(this, MLTranslate("Unzureichende Zugriffsrechte auf Programmdaten") + ": \r\n" + name);
  FrageNachAnderer(name);
}

// Who types the same name for each event would lose the one before, which may be nowhere else by now.
void TOLWKSichernForm::FrageNachAnderer(const QString &name)
{
  const TWKKopf aktuell = TUrWKDaten::LiesKopf(Art.Settings().Last);
  TWKKopf gesichert;
  try {
    gesichert = TUrWKDaten::LiesKopf(TUnpackedBackup(name).Folder());
  } catch (const EFileError &) { // a damaged one may go
  }
  // The name may have been corrected since the last backup.
  const bool isGleicheBez = gesichert.Bez == aktuell.Bez || name == Art.Settings().BackupFile,
             isGleichesDatum = gesichert.NzDatum == aktuell.NzDatum || Art.IsArchiv();
  if (!gesichert.App.isEmpty() && !(isGleicheBez && isGleichesDatum) &&
      !FrageNeinDlg(this, gesichert.Text(), "In dieser Datei ist etwas anderes gesichert.\\\\nUeberschreiben?"))
    Abort();
}

void TOLWKSichernForm::DoOK()
{
  const TVerzSettings verz = Art.Settings();
  verz.BackupFile = fld_Dateiname->text();
  RunSaving([] { AppCfg->WriteAppCfgWKVerz(); });
  QStringList links;
  RunDBStep([&] { links = WriteBackup(verz.Last, verz.BackupFile); });
  if (!links.isEmpty())
    MeldungDlg(this, windowTitle(),
               MLTranslate("Diese Dateien sind nur Verknuepfungen mit anderen und wurden nicht gesichert:") + "\r\n" +
                   links.join("\r\n"));
  MeldungDlg(this, windowTitle(), "Fertig!");
}

void AddArchivBez(TBuild &page, bool mitOrdner)
{
  const TDatenArt archiv(TDatenArt::Archiv);
  QString bez = archiv.CurrentBez();
  if (mitOrdner && !archiv.Settings().Last.isEmpty())
    bez = (bez + "  [" + archiv.Settings().Last + ']').trimmed();
  auto *field = page.Panel("gb_Archiv", "Archiv").Add<TVNTextEdit>("fld_ArchivBez", "Bezeichnung");
  field->setReadOnly(true);
  field->setText(bez.isEmpty() ? "- " + MLTranslate("Kein Archiv ausgewaehlt") + " -" : bez);
  if (mitOrdner) {
    field->setMinimumWidth(420);
    field->setCursorPosition(0);
  }
}

TVNTextEdit *AddBackupFileField(TBuild &group, const QString &newName)
{
  auto *field = group.Add<TVNTextEdit>("fld_Dateiname");
  field->setMinimumWidth(520);
  field->SetRightButton("Ordner", "Datei auswaehlen");
  Connect(field, &TVNTextEdit::RightButtonClick, field, [field, newName] {
    const bool isForWriting = !newName.isEmpty();
    QString name = field->IsNull() ? AppCfg->aktDatenVerz : BackupFileOf(field);
    if (isForWriting && FolderExists(name)) // whoever only wants another folder need not invent a name
      name = JoinPath(name, newName);
    if (SelectFile(field, name, {BackupExtension}, true, isForWriting))
      field->setText(name);
  });
  return field;
}

static constexpr char Offered[] = "Offered";

void OfferBackupFile(TVNTextEdit *field, const QString &name)
{
  field->setProperty(Offered, name);
  field->setText(name);
}

QString BackupFileOf(const TVNTextEdit *field)
{
  return TypedFile(field->text(), field->property(Offered).toString());
}

QString AutoBackupVerz()
{
  const QString folder = AppCfg->GetAutoBackupVerz();
  QDir().mkpath(folder);
  return folder;
}
