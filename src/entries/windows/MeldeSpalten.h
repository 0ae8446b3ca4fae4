#pragma once
// The columns of the entries window, and the layouts that it offers for them.

#include "eventdb/tables/Felder.h"
#include "platform/grid/GridColumn.h"

struct TGridCellLook;

// The tables that cells pick from.
struct TMeldeListen {
  TTable Kat, Club, Team, KatTyp, Bahnen;
};

// Columns of a stage are named as those of stage 1. With all stages each has its own, but the course.
TGridColumns TeilnSpalten(TMeldeListen &listen, bool alleEtappen);
TGridColumns KatSpalten(TMeldeListen &listen, bool alleEtappen);
TGridColumns ClubSpalten();
TGridColumns ArchivSpalten(); // of runners to choose from

// Those of the editor of an archive, which has no stages, cards and fees.
TGridColumns ArchivTeilnSpalten(TMeldeListen &listen);
TGridColumns ArchivKatSpalten(TMeldeListen &listen);
TGridColumns ArchivClubSpalten();

TGridColumn *FindSpalte(const TGridView &view, const QString &field); // null when none shows it
void SetSpaltenEtappe(TGridView &view, int etappe);                   // of a view with one stage
void DrawTeilnCell(TGridCellLook &cell);                              // teams and additional cards have colours

enum TMeldeLayout { mlVoranmeldung = 1, mlNachmeldung = 2, mlTagesmeldung = 4 };
void SetMeldeLayout(TGridView &view, TMeldeLayout layout, int etappe);
