#pragma once
// Repairs an event or archive: what can be read of a damaged file is saved, then every table is built anew in the
// current layout and the given text order.

#include "foundation/text/MLTranslate.h"
#include "shell/events/DatenArt.h"

#include <functional>

struct TRepairProtocol {
  std::function<void(const MLText &heading)> Heading;
  std::function<void(const QString &line)> Line;
  std::function<void(const QString &table, int step, int stepCount)> Table;
};

// Too damaged to tell whose it is, but with something left to save.
bool IsDamagedFolder(const QString &folder);

// Saves what can be read of a damaged folder and answers what was lost. Lost settings begin anew, since nothing opens a
// folder without them. Nobody else may use the folder.
QStringList SaveDamagedFolder(const QString &folder, TDatenArt art);

// Then builds every table anew in the current layout and this order. The tables change as a whole or not at all; a
// failure throws. Nobody else may use the folder.
void RepairWKFolder(const QString &folder, TDatenArt art, int localeId, const TRepairProtocol &protocol);
