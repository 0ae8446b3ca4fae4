#include "shell/events/WKCopy.h"

#include "eventdb/event/ZRWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "platform/tables/Folder.h"
#include "shell/events/WKFolders.h"

#include <QSet>

namespace {
const QVariant Empty;

// A table whose records point to addresses.
struct TAdressUser {
  QString Table;
  QStringList Fields;
};
const TAdressUser Clubs{"Club", {"AdressIdNr1", "AdressIdNr2", "AdressIdNr3"}}, Entries{"Teiln", {"AdressIdNr"}};

TDefaults StartOrganisation()
{
  return TDefaults{{"StartNr1", Empty}, {"Vakant", Empty}, {"JagdStartZ1", KeineZeit}, {"JagdStartZL", KeineZeit}} +
         RepeatDefaults(MaxEtappen, {{"StartZ1#", KeineZeit}, {"StartInt#", KeineZeit}, {"Startbox#", Empty}});
}

void SetAll(const QString &folder, const QString &name, const TDefaults &values)
{
  EditRecords(folder, name, [&](TTable &table) {
    for (const auto &[field, value] : values)
      table.Set(field, value);
  });
}

QSet<int> AdressNumbers(const QString &folder, const TAdressUser &user)
{
  QSet<int> numbers;
  TTable table(folder, user.Table);
  for (table.Open(); !table.Eof(); table.Next())
    for (const QString &field : user.Fields)
      if (!table.IsNull(field))
        numbers += table.Int(field);
  return numbers;
}

class TTableCopy
{
public:
  TTableCopy(const TZRWKDaten &source, const TZRWKDaten &target, const TCopyOptions &options)
      : Source(source),
        From(source.aktWKVerz),
        To(target.aktWKVerz),
        Options(options)
  {
  }

  void CopyWKCfg() const
  {
    Copy({"WKCfg"});
    for (const TWKTable &table : Source.Tables())
      if (table.Ort == TWKTable::JeEtappe)
        for (const QString &name : Names({table.Name + '#'}))
          if (!TableExists(To, name))
            Source.CreateDB(To, name);
  }

  void CopyClub() const { CopyWithAdressen(Clubs, Entries); }

  void CopyKat() const
  {
    Copy({"Kat", "KatTyp"}, {"SpKat#"});
    TDefaults cleared;
    if (Options.KatClearStl)
      cleared += StartOrganisation() + TDefaults{{"ErgDr", Empty}, {"ErgDrOW", Empty}} +
                 RepeatDefaults(MaxEtappen, {{"EtOK#", true},
                                             {"StartPlatz#", Empty},
                                             {"KatAnzTeiln#", Empty},
                                             {"PreisAnz#", Empty},
                                             {"EhrungZeit#", Empty}});
    if (!Options.Bahnen)
      cleared += RepeatDefaults(MaxEtappen, {{"BahnNr#", Empty}, {"ScoRegel#", Empty}, {"ZeitLimit#", KeineZeit}});
    SetAll(To, "Kat", cleared);
  }

  void CopyBahnen() const
  {
    Copy({"Bahnen#", "PosBes#", "PosReserv#", "VoidLeg#", "ScoRegel#"});
    if (Options.BahnenClearStl)
      for (const QString &name : Names({"Bahnen#"}))
        SetAll(To, name, StartOrganisation());
  }

  void CopyTeiln() const
  {
    CopyWithAdressen(Entries, Clubs);
    Copy({"Team"}, {"SpMemo"});
    for (const QString &name : Names({"Chip#", "SIStation#", "SIPunch#"}, {"SpPunch#", "FinishLog#"}))
      if (Options.ClearZiel)
        EmptyTable(To, name);
      else
        CopyTable(From, name, To, name);
    SetAll(To, "Teiln", ClearedOfTeiln());
  }

private:
  TDefaults ClearedOfTeiln() const
  {
    TDefaults cleared;
    if (Options.ClearStartZ)
      cleared += {{"StBlock#", Empty}, {"Start#", KeineZeit}, {"OrgStart#", KeineZeit}};
    if (Options.ClearZiel)
      cleared +=
          {{"NCKen#", int(ncOK)},     {"Ziel#", KeineZeit},    {"Zeit#", KeineZeit},   {"GutZeit#", KeineZeit},
           {"StrafZeit#", KeineZeit}, {"NCKommentar#", Empty}, {"XtraPunkte#", Empty}, {"XtraPunkteText#", Empty}};
    if (Options.ClearStartnr)
      cleared += {{"StartNr", Empty}, {"NLStartNr#", Empty}, {"NLText#", Empty}};
    if (!Options.Bahnen)
      cleared += {"BahnNr#", Empty};
    return RepeatDefaults(MaxEtappen, cleared);
  }

  // "#" stands for each stage.
  QStringList Names(const QStringList &tables, const QStringList &ofSpeaker = {}) const
  {
    QStringList names;
    for (const QString &table : Options.WithSpeaker ? tables + ofSpeaker : tables)
      for (int etappe = 1; etappe <= (table.endsWith('#') ? Source.IstEtappenAnz : 1); ++etappe)
        names += QString(table).replace('#', QString::number(etappe));
    return names;
  }

  void Copy(const QStringList &tables, const QStringList &ofSpeaker = {}) const
  {
    for (const QString &name : Names(tables, ofSpeaker))
      CopyTable(From, name, To, name);
  }

  // The addresses of the replaced records go; those of the other table stay and keep their numbers.
  void CopyWithAdressen(const TAdressUser &user, const TAdressUser &other) const
  {
    TTable source(From, "Adress"), target(To, "Adress");
    source.Open();
    target.Open();
    const QSet<int> kept = AdressNumbers(To, other);
    for (const int number : AdressNumbers(To, user) - kept)
      if (target.Locate("IdNr", number))
        target.Delete();
    Copy({user.Table});

    int next = NextNumber(To, "Adress", "IdNr", 1);
    for (const int number : kept) // also one that points to no address must not get a stranger's
      next = std::max(next, number + 1);
    QHash<int, QVariant> copied;
    const auto copyOf = [&](int number) {
      if (!copied.contains(number) && source.Locate("IdNr", number)) {
        target.Append();
        CopyFieldsByName(source, target);
        target.Set("IdNr", copied[number] = next++);
        target.Post();
      }
      return copied.value(number);
    };
    EditRecords(To, user.Table, [&](TTable &table) {
      for (const QString &field : user.Fields)
        if (!table.IsNull(field))
          table.Set(field, copyOf(table.Int(field)));
    });
  }

  const TZRWKDaten &Source;
  const QString From, To;
  const TCopyOptions &Options;
};

void CopyTables(const TZRWKDaten &source, const TZRWKDaten &target, const TCopyOptions &options,
                const TCopyProgress &progress)
{
  struct TStep {
    bool IsChosen;
    MLText Text;
    void (TTableCopy::*Run)() const;
  };
  QList<TStep> steps{{true, "Kopiere Wettkampf-Einstellungen", &TTableCopy::CopyWKCfg},
                     {options.Club, "Kopiere Vereine", &TTableCopy::CopyClub},
                     {options.Kat, "Kopiere Kategorien", &TTableCopy::CopyKat},
                     {options.Bahnen, "Kopiere Bahnen", &TTableCopy::CopyBahnen},
                     {options.Teiln, "Kopiere Teilnehmer", &TTableCopy::CopyTeiln}};
  steps.removeIf([](const TStep &step) { return !step.IsChosen; });
  const TTableCopy copy(source, target, options);
  TBatch batch(target.aktWKVerz);
  for (int i = 0; i < steps.size(); ++i) {
    if (progress)
      progress(steps[i].Text, i, steps.size());
    (copy.*steps[i].Run)();
  }
  batch.Commit();
}
} // namespace

void CopyWK(const TZRWKDaten &source, TZRWKDaten &target, const QString &bez, TCopyOptions options,
            const TCopyProgress &progress)
{
  options.Club |= options.Teiln; // entries make no sense without
  options.Kat |= options.Teiln;
  options.ClearZiel |= options.ClearStartZ;
  if (options.Alles)
    CopyWKFolder(source.aktWKVerz, target.aktWKVerz);
  else
    CopyTables(source, target, options, progress);
  target.Open(target.aktWKVerz); // it may have other stages now
  target.Bez = bez;
  target.WriteWKCfg();
}
