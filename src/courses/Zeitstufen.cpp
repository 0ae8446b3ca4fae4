#include "courses/Zeitstufen.h"

#include "eventdb/event/TolvaWKDaten.h"
#include "platform/tables/Folder.h"

#include <QScopeGuard>

namespace {
constexpr int OffenesEnde = 999 * ZeitMinute, RegelnContext = 3040;

void SetZeitraster(const TZeitstufen &gut, const TZeitstufen &strafe, int einheit)
{
  std::ranges::copy(gut.Enden, WKDaten->GutZeiten.begin());
  std::ranges::copy(strafe.Enden, WKDaten->StrafZeiten.begin());
  WKDaten->ZeitrasterUnit = einheit;
}
} // namespace

TZeitstufen TZeitstufen::Gut()
{
  return {"Gut", QList<int>(WKDaten->GutZeiten.begin(), WKDaten->GutZeiten.end())};
}

TZeitstufen TZeitstufen::Strafe()
{
  return {"Strafe", QList<int>(WKDaten->StrafZeiten.begin(), WKDaten->StrafZeiten.end())};
}

bool TZeitstufen::HatEnde(int stufe) const
{
  return Enden[stufe - 1] < KeineZeit;
}

int TZeitstufen::Anzahl() const
{
  int stufe = 1;
  while (stufe < Max() && HatEnde(stufe))
    ++stufe;
  return stufe;
}

QString TZeitstufen::Text(int stufe) const
{
  const int von = Enden.value(stufe - 2, 0), bis = HatEnde(stufe) ? Enden[stufe - 1] : OffenesEnde;
  return TWKZeit(von, MMMSS).RptText() + " - " + TWKZeit(bis, MMMSS).RptText();
}

// --- the ends

QList<int> TZeitstufen::Luecken() const
{
  QList<int> luecken;
  for (int stufe = 1; stufe < Max(); ++stufe)
    if (!HatEnde(stufe) && HatEnde(stufe + 1))
      luecken += stufe;
  return luecken;
}

std::optional<int> TZeitstufen::NichtAufsteigend() const
{
  for (int stufe = 2; stufe <= Max(); ++stufe)
    if (HatEnde(stufe) && Enden[stufe - 2] >= Enden[stufe - 1])
      return stufe;
  return {};
}

std::optional<int> TZeitstufen::KeinVielfaches(int einheit) const
{
  for (int stufe = 1; stufe <= Max(); ++stufe)
    if (HatEnde(stufe) && Enden[stufe - 1] % einheit != 0)
      return stufe;
  return {};
}

// --- the points

QList<int> TZeitstufen::FehlendePunkte(const TTable &regel) const
{
  QList<int> fehlend;
  for (int stufe = 1; stufe <= Anzahl(); ++stufe)
    if (regel.IsNull(Feld(stufe)) && (stufe == 1 || (stufe < Anzahl() && !regel.IsNull(Feld(stufe + 1)))))
      fehlend += stufe;
  return fehlend;
}

bool TZeitstufen::HatLeereStufen(const TTable &regel) const
{
  for (int stufe = 2; stufe <= Anzahl(); ++stufe)
    if (regel.IsNull(Feld(stufe)) && !regel.IsNull(Feld(stufe - 1)))
      return true;
  return false;
}

void TZeitstufen::FuelleStufen(TTable &regel) const
{
  for (int stufe = 2; stufe <= Anzahl(); ++stufe)
    if (regel.IsNull(Feld(stufe)))
      regel.Set(Feld(stufe), regel.Value(Feld(stufe - 1)));
}

void FillRegelStufen(TTable &regeln)
{
  const TZeitstufen gut = TZeitstufen::Gut(), strafe = TZeitstufen::Strafe();
  const auto endEdit = qScopeGuard([&] { regeln.Cancel(); });
  std::optional<TBatch> batch; // only when there is something to write: opening the window waits for nobody
  for (regeln.First(); !regeln.Eof(); regeln.Next())
    if (gut.HatLeereStufen(regeln) || strafe.HatLeereStufen(regeln)) {
      if (!batch)
        batch.emplace(regeln.Folder());
      regeln.Edit();
      gut.FuelleStufen(regeln);
      strafe.FuelleStufen(regeln);
      regeln.Post();
    }
  if (batch)
    batch->Commit();
}

void SaveZeitraster(const TZeitstufen &gut, const TZeitstufen &strafe, int einheit, int etappe)
{
  WKDaten->ReadWKCfg(); // else the ends of two computers could be mixed into steps that nobody has checked
  auto takeBack = qScopeGuard([altGut = TZeitstufen::Gut(), altStrafe = TZeitstufen::Strafe(),
                               altEinheit = WKDaten->ZeitrasterUnit] { SetZeitraster(altGut, altStrafe, altEinheit); });
  SetZeitraster(gut, strafe, einheit);
  WKDaten->WriteWKCfg(RegelnContext, etappe);
  takeBack.dismiss();
}
