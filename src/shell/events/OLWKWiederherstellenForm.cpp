#include "shell/events/OLWKWiederherstellenForm.h"

#include "eventdb/event/UrWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "foundation/settings/AppCfg.h"
#include "foundation/settings/SystemHelpers.h"
#include "foundation/text/Allgemein.h"
#include "platform/files/FileError.h"
#include "shell/events/OLWKSichernForm.h"
#include "shell/events/WKFolders.h"
#include "shell/events/WKQuestions.h"

#include <QFileInfo>

namespace {
struct TTexts {
  MLText Title, CreateNew, FolderHint, IntoNew, Overwrites, Question;
};
const TTexts EventTexts{"Wettkampf wiederherstellen",
                        "Neuen Wettkampf anlegen",
                        "Wettkampf-Ordner",
                        "Wiederherstellung in einen neuen Wettkampf",
                        "Wiederherstellen ueberschreibt diesen Wettkampf!",
                        "Der aktuelle Wettkampf wird mit der Sicherung vom %1 ueberschrieben."};
const TTexts ArchivTexts{"Archiv wiederherstellen",
                         "Neues Archiv anlegen",
                         "Archiv-Ordner",
                         "Wiederherstellung in ein neues Archiv",
                         "Wiederherstellen ueberschreibt dieses Archiv!",
                         "Das aktuelle Archiv wird mit der Sicherung vom %1 ueberschrieben."};

const TTexts &TextsOf(TDatenArt art)
{
  return art.IsArchiv() ? ArchivTexts : EventTexts;
}

QDateTime GesichertAm(const QString &datei)
{
  return QFileInfo(datei).lastModified();
}

// The last one that was made here, also while its stick is not plugged in, unless a newer one was restored.
QString NeuesteSicherung(const TVerzSettings &verz)
{
  const QString &gesichert = verz.BackupFile, &geholt = verz.RestoreFile;
  const bool isDatei = gesichert.endsWith(BackupExtension, Qt::CaseInsensitive); // else the folder for the next one
  if (geholt.isEmpty() || (isDatei && (!QFileInfo::exists(gesichert) || GesichertAm(gesichert) >= GesichertAm(geholt))))
    return gesichert.isEmpty() ? AutoBackupVerz() : gesichert;
  return geholt;
}
} // namespace

TOLWKWiederherstellenForm::TOLWKWiederherstellenForm(QWidget *owner, TDatenArt art)
    : TBaseDlgForm(owner),
      Art(art)
{
}

TOLWKWiederherstellenForm::~TOLWKWiederherstellenForm() = default;

void TOLWKWiederherstellenForm::BuildControls(TBuild &page)
{
  setWindowTitle(TextsOf(Art).Title);
  HelpContext = Art.IsArchiv() ? 8080 : 1150;
  if (Art.IsArchiv())
    AddArchivBez(page);
  TBuild file = page.Panel("gb_Datei", "Datei mit der Daten-Sicherung");
  fld_Dateiname = AddBackupFileField(file);
  Connect(fld_Dateiname, &TVNTextEdit::Changed, this, &TOLWKWiederherstellenForm::CheckRestoreFile);
  file.Add(VN(fld_WKBez), "Bezeichnung")->setReadOnly(true);

  TBuild target = page.Panel("gb_Ziel", "Wohin?");
  target.Add(VN(fld_CreateNewRestoreEvent), TextsOf(Art).CreateNew, "", &TOLWKWiederherstellenForm::ShowZiel);
  target.Add(VN(fld_aktWKVerz), "Ordner", TextsOf(Art).FolderHint);
  target.Add(VN(lbl_RestoreWarnung));
}

void TOLWKWiederherstellenForm::DoInit()
{
  const TVerzSettings verz = Art.Settings();
  fld_CreateNewRestoreEvent->setChecked(AppCfg->CreateNewRestoreEvent || verz.Last.isEmpty());
  fld_CreateNewRestoreEvent->setEnabled(!verz.Last.isEmpty());
  OfferBackupFile(fld_Dateiname, NeuesteSicherung(verz));
}

void TOLWKWiederherstellenForm::CheckRestoreFile()
{
  const QString name = BackupFileOf(fld_Dateiname);
  Backup.reset();
  UnpackError.clear();
  try {
    if (name.endsWith(BackupExtension, Qt::CaseInsensitive) && QFileInfo(name).isFile())
      Backup = std::make_unique<TUnpackedBackup>(name);
  } catch (const EFileError &error) {
    UnpackError = error.Message;
  }
  const TWKKopf kopf = Backup ? TUrWKDaten::LiesKopf(Backup->Folder()) : TWKKopf();
  if (kopf.App != Art.WKapp())
    Backup.reset();
  fld_WKBez->setText(Backup               ? kopf.Bez
                     : FolderExists(name) ? QString()
                                          : MLTranslate("Datensicherung: ungueltiges Dateiformat"));
  ShowZiel();
}

// Where nothing is yet: the event that was backed up is mostly still there.
QString TOLWKWiederherstellenForm::FreierOrdner() const
{
  const QString name = MakeShortFileName(fld_WKBez->text());
  QString frei = name;
  for (int nr = 2; !name.isEmpty() && QFileInfo::exists(JoinPath(Art.Settings().Root, frei)); ++nr)
    frei = name.left(28) + 'V' + QString::number(nr); // within the length of such names
  return frei;
}

void TOLWKWiederherstellenForm::ShowZiel()
{
  fld_aktWKVerz->setEnabled(IsNewEvent());
  fld_aktWKVerz->setText(!IsNewEvent() ? FolderNameOf(Art.Settings().Last) : Backup ? FreierOrdner() : QString());
  lbl_RestoreWarnung->setText(MLTranslate(IsNewEvent() ? TextsOf(Art).IntoNew : TextsOf(Art).Overwrites));
  ColorTargetWarning(fld_CreateNewRestoreEvent, lbl_RestoreWarnung);
}

void TOLWKWiederherstellenForm::EingabePruefen()
{
  CheckFile();
  if (IsNewEvent())
    CheckNewFolder();
  if (!RunGuarded([this] { Art.NewRestoreDaten()->Open(Backup->Folder()); }))
    FehlerDlgAbort(this, "Die Daten dieses Wettkampfes sind unvollstaendig oder beschaedigt.");
  if (!IsNewEvent())
    ConfirmOverwriting();
}

void TOLWKWiederherstellenForm::CheckFile()
{
  const QString name = BackupFileOf(fld_Dateiname);
  if (name.isEmpty())
    AddFeldFehler(fld_Dateiname, "Eingabe fehlt");
  else if (FolderExists(name))
    AddFeldFehler(fld_Dateiname, "Geben Sie bitte einen Dateinamen an!");
  else if (!QFileInfo::exists(name))
    AddFeldFehler(fld_Dateiname, "Datei nicht gefunden");
  AbortOnFehler();
  if (!QFileInfo(name).isReadable())
    FehlerDlgAbort(this, MLTranslate("Unzureichende Zugriffsrechte auf Programmdaten") + ": \r\n" + name);
  if (!Backup) // the stick may have come after the name
    CheckRestoreFile();
  if (!Backup)
    FehlerDlgAbort(this, (MLTranslate("Datensicherung: ungueltiges Dateiformat") + "\r\n" + UnpackError).trimmed());
}

void TOLWKWiederherstellenForm::CheckNewFolder()
{
  fld_aktWKVerz->setText(MakeShortFileName(fld_aktWKVerz->text()));
  RestoreVerz = JoinPath(Art.Settings().Root, fld_aktWKVerz->text());
  CheckFeldEingabe(fld_aktWKVerz);
  AbortOnFehler();
  if (QFileInfo::exists(RestoreVerz))
    AddFeldFehler(fld_aktWKVerz, "Ordner besteht bereits. Bitte geben Sie einen neuen Ordner ein.");
  AbortOnFehler();
}

void TOLWKWiederherstellenForm::ConfirmOverwriting()
{
  RestoreVerz = Art.Settings().Last;
  const QString vom = GesichertAm(BackupFileOf(fld_Dateiname)).toString("dd.MM.yyyy HH:mm");
  if (!FrageNeinDlg(this, TextsOf(Art).Title, MLTranslate(TextsOf(Art).Question).arg(vom)))
    Abort();
  CheckNotInUse(this, RestoreVerz);
}

void TOLWKWiederherstellenForm::DoOK()
{
  Art.Settings().RestoreFile = BackupFileOf(fld_Dateiname);
  AppCfg->CreateNewRestoreEvent = IsNewEvent();
  RunDBStep([this] { Backup->RestoreTo(RestoreVerz); });
  if (!Backup->LeftOut().isEmpty())
    MeldungDlg(
        this, TextsOf(Art).Title,
        MLTranslate("Diese Dateien der Sicherung gehoeren nicht zu den Daten und wurden nicht wiederhergestellt:") +
            "\r\n" + Backup->LeftOut().join("\r\n"));
  RunSaving([this] { Art.MakeCurrent(RestoreVerz); });
}
