#pragma once

class QWidget;

enum class TSamples { AddMissing, Overwrite };

// Unpacks the demo events into the folders "Demo1", "Demo2" ... of the data folder. One that somebody has open is left
// alone. False when not all that was asked for could be done.
bool InstallSampleEvents(QWidget *owner, TSamples mode);
