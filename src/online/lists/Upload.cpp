#include "online/lists/Upload.h"

// The installations differ in what they take.
TXMLWahl GetXMLWahl(const TWebDienst &dienst, const TWebWK &wk)
{
  if (dienst.Dienst != TDienst::Eventor)
    return {};
  return {.NurEigeneStartNr = wk.Installation == eviSWE,
          .OhneClubId = wk.Installation == eviIOF,
          .AlsErsteEtappe = wk.Installation == eviIOF};
}
