#include "shell/events/WKCopy.h"

#include "eventdb/event/Besitz.h"
#include "eventdb/event/Merkzettel.h"
#include "eventdb/event/TeilnHelpers.h"
#include "eventdb/event/ZRWKDaten.h"
#include "eventdb/event/Zeitlimit.h"
#include "eventdb/tables/DBTable.h"
#include "foundation/text/Allgemein.h"
#include "platform/tables/Folder.h"
#include "shell/events/WKFolders.h"

namespace {
const QVariant Empty;
const QStringList Zeitstufen{"WKZeitrasterUnit", "WKGutzeiten#", "WKStrafzeiten#"};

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

// Of the settings; "#" stands for the numbers from 1.
TDefaults Settings(const QString &folder, const QStringList &fields)
{
  TDefaults values;
  TTable cfg(folder, "WKCfg");
  cfg.Open();
  for (const QString &field : fields)
    for (int nr = 1; nr == 1 || field.contains('#'); ++nr) {
      const QString name = QString(field).replace('#', QString::number(nr));
      if (!cfg.HasField(name))
        break;
      values += {name, cfg.Value(name)};
    }
  return values;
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
    TDefaults eigene;
    if (!Options.MitZeiten()) // this year's date and zero time
      for (int etappe = 1; etappe <= Target.IstEtappenAnz; ++etappe)
        if (Target.EtappeNzDatum[etappe].isValid())
          eigene += Settings(To, {"WKNzDatum" + QString::number(etappe), "WKNullzeit" + QString::number(etappe)});
    if (!BringtRegeln() && HatRegeln(false))
      eigene += Settings(To, Zeitstufen);
    Copy({"WKCfg"});
    SetAll(To, "WKCfg", eigene);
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
    if (!Options.Teiln || Options.ClearZiel)
      cleared += RepeatDefaults(MaxEtappen, {{"EtOK#", true}, {"EhrungZeit#", Empty}});
    SetAll(To, "Kat", cleared);
    kat.Open();
    if (hatReserve)
      Target.CheckReserveKat(kat);
  }

  void CopyBahnen() const
  {
    const bool mitRegeln = BringtRegeln();
    Copy({"Bahnen#", "PosBes#", "PosReserv#"});
    if (mitRegeln) {
      Copy({"ScoRegel#"});
      SetAll(To, "WKCfg", Settings(From, Zeitstufen));
    }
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
    if (Options.ClearZiel) {
      ClearKarten();
      HoleInsTeam();
      NimmZuschlag();
    }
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

  // What the cards have brought into the entries: their numbers, and starts in place of the drawn ones. A hired card
  // has gone back, and the next one to run with it is somebody else.
  void ClearKarten() const
  {
    TTable kat(From, "Kat");
    kat.Open();
    for (int etappe = 1; etappe <= Source.IstEtappenAnz; ++etappe) {
      TTable chip(From, Tabelle::Chip[etappe]);
      chip.Open();
      const auto ersetzte = TErsetzterChip::Alle(From, etappe);
      EditRecords(To, "Teiln", [&](TTable &teiln) {
        const int idNr = teiln.Int("IdNr");
        const auto [eigener, anderer] = ersetzte.value(idNr);
        if (anderer > 0 && anderer == teiln.Int(Feld::ChipNr[etappe]))
          teiln.Set(Feld::ChipNr[etappe], eigener > 0 ? QVariant(eigener) : QVariant());
        const QVariant zweiter = teiln.Value(Feld::ChipNrBck[etappe]);
        if (!zweiter.isNull() && chip.Locate("ChipNr;TbNr", QVariantList{zweiter, 1}))
          teiln.Clear(Feld::ChipNrBck[etappe]);
        if (chip.Locate("IdNr;TbNr", QVariantList{idNr, 1}) && ZeitFeld(chip, "ChipStart") < KeineZeit &&
            Source.EtappeChipOptions[etappe].StartpunchValid(etappe, teiln, kat))
          teiln.Set(Feld::Start[etappe], GetOrgStart(teiln, etappe));
      });
    }
    const TDefaults ohneKarte =
        RepeatDefaults(MaxEtappen, {{"ChipNr#", Empty}, {"ChipNrBck#", Empty}}) + TDefaults{{"MietChip", false}};
    EditRecords(To, "Teiln", [&](TTable &teiln) {
      if (teiln.Bool("MietChip"))
        SetValues(teiln, ohneKarte);
    });
  }

  // Who gave up alone has left his team for that race only.
  void HoleInsTeam() const
  {
    const QHash<int, int> verlassene = GetVerlasseneTeams(From);
    TTable team(To, "Team");
    team.Open();
    EditRecords(To, "Teiln", [&](TTable &teiln) {
      const int nr = verlassene.value(teiln.Int("IdNr"), -1);
      if (teiln.IsNull("TeamIdNr") && team.Locate("IdNr;KatNr", QVariantList{nr, teiln.Value("KatNr")}))
        teiln.Set("TeamIdNr", nr);
    });
  }

  // Who was entered late that time is among the first now.
  void NimmZuschlag() const
  {
    constexpr double Cent = 0.01;
    TTable kat(To, "Kat");
    kat.Open();
    EditRecords(To, "Teiln", [&](TTable &teiln) {
      if (!kat.Locate("KatNr", teiln.Value("KatNr")))
        return;
      const auto schuldet = [&](double betrag) { return std::abs(betrag - teiln.Float("IstStartgeld")) < Cent; };
      const double gebuehr = kat.Float("Startgeld"),
                   zuschlag = Source.StgAddUnit == 1 ? Source.StgAdd : gebuehr * Source.StgAdd / 100;
      if (schuldet(gebuehr + zuschlag) && !schuldet(kat.Float("Startgeld2"))) // which may be as much
        teiln.Set("IstStartgeld", gebuehr);
    });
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

  bool HatRegeln(bool verwendete) const
  {
    for (int etappe = 1; etappe <= Target.IstEtappenAnz; ++etappe) {
      const QSet<int> regeln = GetNummern(To, Tabelle::ScoRegel[etappe], {"IdNr"});
      if (verwendete ? regeln.intersects(GetNummern(To, "Kat", {Feld::ScoRegel[etappe]})) : !regeln.isEmpty())
        return true;
    }
    return false;
  }
  // Courses alone do not take away the rules by which the classes get their penalties.
  bool BringtRegeln() const { return Options.Bahnen && (Options.Kat || !HatRegeln(true)); }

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
    const QSet<int> kept = GetNummern(To, other.Table, other.Fields);
    for (const int number : GetNummern(To, user.Table, user.Fields) - kept)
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

QString Zeile(const MLText &text, const QStringList &werte)
{
  constexpr qsizetype Most = 20; // what a message has room for
  return werte.isEmpty() ? QString()
                         : MLTranslate(text) + ": " + werte.first(qMin(Most, werte.size())).join(", ") +
                               (werte.size() > Most ? ", ..." : "");
}

struct TErsetzt {
  TVerweise Verweise;
  MLText Verlorene, Andere;
  bool MitAnderen; // else those who name them come along

  QStringList Verluste() const
  {
    return {Zeile(Verlorene, Verweise.Verlorene()), MitAnderen ? Zeile(Andere, Verweise.Andere()) : QString()};
  }
};

// Who had borrowed a card has his own again. But two numbers that were exchanged are so again, too.
QString VertauschteChips(const TZRWKDaten &source, const TZRWKDaten &target, int etappe)
{
  const auto ersetzte = TErsetzterChip::Alle(source.aktWKVerz, etappe);
  QStringList werte;
  TTable teiln(target.aktWKVerz, "Teiln");
  for (teiln.Open(); !teiln.Eof(); teiln.Next())
    if (const auto [eigener, anderer] = ersetzte.value(teiln.Int("IdNr"));
        eigener > 0 && eigener == teiln.Int(Feld::ChipNr[etappe]) &&
        std::ranges::count(ersetzte, anderer, &TErsetzterChip::Eigener) > 0)
      werte += GetLayoutName(teiln, 0) + ' ' + QString::number(eigener);
  return Zeile("Vertauschte Chipnummern, bitte in den Meldungen pruefen", werte);
}

// What entries and classes name by number.
QList<TErsetzt> ErsetzteTabellen(const TZRWKDaten &target, const TCopyOptions &options)
{
  QList<TErsetzt> ersetzte;
  if (options.Club)
    ersetzte += {TVerweise(target.aktWKVerz, "Club"), "Vereine, die durch diesen Import verloren gingen",
                 "Vereine, deren Nummer jetzt einen anderen Verein meint", !options.Teiln};
  if (options.Kat)
    ersetzte += {TVerweise(target.aktWKVerz, "Kat"), "Kategorien, die durch diesen Import verloren gingen",
                 "Kategorien, deren Nummer jetzt eine andere Kategorie meint", !options.Teiln};
  for (int etappe = 1; etappe <= target.IstEtappenAnz && options.Bahnen; ++etappe)
    ersetzte +=
        {TVerweise(target.aktWKVerz, Tabelle::Bahnen[etappe]), "Bahnen, die durch diesen Import verloren gingen",
         "Bahnen, deren Nummer jetzt eine andere Bahn meint", !options.Kat};
  return ersetzte;
}

void CopyTables(const TZRWKDaten &source, const TZRWKDaten &target, const QString &bez, const TCopyOptions &options,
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
  SetAll(target.aktWKVerz, "WKCfg", {{"WKBez", bez}});
  batch.Commit();
}

// A duration that the organiser has confirmed stays, but he is told when it is too short for the copied classes.
QString FolgeZeitlimits(TZRWKDaten &wk, int etappe)
{
  const TChipOptions &options = wk.EtappeChipOptions[etappe];
  if (!options.ChipOptionsOK)
    return wk.FolgeZeitlimits(etappe);
  const QString zuKurz = ZuKurzeDauer(wk, etappe, options.WKDauerSI);
  return zuKurz.isEmpty()
             ? QString()
             : zuKurz + ' ' + MLTranslate("Bitte ueberpruefen Sie die Einstellungen fuer das Chip-System.");
}
} // namespace

bool BringtEinstellungen(const TCopyOptions &options, const TZRWKDaten &target)
{
  if (options.Alles || options.Teiln || options.InNeuen)
    return true;
  if (!options.Kat && (options.Club || options.Bahnen))
    return false;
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
  if (!options.Alles) {
    const QList<TErsetzt> ersetzte = ErsetzteTabellen(target, options);
    CopyTables(source, target, bez, options, progress);
    target.Open(target.aktWKVerz); // it may have other stages now
    QStringList hinweise;
    for (const TErsetzt &ersetzt : ersetzte)
      hinweise += ersetzt.Verluste();
    for (int etappe = 1; options.Kat && etappe <= target.IstEtappenAnz; ++etappe)
      hinweise += FolgeZeitlimits(target, etappe);
    for (int etappe = 1; options.Teiln && options.ClearZiel && etappe <= target.IstEtappenAnz; ++etappe)
      hinweise += VertauschteChips(source, target, etappe);
    hinweise.removeAll(QString());
    return hinweise;
  }
  CopyWKFolder(source.aktWKVerz, target.aktWKVerz);
  target.Open(target.aktWKVerz);
  target.Bez = bez;
  target.WriteWKCfg();
  return {};
}
