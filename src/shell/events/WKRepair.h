#pragma once
// Repairs an event or archive: what can be read of a damaged file is saved, then every table is built anew in the
// current layout and the given text order.

#include "foundation/text/MLTranslate.h"

#include <functional>

class TUrWKDaten;

struct TRepairProtocol {
  std::function<void(const MLText &heading)> Heading;
  std::function<void(const QString &line)> Line;
  std::function<void(const QString &table, int step, int stepCount)> Table;
};

// Too damaged to tell whose it is, but with something left to save.
bool IsDamagedFolder(const QString &folder);

// Saves what can be read of a damaged folder and answers what was lost. Nobody else may use it.
QStringList SaveDamagedFolder(const QString &folder);

// The layouts are those of a data object, which need not be open. The tables change as a whole or not at all; a
// failure throws. Nobody else may use the folder.
void RepairWKFolder(const QString &folder, const TUrWKDaten &layouts, int localeId, const TRepairProtocol &protocol);
