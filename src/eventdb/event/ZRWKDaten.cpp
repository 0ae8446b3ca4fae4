/*
 * Adds stages, class types and courses to the base. A table marked JeEtappe exists once per stage,
 * with the stage number at the end of its name: CreateNeuenWK makes these tables, CheckMultiMtDB
 * adds those a stage lacks, and InitWKDBList lists them as required when a folder is opened. The
 * three must therefore build the names alike. The course functions read the controls from records
 * that continue one another, and they move the position of the table passed in.
 */
#include "eventdb/event/ZRWKDaten.h"

#include "eventdb/event/OLLookups.h"
#include "eventdb/tables/DBTable.h"
#include "foundation/controls/VNSpinEdit.h"
#include "foundation/messages/MessageDlg.h"
#include "foundation/report/VNLabelLayout.h"
#include "foundation/settings/AppCfg.h"
#include "foundation/text/Allgemein.h"
#include "platform/files/Paths.h"
#include "platform/tables/Folder.h"
#include "platform/windows/Abort.h"

#include <QDir>

// --- new events

void TZRWKDaten::CreateNeuenWK(const QString &folder, int etappenAnz) const
{
  TDefaults settings{{"WKApp", WKApp()}, {"WKDBVersion", aktDBVersion}, {"WKIstEtappenAnz", etappenAnz}};
  // Translated once and stored with the event, so the names do not follow a later change of
  // language.
  for (int i = 1; i <= 5; ++i)
    settings += {"WKSondergeldName" + QString::number(i), MLTranslate("Gebuehr Nr.") + " " + QString::number(i)};
  CreateTables(folder, etappenAnz, settings);
}

void TZRWKDaten::CheckMultiMtDB(int etappe) const
{
  RunDBStep([&] {
    for (const TWKTable &table : Tables())
      if (const QString name = table.Name + QString::number(etappe);
          table.Ort == TWKTable::JeEtappe && !TableExists(aktWKVerz, name))
        CreateDB(aktWKVerz, name);
  });
}

void TZRWKDaten::InitWKDBList()
{
  // Needs IstEtappenAnz to be set already: with 2 stages, "Bahnen" gives "Bahnen1" and "Bahnen2".
  // KatAlt is left out, so a folder may lack it.
  WKDBList.clear();
  for (const TWKTable &table : Tables())
    if (table.Ort == TWKTable::Ordner && table.Name != "WKCfg" && table.Name != "KatAlt")
      WKDBList += table.Name;
    else if (table.Ort == TWKTable::JeEtappe)
      for (int etappe = 1; etappe <= IstEtappenAnz; ++etappe)
        WKDBList += table.Name + QString::number(etappe);
}

// --- class types

QStringList TZRWKDaten::GetKatTypList() const
{
  TTable katTyp = CreateWKTable("KatTyp");
  OpenDBTable(katTyp);
  return GetKatTypNamen(katTyp);
}

bool TZRWKDaten::InitKatTypDB(TTable &katTyp) const
{
  return FillKatTypen(katTyp, "Cat_type_", 10);
}

void TZRWKDaten::DefineBahnLabelFields(TVNLabelLayout &layout) const
{
  layout.InsertFeldDef("Bahnnummer", fidBahnNr);
  layout.InsertFeldDef("Bahnbezeichnung", fidBahn);
  layout.InsertFeldDef("Bahn Laenge/Steigung", fidBahnLaenge);
}

// --- small questions

bool TZRWKDaten::IsTeamAuftWK() const
{
  return WKArt == 2 && (AppCfg->AppId == 0 || AppCfg->AppId == 2);
}

void TZRWKDaten::CheckEtappeFeld(TVNSpinEdit &field, int etappe) const
{
  if (!IsMTWK())
    return;
  // The range is set before the value, so that the value meets the stages of this event. A stage
  // of 0 or less selects aktEtappe.
  field.SetRange(1, IstEtappenAnz);
  field.SetValue(etappe > 0 ? etappe : aktEtappe);
}

QString TZRWKDaten::GetWKArtText(int wkArt) const
{
  return MLTranslate(wkArt == 1   ? "Nur Teams, normale Bahnen"
                     : wkArt == 2 ? "Nur Teams, Bahnen mit Aufteilung"
                                  : "Standard: Einzeln, normale Bahnen, Teams moeglich");
}

QString TZRWKDaten::GetWKArtTextKurz(int wkArt) const
{
  return MLTranslate(wkArt == 1 ? "wk_Teams" : wkArt == 2 ? "wk_TeamsAufteilung" : "wk_Einzel");
}

QVariant TZRWKDaten::GetFirstChipNr(const TTable &teiln)
{
  // Goes up to MaxEtappen and not to IstEtappenAnz, so a number stored for a stage beyond the
  // event's own is found too. Only Null is skipped; a stored 0 would be returned.
  for (int etappe = 1; etappe <= MaxEtappen; ++etappe)
    if (const QVariant chipNr = teiln.Value(Feld::ChipNr[etappe]); !chipNr.isNull())
      return chipNr;
  return {};
}

QList<int> TZRWKDaten::ReadBahnPosten(int bahnNr, TTable &bahnen)
{
  QList<int> codes;
  // A course takes up to three records, TbNr 1 to 3, with PostenJeSatz codes in each. The first
  // Null ends the whole course: with PostenJeSatz + 2 codes, reading stops at the third field of
  // record 2. The code fields must lie side by side from CodeNr1 on, because they are read by
  // index.
  for (int teil = 1; teil <= 3 && bahnen.Locate("BahnNr;TbNr", QVariantList{bahnNr, teil}); ++teil) {
    const int first = bahnen.FieldIndex("CodeNr1");
    for (int i = 0; i < PostenJeSatz; ++i) {
      if (bahnen.IsNull(first + i))
        return codes;
      codes += bahnen.Int(first + i);
    }
  }
  return codes;
}

TZRWKDaten::TPostenAnz TZRWKDaten::GetPostenAnz(int bahnNr, TTable &bahnen)
{
  if (!bahnen.Locate("BahnNr;TbNr", QVariantList{bahnNr, 1}))
    return {};
  // Read before ReadBahnPosten, which moves the table to other records.
  const int divider = VarToInt(bahnen.Value("PNrEnde1"));
  const QList<int> codes = ReadBahnPosten(bahnNr, bahnen);
  // The last visit to the divider counts, and it belongs to the first part. Codes 31, 40, 32, 40,
  // 33 with divider 40 give position 4, so 4 and 1. If the divider is not among the codes, all
  // belong to the first part and the second is 0.
  const int position = codes.lastIndexOf(divider) + 1;
  return position > 0 ? TPostenAnz{position, int(codes.size()) - position} : TPostenAnz{int(codes.size()), 0};
}

void TZRWKDaten::WKListeOhneMT(TTable &list)
{
  if (AppCfg->AppId == 2)
    return;
  // No Next after Delete, because the following record then takes the place of the deleted one and
  // would be skipped.
  for (list.First(); !list.Eof();)
    if (list.Int("WKIstEtappenAnz") > 1)
      list.Delete();
    else
      list.Next();
}
