/*
 * Joins a driver to a simulated station so that tests can start it, wait for cards and collect its
 * error messages.
 */
#pragma once

#include "chipdrivers/EmitTreiber.h"
#include "chipdrivers/SITreiber.h"
#include "kit/TestKit.h"
#include "platform/windows/FormMessages.h"
#include "simulator/SimStation.h"

// A failed ASSERT_TRUE returns from the calling function, so this fits only functions that return
// void.
#define ASSERT_SOON(condition) ASSERT_TRUE(RunUntil([&] { return bool(condition); }))

// A started driver at a simulated station.
template <class TTreiber> class TRig : public TFormMessageReceiver<QObject>
{
public:
  // A negative emTyp picks the type that suits the station; another value allows a deliberate
  // mismatch.
  explicit TRig(TSimStation::TKind kind = TSimStation::SportIdent, int emTyp = -1)
      : Station(kind),
        Treiber({.Owner = this,
                 .emTyp = emTyp >= 0                     ? emTyp
                          : kind == TSimStation::EmitMTR ? emMTR
                                                         : em250})
  {
    Treiber.KeepQuiet = true;
  }

  void Start()
  {
    QStringList items;
    Treiber.UpdateDeviceList(items);
    Treiber.ConnectStation();
  }

  QString StartError()
  {
    try {
      Start();
      return {};
    } catch (const EStationError &error) {
      return error.what();
    }
  }

  TControlCard Next()
  {
    if (!RunUntil([this] { return !Treiber.ControlcardListe.isEmpty(); }))
      throw std::runtime_error("no card came");
    return Treiber.ControlcardListe.takeFirst();
  }

  // Declared before the driver, so the station is there first and goes last.
  TSimStation Station;
  TTreiber Treiber;
  QStringList Errors;

protected:
  void HandleFormMessage(TFormMessage &message) override
  {
    if (message.Msg == TFormMsg::DriverError)
      Errors += Treiber.LastErrorText;
  }
};

// Counts hundredths of a second, so 48 seconds alone give 4800.
inline constexpr int Clock(int hours, int minutes, int seconds = 0)
{
  return hours * ZeitStunde + minutes * ZeitMinute + seconds * 100;
}
