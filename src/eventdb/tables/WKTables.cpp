/*
 * Describes the tables of an event as data: a name, where or when the table exists, its fields,
 * its indexes and the values a new record starts with. WKTables collects the descriptions into one
 * list, and nothing here opens or creates a table. Repeat and RepeatDefaults write out numbered
 * fields from patterns with '#', so a field and its default have to use the same pattern and
 * count. The functions that take a name let several tables share one layout. Positions matter too:
 * SetNewIdNr numbers the first field, and GetNextIdNr takes it when no field is given.
 */
#include "eventdb/tables/WKTables.h"

#include "foundation/text/WKZeit.h"

#include <QRegularExpression>

using enum TFieldType;

namespace {

// Builds the entry that opens the index lists below. Several fields joined by semicolons form one
// key: with "IdNr;TbNr" an IdNr may occur again as long as its TbNr differs.
TIndexDef Primary(const QString &fields)
{
  return {"", fields, true};
}

// Both chip tables: one record holds up to 64 punches.
TFields ChipFields()
{
  TFields fields{
      {"IdNr", Int32},           {"TbNr", Int16},         {"ChipVersion", Int16}, {"ProdDatum", DateTime},
      {"EmitProdWeek", Int16},   {"EmitProdYear", Int16}, {"ChipNr", Int32},      {"ChipLesezeit", DateTime},
      {"ChipManzeit", DateTime}, {"ChipCnt", Int16},
  };
  // Each name gives three fields, such as ChipStartP, ChipStartTag and ChipStart. With the ten
  // above that makes 25 fields before the numbered punches.
  for (const QString stempel : {"ChipStart", "ChipLastPosten", "ChipZiel", "ChipClear", "ChipCheck"})
    fields += TFields{{stempel + "P", Int16}, {stempel + "Tag", Int16}, {stempel, Int32}};
  // The three fields of a punch stay together: ChipStempelP1, ChipStempelTag1, ChipStempel1, then
  // those of number 2. Code that works by position depends on this order.
  return fields + Repeat(PostenJeSatz, {{"ChipStempelP#", Int16}, {"ChipStempelTag#", Int16}, {"ChipStempel#", Int32}});
}

TWKTable ChipTable()
{
  // The key of IdNr and TbNr lets one readout go on in further records when its punches do not fit
  // into one. There are no defaults, so the punch fields of a new record stay Null until they are
  // filled.
  return {"Chip", TWKTable::JeEtappe, ChipFields(), {Primary("IdNr;TbNr"), {"ChipNr", "ChipNr"}}};
}

TWKTable ChipLogTable()
{
  // RecordIdNr goes in front of the shared chip fields and takes the place of IdNr in the key. The
  // same IdNr can therefore be logged many times, and an index of its own keeps it easy to find.
  // As the first field, RecordIdNr is also the one that SetNewIdNr would number.
  return {"ChipLog",
          TWKTable::LogOrdner,
          TFields{{"RecordIdNr", Int32}} + ChipFields(),
          {Primary("RecordIdNr;TbNr"), {"IdNr", "IdNr"}, {"ChipNr", "ChipNr"}}};
}

TWKTable SIStationTable()
{
  // The Boolean fields all start as false, so reading one from a new record does not meet Null.
  // The other fields have no default and stay Null until the station data is stored.
  return {"SIStation",
          TWKTable::JeEtappe,
          {
              {"IdNr", Int32},
              {"Boardnumber", Int32},
              {"SILesezeit", DateTime},
              {"MCnumber", Int32},
              {"BoardVersion", Int16},
              {"HWFunction", Int32},
              {"SoftVersion", Text, 10},
              {"ProdDate", DateTime},
              {"StationStatus", Int16},
              {"SCA", Int16},
              {"BattKap", Int32},
              {"BattVerbrauch", Int32},
              {"BattDatum", DateTime},
              {"CfgValid", Boolean},
              {"BMS", Int16},
              {"Cfg0", Int16},
              {"Cfg1", Int16},
              {"ActiveOn", Boolean},
              {"RSPower", Boolean},
              {"ExtTimer", Boolean},
              {"RFModule", Boolean},
              {"RTClock", Boolean},
              {"SC", Int16},
              {"SCTraining", Int16},
              {"ModeId", Int16},
              {"CodeNr", Int16},
              {"CPCAutosend", Boolean},
              {"WeckZeit", DateTime},
              {"EndeZeit", DateTime},
          },
          {Primary("IdNr")},
          {{"CfgValid", false},
           {"ActiveOn", false},
           {"RSPower", false},
           {"ExtTimer", false},
           {"RFModule", false},
           {"RTClock", false},
           {"CPCAutosend", false}}};
}

TWKTable SIPunchTable()
{
  // The index named ChipNr goes on with ChipStempel, Boardnumber and ChipStempelP, so the punches
  // of one chip come sorted by their stored time. The index Boardnumber lists the records of one
  // station by IdNr. Both times start as KeineZeit, because a 0 would read as a time.
  return {
      "SIPunch",
      TWKTable::JeEtappe,
      {{"IdNr", Int32},
       {"Boardnumber", Int32},
       {"ChipStempelP", Int16},
       {"ChipStempelTag", Int16},
       {"ChipStempel", Int32},
       {"WKZeit", Int32},
       {"ChipNr", Int32},
       {"ModeId", Int16}},
      {Primary("IdNr"), {"ChipNr", "ChipNr;ChipStempel;Boardnumber;ChipStempelP"}, {"Boardnumber", "Boardnumber;IdNr"}},
      {{"ChipStempel", KeineZeit}, {"WKZeit", KeineZeit}}};
}

TWKTable PunchLogTable()
{
  // Unlike SIPunch this table lies in the log folder and exists once, not per stage. It has only
  // the primary index, so a search for a chip number has no index to help it.
  return {"PunchLog",
          TWKTable::LogOrdner,
          {{"IdNr", Int32},
           {"TransOK", Boolean},
           {"opTyp", Int16},
           {"ChipStempelP", Int16},
           {"ChipStempelTag", Int16},
           {"ChipStempel", Int32},
           {"ChipNr", Int32}},
          {Primary("IdNr")},
          {{"TransOK", false}, {"ChipStempel", KeineZeit}}};
}

TWKTable ChipLostTable()
{
  // ChipNr is the key, so a chip can be listed only once. The quoted "Text" is the name of a field
  // and the bare Text its type; the number behind it is the length.
  return {"ChipLost",
          TWKTable::Ordner,
          {{"ChipNr", Int32}, {"Datum", DateTime}, {"Text", Text, 60}},
          {Primary("ChipNr"), {"Datum", "Datum"}},
          {{"ChipNr", -1}}};
}

TWKTable PosBesTable()
{
  // CodeNr is the key, so a control has one description per stage. A control may be described
  // differently in another stage, because that stage has its own table.
  return {"PosBes",
          TWKTable::JeEtappe,
          {{"CodeNr", Int16},
           {"PTyp", Int16},
           {"PBes", Text, 24},
           {"IOFSymWert", Text, 10},
           {"IOFSymC", Text, 1},
           {"IOFSymD", Text, 1},
           {"IOFSymE", Text, 1},
           {"IOFSymF", Text, 1},
           {"IOFSymG", Text, 1},
           {"IOFSymH", Text, 1}},
          {Primary("CodeNr")},
          {{"PTyp", 0}}};
}

TWKTable PosReservTable()
{
  // The key is IdNr and not CodeNr, so one control may have several reserve codes, each in a
  // record of its own.
  return {"PosReserv",
          TWKTable::JeEtappe,
          {{"IdNr", Int32}, {"CodeNr", Int16}, {"ReserveCodeNr", Int16}},
          {Primary("IdNr")}};
}

TWKTable SpMemoTable()
{
  // One memo for each IdNr, for the whole event and not per stage. A longer text than 255
  // characters does not fit the field.
  return {"SpMemo",
          TWKTable::Ordner,
          {{"IdNr", Int32}, {"SpVIP", Boolean}, {"Text", Text, 255}},
          {Primary("IdNr")},
          {{"SpVIP", false}}};
}

TWKTable MerkTable() // see Merkzettel.h
{
  // All four key fields are needed to find one record: the same IdNr may occur for several stages,
  // kinds and running numbers. The table is made only on demand, so code that uses it has to allow
  // for its absence.
  return {"Merk",
          TWKTable::BeiBedarf,
          {{"IdNr", Int32},
           {"Etappe", Int16},
           {"Art", Int16},
           {"LNr", Int16},
           {"Nr", Int32},
           {"Tag", Int16},
           {"Zeit", Int32}},
          {Primary("IdNr;Etappe;Art;LNr")}};
}

TWKTable FinishLogTable()
{
  // The engine gives out IdNr itself here, so the numbering by SetNewIdNr is not needed. The index
  // named CodeNr starts with ZTyp, so a search through it has to give ZTyp before CodeNr; within
  // one code the records are sorted by Zeit.
  return {"FinishLog",
          TWKTable::JeEtappe,
          {{"IdNr", AutoInc},
           {"ChipLesezeit", DateTime},
           {"ChipManzeit", DateTime},
           {"ChipCnt", Int16},
           {"ZTyp", Int16},
           {"CodeNr", Int16},
           {"Zeit", Int32},
           {"StartNr", Int32},
           {"LNr", Int16},
           {"FCode", Int16},
           {"ChipNr", Int32},
           {"ChipStempelTag", Int16},
           {"ChipStempel", Int32}},
          {Primary("IdNr"), {"CodeNr", "ZTyp;CodeNr;Zeit"}, {"Zeit", "Zeit"}},
          {{"Zeit", KeineZeit}, {"ZTyp", 9}, {"ChipStempel", KeineZeit}, {"ChipStempelTag", -1}}};
}

TWKTable VoidLegTable()
{
  // A leg is a pair in a fixed order: from 31 to 32 is another key than from 32 to 31. Up to five
  // classes fit into KatNr1 to KatNr5. A new leg starts with AllVoided set and without a limit.
  return {
      "VoidLeg",
      TWKTable::JeEtappe,
      TFields{{"IdNr", Int32}, {"CodeNr1", Int32}, {"CodeNr2", Int32}, {"AllVoided", Boolean}, {"VoidedLimit", Int32}} +
          Repeat(5, {{"KatNr#", Int32}}),
      {Primary("IdNr"), {"CodeNr", "CodeNr1;CodeNr2"}},
      {{"AllVoided", true}, {"VoidedLimit", KeineZeit}}};
}

// The one record of settings begins with these values. Its name, date and kind stay Null until the organiser gives
// them.
TWKTable WKCfgTable()
{
  // The '#' may stand inside a name: for stage 2, WKEmitZielCodeNr#1 becomes WKEmitZielCodeNr21,
  // so the first digit is the stage and the second the number of the code. The fields of one stage
  // stay together before those of the next, except that name, date and zero time form a group of
  // their own ahead of WKChipSystem.
  const TFields fields =
      TFields{{"WKApp", Text, 10},
              {"WKDBVersion", Text, 10},
              {"WKBez", Text, 60},
              {"WKArt", Int16},
              {"WKRptZus1", Text, 60},
              {"WKRptZus2", Text, 60},
              {"WKRptPrintExtraLine", Boolean},
              {"WKaktEtappe", Int16},
              {"WKIstEtappenAnz", Int16}} +
      Repeat(MaxEtappen, {{"WKEtappeName#", Text, 60}, {"WKNzDatum#", DateTime}, {"WKNullzeit#", Int32}}) +
      TFields{{"WKChipSystem", Int16}} +
      Repeat(MaxEtappen, {{"WKDauerSI#", Int16},
                          {"WKPunchStartzeit#", Boolean},
                          {"WKPunchZielzeit#", Boolean},
                          {"WKStartPostenTyp#", Int16},
                          {"WKZielPostenTyp#", Int16},
                          {"WKCalcZeitFormat#", Int16},
                          {"WKEmitZielCodeNr#1", Int16},
                          {"WKEmitZielCodeNr#2", Int16},
                          {"WKEmitZielCodeNr#3", Int16},
                          {"WKEmitAlleKat#", Boolean},
                          {"WKChipOptionsOK#", Boolean}}) +
      TFields{{"WKMietChipPreis", Currency}} +
      Repeat(5, {{"WKSondergeldName#", Text, 60}, {"WKSondergeldPreis#", Currency}}) +
      TFields{{"WKStlDefVakant", Int16},      {"WKStlDefVakantUnit", Int16},   {"WKStlStartNr1", Int32},
              {"WKStlVakant", Int16},         {"WKStlSortItem", Int16},        {"WKStlSortOrder", Int16},
              {"WKStlStartNrKat", Boolean},   {"WKStlDefStartInt", Int32},     {"WKStlDefStartBoxen", Int16},
              {"WKStlOrgZeitBlock", Boolean}, {"WKStlOrgZeitBlockAnz", Int16}, {"WKStlOrgZeitBlockLaenge", Int32},
              {"WKStlNQStartZ1", Int32},      {"WKStlMitJagdStart", Boolean},  {"WKInsCodeList", Text, 80},
              {"WKLastInsCode", Int16},       {"WKStgAdd", Currency},          {"WKStgAddUnit", Int16},
              {"WKMldLateDatum", DateTime},   {"WKkeinCC", Boolean},           {"WKZeitrasterUnit", Int32}} +
      Repeat(5, {{"WKGutzeiten#", Int32}}) + Repeat(30, {{"WKStrafzeiten#", Int32}}) +
      TFields{{"WKTeamEinzelStempel", Boolean}, {"MtPCalcMethod", Int16},
              {"MtPCalcEtAnz", Int16},          {"MtPCalcDez", Int16},
              {"MtPCalcRounded", Boolean},      {"MtPProzentMax", Int16},
              {"MtPJsBestZeitFix", Boolean},    {"MtPJsBestzeit", Int32},
              {"MtPJsUsePoints", Boolean},      {"MaxTeamStempelDiff", Int32},
              {"HiddenCodeMode", Boolean}};
  // Defaults are matched by name, so the groups need not follow those of the fields:
  // WKSondergeldPreis# and WKGutzeiten# share one call here because both run from 1 to 5. A higher
  // count than that of the fields would name fields that do not exist, a lower one would leave the
  // last of them Null. Times are given in units of ZeitMinute, such as 4 * ZeitMinute for the
  // start interval.
  const TDefaults defaults = TDefaults{{"WKRptPrintExtraLine", false}, {"WKaktEtappe", 1}, {"WKMietChipPreis", 0}} +
                             RepeatDefaults(MaxEtappen, {{"WKDauerSI#", 0},
                                                         {"WKPunchStartzeit#", false},
                                                         {"WKPunchZielzeit#", true},
                                                         {"WKStartPostenTyp#", 0},
                                                         {"WKZielPostenTyp#", 0},
                                                         {"WKCalcZeitFormat#", SSMMSS},
                                                         {"WKEmitAlleKat#", true},
                                                         {"WKChipOptionsOK#", false}}) +
                             RepeatDefaults(5, {{"WKSondergeldPreis#", 0}, {"WKGutzeiten#", KeineZeit}}) +
                             RepeatDefaults(30, {{"WKStrafzeiten#", KeineZeit}}) +
                             TDefaults{{"WKStlDefVakant", 10},
                                       {"WKStlDefVakantUnit", 0},
                                       {"WKStlSortItem", 0},
                                       {"WKStlSortOrder", 0},
                                       {"WKStlStartNrKat", true},
                                       {"WKStlDefStartInt", 4 * ZeitMinute},
                                       {"WKStlDefStartBoxen", 6},
                                       {"WKStlOrgZeitBlock", false},
                                       {"WKStlOrgZeitBlockAnz", 8},
                                       {"WKStlOrgZeitBlockLaenge", 30 * ZeitMinute},
                                       {"WKStlNQStartZ1", 0},
                                       {"WKStlMitJagdStart", true},
                                       {"WKStgAdd", 50},
                                       {"WKStgAddUnit", 0},
                                       {"WKkeinCC", false},
                                       {"WKZeitrasterUnit", ZeitMinute},
                                       {"WKTeamEinzelStempel", false},
                                       {"MtPCalcMethod", 0},
                                       {"MtPCalcEtAnz", 1},
                                       {"MtPCalcDez", 2},
                                       {"MtPCalcRounded", true},
                                       {"MtPProzentMax", 100},
                                       {"MtPJsBestZeitFix", false},
                                       {"MtPJsBestzeit", KeineZeit},
                                       {"MtPJsUsePoints", false},
                                       {"MaxTeamStempelDiff", KeineZeit},
                                       {"HiddenCodeMode", false}};
  // There is just one record, so the table needs no key and no index.
  return {"WKCfg", TWKTable::Ordner, fields, {}, defaults};
}

TWKTable TeilnTable()
{
  // Ids have any length: a cut one would be that of another runner.
  const TFields fields =
      TFields{{"IdNr", Int32},    {"EntryIdNr", Int32},     {"StartNr", Int32},    {"ClubNr", Int32},
              {"KatNr", Int32},   {"MldKatNr", Int32},      {"Name", Text, 24},    {"Vorname", Text, 16},
              {"Jgg", Int16},     {"Maennlich", Boolean},   {"GebDatum", Date},    {"DBIdNr", Text},
              {"IOFIdNr", Text},  {"Nat", Text, 3},         {"ArchivIdNr", Int32}, {"AdressIdNr", Int32},
              {"RangIOF", Int32}, {"RangPunkteIOF", Float}, {"Rang", Int32},       {"RangPunkte", Float}} +
      Repeat(MaxEtappen, {{"ChipNr#", Int32},
                          {"ChipNrBck#", Int32},
                          {"BahnNr#", Int16},
                          {"MldKen#", Boolean},
                          {"StBlock#", Int16},
                          {"NLText#", Text, 5},
                          {"NLStartNr#", Int32}}) +
      Repeat(MaxEtappen, {{"AKKen#", Boolean},
                          {"NCKen#", Int16},
                          {"OrgStart#", Int32},
                          {"Start#", Int32},
                          {"Ziel#", Int32},
                          {"Zeit#", Int32},
                          {"GutZeit#", Int32},
                          {"StrafZeit#", Int32},
                          {"NCKommentar#", Text, 60},
                          {"MergeText#", Text}}) +
      TFields{{"Num1", Int32},      {"Num2", Int32},           {"Num3", Int32},     {"Text1", Text, 20},
              {"Text2", Text, 20},  {"Text3", Text, 20},       {"TeamIdNr", Int32}, {"MietChip", Boolean},
              {"Bezahlt", Boolean}, {"IstStartgeld", Currency}};
  // Each stage has its own chip number field and therefore its own index, ChipNr1, ChipNr2 and so
  // on. Index and field have the same name, so code can build both from the number of the stage.
  QList<TIndexDef> indexes{Primary("IdNr")};
  for (int etappe = 1; etappe <= MaxEtappen; ++etappe)
    indexes += {"ChipNr" + QString::number(etappe), "ChipNr" + QString::number(etappe)};
  // Sorts by Name and then by Vorname, so runners with the same surname stay in order.
  indexes += {"Name", "Name;Vorname", false, true};
  for (const QString field : {"KatNr", "StartNr", "ClubNr", "EntryIdNr", "TeamIdNr"})
    indexes += {field, field};
  // The six times of a stage start as KeineZeit, so a runner who has not started cannot be taken
  // for one with a time of 0. ChipNr#, BahnNr# and StBlock# have no default and stay Null until
  // they are assigned.
  return {"Teiln", TWKTable::Ordner, fields, indexes,
          TDefaults{{"Maennlich", true}, {"Bezahlt", false}, {"MietChip", false}} +
              RepeatDefaults(MaxEtappen, {{"MldKen#", true},
                                          {"AKKen#", false},
                                          {"NCKen#", 0},
                                          {"OrgStart#", KeineZeit},
                                          {"Start#", KeineZeit},
                                          {"Ziel#", KeineZeit},
                                          {"Zeit#", KeineZeit},
                                          {"GutZeit#", KeineZeit},
                                          {"StrafZeit#", KeineZeit}})};
}

TWKTable TeamTable()
{
  // The members are not stored here: a runner points to the team through TeamIdNr in Teiln, which
  // has an index for it.
  return {"Team",
          TWKTable::Ordner,
          {{"IdNr", Int32}, {"Name", Text, 40}, {"LeaderIdNr", Int32}, {"KatNr", Int32}},
          {Primary("IdNr"), {"KatNr", "KatNr"}}};
}

TWKTable KatTable()
{
  // The names of the stage fields have to match those in Feld, such as StartZ1#, which gives
  // StartZ11 for stage 1 and StartZ12 for stage 2. The 1 before the '#' belongs to the name and is
  // no stage.
  const TFields fields =
      TFields{{"KatNr", Int32},    {"KatKurz", Text, 12},    {"KatLang", Text, 50}, {"KatTx", Text, 80},
              {"SortIdNr", Int32}, {"KatDoResult", Boolean}, {"StartNr1", Int32},   {"Vakant", Int16}} +
      Repeat(MaxEtappen, {{"StartZ1#", Int32},
                          {"StartInt#", Int32},
                          {"Startbox#", Int16},
                          {"BahnNr#", Int16},
                          {"EtOK#", Boolean},
                          {"StartPlatz#", Int16},
                          {"KatAnzTeiln#", Int32},
                          {"PreisAnz#", Int16},
                          {"EhrungZeit#", DateTime},
                          {"BahnIndividuell#", Boolean},
                          {"EmitStartpunchKat#", Boolean}}) +
      TFields{{"Startgeld", Currency}, {"Startgeld2", Currency}, {"StartgeldEt", Currency},
              {"AlterVon", Int16},     {"AlterBis", Int16},      {"Maennlich", Boolean},
              {"ArchivIdNr", Int32},   {"JagdStartZ1", Int32},   {"JagdStartZL", Int32},
              {"KatTyp1", Int16},      {"ErgDr", Int32},         {"ErgDrOW", Int32},
              {"Num1", Int32},         {"Num2", Int32},          {"Num3", Int32}};
  // Start times and intervals begin as KeineZeit, which keeps a class without a start time apart
  // from one that starts at 0. The fees have no default, so a fee not yet entered is Null and not
  // 0.
  return {"Kat",
          TWKTable::Ordner,
          fields,
          {Primary("KatNr"), {"KatKurz", "KatKurz", true, true}},
          TDefaults{{"Maennlich", true},
                    {"KatDoResult", true},
                    {"JagdStartZ1", KeineZeit},
                    {"JagdStartZL", KeineZeit},
                    {"ErgDr", 0},
                    {"ErgDrOW", 0}} +
              RepeatDefaults(MaxEtappen, {{"StartZ1#", KeineZeit},
                                          {"StartInt#", KeineZeit},
                                          {"EtOK#", true},
                                          {"BahnIndividuell#", false},
                                          {"EmitStartpunchKat#", true}})};
}

TWKTable KatAltTable()
{
  // ArKatNr is the key, so an archive class leads to one class of the event, while several archive
  // classes may lead to the same one.
  return {"KatAlt", TWKTable::Ordner, {{"ArKatNr", Int32}, {"KatNr", Int32}}, {Primary("ArKatNr")}};
}

TWKTable BahnenTable()
{
  // A record holds PostenJeSatz controls, CodeNr1 onwards, and a longer course goes on under the
  // same BahnNr with another TbNr. Although there is one such table per stage, each also has start
  // fields for every stage, so StartZ12 exists in Bahnen1 too.
  const TFields fields =
      TFields{{"BahnNr", Int32},  {"TbNr", Int16},    {"BahnKm", Float},      {"BahnHm", Int16},      {"Bez", Text, 30},
              {"ZielStr", Int16}, {"ZielTyp", Int16}, {"StartCodeNr", Int16}, {"CodeCheckTyp", Int16}} +
      Repeat(3, {{"PNrAnf#", Int16}, {"PNrEnde#", Int16}}) + Repeat(PostenJeSatz, {{"CodeNr#", Int16}}) +
      TFields{{"StartNr1", Int32}} +
      Repeat(MaxEtappen, {{"StartZ1#", Int32}, {"StartInt#", Int32}, {"Startbox#", Int16}}) +
      TFields{{"Vakant", Int16}, {"JagdStartZ1", Int32}, {"JagdStartZL", Int32}};
  // The start times of the stages and of the pursuit start have no value at first, as in Kat.
  // StartNr1, Vakant and Startbox# have no default and stay Null.
  return {"Bahnen",
          TWKTable::JeEtappe,
          fields,
          {Primary("BahnNr;TbNr"), {"Bez", "Bez", true, true}},
          TDefaults{{"ZielTyp", 0}, {"CodeCheckTyp", 0}, {"JagdStartZ1", KeineZeit}, {"JagdStartZL", KeineZeit}} +
              RepeatDefaults(MaxEtappen, {{"StartZ1#", KeineZeit}, {"StartInt#", KeineZeit}})};
}

TWKTable SpKatTable()
{
  // The index KatNr goes on with PNr and CodeNr, so the controls of one class come in the order of
  // the course. A control is shown unless Show is cleared.
  return {"SpKat",
          TWKTable::JeEtappe,
          {{"IdNr", Int32}, {"KatNr", Int32}, {"PNr", Int16}, {"CodeNr", Int16}, {"Show", Boolean}, {"Text", Text, 30}},
          {Primary("IdNr"), {"KatNr", "KatNr;PNr;CodeNr"}},
          {{"Show", true}}};
}

TWKTable SpPunchTable()
{
  // The index begins with TeilnIdNr and opTyp, so the punches of one kind of a runner lie
  // together. It sorts by CodeNr before PNr, and so not in the order of the course.
  return {"SpPunch",
          TWKTable::JeEtappe,
          {{"IdNr", AutoInc},
           {"TransOK", Boolean},
           {"TeilnIdNr", Int32},
           {"opTyp", Int16},
           {"PNr", Int16},
           {"CodeNr", Int16},
           {"WKZeit", Int32},
           {"ChipNr", Int32}},
          {Primary("IdNr"), {"TeilnIdNr", "TeilnIdNr;opTyp;CodeNr;PNr"}},
          {{"WKZeit", KeineZeit}, {"TransOK", false}}};
}

// Writes out a list of patterns count times. With 2 and the patterns StartInt# and Startbox# the
// result is StartInt1, Startbox1, StartInt2, Startbox2. A count of 0 gives an empty list. The
// caller's function tells which string of an item holds the '#', so that fields and defaults can
// share this code.
template <class TItems, class TName> TItems RepeatItems(int count, const TItems &items, TName name)
{
  TItems result;
  result.reserve(count * items.size());
  for (int number = 1; number <= count; ++number)
    for (auto item : items) {
      // The item is a copy, so the pattern keeps its '#' for the next number. The name has to be
      // returned by reference, or the replacement would be lost.
      name(item).replace('#', QString::number(number));
      result += item;
    }
  return result;
}

// --- the event in online services. A table that is there means that the event uses the service, so only the service's
// settings dialog makes it.

TWKTable WebTable(const QString &name, const TFields &fields, const TDefaults &defaults)
{
  // Puts the version in front of the service's own defaults, so the field list passed in has to
  // contain WKDBVersion. There is no index; the settings are read as a record and not searched.
  return {name, TWKTable::BeiBedarf, fields, {}, TDefaults{{"WKDBVersion", WebTableVersion}} + defaults};
}

TWKTable EventorTable()
{
  // Each stage has its own race number at the service, RaceIdNr1 onwards. These have no default,
  // so a stage that is not linked yet holds Null.
  return WebTable("EventorCfg",
                  TFields{{"IdNr", Int32},
                          {"WKDBVersion", Text, 10},
                          {"EvInstallId", Int32},
                          {"WKBez", Text, 60},
                          {"EvWKTyp", Text, 60},
                          {"WKNzDatum", DateTime},
                          {"WKNullzeit", Int32},
                          {"XMLVersion", Int32},
                          {"EvOrganisationId", Int32},
                          {"EvClub", Text, 60},
                          {"UseTestEventor", Boolean}} +
                      Repeat(MaxEtappen, {{"RaceIdNr#", Int32}}),
                  {{"EvInstallId", 1}, {"WKNullzeit", KeineZeit}, {"XMLVersion", 3}, {"UseTestEventor", false}});
}

TWKTable OrisTable()
{
  // The sport is kept both as a number and as a text. As with the other services, WKNullzeit
  // starts as KeineZeit, so a zero time not yet set is not mistaken for 0.
  return WebTable("OrisCfg",
                  TFields{{"IdNr", Int32},
                          {"WKDBVersion", Text, 10},
                          {"WKBez", Text, 60},
                          {"OrisWKTyp", Text, 60},
                          {"SportIdNr", Int32},
                          {"SportId", Text, 60},
                          {"WKNzDatum", DateTime},
                          {"WKNullzeit", Int32},
                          {"XMLVersion", Int32},
                          {"OrisOrganisationId", Int32},
                          {"OrisClub", Text, 60},
                          {"OrisClubShort", Text, 10}} +
                      Repeat(MaxEtappen, {{"RaceIdNr#", Int32}}),
                  {{"WKNullzeit", KeineZeit}, {"XMLVersion", 3}});
}

TWKTable OlEventsTable()
{
  // The first field is WKIdNr here and not IdNr, so code shared by the services cannot count on
  // one name for it. WKToken takes up to 96 characters.
  return WebTable("olEventsCfg",
                  TFields{{"WKIdNr", Int32},
                          {"WKDBVersion", Text, 10},
                          {"WKBez", Text, 60},
                          {"WKToken", Text, 96},
                          {"WKTyp", Text, 60},
                          {"SportIdNr", Int32},
                          {"SportId", Text, 60},
                          {"WKNzDatum", DateTime},
                          {"WKNullzeit", Int32},
                          {"XMLVersion", Int32},
                          {"OrganisationId", Int32},
                          {"Club", Text, 60}} +
                      Repeat(MaxEtappen, {{"RaceIdNr#", Int32}}),
                  {{"WKNullzeit", KeineZeit}, {"XMLVersion", 3}});
}

TWKTable SICenterTable()
{
  // Has no race numbers per stage, no zero time and no XML version, so code that handles several
  // services has to check for these fields first. UseStaging is off until it is chosen.
  return WebTable("SICenterCfg",
                  {{"WKIdNr", Int32},
                   {"WKDBVersion", Text, 10},
                   {"WKBez", Text, 60},
                   {"WKToken", Text, 96},
                   {"WKTyp", Text, 60},
                   {"WKNzDatum", DateTime},
                   {"Location", Text, 60},
                   {"UseStaging", Boolean}},
                  {{"UseStaging", false}});
}

TWKTable OResultsTable()
{
  // UserId comes before WKIdNr, so the first field is not the number of the event here. The key
  // for the service is called WKApiKey, not WKToken.
  return WebTable("OResultsCfg",
                  {{"UserId", Int32},
                   {"WKIdNr", Int32},
                   {"WKDBVersion", Text, 10},
                   {"WKBez", Text, 60},
                   {"WKApiKey", Text, 96},
                   {"WKTyp", Text, 60},
                   {"WKNzDatum", DateTime},
                   {"WKNullzeit", Int32},
                   {"Organiser", Text, 60},
                   {"Location", Text, 60}},
                  {{"WKNullzeit", KeineZeit}});
}

} // namespace

TFields Repeat(int count, const TFields &fields)
{
  // The returned reference lets RepeatItems change the name within its copy. Names for stages also
  // have to match TEtappeName, which adds a single character, so the two agree only while
  // MaxEtappen stays below 10.
  return RepeatItems(count, fields, [](TFieldDef &field) -> QString & { return field.Name; });
}

TDefaults RepeatDefaults(int count, const TDefaults &defaults)
{
  // A default is a pair of field name and value. Only the name is numbered, so every repetition
  // starts with the same value.
  return RepeatItems(count, defaults, [](TDefaults::value_type &value) -> QString & { return value.first; });
}

QString TableNameOhneEtappe(const QString &tableName)
{
  // Matches digits at the end, with or without _EM behind them: Chip2 and Chip2_EM both give Chip,
  // while Teiln stays as it is. Digits further forward are kept. The expression is static so that
  // it is built only once.
  static const QRegularExpression etappe("\\d*(_EM)?$");
  return QString(tableName).remove(etappe);
}

TWKTable KatTypTable(const QString &name)
{
  // The name comes from the caller, so that other lists of IdNr and Name can use the same layout.
  return {name, TWKTable::Ordner, {{"IdNr", Int32}, {"Name", Text, 60}}, {Primary("IdNr")}};
}

TWKTable AdressTable(const QString &name)
{
  // Towns are sorted by PLZ and then Ort, people by Name and then Vorname. Name and Vorname have
  // the same lengths as in Teiln, 24 and 16, so they can be copied between the two without being
  // cut.
  return {name,
          TWKTable::Ordner,
          {{"IdNr", Int32},
           {"PLZ", Text, 10},
           {"Ort", Text, 30},
           {"Name", Text, 24},
           {"Vorname", Text, 16},
           {"Strasse", Text, 24},
           {"Zus", Text, 24},
           {"Tel", Text, 20},
           {"Mobil", Text, 20},
           {"Fax", Text, 20},
           {"EMail", Text, 40}},
          {Primary("IdNr"), {"PLZOrt", "PLZ;Ort", false, true}, {"Name", "Name;Vorname", false, true}}};
}

TWKTable ClubTable(const QString &name, bool archiv)
{
  TFields fields{{"ClubNr", Int32}, {"Ort", Text, 30},     {"Abk", Text, 16},
                 {"Nat", Text, 3},  {"ClubOrt", Text, 30}, {"Region", Text, 30}};
  // An archive has no fees, no link to an archive and, further down, no start blocks. Later fields
  // therefore stand at other positions than in the table of an event, and records have to be
  // copied by name, as CopyFieldsByName does.
  if (!archiv)
    fields += Repeat(5, {{"SGAnz#", Int16}}) + Repeat(5, {{"SG#", Currency}}) + TFields{{"ArchivIdNr", Int32}};
  fields += Repeat(3, {{"AdressIdNr#", Int32}}) +
            TFields{{"Num1", Int32}, {"Num2", Int32}, {"Text1", Text, 30}, {"Text2", Text, 30}};
  if (!archiv)
    fields += Repeat(MaxEtappen, {{"StBlock#", Int16}});
  // The defaults name the fee fields, which an archive lacks, so it gets none. In the event's
  // table SGAnz1 to SGAnz5 stand before SG1 to SG5, but one call covers both because the defaults
  // go by name.
  return {name,
          TWKTable::Ordner,
          fields,
          {Primary("ClubNr"), {"OrtAbk", "Ort;Abk", true, true}},
          archiv ? TDefaults() : RepeatDefaults(5, {{"SGAnz#", 0}, {"SG#", 0}})};
}

QList<TWKTable> WKTables()
{
  // A table per stage stands here once, under its name without a number, which is the form
  // TableNameOhneEtappe gives. A new table has to be added here to be part of the list. The
  // descriptions are built anew on each call.
  return {WKCfgTable(),     TeilnTable(),          TeamTable(),    AdressTable("Adress"), ClubTable("Club", false),
          KatTable(),       KatTypTable("KatTyp"), KatAltTable(),  SpMemoTable(),         ChipLostTable(),
          ChipTable(),      SIStationTable(),      SIPunchTable(), BahnenTable(),         PosBesTable(),
          PosReservTable(), VoidLegTable(),        SpKatTable(),   SpPunchTable(),        FinishLogTable(),
          ChipLogTable(),   PunchLogTable(),       EventorTable(), OrisTable(),           OlEventsTable(),
          SICenterTable(),  OResultsTable(),       MerkTable()};
}
