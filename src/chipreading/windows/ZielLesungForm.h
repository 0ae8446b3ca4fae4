#pragma once
// What all windows that read cards share: a log of the current stage, with a line for each card.

#include "chipreading/ChipAnzeige.h"
#include "chipreading/KartenLeser.h"
#include "reports/list/EtappenLog.h"
#include "reports/list/TeilnReportForm.h"

class TZielLesungForm : public TEtappenLog<TTeilnReportForm>
{
  Q_OBJECT
public:
  using TEtappenLog::TEtappenLog;

protected:
  void InitReport() override;

  // None of these lets events run or shows a message, so that nothing comes between two cards.
  // The answer to a question takes the place of its lines.
  TChipAnzeige WriteLesung(const TLesung &lesung, const TLesung *frage = nullptr);
  void WriteAnzeige(const TChipAnzeige &anzeige, const QDateTime &leseZeit, const TFelder &felder = {},
                    int idNr = IdNrNone);
  void WriteGespeicherte(); // a line for each card that the event has
  void UpdateZeilen();      // each line of a card shows what holds now

  std::optional<TKartenLeser> Leser;

private:
  using TZeilenFelder = std::pair<TChipAnzeige, TFelder>; // of the panel, and of the whole line
  // With the evaluation that has just found it, for many lines; else the event may be out of reach.
  TZeilenFelder FelderOf(const TLesung &lesung, const TAuswertung *auswertung = nullptr);
  TFelder EntryFelder(const TLesung &lesung, const TAuswertung *auswertung);
  TFelder ErgebnisFelder(bool hasErgebnis, const TAuswertung &auswertung);
  TFelder ZeitFelder(const TAuswertung &auswertung) const;                      // where time alone ranks
  bool BeantworteZeilen(const TLesung &frage, int idNr, const TFelder &felder); // false: there is none

  TTable PosbesDB;
};
