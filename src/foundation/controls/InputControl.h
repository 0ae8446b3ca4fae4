#pragma once
// What a window asks of any input control without knowing its class. Every edit, combo and list of this folder is an
// IVNInputControl.
//
//     if (fld_Name->text().isEmpty())
//       ShowControlFehler(fld_Name, "Eingabe fehlt");

#include "foundation/text/MLTranslate.h"

class QWidget;

class IVNInputControl
{
public:
  virtual ~IVNInputControl() = default;
  virtual void ShowFehler(const QString &text) = 0; // in the bubble below the control, the text as it is
  virtual void HideFehler() = 0;
  virtual bool IsFormatFehler() const { return false; } // the control itself refused its text
  virtual bool IsNull() const { return false; }

  // What leaving the control does to its text: tidy it, take over its value. False when the text is wrong: then the
  // control has shown why and keeps the focus.
  virtual bool CheckInput() { return true; }
};

// A control of any other class shows nothing and answers false.
bool ShowControlFehler(QWidget *control, const MLText &text);
void HideControlFehler(QWidget *control);
bool IsControlFormatFehler(const QWidget *control);
bool IsControlNull(const QWidget *control);

// Every menu item, button, OK and closing asks this first and does nothing when it is false: the field in use holds a
// wrong text. Otherwise its value is taken over, as if the focus had left it.
//     if (!CheckActiveInput(this))
//       return;
bool CheckActiveInput(const QWidget *asking = nullptr);

// For a control that throws the input away, such as Cancel: it may always act.
void SetDiscardsInput(QWidget *control);
bool DiscardsInput(const QWidget *control);
