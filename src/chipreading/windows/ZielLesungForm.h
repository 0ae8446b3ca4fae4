#pragma once
// What all windows that read cards share: a log of the current stage, with a line for each card.

#include "chipreading/ChipAnzeige.h"
#include "chipreading/KartenLeser.h"
#include "reports/list/TeilnReportForm.h"

class TZielLesungForm : public TTeilnReportForm
{
  Q_OBJECT
public:
  using TTeilnReportForm::TTeilnReportForm;

protected:
  void InitReport() override;

  // None of these lets events run or shows a message, so that nothing comes between two cards.
  TChipAnzeige WriteLesung(const TLesung &lesung);
  void WriteAnzeige(const TChipAnzeige &anzeige, const QDateTime &leseZeit, const TFelder &felder = {},
                    int idNr = IdNrNone);
  void WriteZeile(const QString &text, bool isError = false);

  std::optional<TKartenLeser> Leser;

private:
  TFelder EntryFelder(const TLesung &lesung);
  TFelder ErgebnisFelder(bool hasErgebnis);

  TTable PosbesDB;
};
