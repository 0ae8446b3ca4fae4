#pragma once
// Reads cards into the event that were read before and are kept elsewhere. The user picks them from a list; nothing is
// printed and nothing is asked, so doubtful cards stay reserve entries.

#include "chipreading/windows/ZielLesungForm.h"

class TZielNachlesenForm : public TZielLesungForm
{
  Q_OBJECT
public:
  using TZielLesungForm::TZielLesungForm;

protected:
  struct TTexte {
    MLText Anleitung, Beginn, Ende, Abbruch, Fertig, Laeuft;
  };
  virtual TTexte Texte() const = 0;
  virtual QString Herkunft() const = 0;        // for the protocol
  virtual void BuildHerkunft(TBuild &row) = 0; // the controls that choose it
  virtual QList<TKarte> LadeKarten() = 0;      // the oldest first, and again at the same places
  virtual void CheckHerkunft() {}              // before a run; may abort
  void NeuLaden();                             // picks the cards read since the zero date
  bool IsSeitNullDatum(const TKarte &karte) const;

  void InitReport() override;
  void DoAfterVisible() override;
  void DoBeforeLoad() override;
  void LoadSelectedRecords() override;
  void DoAfterReport() override;
  void DoBeforeClose() override { Leser.reset(); }

private:
  TAuswahl KartenAuswahl();
  void FillAuswahl(TTable &list, TAuswahlDaten &daten);
  void btn_StartClick();

  TVNProgressbar *pb_Status;
  QList<TKarte> FKarten;
  bool LogDateiOK = false;
  int AnzInserts = 0, AnzGef = 0, AnzReserve = 0;
};
