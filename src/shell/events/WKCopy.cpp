#include "shell/events/WKCopy.h"

#include "eventdb/event/Besitz.h"
#include "eventdb/event/Merkzettel.h"
#include "eventdb/event/TeilnHelpers.h"
#include "eventdb/event/ZRWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "platform/tables/Folder.h"
#include "shell/events/WKFolders.h"

#include <set>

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

void SetValues(TTable &table, const TDefaults &values)
{
  for (const auto &[field, value] : values)
    table.Set(field, value);
}

void SetAll(const QString &folder, const QString &name, const TDefaults &values)
{
  EditRecords(folder, name, [&](TTable &table) { SetValues(table, values); });
}

QSet<int> Numbers(const QString &folder, const QString &name, const QStringList &fields)
{
  QSet<int> numbers;
  TTable table(folder, name);
  for (table.Open(); !table.Eof(); table.Next())
    for (const QString &field : fields)
      if (!table.IsNull(field))
        numbers += table.Int(field);
  return numbers;
}

class TTableCopy
{
public:
  TTableCopy(const TZRWKDaten &source, const TZRWKDaten &target, const TCopyOptions &options)
      : Source(source),
        Target(target),
        From(source.aktWKVerz),
        To(target.aktWKVerz),
        Options(options),
        Etappen(BringtEinstellungen(options, target) ? source.IstEtappenAnz
                                                     : std::min(source.IstEtappenAnz, target.IstEtappenAnz))
  {
  }

  void CopyWKCfg() const
  {
    Copy({"WKCfg"});
    for (const TWKTable &table : Source.Tables())
      if (table.Ort == TWKTable::JeEtappe)
        for (const QString &name : Names({table.Name + '#'}, Etappen))
          if (!TableExists(To, name))
            Source.CreateDB(To, name);
  }

  void CopyClub() const
  {
    TTable club(To, "Club");
    club.Open();
    const TClubKonten konten = GetClubKonten(club);
    const bool hatVakant = club.Locate("ClubNr", VakantClubNr), hatZusatz = club.Locate("ClubNr", BckChipClubNr);
    club.Close();
    CopyWithAdressen(Clubs, Entries);
    if (!Options.MitZahlungen())
      EditRecords(To, "Club", [&](TTable &neu) {
        SetValues(neu, RepeatDefaults(5, {{"SG#", 0}, {"SGAnz#", 0}}));
        SetValues(neu, konten.value(GetClubSchluessel(neu)));
      });
    club.Open();
    if (hatZusatz)
      Target.CheckBckClub(club);
    if (!hatVakant || club.Locate("ClubNr", VakantClubNr))
      return;
    club.Append();
    Target.InitRec(club);
    SetValues(club, {{"ClubNr", VakantClubNr}, {"Ort", MLTranslate("Vakant")}});
    club.Post();
  }

  void CopyKat() const
  {
    TTable kat(To, "Kat");
    kat.Open();
    const bool hatReserve = kat.Locate("KatNr", ReserveKatNr);
    kat.Close();
    Copy({"Kat", "KatTyp", "SpKat#"});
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
    kat.Open();
    if (hatReserve)
      Target.CheckReserveKat(kat);
  }

  void CopyBahnen() const
  {
    Copy({"Bahnen#", "PosBes#", "PosReserv#"});
    for (int etappe = 1; etappe <= Etappen; ++etappe)
      CopyRegeln(Tabelle::ScoRegel[etappe], Feld::ScoRegel[etappe]);
    if (Options.BahnenClearStl)
      for (const QString &name : Names({"Bahnen#"}, Etappen))
        SetAll(To, name, StartOrganisation());
  }

  void CopyTeiln() const
  {
    CopyWithAdressen(Entries, Clubs);
    Copy({"Team", "SpMemo"});
    const QStringList gelesen{"Chip#", "SIStation#", "SIPunch#", "SpPunch#", "FinishLog#", "VoidLeg#", MerkTabelle};
    const QStringList kopiert = Options.ClearZiel ? QStringList() : Names(gelesen, Etappen);
    for (const QString &name : Names(gelesen, MaxEtappen)) // the target may have had more stages, or corrections
      if (kopiert.contains(name) && TableExists(From, name))
        CopyTable(From, name, To, name);
      else if (TableExists(To, name))
        EmptyTable(To, name);
    if (Options.ClearZiel)
      ClearKarten();
    SetAll(To, "Teiln", ClearedOfTeiln());
  }

private:
  TDefaults ClearedOfTeiln() const
  {
    TDefaults cleared = GetLeer((Options.ClearStartZ ? bsStart : 0) | (Options.ClearZiel ? bsErgebnis : 0) |
                                (Options.ClearStartnr ? bsNummer : 0));
    if (!Options.MitZahlungen())
      cleared += {"Bezahlt", false};
    if (!Options.Bahnen)
      cleared += RepeatDefaults(MaxEtappen, {{"BahnNr#", Empty}});
    return cleared;
  }

  // What the cards have brought into the entries: their numbers, and starts in place of the drawn ones.
  void ClearKarten() const
  {
    TTable kat(From, "Kat");
    kat.Open();
    TTable merk(From, MerkTabelle);
    if (TableExists(From, MerkTabelle))
      merk.Open();
    const auto gemerkt = [&](int etappe, int idNr, int lNr) {
      return merk.Active() && merk.Locate("IdNr;Etappe;Art;LNr", QVariantList{idNr, etappe, int(mkChipNr), lNr})
                 ? merk.Int("Nr")
                 : 0;
    };
    for (int etappe = 1; etappe <= Source.IstEtappenAnz; ++etappe) {
      TTable chip(From, Tabelle::Chip[etappe]);
      chip.Open();
      EditRecords(To, "Teiln", [&](TTable &teiln) {
        const int idNr = teiln.Int("IdNr"), fremder = gemerkt(etappe, idNr, 1), eigener = gemerkt(etappe, idNr, 0);
        if (fremder > 0 && fremder == teiln.Int(Feld::ChipNr[etappe]))
          teiln.Set(Feld::ChipNr[etappe], eigener > 0 ? QVariant(eigener) : QVariant());
        const QVariant zweiter = teiln.Value(Feld::ChipNrBck[etappe]);
        if (!zweiter.isNull() && chip.Locate("ChipNr;TbNr", QVariantList{zweiter, 1}))
          teiln.Clear(Feld::ChipNrBck[etappe]);
        if (chip.Locate("IdNr;TbNr", QVariantList{idNr, 1}) && ZeitFeld(chip, "ChipStart") < KeineZeit &&
            Source.EtappeChipOptions[etappe].StartpunchValid(etappe, teiln, kat))
          teiln.Set(Feld::Start[etappe], GetOrgStart(teiln, etappe));
      });
    }
  }

  // "#" stands for each stage.
  static QStringList Names(const QStringList &tables, int etappen)
  {
    QStringList names;
    for (const QString &table : tables)
      for (int etappe = 1; etappe <= (table.endsWith('#') ? etappen : 1); ++etappe)
        names += QString(table).replace('#', QString::number(etappe));
    return names;
  }

  void Copy(const QStringList &tables) const
  {
    for (const QString &name : Names(tables, Etappen))
      CopyTable(From, name, To, name);
  }

  // A rule that a class uses stays where the source has none of its number: nobody loses his penalty.
  void CopyRegeln(const QString &name, const QString &feld) const
  {
    TTable source(From, name), target(To, name);
    source.Open();
    target.Open();
    const QSet<int> bleiben = Numbers(To, "Kat", {feld}) - Numbers(From, name, {"IdNr"});
    for (target.First(); !target.Eof();)
      if (bleiben.contains(target.Int("IdNr")))
        target.Next();
      else
        target.Delete();
    for (; !source.Eof(); source.Next()) {
      target.Append();
      CopyFieldsByName(source, target);
      target.Post();
    }
  }

  // Entries that exist for a card only.
  void DeleteReserve() const
  {
    TTable teiln(To, "Teiln");
    teiln.SetFilterTerms({{"KatNr", "=", ReserveKatNr}});
    teiln.SetFiltered(true);
    for (teiln.Open(); !teiln.Eof(); teiln.Next())
      teiln.Delete();
  }

  // The addresses of the replaced records go; those of the other table stay and keep their numbers.
  void CopyWithAdressen(const TAdressUser &user, const TAdressUser &other) const
  {
    TTable source(From, "Adress"), target(To, "Adress");
    source.Open();
    target.Open();
    const QSet<int> kept = Numbers(To, other.Table, other.Fields);
    for (const int number : Numbers(To, user.Table, user.Fields) - kept)
      if (target.Locate("IdNr", number))
        target.Delete();
    Copy({user.Table});
    if (&user == &Entries && Options.ClearZiel)
      DeleteReserve();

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

  const TZRWKDaten &Source, &Target;
  const QString From, To;
  const TCopyOptions &Options;
  const int Etappen;
};

QStringList FindeVerluste(const QString &folder, const TCopyOptions &options, int etappen)
{
  using TTabellen = QList<std::pair<QString, QString>>; // with the field that has the number
  QStringList verluste;
  const auto suche = [&](const MLText &text, const TTabellen &verweise, const QString &tabelle, const QString &nr) {
    QSet<int> nummern;
    for (const auto &[name, feld] : verweise)
      nummern += Numbers(folder, name, {feld});
    nummern -= Numbers(folder, tabelle, {nr});
    QStringList texte;
    for (const int nummer : std::set(nummern.begin(), nummern.end()))
      texte += QString::number(nummer);
    if (!texte.isEmpty())
      verluste += MLTranslate(text) + ": " + texte.join(", ");
  };
  if (options.Club)
    suche("Vereine, die durch diesen Import verloren gingen", {{"Teiln", "ClubNr"}}, "Club", "ClubNr");
  if (options.Kat)
    suche("Kategorien, die durch diesen Import verloren gingen", {{"Teiln", "KatNr"}}, "Kat", "KatNr");
  for (int etappe = 1; etappe <= etappen && options.Bahnen; ++etappe)
    suche("Bahnen, die durch diesen Import verloren gingen",
          {{"Kat", Feld::BahnNr[etappe]}, {"Teiln", Feld::BahnNr[etappe]}}, Tabelle::Bahnen[etappe], "BahnNr");
  return verluste;
}

void CopyTables(const TZRWKDaten &source, const TZRWKDaten &target, const TCopyOptions &options,
                const TCopyProgress &progress)
{
  struct TStep {
    bool IsChosen;
    MLText Text;
    void (TTableCopy::*Run)() const;
  };
  QList<TStep> steps{{BringtEinstellungen(options, target), "Kopiere Wettkampf-Einstellungen", &TTableCopy::CopyWKCfg},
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

bool BringtEinstellungen(const TCopyOptions &options, const TZRWKDaten &target)
{
  if (options.Alles || options.Teiln)
    return true;
  TTable teiln(target.aktWKVerz, "Teiln");
  teiln.Open();
  return teiln.RecordCount() == 0;
}

QStringList CopyWK(const TZRWKDaten &source, TZRWKDaten &target, const QString &bez, TCopyOptions options,
                   const TCopyProgress &progress)
{
  options.Club |= options.Teiln; // entries make no sense without
  options.Kat |= options.Teiln;
  options.ClearZiel |= options.ClearStartZ;
  const bool hatZeiten =
      options.Alles || (options.Teiln && !options.ClearStartZ); // which need their date and zero time
  const auto datum = target.EtappeNzDatum;
  const auto nullzeit = target.EtappeNullZeit;
  if (options.Alles)
    CopyWKFolder(source.aktWKVerz, target.aktWKVerz);
  else
    CopyTables(source, target, options, progress);
  target.Open(target.aktWKVerz); // it may have other stages now
  target.Bez = bez;
  for (int etappe = 1; etappe <= target.IstEtappenAnz && !hatZeiten; ++etappe)
    if (datum[etappe].isValid()) {
      target.EtappeNzDatum[etappe] = datum[etappe];
      target.EtappeNullZeit[etappe] = nullzeit[etappe];
    }
  target.WriteWKCfg();
  return options.Alles ? QStringList() : FindeVerluste(target.aktWKVerz, options, target.IstEtappenAnz);
}
