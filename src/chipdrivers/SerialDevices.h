#pragma once
// The serial ports at which a station may be: adapters, and simulated stations.

#include "foundation/text/MLTranslate.h"

#include <QList>

struct TSerialDevice {
  QString Name;     // "ttyUSB0"
  QString Location; // what is opened
  QString Identity; // stays when the device comes back under another name; empty when it has no serial number
  QString Description;
  bool IsSportIdent = false; // a USB station, or a simulated one
  bool operator==(const TSerialDevice &) const = default;
};

enum class TPortAccess { Free, Held, Forbidden };

bool IsComPort(const QString &deviceName); // not the computer's first port, which is its console if anything
QList<TSerialDevice> ListSerialDevices();  // stations first; opens nothing
TPortAccess ProbePort(const TSerialDevice &device);
MLText PortAccessText(TPortAccess access);   // a few words, for a list
MLText PortAccessAdvice(TPortAccess access); // what to do about it
