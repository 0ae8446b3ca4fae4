#include "eventdb/event/TolvaWKDaten.h"

#include "eventdb/event/TeilnHelpers.h"
#include "foundation/report/VNLabelLayout.h"
#include "foundation/text/MLTranslate.h"

std::unique_ptr<TTolvaWKDaten> WKDaten;

QList<TWKTable> TTolvaWKDaten::Tables() const
{
  using enum TFieldType;
  QList<TWKTable> tables = WKTables();
  for (TWKTable &table : tables)
    if (table.Name == "Teiln")
      table.Fields += Repeat(MaxEtappen, {{"XtraPunkte#", Int32}, {"XtraPunkteText#", Text, 60}});
    else if (table.Name == "Kat") {
      table.Fields += Repeat(MaxEtappen, {{"ScoRegel#", Int32}, {"ZeitLimit#", Int32}});
      table.Defaults += RepeatDefaults(MaxEtappen, {{"ZeitLimit#", KeineZeit}});
    } else if (table.Name == "PosBes")
      table.Fields += {"Score", Int32};
  tables.removeIf([](const TWKTable &table) { return table.Name == "ChipLost"; });
  tables += {"ScoRegel",
             TWKTable::JeEtappe,
             TFields{{"IdNr", Int32},
                     {"Name", Text, 24},
                     {"GutPunkteLimit", Int32},
                     {"GutPunkteNeedAll", Boolean},
                     {"TeamStempelDiffStrafe", Int32}} +
                 Repeat(5, {{"Gut#", Int32}}) + Repeat(30, {{"Strafe#", Int32}}),
             {{"", "IdNr", true}},
             {{"GutPunkteNeedAll", false}}};
  return tables;
}

QString TTolvaWKDaten::GetWKArtText(int wkArt) const
{
  return MLTranslate(wkArt == 1   ? "Nur Teams, normaler Score-OL"
                     : wkArt == 2 ? "Nur Teams, Rogaining"
                                  : "Standard: Einzeln, normaler Score-OL, Teams moeglich");
}

QString TTolvaWKDaten::GetWKArtTextKurz(int wkArt) const
{
  return MLTranslate(wkArt == 1 ? "wk_TeamsScore" : wkArt == 2 ? "wk_TeamsRogaine" : "wk_Einzel");
}

bool TTolvaWKDaten::InitKatTypDB(TTable &katTyp) const
{
  const QString prefix = "Cat_type_Rog_";
  if (!IsRogaineWK())
    return TZRWKDaten::InitKatTypDB(katTyp);
  const bool isTranslated = MLTranslate(prefix + "1") != prefix + "1";
  return !isTranslated || FillKatTypen(katTyp, prefix, 5);
}

void TTolvaWKDaten::AnpassenErgZeiten(TErgZeiten &erg, bool isTeam, const TTable &teiln, TTable &refTeiln, TTable &team,
                                      int etappe) const
{
  if (isTeam && erg.TeamVoidOK)
    erg.ErgZeit.Wert = WKZeitAdd(erg.ErgZeit.Wert, erg.TeamVoidzeit);
  erg.TeamVoidzeit = KeineZeit;
  erg.TeamVoidOK = true;
  const QVariantList leader{GetTeamLeaderIdNr(teiln, team), teiln.Value("TeamIdNr")};
  if (!isTeam || refTeiln.Locate("IdNr;TeamIdNr", leader)) {
    const TTable &wertung = isTeam ? refTeiln : teiln;
    erg.XtraPunkte = wertung.Int(Feld::XtraPunkte[etappe]);
    erg.XtraPunkteText = wertung.Str(Feld::XtraPunkteText[etappe]);
  }
}

void TTolvaWKDaten::DefineBahnLabelFields(TVNLabelLayout &layout) const
{
  layout.InsertFeldDef("Bahnnummer", fidBahnNr);
  layout.InsertFeldDef("Bahnbezeichnung", fidBahn);
  layout.InsertFeldDef("Bahn Posten", fidBahnPosten);
}

// --- settings

QList<TCfgField> TTolvaWKDaten::CfgFields()
{
  QList<TCfgField> fields = TZRWKDaten::CfgFields();
  fields += {{"WKZeitrasterUnit", ZeitrasterUnit}, {"WKTeamEinzelStempel", TeamEinzelStempel}};
  for (int i = 1; i <= 5; ++i)
    fields += {"WKGutzeiten" + QString::number(i), GutZeiten[i]};
  for (int i = 1; i <= 30; ++i)
    fields += {"WKStrafzeiten" + QString::number(i), StrafZeiten[i]};
  return fields;
}

void TTolvaWKDaten::AfterReadWKCfg()
{
  TZRWKDaten::AfterReadWKCfg();
  if (ZeitrasterUnit <= 0 || ZeitrasterUnit > ZeitMarken)
    ZeitrasterUnit = ZeitMinute;
}

// --- team rules

int TTolvaWKDaten::CalcAlterJahre(QDate geburt, QDate datum)
{
  const bool birthdayToCome = std::pair(geburt.month(), geburt.day()) > std::pair(datum.month(), datum.day());
  return datum.year() - geburt.year() - birthdayToCome;
}

QString TTolvaWKDaten::CheckTeamKatRegeln(const TTable &teiln, TTable &mitglieder, TTable &kat, QDate datum)
{
  if (teiln.IsNull("TeamIdNr") || !kat.Locate("KatNr", teiln.Value("KatNr")) || kat.IsNull("AlterVon") ||
      kat.IsNull("AlterBis"))
    return {};
  QStringList faults;
  int youngest = 99, oldest = 0, men = 0, women = 0;
  mitglieder.SetFilter("TeamIdNr=" + teiln.Str("TeamIdNr"));
  mitglieder.SetFiltered(true);
  for (mitglieder.First(); !mitglieder.Eof(); mitglieder.Next()) {
    ++(mitglieder.Bool("Maennlich") ? men : women);
    const QDate geburt = mitglieder.Date("GebDatum");
    if (!geburt.isValid() || geburt < QDate(1900, 1, 1)) {
      faults += MLTranslate("Geburtsdatum fehlt");
      continue;
    }
    const int alter = CalcAlterJahre(geburt, datum);
    youngest = qMin(youngest, alter);
    oldest = qMax(oldest, alter);
  }
  mitglieder.SetFilter({});
  if (youngest < kat.Int("AlterVon"))
    faults += MLTranslate("Alter von");
  if (oldest >= kat.Int("AlterBis"))
    faults += MLTranslate("Alter bis");
  const bool geschlechtOK = IsGeschlechtLeer(kat)   ? men > 0 && women > 0
                            : kat.Bool("Maennlich") ? women == 0
                                                    : men == 0;
  if (!geschlechtOK)
    faults += MLTranslate("Geschlecht");
  return faults.join(", ");
}
