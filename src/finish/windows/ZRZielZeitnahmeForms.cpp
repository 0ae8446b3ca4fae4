/*
 * Adapts the common time window to three sources: the space bar with the computer's clock, a
 * SportIdent station, and a pair of emit devices. A key press passes from eventFilter to
 * TakePCZeit, which notes its time in FGenommen, and StoreGenommene hands it to NeueZeit; it
 * leaves that queue only once NeueZeit has returned. The emit window adds Zeitnehmer to the
 * inherited Station and sends its punches to TakePunch. Before either of the two connects,
 * CheckGeraete compares their device names. The overrides let the base class build, read or open
 * its part first, except when closing and connecting.
 */
#include "finish/windows/ZRZielZeitnahmeForms.h"

#include "chipdrivers/EmitTreiber.h"
#include "chipdrivers/SICards.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "foundation/controls/VNWKZeitEdit.h"
#include "platform/files/IniFile.h"

#include <QApplication>
#include <QKeyEvent>
#include <QScopedValueRollback>

static const TFormRegistration<TZRZielZeitnahmePCUhrForm> Registration;
static const TFormVariant Variants[] = {FormVariant<TZRZielZeitnahmeSIForm>("TZRZielZeitnahmeSIForm"),
                                        FormVariant<TZRZielZeitnahmeEmitForm>("TZRZielZeitnahmeEmitForm")};

// --- the computer's clock

// The program may see the key only when the last runner is stored. The desktop stamps it with the milliseconds since
// the computer was started.
static QDateTime ZeitpunktOf(const QInputEvent &event)
{
  using namespace std::chrono;
  constexpr quint32 LongestDelay = 60'000;
  const auto uptime = duration_cast<milliseconds>(steady_clock::now().time_since_epoch()).count();
  // Both values are cut to 32 bits, where milliseconds wrap after about 49.7 days. The unsigned
  // difference stays right across the wrap: stamp 4294967290 and uptime 5 give 11.
  const quint32 delay = quint32(uptime) - quint32(event.timestamp());
  const QDateTime now = QDateTime::currentDateTime();
  // A key handled at 10:00:03.000 with a delay of 1500 gives 10:00:01.500. A stamp of 0, one from
  // another clock or one slightly ahead, whose difference wraps to a huge number, falls back to
  // the present time.
  return event.timestamp() != 0 && delay < LongestDelay ? now.addMSecs(-qint64(delay)) : now;
}

TZRZielZeitnahmePCUhrForm::~TZRZielZeitnahmePCUhrForm()
{
  // For a window that is destroyed without DoBeforeClose; removing a filter that is no longer
  // installed does nothing.
  qApp->removeEventFilter(this);
}

void TZRZielZeitnahmePCUhrForm::BuildViews()
{
  TZRZielZeitnahmeBaseForm::BuildViews();
  setWindowTitle("Zeitnahme (PC-Uhr)");
  HelpContext = 5220;
  // EingabeZeile exists only after the base class has built its views. The field is a display: the
  // stored time comes from the key event, not from here.
  TBuild(EingabeZeile).Add(VN(fld_Ziel), "PC-Uhr", "<Leertaste> Aktuelle Zeit aufzeichnen")->setReadOnly(true);
  fld_Ziel->setSizePolicy(QSizePolicy::Maximum, QSizePolicy::Fixed);
  Connect(&ZielzeitTimer, &QTimer::timeout, this, &TZRZielZeitnahmePCUhrForm::ShowUhr);
}

void TZRZielZeitnahmePCUhrForm::DoAfterVisible()
{
  constexpr int Second = 1000;
  ZielzeitTimer.start(Second);
  // The timer first fires after a second; until then the field would be empty.
  ShowUhr();
  qApp->installEventFilter(this);
  TZRZielZeitnahmeBaseForm::DoAfterVisible();
}

void TZRZielZeitnahmePCUhrForm::ShowUhr()
{
  fld_Ziel->SetWert(ZeitOf(QDateTime::currentDateTime()));
}

void TZRZielZeitnahmePCUhrForm::DoBeforeClose()
{
  // First no new key may come in, then what is still waiting gets a last try before the base class
  // closes its part.
  qApp->removeEventFilter(this);
  ZielzeitTimer.stop();
  RunGuarded([this] { StoreGenommene(); });
  TZRZielZeitnahmeBaseForm::DoBeforeClose();
}

void TZRZielZeitnahmePCUhrForm::UpdateWKZeitSpalte()
{
  TZRZielZeitnahmeBaseForm::UpdateWKZeitSpalte();
  fld_Ziel->SetWKZeitFormat(fld_ZeitFormat->WKZeitFormat());
  fld_Ziel->SetWKZeitAbs(fld_ZeitAbs->WKZeitAbs());
  fld_Ziel->SetWKNullzeit(Nullzeit());
}

TZRZielZeitnahmeBaseForm::TErlaubt TZRZielZeitnahmePCUhrForm::ErlaubteStation() const
{
  return {simStart, simZiel, "Hier sind nur SI-Stationen Start/Ziel erlaubt!"};
}

// Wherever the focus is, also in a menu or a question of the window: a runner crosses the line.
bool TZRZielZeitnahmePCUhrForm::eventFilter(QObject *watched, QEvent *event)
{
  const bool isKey = event->type() == QEvent::KeyPress || event->type() == QEvent::KeyRelease;
  const auto *widget = isKey ? qobject_cast<QWidget *>(watched) : nullptr;
  // parentWidget() also leads from a dialog to the window that owns it, so its questions count
  // too. Keys in other windows end with null and go on as usual. Qt shows a key to the native
  // window object first; that is no widget, so a press is not counted twice.
  while (widget && widget != this)
    widget = widget->parentWidget();
  if (!widget)
    return TZRZielZeitnahmeBaseForm::eventFilter(watched, event);
  const auto &key = static_cast<QKeyEvent &>(*event);
  // Only the bare space bar is taken, which means that no field of this window can receive a
  // space; with Shift or Ctrl it reaches the control.
  if (key.key() != Qt::Key_Space || key.modifiers() != Qt::NoModifier)
    return false;
  // A key held down gives one time. Repeats and the release are swallowed as well, so that a
  // focused button does not react to them.
  if (event->type() == QEvent::KeyPress && !key.isAutoRepeat())
    RunGuarded([&] { TakePCZeit(ZeitpunktOf(key)); });
  return true;
}

void TZRZielZeitnahmePCUhrForm::TakePCZeit(const QDateTime &wann)
{
  // Time and type are fixed at the key press: a switch from finish to start does not change times
  // that still wait.
  FGenommen += {.Zeit = ZeitOf(wann), .ZTyp = ZTyp(), .Flags = zrPCUhr, .Aufgezeichnet = wann};
  StoreGenommene();
}

// No station keeps these times while neither the event nor the emergency log can be written.
void TZRZielZeitnahmePCUhrForm::StoreGenommene()
{
  // If another key press is handled while NeueZeit is at work, it only joins the queue, and the
  // loop already running stores it in its turn.
  if (FIsStoring)
    return;
  // Resets the flag also when NeueZeit throws; otherwise no later press would be stored.
  const QScopedValueRollback storing(FIsStoring, true);
  // Removed only after NeueZeit has returned. If it throws, the time stays at the front and is
  // tried again, in order, with the next key press or on closing.
  for (; !FGenommen.isEmpty(); FGenommen.removeFirst())
    NeueZeit(FGenommen.first());
}

// --- a SportIdent station

void TZRZielZeitnahmeSIForm::BuildViews()
{
  TZRZielZeitnahmeBaseForm::BuildViews();
  setWindowTitle("Zeitnahme (SportIdent)");
  HelpContext = 5230;
}

// --- two emit devices

void TZRZielZeitnahmeEmitForm::BuildViews()
{
  TZRZielZeitnahmeBaseForm::BuildViews();
  setWindowTitle("Zeitnahme (Emit)");
  HelpContext = 5240;
}

void TZRZielZeitnahmeEmitForm::BuildCommands(TBuild &menu)
{
  TZRZielZeitnahmeBaseForm::BuildCommands(menu);
  TVNMenuItem *miZeitnahme;
  TVNSubMenu *smZeitnahme;
  TBuild sub = menu.SubMenu(VN(miZeitnahme), VN(smZeitnahme), "Zeitnahme-Geraet", "Emit - Zeitnahme");
  TBuild typ = sub.Panel("gb_EmitZN", "Emit - Zeitnahme");
  // The default choice until ReadSettings has run.
  typ.Add(VN(rbZN_emTypEmitag), "ETS/ECB")->setChecked(true);
  typ.Add(VN(rb_emTypETR), "ETR/RTR");
  typ.Add(VN(fld_UseETSTime1), "Zeit = Kontakt geschlossen")->setChecked(true);
  TBuild geraet = sub.Panel("gb_ZnDevice", "Zeitnahme-Geraet");
  Zeitnehmer.BuildDeviceChoice(geraet);
  Zeitnehmer.BuildBaudChoice(geraet);
  geraet.Add<TVNButton>("btn_ZnRestart", "Starten", "Geraet starten", [this] { Zeitnehmer.Start(); });
}

void TZRZielZeitnahmeEmitForm::ReadSettings()
{
  TZRZielZeitnahmeBaseForm::ReadSettings();
  // Only emETR selects ETR/RTR; a missing or different value falls back to ETS/ECB.
  const TIniFile ini(FormIniDateiName);
  (ini.ReadInteger(objectName(), "EmitTimeTaking", emText) == emETR ? rb_emTypETR : rbZN_emTypEmitag)->setChecked(true);
  fld_UseETSTime1->setChecked(ini.ReadBool(objectName(), "UseETSTime1", true));
}

void TZRZielZeitnahmeEmitForm::WriteSettings()
{
  TZRZielZeitnahmeBaseForm::WriteSettings();
  TIniFile ini(FormIniDateiName);
  ini.WriteInteger(objectName(), "EmitTimeTaking", rb_emTypETR->isChecked() ? emETR : emText);
  ini.WriteBool(objectName(), "UseETSTime1", fld_UseETSTime1->isChecked());
  ini.Save();
}

void TZRZielZeitnahmeEmitForm::DoAfterCreate()
{
  TZRZielZeitnahmeBaseForm::DoAfterCreate();
  Zeitnehmer.Open({.OnPunch = [this](const TBaseOnlineStempel &stempel) { TakePunch(stempel); },
                   .OnQueue = [this] { ShowAnzahlen(); },
                   .Connect = [this] { ConnectZeitnehmer(); },
                   .IsZeitnahme = true,
                   .OffersAllDevices = true,
                   .StartsByItself = true});
  // The type is handed to the driver only in ConnectZeitnehmer, so a running device is stopped and
  // takes the new one at its next start. The contact option applies to ETS/ECB alone.
  Connect(rbZN_emTypEmitag, &TVNRadioButton::Changed, this, [this] {
    fld_UseETSTime1->setEnabled(rbZN_emTypEmitag->isChecked());
    Zeitnehmer.Stop();
  });
}

void TZRZielZeitnahmeEmitForm::DoAfterVisible()
{
  TZRZielZeitnahmeBaseForm::DoAfterVisible();
  Zeitnehmer.AfterVisible();
}

// In the order at the line, for what has waited: a card punches before the start and behind the finish.
QList<TChipStation *> TZRZielZeitnahmeEmitForm::Stationen()
{
  if (ZTyp() == opStart)
    return {&Station, &Zeitnehmer};
  return {&Zeitnehmer, &Station};
}

void TZRZielZeitnahmeEmitForm::CheckGeraete(const TChipStation &andere) const
{
  // Equal names matter only once the other device is ready. Both connect methods pass their
  // opposite, so whichever connects second to the same device is refused.
  if (andere.IsReady() && Station.DeviceName() == Zeitnehmer.DeviceName())
    throw EStationError(MLTranslate("Fuer Stempel und Zeitnahme muessen unterschiedliche Geraete verwendet werden!"));
}

void TZRZielZeitnahmeEmitForm::ConnectStation()
{
  CheckGeraete(Zeitnehmer);
  TZRZielZeitnahmeBaseForm::ConnectStation();
}

void TZRZielZeitnahmeEmitForm::ConnectZeitnehmer()
{
  if (Zeitnehmer.DeviceName().isEmpty())
    throw EStationError(MLTranslate("Kein Zeitnahme-Geraet angeschlossen"));
  CheckGeraete(Station);
  // rb_emTypEmitag starts as null and need not have been built, hence the test before it is read.
  if (rb_emTypEmitag && rb_emTypEmitag->isChecked() && rbZN_emTypEmitag->isChecked())
    throw EStationError(MLTranslate("EmiTag fuer Stempel und Zeitnahme muss als Funkposten definiert werden."));
  // The cast is unchecked and relies on Zeitnehmer having an emit driver.
  auto &treiber = static_cast<TEmitTreiber &>(Zeitnehmer.Treiber());
  // Has to be set before ConnectStation, with the same mapping that WriteSettings stores.
  treiber.SetLeseGeraet(rb_emTypETR->isChecked() ? emETR : emText);
  treiber.ConnectStation();
}
