/*
 * Puts a search box into the menu of the selection panel: each change of its text searches the
 * grid from the start, its left button searches on, and a miss beeps.
 */
#include "reports/list/AuswahlSuche.h"

#include "eventdb/tables/DBTable.h"
#include "foundation/controls/VNCustomEdit.h"
#include "platform/windows/Feedback.h"
#include "reports/list/AuswahlPanel.h"

void AddSuche(TAuswahlPanel &auswahl)
{
  auto *box = TBuild(auswahl.AuswahlMenu).Add<TVNTextEdit>("miSuchen");
  const auto suchen = [&auswahl, box](bool fromStart) {
    if (!SearchInGrid(*auswahl.tvReportAuswahl, box->text(), fromStart))
      Beep();
  };
  box->setPlaceholderText("Suchen");
  box->SetLeftButton("Suchen", "Weiter suchen");
  Connect(box, &TVNTextEdit::Changed, &auswahl, [suchen] { suchen(true); });
  Connect(box, &TVNTextEdit::LeftButtonClick, &auswahl, [suchen] { suchen(false); });
}
