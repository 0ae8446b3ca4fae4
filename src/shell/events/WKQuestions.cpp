#include "shell/events/WKQuestions.h"

#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "eventdb/tables/Felder.h"
#include "foundation/controls/Panels.h"
#include "foundation/controls/Style.h"
#include "foundation/messages/MessageDlg.h"
#include "foundation/settings/SystemHelpers.h"
#include "platform/tables/Folder.h"
#include "platform/tables/FolderUse.h"
#include "platform/windows/Abort.h"
#include "scoring/ChipSatz.h"

#include <QAbstractButton>

void RefuseForOtherUsers(QWidget *owner)
{
  FehlerDlgAbort(owner, "Fuer diese Aufgabe wird exclusiver Zugriff auf die Daten benoetigt.\\\\n"
                        "Beenden Sie alle anderen Programme, die auf diesen Wettkampf zugreifen.");
}

void CheckNotInUse(QWidget *owner, const QString &folder)
{
  if (IsFolderInUse(folder))
    RefuseForOtherUsers(owner);
}

// A program that was killed while it made the folder has left a file without tables, or half of one.
static bool IsBegunOnly(const QString &folder)
{
  try {
    CreateDataFolder(folder);
    return TableNames(folder).isEmpty();
  } catch (const EDatabaseError &) {
    return false;
  }
}

void ConfirmOverwrite(QWidget *owner, const QString &folder, TDatenArt art)
{
  if (!FolderExists(folder))
    return;
  const TWKKopf kopf = TUrWKDaten::LiesKopf(folder);
  const bool isArchiv = kopf.App == TDatenArt(TDatenArt::Archiv).WKapp();
  if (isArchiv && !art.IsArchiv())
    FehlerDlgAbort(owner, "In diesem Ordner liegt ein Archiv.");
  if (!isArchiv && art.IsArchiv() && IsDataFolder(folder) && !IsBegunOnly(folder))
    FehlerDlgAbort(owner, "In diesem Ordner liegt ein Wettkampf.");
  const MLText question = art.IsArchiv() ? MLText("Archivordner existiert bereits.\\\\nUeberschreiben?")
                                         : MLText("Wettkampfordner existiert bereits.\\\\nUeberschreiben?");
  // Long names that begin alike have the same folder: he must see whose it is.
  if (!FrageNeinDlg(owner, kopf.Text().isEmpty() ? owner->windowTitle() : kopf.Text(), question))
    Abort();
  CheckNotInUse(owner, folder);
}

void ConfirmServerChange(QWidget *owner, const QString &folder)
{
  if (IsRemoteDrive(folder) &&
      !FrageNeinDlg(owner, "Einstellungen auf dem Server",
                    "Sie sind dabei, Einstellungen zu aendern, die auf einem Netzwerk-Server liegen.\\\\nWeiter?"))
    Abort();
}

// Of runners, or only planned ones; with time blocks those are no times of the day.
static bool HatStarts(int etappe)
{
  const auto hat = [](const QString &name, const std::function<bool(const TTable &)> &istStart) {
    TTable table = WKDaten->CreateWKTable(name);
    OpenDBTable(table);
    while (!table.Eof() && !istStart(table))
      table.Next();
    return !table.Eof();
  };
  const auto istGeplant = [&](const TTable &gruppe) {
    return WKDaten->IsJagdstart(gruppe, etappe) ||
           (!WKDaten->StlOrgZeitBlock && ZeitFeld(gruppe, Feld::StartZ1[etappe]) < KeineZeit);
  };
  return hat("Teiln", [&](const TTable &teiln) { return ZeitFeld(teiln, Feld::Start[etappe]) < KeineZeit; }) ||
         hat("Kat", istGeplant) || hat(Tabelle::Bahnen[etappe], istGeplant);
}

bool BehaltenUhrzeit(QWidget *owner, int etappe)
{
  if (!HatStarts(etappe))
    return false;
  TTable chip = WKDaten->CreateWKTable(Tabelle::Chip[etappe]);
  OpenDBTable(chip);
  const MLText titel = "Nullzeit", frage =
                                       "Es sind schon Startzeiten gespeichert. Sollen sie ihre Uhrzeit behalten?\\\\n"
                                       "Mit Nein verschieben sie sich wie die Nullzeit.";
  const bool isPutOff = chip.Eof(); // an event that has begun is not
  return isPutOff ? FrageNeinDlg(owner, titel, frage) : FrageDlg(owner, titel, frage);
}

void NenneFruehereLaeufe(QWidget *owner, int etappe)
{
  TTable chip = WKDaten->CreateWKTable(Tabelle::Chip[etappe]), teiln = WKDaten->CreateWKTable("Teiln");
  OpenDBTable(chip);
  int anzahl = 0;
  for (OpenDBTable(teiln); !teiln.Eof(); teiln.Next()) {
    TChipSatz satz(TChipSatzCfg(etappe), teiln.Int("IdNr"));
    anzahl += teiln.Int("KatNr") != ReserveKatNr && satz.ReadFromDB(chip) && satz.IsVorWettkampf();
  }
  const MLText text =
      "Von frueheren Tagen sind noch Laeufe gespeichert: %1\\\\nSie zaehlen wie neue, und wer fehlt, faellt "
      "nicht auf. Kopieren Sie den alten Wettkampf noch einmal, ohne Zielzeiten und Stempel.";
  if (anzahl > 0)
    MeldungDlg(owner, "Datum", MLTranslate(text).arg(anzahl));
}

bool HasOpenTables(const QString &folder)
{
  const QStringList tables = TableNames(folder);
  return !std::all_of(tables.begin(), tables.end(),
                      [&](const QString &name) { return CanOpenExclusive(folder, name); });
}

void ColorTargetWarning(QAbstractButton *isNew, TVNLabel *warning)
{
  warning->setFont(GetAppFont(true));
  for (QWidget *control : QWidgetList{isNew, warning}) {
    QPalette colors = control->palette();
    colors.setColor(QPalette::WindowText, isNew->isChecked() ? Qt::darkGreen : Qt::red);
    control->setPalette(colors);
  }
}
