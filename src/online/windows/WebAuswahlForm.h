#pragma once
// One of many: an event or a club of an online service.

#include "online/windows/ZeitDifferenz.h"
#include "platform/grid/Grid.h"
#include "shell/forms/BaseDlgForm.h"

struct TWebAuswahl {
  QString Name; // of its settings
  MLText Titel, OhneZeilen;
  int HelpContext;
  TGridColumns Spalten;
  QList<QVariantList> Zeilen;
  bool LetzteZeile = false; // is offered first, in the order shown
};

class TWebAuswahlForm : public TBaseDlgForm
{
  Q_OBJECT
public:
  TWebAuswahlForm(QWidget *owner, const TWebAuswahl &auswahl);
  int Gewaehlt() const; // among the rows given

protected:
  void BuildControls(TBuild &page) override;
  void DoInit() override;
  void DoAfterShow() override;
  void DoDestroy() override;
  void DoOK() override {}

  TGridView *tvListe;
  static int Zeile(const TGridView &view, int row); // among the rows given

private:
  const TWebAuswahl FAuswahl;
  TGrid *fld_Liste;
};

// The events of Eventor, with columns for WKNzDatum and WKNullzeit. These are those of the service's clock, which the
// user can correct.
class TOLEventorWKAssignForm : public TWebAuswahlForm
{
  Q_OBJECT
public:
  TOLEventorWKAssignForm(QWidget *owner, const TWebAuswahl &auswahl, const QList<QDateTime> &beginn);
  static QDateTime Verschoben(const QDateTime &beginn); // by the difference that the user has set

protected:
  void BuildControls(TBuild &page) override;
  void DoInit() override;

private:
  void btn_SetTimeShiftClick();
  void ShowZeiten();

  const QList<QDateTime> FBeginn; // of the events, as the service tells it
  TZeitDifferenz FDifferenz;
};
