// Opening a folder that an older version wrote.

#include "eventdb/event/UrWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "foundation/messages/MessageDlg.h"
#include "platform/files/Paths.h"
#include "platform/tables/Folder.h"
#include "platform/tables/FolderUse.h"
#include "platform/windows/Abort.h"
#include "platform/windows/Feedback.h"

void TUrWKDaten::CheckDBVersion()
{
  // A suffix is allowed: if this program writes "12", a folder with "12b" opens without an update.
  if (DBVersion.startsWith(aktDBVersion.trimmed()))
    return;
  const QList<TUpdateStep> steps = UpdateSteps();
  if (std::none_of(steps.begin(), steps.end(), [&](const auto &step) { return step.From == DBVersion; }))
    RefuseDBVersion();
  if (!ConfirmDBUpdate())
    Abort();
  if (IsNetworkFolder(aktWKVerz) &&
      !FrageNeinDlg(nullptr, "Einstellungen auf dem Server",
                    "Sie sind dabei, Einstellungen zu aendern, die auf einem Netzwerk-Server liegen.\\\\nWeiter?"))
    Abort();
  if (IsFolderInUse(aktWKVerz)) // an older program would go on writing what older versions meant
    FehlerDlgAbort(nullptr, "Fuer diese Aufgabe wird exclusiver Zugriff auf die Daten benoetigt.\\\\n"
                            "Beenden Sie alle anderen Programme, die auf diesen Wettkampf zugreifen.");

  // Kept because the loop overwrites DBVersion, while AfterDBUpdate needs the version the folder
  // came with.
  const QString oldVersion = DBVersion;
  RunDBStep([&] {
    const TWaitCursor wait;
    // Must precede the steps, which rely on the current layout of the tables.
    RebuildOldTables();
    // The steps form a chain and must be listed from old to new: after A to B has run, DBVersion
    // is B and the step from B matches. Data and new version are committed together for one step
    // at a time, so after a failure the next Open goes on from the last version reached.
    for (const TUpdateStep &step : steps) {
      TBatch batch(aktWKVerz);
      ReadWKCfg(); // another computer may have been quicker
      if (step.From != DBVersion)
        continue;
      step.Run();
      DBVersion = step.To;
      // Without a context this also writes settings that the step changed in the members.
      WriteWKCfg();
      batch.Commit();
    }
  });
  AfterDBUpdate(oldVersion);
}

void TUrWKDaten::RefuseDBVersion() const
{
  // Versions are compared as text, character by character.
  if (DBVersion < aktDBVersion)
    FehlerDlgAbort(nullptr, "Daten-Version unbekannt.\\\\n"
                            "Die Daten sind zu alt und lassen sich mit diesem Programm nicht mehr oeffnen.");
  FehlerDlgAbort(nullptr, "Daten-Version unbekannt.\\\\n"
                          "Installieren Sie bitte die neueste Programm-Version und versuchen Sie es noch einmal.");
}

bool TUrWKDaten::ConfirmDBUpdate()
{
  return FrageIstOKDlg(nullptr, "Wettkampf aus frueherer Version",
                       MLTranslate("Die Daten dieses Wettkampfes stammen aus einer aelteren Version.") + "\r\n" +
                           MLTranslate("Sie werden jetzt in das aktuelle Format konvertiert."));
}

// A missing table stays missing.
void TUrWKDaten::RebuildOldTables() const
{
  const QList<TWKTable> tables = Tables();
  TBatch batch(aktWKVerz);
  for (const QString &name : TableNames(aktWKVerz)) {
    const auto table = std::find_if(tables.begin(), tables.end(), [&](const TWKTable &known) {
      return known.Name.compare(TableNameOhneEtappe(name), Qt::CaseInsensitive) == 0;
    });
    // A table that Tables() does not know is left untouched.
    if (table == tables.end())
      continue;
    const TTableDef found = ReadTableDef(aktWKVerz, name);
    if (found.Fields != table->Fields || found.Indexes != table->Indexes)
      RebuildTable(name);
  }
  batch.Commit();
}

void TUrWKDaten::UpdateKatTypen(const std::function<bool(TTable &)> &fill) const
{
  // Replaces a KatTyp that is already there, so the types are numbered afresh.
  CreateDB(aktWKVerz, NameOf("KatTyp"));
  TTable katTyp = CreateWKTable("KatTyp"), kat = CreateWKTable("Kat");
  OpenDBTable(katTyp);
  bool used = false;
  if (fill(katTyp))
    for (OpenDBTable(kat); !kat.Eof(); kat.Next())
      used = used || kat.Int("KatTyp1") > 0;
  // If some class has a type above 0, all numbers move up by one: 0 becomes 1 and 3 becomes 4. If
  // all are 0, types were not in use and the field becomes Null, as it does when fill fails. A
  // second run would shift the numbers again.
  EditRecords(aktWKVerz, NameOf("Kat"),
              [&](TTable &record) { record.Set("KatTyp1", used ? QVariant(record.Int("KatTyp1") + 1) : QVariant()); });
}
