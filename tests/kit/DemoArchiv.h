/*
 * Creates an archive, makes it the last one used and fills it in one batch with five tables of the
 * open event, copied by field name.
 */
#pragma once

#include "entries/WKCursor.h"
#include "eventdb/archive/ArchivDaten.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "foundation/settings/AppCfg.h"
#include "foundation/settings/SystemHelpers.h"
#include "platform/tables/Folder.h"

// Chooses a new archive that has the classes, clubs and runners of the open event.
inline void ChooseDemoArchiv(const QString &folder)
{
  AppCfg->LAstArchivVerz = WithSlash(folder);
  TArchivDaten().CreateNeuesArchiv(folder);
  const auto archiv = OpenWKDaten<TArchivDaten>(folder);
  archiv->Bez = "Demo-Archiv";
  archiv->NzDatum = QDate(2026, 1, 1).startOfDay();
  archiv->WriteWKCfg();
  TBatch batch(folder);
  for (const char *name : {"KatTyp", "Kat", "Adress", "Club", "Teiln"}) {
    TWKCursor ziel(*archiv, name);
    for (TWKCursor quelle(name); !quelle.Eof(); quelle.Next()) {
      ziel.Append();
      // This comes before the copy, so that the event's values win.
      archiv->InitRec(ziel);
      CopyFieldsByName(quelle, ziel);
      // The event numbers its card fields by stage, so the copy by name misses this one.
      if (ziel.HasField("ChipNr"))
        ziel.Set("ChipNr", quelle.Value("ChipNr1"));
      ziel.Post();
    }
  }
  batch.Commit();
}
