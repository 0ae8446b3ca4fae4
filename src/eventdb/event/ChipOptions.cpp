#include "eventdb/event/ChipOptions.h"

#include "eventdb/event/TolvaWKDaten.h"

constexpr int EmitZielCode = 248; // every emit finish unit punches it

QList<MLText> TChipOptions::Dauern()
{
  return {"weniger als 12 Stunden", "12 bis 24 Stunden", "mehr als 24 Stunden"};
}

int TChipOptions::DauerFuer(int zeitLimit)
{
  return zeitLimit < ZeitMarken ? std::min(zeitLimit / (DauerStufe * ZeitStunde), 2) * DauerStufe : 0;
}

bool TChipOptions::HasEmitCode(int code, int zielpostenTyp) const
{
  return PunchZielzeit && ZielpostenTyp == zielpostenTyp &&
         std::find(EmitZielCodeNr.begin(), EmitZielCodeNr.end(), code) != EmitZielCodeNr.end();
}

bool TChipOptions::IsEmitZielCode(int code) const
{
  return HasEmitCode(code, 0);
}

bool TChipOptions::IsEmitRadioCode(int code) const
{
  return HasEmitCode(code, 1);
}

bool TChipOptions::IsEmitZielZeitCode(int code) const
{
  return (WKDaten && WKDaten->ChipSystem == 0 && code == EmitZielCode) || IsEmitZielCode(code) || IsEmitRadioCode(code);
}

bool TChipOptions::EmitZielCodesDa() const
{
  return PunchZielzeit && EmitZielCodeNr[1] > 0;
}

bool TChipOptions::StartpunchValid(int etappe, const TTable &teiln, TTable &kat) const
{
  return teiln.RecordCount() > 0 && PunchStartzeit && StartpostenTyp == 0 &&
         kat.Locate("KatNr", teiln.Value("KatNr")) && kat.Bool(Feld::EmitStartpunchKat[etappe]);
}
