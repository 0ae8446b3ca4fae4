/*
 * Fills the panels for sending and receiving through their own controls, so that tests set up a
 * connection on the same path as a user's typing.
 */
#pragma once
// Clients and their server, as volunteers use them.

#include "foundation/controls/VNCombobox.h"
#include "foundation/controls/VNNumberEdits.h"
#include "foundation/controls/VNPasswordEdit.h"
#include "foundation/controls/VNSpinEdit.h"
#include "foundation/messages/MessageDlg.h"
#include "kit/ListKit.h"
#include "kit/ServerKit.h"
#include "kit/WKTest.h"
#include "speaker/windows/ZRSpMonOnlineClientEmitForm.h"
#include "speaker/windows/ZRSpMonOnlineClientTCPForm.h"
#include "speaker/windows/ZRSpMonOnlineServerForm.h"

// Where the punches go; as typed by the user.
inline void SetZiel(TSenderPanel &sendung, int port, const QString &password = {})
{
  sendung.fld_Port->SetValue(port);
  // Some panels have no password field, so the pointer may be null.
  if (sendung.fld_Passwort)
    sendung.fld_Passwort->setText(password);
  sendung.fld_Servername->setCurrentText("127.0.0.1");
  // setCurrentText does not emit this signal, so it is done by hand, and last, when port and
  // password are in place.
  emit sendung.fld_Servername->lineEdit()->editingFinished();
}

inline void StartEmpfang(TEmpfaengerPanel &empfang, int port, const QString &password = {})
{
  empfang.fld_Port->SetValue(port);
  if (empfang.fld_Passwort)
    empfang.fld_Passwort->setText(password);
  empfang.btn_Connect->click();
}
