#pragma once
// The controls of a sender and of a receiver of punches, with their settings. They are members of the window:
//
//     TSenderPanel Sendung{this, TStempelArt::Chiffriert};
//
//     void TMyForm::BuildSettings(TBuild &panel) { Sendung.Build(panel, "- Bitte auswaehlen -"); }
//     void TMyForm::ReadSettings() { TBaseReportForm::ReadSettings(); Sendung.Read(FormIniDateiName); }
//     void TMyForm::DoAfterVisible() { Sendung.Start(); }
//     void TMyForm::WriteSettings() { TBaseReportForm::WriteSettings(); Sendung.Write(FormIniDateiName); }

#include "chipdrivers/net/StempelEmpfaenger.h"
#include "chipdrivers/net/StempelSender.h"
#include "foundation/controls/Build.h"

class TVNCombobox;
class TVNPasswordEdit;
class TVNSpinEdit;

// What both have.
class TNetzPanel : public QObject
{
public:
  TVNSpinEdit *fld_Port = nullptr;
  TVNPasswordEdit *fld_Passwort = nullptr; // of the enciphered link
  TVNLabel *fld_ServerStatus = nullptr;
  TVNButton *btn_Connect = nullptr, *btn_DisConnect = nullptr;

protected:
  TNetzPanel(QWidget *window, TStempelArt art, const char *suffix);
  void BuildPort(TBuild &panel);
  void BuildStatus(TBuild &panel);
  void SetNames(const QList<QWidget *> &controls) const; // so that a window may have two panels
  QString Passwort() const;
  void SavePasswort() const;
  void ShowText(const QString &text, bool isGood);

  QWidget *const FWindow;
  const TStempelArt FArt;
  QString FIniDateiName;

private:
  const QString FSuffix;
};

// To which program the punches go. A change holds from the next punch on, and is kept at once.
class TSenderPanel : public TNetzPanel
{
public:
  // The suffix stands behind the names of the controls.
  TSenderPanel(QWidget *window, TStempelArt art, const char *suffix = "");

  void Build(TBuild &panel, const MLText &keiner); // with the text that stands for "no receiver"
  void Read(const QString &iniDateiName);
  void Write(const QString &iniDateiName) const;
  void Start(); // connects, without a word when nobody is there

  QString Host() const; // empty = none chosen
  TStempelSender Sender;
  bool GehtAn(int port) const;      // of this computer
  std::function<bool()> IsPortFrei; // false: this program listens there itself, and would get its own punches

  TVNCombobox *fld_Servername = nullptr;
  TVNButton *btn_UpdateServerListe = nullptr;

private:
  void Apply(); // what the controls say now
  void FillListe(const QStringList &names);
  void btn_ConnectClick();
  void ShowStatus(TStempelSender::TStatus status);

  QString FKeiner;
  bool FIsTest = false; // the user has pressed the button and waits
};

struct TEmpfaengerTexte {
  MLText Gestartet, Angehalten, Fehler;
};

class TEmpfaengerPanel : public TNetzPanel
{
public:
  TEmpfaengerPanel(QWidget *window, TStempelArt art, const TEmpfaengerTexte &texte, const char *suffix = "");

  void Build(TBuild &panel);
  void Read(const QString &iniDateiName, const QString &section, int port);
  void Write(const QString &iniDateiName) const;
  void Start(); // with the window: a port in use is only told in the log

  TStempelEmpfaenger Empfaenger;
  std::function<bool(int port)> IsPortFrei; // false: the window's own punches go there

private:
  MLText TryStart(); // what went wrong; empty = nothing
  void btn_ConnectClick();
  void SettingsChanged();
  void Stop();
  void ShowStatus(bool isStarted);

  const TEmpfaengerTexte FTexte;
  QString FSection, FAktPasswort;
};
