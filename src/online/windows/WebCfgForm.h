#pragma once
// The base of the dialogs that link the open event to one of an online service: the search for it, the event found, and
// the check on OK. Opening one means that the event uses the service.

#include "online/WebAbfrage.h"
#include "online/windows/WebAuswahlForm.h"

class TWebCfgForm : public TBaseDlgForm
{
  Q_OBJECT
protected:
  TWebCfgForm(QWidget *owner, TDienst dienst, int helpContext);

  virtual void BuildZugang(TBuild &page) = 0; // who the user is, and whose events are searched
  virtual void CheckZugang() {}               // before each search; marks what is missing
  virtual void LeseZugang() = 0;              // from the controls into WK
  virtual void Suche() = 0;                   // shows the event that it finds

  // --- for services where the user chooses among the events of some months
  TBuild BuildZeitraum(TBuild &page);
  TWebWerte Zeitraum(const QString &von, const QString &bis) const;
  struct TSpalte {
    TGridColumnDef Spalte;
    QVariant (*Wert)(const TWebWK &wk);
  };
  TWebAuswahl WKAuswahl(const QList<TWebWK> &liste, const QList<TSpalte> &spalten) const;
  void WaehleWettkampf(const QList<TWebWK> &liste, const QList<TSpalte> &spalten);

  TWebAbfrage Abfrage() { return {this, Dienst, WK}; }
  QList<TWebWK> LadeWettkaempfe(const TWebWerte &werte = {});
  void Zeige(const TWebWK &gefunden); // who the user is stays
  void ServerGeaendert();             // the number of an event means another one there
  void StoreZugang();                 // before OK, unless the assigned event is on another server
  void btn_SuchenClick();
  void MarkiereWettkampf(); // none is assigned, or one that lacks something

  void BuildControls(TBuild &page) override;
  void DoInit() override;
  void EingabePruefen() override;
  void DoOK() override;

  const TWebDienst &Dienst;
  TWebWK WK;        // as it is shown
  TWebWK FGefunden; // the event with the key and the server by which it was found

private:
  bool IstSelberServer(const TWebWK &wk) const;

  const int FHelpContext;
  TVNDateEdit *fld_AnfDatum = nullptr, *fld_EndeDatum = nullptr;
};
