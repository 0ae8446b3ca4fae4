#include "shell/events/QMMigration.h"

#include "eventdb/event/OLLookups.h"
#include "eventdb/event/ZRWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "foundation/text/Allgemein.h"
#include "platform/files/FileError.h"
#include "platform/files/IniFile.h"
#include "platform/files/Paths.h"
#include "platform/tables/Folder.h"
#include "platform/tables/Repair.h"
#include "scoring/ChipSatz.h"

#include <QDir>

namespace {
const QDate DayZero(1899, 12, 30);
const QStringList NeededTables{"Adress", "Bahnen", "Club", "PosBes", "PosReserv", "SITeiln", "Teiln", "TeilnT"},
    FurtherTables{"Kat", "SIStation", "SIPunch"};

using TFieldPairs = QList<std::pair<QString, QString>>; // the new name and the old one

// "#" in both names stands for the numbers from 1.
TFieldPairs RepeatPairs(int count, const TFieldPairs &pairs)
{
  TFieldPairs result;
  for (int number = 1; number <= count; ++number)
    for (auto [neu, alt] : pairs)
      result += {neu.replace('#', QString::number(number)), alt.replace('#', QString::number(number))};
  return result;
}

// What a new record takes from an old one.
struct TUebernahme {
  enum TNamen { OnlyListed, SameNames } Namen;
  TFieldPairs Felder, Zeiten;
  TDefaults Werte;
  bool NeueNummer = false;

  void Copy(const TTable &alt, TTable &neu) const
  {
    if (Namen == SameNames)
      CopyFieldsByName(alt, neu);
    for (const auto &[field, old] : Felder)
      neu.Set(field, alt.Value(old));
    for (const auto &[field, old] : Zeiten)
      neu.Set(field, alt.IsNull(old) ? KeineZeit : ConvertAltZeit(alt.Int(old)));
    for (const auto &[field, value] : Werte)
      neu.Set(field, value);
  }
};

// -1 and the day zero stood for nothing.
void ClearLeereWerte(TTable &table)
{
  using enum TFieldType;
  for (int i = 0; i < table.FieldCount(); ++i) {
    const TFieldType type = table.FieldDef(i).Type;
    const bool isNumber = type == Int16 || type == Int32, isDate = type == Date || type == DateTime;
    if (!table.IsNull(i) && ((isNumber && table.Int(i) == -1) || (isDate && table.Date(i) <= DayZero)))
      table.Clear(i);
  }
}

const TFieldPairs StartZeiten = RepeatPairs(MaxEtappen, {{"StartZ1#", "StartZ1#"}, {"StartInt#", "StartInt#"}}) +
                                TFieldPairs{{"JagdStartZ1", "JagdStartZ1"}, {"JagdStartZL", "JagdStartZL"}};

class TMigration
{
public:
  TMigration(const QString &old, const TZRWKDaten &ziel)
      : Old(old),
        Ziel(ziel)
  {
  }

  void Kat() const
  {
    Copy("Kat", "Kat", {TUebernahme::SameNames, {}, StartZeiten, {{"KatDoResult", true}, {"KatTyp1", QVariant()}}});
  }
  void Club() const { Copy("Club", "Club", {TUebernahme::SameNames, {{"AdressIdNr1", "AdressIdNr"}}}); }
  void Adress() const { Copy("Adress", "Adress", {TUebernahme::SameNames}); }

  void Bahnen() const
  {
    QHash<int, QList<int>> posten;
    Copy("Bahnen", "Bahnen1", {TUebernahme::SameNames, {}, StartZeiten, {{"TbNr", 1}}},
         [&](const TTable &alt, TTable &neu) {
           const QList<int> codes = Codes(alt, "CodeNr");
           neu.Set("CodeCheckTyp", alt.Int("CodeCheckTypTeam") + 10);
           neu.Set("PNrEnde1", codes.isEmpty() ? QVariant() : codes.last());
           posten[alt.Int("BahnNr")] = codes + Codes(alt, "ACodeNr");
         });
    TTable bahnen(Ziel.aktWKVerz, "Bahnen1");
    bahnen.Open();
    for (auto bahn = posten.cbegin(); bahn != posten.cend(); ++bahn)
      TChipSatz::WriteZRBahnPostenToDB(bahn.key(), bahnen, bahn.value());
  }

  void Chips() const
  {
    TFieldPairs felder{{"IdNr", "IdNr"},         {"ChipVersion", "SCVersion"},   {"ProdDatum", "ProdDatum"},
                       {"ChipNr", "SIKartenNr"}, {"ChipLesezeit", "SILesezeit"}, {"ChipManzeit", "SIManZeit"},
                       {"ChipCnt", "SICnt"}};
    TFieldPairs zeiten;
    for (const QString stempel : {"Start", "LastPosten", "Ziel", "Clear", "Check"}) {
      felder += TFieldPairs{{"Chip" + stempel + "P", "SI" + stempel + "P"},
                            {"Chip" + stempel + "Tag", "SI" + stempel + "Tag"}};
      zeiten += {"Chip" + stempel, "SI" + stempel};
    }
    felder += RepeatPairs(PostenJeSatz, {{"ChipStempelP#", "SIP#"}, {"ChipStempelTag#", "SITag#"}});
    zeiten += RepeatPairs(PostenJeSatz, {{"ChipStempel#", "SIZeit#"}});
    Copy("SITeiln", "Chip1", {TUebernahme::OnlyListed, felder, zeiten, {{"TbNr", 1}}});
  }

  void Stationen() const { Copy("SIStation", "SIStation1", {.Namen = TUebernahme::SameNames, .NeueNummer = true}); }
  void Stempel() const
  {
    Copy("SIPunch", "SIPunch1",
         {TUebernahme::SameNames,
          {{"ChipStempelP", "SIP"}, {"ChipStempelTag", "SITag"}, {"ChipNr", "SIKartennr"}},
          {{"ChipStempel", "SIZeit"}}});
  }
  void Postens() const { Copy("PosBes", "PosBes1", {TUebernahme::SameNames}); }
  void Ersatzposten() const { Copy("PosReserv", "PosReserv1", {.Namen = TUebernahme::SameNames, .NeueNummer = true}); }

  void Mannschaften() const
  {
    TTable team(Old, "Teiln");
    team.Open();
    CopyMembers(team);
    CopyTeams(team);
  }

private:
  static QList<int> Codes(const TTable &bahn, const QString &field)
  {
    QList<int> codes;
    for (int i = 1; i <= PostenJeSatz; ++i) {
      const int code = bahn.Int(field + QString::number(i));
      if (code <= 0)
        break;
      codes += code;
    }
    return codes;
  }

  void Copy(const QString &oldName, const QString &newName, const TUebernahme &felder,
            const std::function<void(const TTable &alt, TTable &neu)> &more = {}) const
  {
    TTable alt(Old, oldName), neu(Ziel.aktWKVerz, newName);
    alt.Open();
    neu.Open();
    int number = 0;
    for (alt.First(); !alt.Eof(); alt.Next()) {
      neu.Append();
      Ziel.InitRec(neu);
      felder.Copy(alt, neu);
      if (felder.NeueNummer)
        neu.Set("IdNr", ++number);
      if (more)
        more(alt, neu);
      ClearLeereWerte(neu);
      neu.Post();
    }
  }

  // The times and the class of a team were its own; now they are those of its members.
  void CopyMembers(TTable &team) const
  {
    static const TUebernahme member{TUebernahme::OnlyListed,
                                    {{"IdNr", "IdNr"},
                                     {"Name", "Name"},
                                     {"Vorname", "Vorname"},
                                     {"Maennlich", "Maennlich"},
                                     {"DBIdNr", "DBIdNr"},
                                     {"ChipNr1", "SIKartenNr"},
                                     {"MietChip", "MietSIKarte"}}};
    static const TUebernahme ofTeam{
        TUebernahme::OnlyListed,
        RepeatPairs(1, {{"StBlock#", "StBlock#"}, {"AKKen#", "AKKen#"}, {"NCKen#", "NCKen#"}}) +
            RepeatPairs(3, {{"Num#", "Num#"}, {"Text#", "Text#"}}) +
            TFieldPairs{{"TeamIdNr", "IdNr"}, {"StartNr", "StartNr"}, {"ClubNr", "ClubNr"}, {"KatNr", "KatNr"}},
        {{"Start1", "Start1"}, {"OrgStart1", "Start1"}, {"Ziel1", "Ziel1"}, {"Zeit1", "Zeit1"}},
        {{"IstStartgeld", 0}}};
    Copy("TeilnT", "Teiln", member, [&](const TTable &alt, TTable &neu) {
      const int year = alt.Int("Jgg");
      neu.Set("Jgg", year < 1 ? QVariant() : ExpandYear(year));
      if (team.Locate("IdNr", alt.Value("TeilnIdNr")))
        ofTeam.Copy(team, neu);
    });
  }

  void CopyTeams(TTable &alt) const
  {
    TTable teiln(Ziel.aktWKVerz, "Teiln"), club(Ziel.aktWKVerz, "Club"), team(Ziel.aktWKVerz, "Team");
    for (TTable *table : {&teiln, &club, &team})
      table->Open();
    for (alt.First(); !alt.Eof(); alt.Next()) {
      const QVariant idNr = alt.Value("IdNr");
      if (team.Locate("IdNr", idNr))
        continue;
      team.Append();
      Ziel.InitTeamRec(team);
      team.Set("IdNr", idNr);
      team.Set("KatNr", alt.Value("KatNr"));
      team.Set("Name", TeamName(alt, club, team.FieldDef("Name").Size));
      if (teiln.Locate("TeamIdNr", idNr)) {
        team.Set("LeaderIdNr", teiln.Value("IdNr"));
        teiln.Edit();
        teiln.Set("Bezahlt", alt.Value("Bezahlt"));
        teiln.Set("IstStartgeld", alt.Value("IstStartgeld"));
        teiln.Post();
      }
      ClearLeereWerte(team);
      team.Post();
    }
  }

  // "OLV Berg 2"; the number in the club stays whole.
  static QString TeamName(const TTable &alt, TTable &club, int size)
  {
    if (alt.Int("ClubNr") == 0)
      return ' ' + alt.Str("IdNr");
    const QString name = ' ' + alt.Str("Name");
    return GetClubStr(alt.Value("ClubNr"), club, true).left(qMax(0, size - int(name.size()))) + name;
  }

  const QString Old;
  const TZRWKDaten &Ziel;
};

const struct {
  MLText Text;
  void (TMigration::*Run)() const;
} TableSteps[] = {{"Kategorien", &TMigration::Kat},
                  {"Vereine", &TMigration::Club},
                  {"Adressen", &TMigration::Adress},
                  {"Bahnen", &TMigration::Bahnen},
                  {"Chips", &TMigration::Chips},
                  {"Gelesene SI-Stationen", &TMigration::Stationen},
                  {"Stempel aus SI-Stationen Backup", &TMigration::Stempel},
                  {"Postens", &TMigration::Postens},
                  {"Ersatzposten", &TMigration::Ersatzposten},
                  {"Mannschaften", &TMigration::Mannschaften}};

void ReadSettings(const TIniFile &cfg, TZRWKDaten &ziel)
{
  ziel.ChipSystem = cfg.ReadInteger("Event", "ChipSystem", 1);
  ziel.MIetChipPreis = cfg.ReadFloat("Event", "RentSIPrice", 0);
  for (int i = 1; i <= 5; ++i) {
    const QString nr = QString::number(i);
    ziel.SondergeldName[i] = cfg.ReadString("Event", "EFName" + nr, MLTranslate("Gebuehr Nr.") + ' ' + nr);
    ziel.SondergeldPreis[i] = cfg.ReadFloat("Event", "EFAmount" + nr, 0);
  }
}
} // namespace

int ConvertAltZeit(int zeit)
{
  static const QHash<int, int> markers{
      {36000050, 360000050}, {36000100, 360000099}, {36000101, 360000100}, {36000102, 360000101}};
  return markers.value(zeit, zeit < 36000001 ? zeit * 10 : KeineZeit);
}

TQMEvent::TQMEvent(const QString &folder)
    : Verz(folder)
{
  const TIniFile cfg(FileName("WK.Cfg"));
  Bez = cfg.ReadString("Event", "Name");
  NzDatum = DayZero.addDays(qint64(cfg.ReadFloat("Event", "StZTDate1", 0)));
  Nullzeit = ConvertAltZeit(cfg.ReadInteger("Event", "StZT1", 36000001));
}

TQMEvent::~TQMEvent()
{
  if (FCopy)
    CloseDataFolder(FCopy->path());
}

QString TQMEvent::FileName(const QString &name) const
{
  const QStringList found = QDir(Verz).entryList({name}, QDir::Files); // whatever its letter case
  return Verz.isEmpty() ? QString() : JoinPath(Verz, found.value(0, name));
}

bool TQMEvent::HasOtherFormat() const
{
  return std::any_of(NeededTables.begin(), NeededTables.end(), [this](const QString &table) {
    const QString name = FileName(table + ".DAT");
    return QFile::exists(name) && !IsTableFile(name);
  });
}

bool TQMEvent::CopyTables()
{
  FCopy = std::make_unique<TCopyFolder>();
  for (const QString &table : NeededTables + FurtherTables)
    if (const QString name = FileName(table + ".DAT"); QFile::exists(name))
      WriteFileAtomic(FCopy->filePath(table + ".DAT"), ReadFileBytes(name));
  return std::all_of(NeededTables.begin(), NeededTables.end(), [this](const QString &name) {
    try {
      TTable(FCopy->path(), name).Open();
      return true;
    } catch (const EDatabaseError &) {
      return false;
    }
  });
}

void TQMEvent::MigrateTo(TZRWKDaten &ziel, const QString &folder, const QString &bez, int wkArt,
                         const TCopyProgress &progress) const
{
  const bool isNew = !QFileInfo::exists(folder), hadTables = IsDataFolder(folder);
  const auto show = [&](const MLText &text, int step) {
    if (progress)
      progress(text, step, int(std::size(TableSteps)) + 2);
  };
  try {
    CreateDataFolder(folder);
    TBatch batch(folder);
    ziel.CreateNeuenWK(folder, 1);
    ziel.Open(folder);
    show("Wettkampf-Einstellungen", 1);
    ziel.Bez = bez;
    ziel.WKArt = wkArt;
    ziel.EtappeNzDatum[1] = NzDatum > DayZero ? NzDatum : QDate();
    ziel.EtappeNullZeit[1] = Nullzeit;
    ReadSettings(TIniFile(FileName("WK.Cfg")), ziel);
    ziel.WriteWKCfg();
    const TMigration migration(FCopy->path(), ziel);
    int step = 1;
    for (const auto &[text, run] : TableSteps) {
      show(text, ++step);
      (migration.*run)();
    }
    TTable katTyp = ziel.CreateWKTable("KatTyp");
    katTyp.Open();
    ziel.InitKatTypDB(katTyp);
    batch.Commit();
  } catch (...) {
    if (isNew) {
      DeleteWKFolder(folder);
    } else if (!hadTables) {
      CloseDataFolder(folder);
      QFile::remove(JoinPath(folder, "WKCfg.Dat"));
    }
    throw;
  }
}
