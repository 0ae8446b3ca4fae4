#pragma once
// Reads cards into the event that were read before and are kept elsewhere. Nothing is printed and nothing is asked, so
// doubtful cards stay reserve entries.

#include "chipreading/windows/ZielLesungForm.h"
#include "reports/list/Nachlesen.h"

class TZielNachlesenForm : public TNachlesen<TZielLesungForm>
{
  Q_OBJECT
public:
  using TNachlesen::TNachlesen;

protected:
  virtual QList<TKarte> LadeKarten() = 0; // the oldest first, and again at the same places
  void NeuLaden();
  virtual bool IsVorgewaehlt(const TKarte &) const { return true; } // if it was run with since the event began

  TAuswahl Datensaetze() override;
  void Nachlesen(QList<int> nummern) override;
  TSummen Summen() const override;
  void DoAfterVisible() override;
  void DoBeforeLoad() override;
  void DoBeforeClose() override { Leser.reset(); }

private:
  void FillAuswahl(TTable &list, TAuswahlDaten &daten);

  QList<TKarte> FKarten;
  int AnzInserts = 0, AnzGef = 0, AnzReserve = 0;
};
