#include "scoring/Funkposten.h"

#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/Felder.h"

QList<TFunkposten> GetFunkposten(int katNr, TTable &spKat)
{
  QList<TFunkposten> posten;
  spKat.SetIndexName("KatNr");
  const TFilterScope kat(spKat, "KatNr=" + QString::number(katNr));
  for (spKat.First(); !spKat.Eof(); spKat.Next())
    posten += {spKat.Int("PNr"), spKat.Int("CodeNr"), spKat.Bool("Show"), spKat.Str("Text")};
  return posten;
}

QList<int> GetPositionen(int codeNr, const QList<int> &bahnPosten)
{
  QList<int> positionen;
  for (int i = 0; i < bahnPosten.size(); ++i)
    if (bahnPosten[i] == codeNr)
      positionen += i + 1;
  return positionen;
}

QList<int> GetPositionen(int codeNr, const QList<TFunkposten> &funkposten)
{
  QList<int> positionen;
  for (const TFunkposten &posten : funkposten)
    if (posten.CodeNr == codeNr)
      positionen += posten.PNr;
  return positionen;
}

int GetOpTypOfCode(int codeNr, int etappe, TTable &spKat)
{
  const TFilterScope spezial(spKat, "(KatNr<=0) and (CodeNr=" + QString::number(codeNr) + ")");
  spKat.First();
  if (!spKat.Eof())
    return spKat.Int("PNr");
  const bool isZiel =
      codeNr == FunkZiel || (WKDaten->ChipSystem == 0 && WKDaten->EtappeChipOptions[etappe].IsEmitZielCode(codeNr));
  return isZiel ? opFinish : opControl;
}

// The table has no unique key, so the first record need not be the one with the time; but it nearly always is.
static int ErsteFunkzeit(TTable &spPunch, const QString &fields, const QVariantList &key, int offiziell = KeineZeit)
{
  const auto matches = [&] {
    const QStringList names = fields.split(';');
    for (int i = 0; i < names.size(); ++i)
      if (spPunch.Int(names[i]) != key[i].toInt())
        return false;
    return true;
  };
  spPunch.SetIndexName("TeilnIdNr");
  if (!spPunch.Locate(fields, key))
    return KeineZeit;
  do {
    if (const int zeit = ZeitFeld(spPunch, "WKZeit");
        zeit < ZeitMarken && (spPunch.Int("ChipNr") != FunkKopie || zeit == offiziell))
      return zeit;
    spPunch.Next();
  } while (!spPunch.Eof() && matches());
  return KeineZeit;
}

int GetFunkzeit(int idNr, const TFunkposten &posten, TTable &spPunch)
{
  if (posten.IsZiel())
    return GetFunkZielzeit(idNr, spPunch);
  static const QString felder = "TeilnIdNr;opTyp;CodeNr;PNr";
  return ErsteFunkzeit(spPunch, felder, {idNr, int(opControl), posten.CodeNr, posten.PNr});
}

int GetFunkZielzeit(int idNr, TTable &spPunch, int offiziell)
{
  static const QString felder = "TeilnIdNr;opTyp";
  return ErsteFunkzeit(spPunch, felder, {idNr, int(opFinish)}, offiziell);
}
