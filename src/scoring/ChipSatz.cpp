#include "scoring/ChipSatz.h"

#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/Felder.h"
#include "foundation/text/MLTranslate.h"

TChipSatzCfg::TChipSatzCfg(int etappe, TWKZeitFormat rptZeitFormat, bool rptZeitAbsolut)
    : RptZeitFormat(rptZeitFormat),
      RptZeitAbsolut(rptZeitAbsolut),
      CalcZeitFormat(WKDaten->EtappeChipOptions[etappe].WKCalcZeitFormat),
      NzDatum(WKDaten->EtappeNzDatum[etappe]),
      Nullzeit(WKDaten->EtappeNullZeit[etappe]),
      ChipOptions(WKDaten->EtappeChipOptions[etappe]),
      HiddenCodeMode(WKDaten->HiddenCodeMode),
      MAxTeamStempelDiff(WKDaten->MAxTeamStempelDiff)
{
}

TChipSatz::TChipSatz(const TChipSatzCfg &cfg, int idNr)
    : TChipSatzCfg(cfg),
      IdNr(idNr)
{
}

void TChipSatz::Clear()
{
  TChipSatz empty(*this, IdNr);
  empty.LNr = LNr;
  empty.ExcelFormat = ExcelFormat;
  TChipSatz::operator=(empty);
}

void TChipSatz::Clear(const TChipSatzCfg &cfg)
{
  TChipSatzCfg::operator=(cfg);
  Clear();
}

void TChipSatz::Clone(const TChipSatz &satz)
{
  TChipSatzCfg cfg = satz;
  cfg.RptZeitAbsolut = RptZeitAbsolut;
  Clear(cfg);
  IdNr = -1;
  ChipVersion = satz.ChipVersion;
  ProdDatum = satz.ProdDatum;
  StartNr = satz.StartNr;
  LNr = satz.LNr;
  ChipNr = satz.ChipNr;
  LeseZeit = satz.LeseZeit;
  ManuellZeit = satz.ManuellZeit;
  WorkCount = satz.WorkCount;
  ClearStempel = satz.ClearStempel;
  CHeckStempel = satz.CHeckStempel;
  StartStempel = satz.StartStempel;
  LastPostenStempel = satz.LastPostenStempel;
  ZielStempel = satz.ZielStempel;
  Stempel = satz.Stempel;
  Stempel.ClearPNr();
  FHasLaufzeiten = satz.FHasLaufzeiten;
}

QString TChipSatz::Merge(const TChipSatz &satz)
{
  const QString filled = MergeStempel(satz);
  return filled.isEmpty() ? filled : MLTranslate("Eingefuegt") + " " + QString::number(satz.ChipNr) + ":" + filled;
}

QString TChipSatz::MergeStempel(const TChipSatz &satz)
{
  QString filled;
  for (TTeilnStempel &stempel : Stempel) {
    if (stempel.PNr <= 0 || stempel.CodeNr <= 0 || stempel.CodeZeit < KeineZeit)
      continue;
    const auto other = std::find_if(satz.Stempel.begin(), satz.Stempel.end(), [&](const TTeilnStempel &candidate) {
      return candidate.PNr == stempel.PNr && candidate.CodeNr == stempel.CodeNr && candidate.CodeZeit < KeineZeit;
    });
    if (other == satz.Stempel.end())
      continue;
    stempel.CodeZeit = other->CodeZeit;
    filled += QString(" %1(%2)").arg(stempel.PNr).arg(stempel.CodeNr);
  }
  return filled;
}

// --- questions about the punches

int TChipSatz::GetCodeNrIndex(int codeNr) const
{
  for (int i = 0; i < Stempel.size(); ++i)
    if (Stempel[i].CodeNr == codeNr)
      return i;
  return -1;
}

bool TChipSatz::HasPNr(int pNr) const
{
  return std::any_of(Stempel.begin(), Stempel.end(),
                     [pNr](const TTeilnStempel &stempel) { return stempel.PNr == pNr; });
}

bool TChipSatz::IsErgEmpty() const
{
  return FehlendeStempel.isEmpty() && std::all_of(Stempel.begin(), Stempel.end(), [](const TTeilnStempel &stempel) {
           return stempel.CodeZeit >= KeineZeit;
         });
}

void TChipSatz::RemoveInvalidCodes()
{
  Stempel.removeIf([](const TTeilnStempel &stempel) { return stempel.CodeNr >= 9999; });
}

bool TChipSatz::IsZeitCode(int codeNr) const
{
  return (IsEmit() && codeNr == EmitLastCode) || ChipOptions.IsEmitZielZeitCode(codeNr);
}

bool TChipSatz::IsPosten(const TTeilnStempel &stempel) const
{
  return !IsZeitCode(stempel.CodeNr) && !(IsEmit() && stempel.CodeNr == EmitBestaetigung);
}

bool HatZielOderWertung(const TTable &teiln, int etappe)
{
  return ZeitFeld(teiln, Feld::Ziel[etappe]) != KeineZeit || teiln.Int(Feld::NCKen[etappe]) > ncNichtAngetreten;
}

bool IsChipDa(int idNr, TTable &chip)
{
  return chip.Locate("IdNr;TbNr", QVariantList{idNr, 1}) && chip.Int("ChipCnt") > 0 &&
         (chip.Int("ChipNr") > 0 || chip.DateTime("ChipManzeit").isValid()); // a typed one may have no number
}
