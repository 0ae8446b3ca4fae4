#pragma once
// How dialogs and data windows tell the user what is wrong with his input: the fault stands at its field, the first
// such field has the focus, and the operation ends silently.
//
//     void TClubDlg::EingabePruefen()
//     {
//       CheckFeldEingabe(fld_Ort);
//       if (fld_Von->Wert() > fld_Bis->Wert())
//         AddFeldFehler(fld_Bis, "Die Zeit liegt vor dem Beginn");
//     } // the base calls AbortOnFehler

#include "foundation/text/MLTranslate.h"

#include <QPointer>
#include <QWidget>

class TFeldPruefung
{
protected:
  explicit TFeldPruefung(QWidget *form)
      : FForm(form)
  {
  }

  void ClearFehler();                                       // no field is marked any more
  void AddFeldFehler(QWidget *control, const MLText &text); // only for input controls
  void CheckFeldEingabe(QWidget *control);                  // marks an empty field with "Eingabe fehlt"
  void CheckEditFelder() const;                             // aborts when a field holds a text that it refused
  void AbortOnFehler() const;                               // aborts when a field is marked

  int DlgFehlerAnz = 0;
  QPointer<QWidget> FirstFehlerFeld;

private:
  QWidget *const FForm;
};
