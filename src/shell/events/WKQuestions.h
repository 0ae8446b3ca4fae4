#pragma once
// What the windows ask and refuse before they touch a data folder. Each function aborts unless the work may go on.

#include "shell/events/DatenArt.h"

class QAbstractButton;
class QWidget;
class TVNLabel;

[[noreturn]] void RefuseForOtherUsers(QWidget *owner);
void CheckNotInUse(QWidget *owner, const QString &folder); // before it is overwritten, repaired or deleted
// When the folder exists, with the check above. Events and archives never replace each other.
void ConfirmOverwrite(QWidget *owner, const QString &folder, TDatenArt art);
void ConfirmServerChange(QWidget *owner, const QString &folder);

// Another zero time of the stage: do the stored starts keep their time of day? Else they move along with it. Without
// such starts nothing is asked.
bool BehaltenUhrzeit(QWidget *owner, int etappe);
// After a change of the date: a copied event may still have the runs of the one before, and so nobody would be missing.
void NenneFruehereLaeufe(QWidget *owner, int etappe);

bool HasOpenTables(const QString &folder);

// Green for a new folder, red for one that is overwritten.
void ColorTargetWarning(QAbstractButton *isNew, TVNLabel *warning);
