/*
 * Creates, deletes and checks the radio controls of a stage in its SpKat table. A control of a
 * course has one record per class and position, while a station belongs to no class and is stored
 * with KatNr -1. The functions that change the table do so in one batch that is committed last, so
 * a failure on the way leaves no half-finished definition.
 */
#include "speaker/FunkpostenAnlage.h"

#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "platform/tables/Folder.h"
#include "scoring/ChipSatz.h"

// Removes the code from all classes, and a station with this code as well. There is no Next,
// because the filtered table stands on the following record after each Delete.
static void LoeschePosten(TTable &spKat, int codeNr)
{
  const TFilterScope code(spKat, "CodeNr=" + QString::number(codeNr));
  for (spKat.First(); !spKat.Eof();)
    spKat.Delete();
}

// The table stays on the new record afterwards; ErzeugeSpezialposten reads its IdNr from there.
static void AppendPosten(TTable &spKat, int katNr, int pNr, int codeNr)
{
  spKat.Append();
  WKDaten->InitSpKatRec(spKat);
  spKat.Set("KatNr", katNr);
  spKat.Set("PNr", pNr);
  spKat.Set("CodeNr", codeNr);
  spKat.Set("Show", katNr > 0);
  SetNewIdNr(spKat);
  spKat.Post();
}

void ErzeugeFunkposten(int codeNr, int etappe)
{
  const TThrowDBErrors throwing;
  TBatch batch(WKDaten->aktWKVerz);
  TTable spKat = WKDaten->CreateWKTable(Tabelle::SpKat[etappe]), kat = WKDaten->CreateWKTable("Kat"),
         bahnen = WKDaten->CreateWKTable(Tabelle::Bahnen[etappe]);
  const TOpenDBTables open(spKat, kat, bahnen);
  // Deleting first lets the function be repeated, for instance after a course was changed, without
  // doubling anything.
  LoeschePosten(spKat, codeNr);
  // A course that visits the control twice gives its class two records, one per position. Classes
  // without a course and the reserve class get none.
  for (; !kat.Eof(); kat.Next())
    if (kat.Int("KatNr") != ReserveKatNr && !kat.IsNull(Feld::BahnNr[etappe]))
      for (const int pNr : GetPositionen(codeNr, TZRWKDaten::ReadBahnPosten(kat.Int(Feld::BahnNr[etappe]), bahnen)))
        AppendPosten(spKat, kat.Int("KatNr"), pNr, codeNr);
  batch.Commit();
}

void LoescheFunkposten(int codeNr, int etappe)
{
  const TThrowDBErrors throwing;
  TBatch batch(WKDaten->aktWKVerz);
  TTable spKat = WKDaten->CreateWKTable(Tabelle::SpKat[etappe]);
  OpenDBTable(spKat);
  LoeschePosten(spKat, codeNr);
  batch.Commit();
}

TSpezialposten ErzeugeSpezialposten(int opTyp, int etappe)
{
  // Start stations use the codes 11 to 20, finish stations 21 to 30, and the other kinds 1 to 10.
  const int first = opTyp == opStart ? 11 : opTyp == opFinish ? 21 : 1, last = first + 9;
  const TThrowDBErrors throwing;
  TBatch batch(WKDaten->aktWKVerz);
  TTable spKat = WKDaten->CreateWKTable(Tabelle::SpKat[etappe]);
  int next = first;
  // Finds the code after the highest one used in the range, and gaps are not filled: 21 and 23
  // lead to 24. If 30 is used, next becomes 31, which is past the end, so 30 is given out again
  // and IsCodeFrei is false.
  for (OpenDBTable(spKat); !spKat.Eof(); spKat.Next())
    if (const int codeNr = spKat.Int("CodeNr"); codeNr >= next && codeNr <= last)
      next = codeNr + 1;
  AppendPosten(spKat, -1, opTyp, qMin(next, last));
  const TSpezialposten posten{spKat.Int("IdNr"), next <= last};
  batch.Commit();
  return posten;
}

// Searches with a table of its own, so the caller's stays where it is. The row number keeps a
// record from being taken for its own duplicate.
static bool GibtEsAnderen(const TTable &posten, const QString &filter)
{
  TTable spKat = WKDaten->CreateWKTable(posten.TableName());
  spKat.SetFilter(filter);
  spKat.SetFiltered(true);
  for (OpenDBTable(spKat); !spKat.Eof(); spKat.Next())
    if (spKat.RowId() != posten.RowId())
      return true;
  return false;
}

// The checks build on each other, from class to course to code to position, and the first that
// fails is reported. A station has no course, so only its code is compared, and only with other
// stations.
TPostenFehler PruefeFunkposten(const TTable &posten, int etappe)
{
  const int katNr = posten.Int("KatNr"), pNr = posten.Int("PNr"), codeNr = posten.Int("CodeNr");
  if (katNr <= 0) {
    const bool isDa = GibtEsAnderen(posten, QString("(KatNr<=0) and (CodeNr=%1)").arg(codeNr));
    return isDa ? TPostenFehler{"CodeNr", "Code-Nr. schon vorhanden"} : TPostenFehler();
  }
  TTable kat = WKDaten->CreateWKTable("Kat"), bahnen = WKDaten->CreateWKTable(Tabelle::Bahnen[etappe]);
  const TOpenDBTables open(kat, bahnen);
  if (!kat.Locate("KatNr", katNr))
    return {"KatNr", "Kategorie unbekannt"};
  const QList<int> bahn = TZRWKDaten::ReadBahnPosten(kat.Int(Feld::BahnNr[etappe]), bahnen);
  if (kat.IsNull(Feld::BahnNr[etappe]) || bahn.isEmpty())
    return {"Bahn", "- Keine Bahn definiert fuer diese Kategorie -"};
  const QList<int> positionen = GetPositionen(codeNr, bahn);
  if (positionen.isEmpty())
    return {"CodeNr", "Die Codenr. ist nicht in der Bahn enthalten."};
  // The position must be one of those where the course visits this very code.
  if (!positionen.contains(pNr))
    return {"PNr", "Falsche Postennummer"};
  if (GibtEsAnderen(posten, QString("(KatNr=%1) and (PNr=%2)").arg(katNr).arg(pNr)))
    return {"PNr", "Pro Kategorie darf jede Postennummer nur einmal definiert werden"};
  return {};
}

void StoreEmitZielCodes(int etappe, int context)
{
  TChipOptions &options = WKDaten->EtappeChipOptions[etappe];
  if (WKDaten->ChipSystem != 0 || !options.PunchZielzeit || options.ZielpostenTyp != 1)
    return;
  TTable spKat = WKDaten->CreateWKTable(Tabelle::SpKat[etappe]);
  spKat.SetFilter("(KatNr<=0) and (PNr=" + QString::number(opFinish) + ")");
  spKat.SetFiltered(true);
  // All places are cleared first, so that a deleted station leaves no code behind. Counting starts
  // at 1; with two stations the third place stays -1.
  options.EmitZielCodeNr = TArray1<int, 3>(-1);
  int i = 0;
  for (OpenDBTable(spKat); !spKat.Eof() && i < 3; spKat.Next())
    options.EmitZielCodeNr[++i] = spKat.Int("CodeNr");
  WKDaten->WriteWKCfg(context, etappe);
}
