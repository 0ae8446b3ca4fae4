#pragma once

#include "foundation/text/MLTranslate.h"
#include "scoring/Rangfolge.h"

class TBuild;
class TReportOptionen;
class TVNCheckbox;
class TVNIntegerEdit;
class TVNRadioButton;

// "Wieviele Teilnehmer?": the user's choice of how far down a result list goes.
class TWievieleOptionen
{
public:
  void Build(TBuild &panel, TReportOptionen &optionen, const QString &section, const MLText &caption,
             const MLText &proGruppe = {}); // without that text there is no "Nur die ersten"
  TRangOptionen Wahl() const;               // all of them for a list without these controls
  void NimmAlle() const;

private:
  TVNRadioButton *fld_AnzTypAlle = nullptr, *fld_AnzTypkeinOW = nullptr, *fld_AnzTypZahl = nullptr;
  TVNCheckbox *fld_keineNAng = nullptr;
  TVNIntegerEdit *fld_ErgAnz = nullptr;
};
