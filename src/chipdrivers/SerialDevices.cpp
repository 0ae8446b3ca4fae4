/*
 * Finds the serial ports at which a station may be and tells whether one can be used. Real ports
 * pass IsComPort and are described by DeviceOf, simulated ones come from links in the runtime
 * directory, and ListSerialDevices joins and ranks both. ProbePort then tests a single device, and
 * its result selects the texts for the user.
 */
#include "chipdrivers/SerialDevices.h"

#include <QDir>
#include <QRegularExpression>
#include <QSerialPort>
#include <QSerialPortInfo>
#include <QStandardPaths>
#include <cerrno>
#include <fcntl.h>
#include <unistd.h>

namespace {

TSerialDevice DeviceOf(const QSerialPortInfo &port)
{
  constexpr quint16 Vendor = 0x10C4, Product = 0x800A;
  // Either sign is enough: the pair of USB numbers, or the name in the description.
  const bool isSportIdent = (port.vendorIdentifier() == Vendor && port.productIdentifier() == Product) ||
                            port.description().contains("SportIdent", Qt::CaseInsensitive);
  // The numbers are written in decimal, so a station gives "4292:32778:" and its serial number.
  // Without a serial number the identity stays empty, because two adapters of one type would look
  // the same.
  const QString identity =
      QString("%1:%2:%3").arg(port.vendorIdentifier()).arg(port.productIdentifier()).arg(port.serialNumber());
  return {port.portName(), port.systemLocation(), port.serialNumber().isEmpty() ? QString() : identity,
          port.description(), isSportIdent};
}

// Qt lists no pseudo-terminals, so a simulated station keeps a link "identity.number" to its own.
QList<TSerialDevice> SimulatedDevices()
{
  QList<TSerialDevice> devices;
  const QDir links(QStandardPaths::writableLocation(QStandardPaths::RuntimeLocation) + "/tolvaro-stations");
  // QDir::System lets links to devices through. A link whose target has gone fails exists() and is
  // left out.
  for (const QFileInfo &link : links.entryInfoList(QDir::Files | QDir::System, QDir::Name))
    if (link.isSymLink() && link.exists())
      devices += {link.fileName(), link.filePath(), link.completeBaseName(), "Simulation", true};
  return devices;
}

} // namespace

bool IsComPort(const QString &deviceName)
{
  // The word boundaries matter: COM1 is refused but COM10 passes, and ttyS0 is refused while ttyS1
  // passes. The name may stand inside a longer text such as a path.
  static const QRegularExpression adapter(R"(\b(tty(USB|ACM|XRUSB)\d+|rfcomm\d+|ttyS[1-9]\d*|COM(?!1\b)\d+)\b)",
                                          QRegularExpression::CaseInsensitiveOption);
  return deviceName.contains(adapter);
}

QList<TSerialDevice> ListSerialDevices()
{
  QList<TSerialDevice> devices = SimulatedDevices();
  if (!qEnvironmentVariableIsSet("TOLVARO_NO_REAL_PORTS"))
    for (const QSerialPortInfo &port : QSerialPortInfo::availablePorts())
      if (IsComPort(port.portName()))
        devices += DeviceOf(port);
  // False sorts before true, so stations with an identity lead, then stations without one, then
  // other adapters in the same order. The stable sort keeps simulated stations ahead of real ones
  // of equal rank.
  const auto rank = [](const TSerialDevice &device) {
    return std::pair(!device.IsSportIdent, device.Identity.isEmpty());
  };
  std::stable_sort(devices.begin(), devices.end(), [&](const auto &a, const auto &b) { return rank(a) < rank(b); });
  return devices;
}

TPortAccess ProbePort(const TSerialDevice &device)
{
  // Missing rights are tested first, since QSerialPort reports PermissionError for them as well as
  // for a port in use. Past this line that error can be read as Held.
  if (faccessat(AT_FDCWD, QFile::encodeName(device.Location).constData(), R_OK | W_OK, AT_EACCESS) && errno == EACCES)
    return TPortAccess::Forbidden;
  QSerialPort port(device.Location);
  // Opens the port for a moment; the destructor closes it. Other errors, such as a device that was
  // pulled out, count as Free.
  const bool isHeld = !port.open(QIODevice::ReadWrite) && port.error() == QSerialPort::PermissionError;
  return isHeld ? TPortAccess::Held : TPortAccess::Free;
}

MLText PortAccessText(TPortAccess access)
{
  if (access == TPortAccess::Free)
    return {};
  return access == TPortAccess::Held ? "belegt" : "keine Berechtigung";
}

MLText PortAccessAdvice(TPortAccess access)
{
  if (access == TPortAccess::Free)
    return {};
  if (access == TPortAccess::Held)
    return "Ein anderes Fenster oder Programm benutzt dieses Geraet. Schliessen Sie es zuerst.";
  return "Sie duerfen dieses Geraet nicht benutzen. Lassen Sie sich in die Gruppe dialout aufnehmen "
         "(sudo adduser $USER dialout) und melden Sie sich neu an.";
}
