#pragma once
// What imports of classes and of clubs share: which record a line means, and its number. A class or club that entries
// of an event use is neither deleted nor renumbered.

#include "eventdb/event/Besitz.h"
#include "foundation/text/Allgemein.h"
#include "imports/Import.h"
#include "imports/ImportFelder.h"
#include "imports/StammAnlage.h"

struct TStamm {
  QString Tabelle, NrFeld;
  QStringList TeilnFelder; // of the entries that use it
  QSet<int> Bleibt;        // numbers that are never deleted
  int ErsteNr = 1;
  QString IdentNachNamen; // as the settings file keeps it
  MLText NrFehlt, NrVorhanden, Doppelt, Unbekannt, NichtImportiert;
};

template <class TSatz> class TStammImport : public TSatzImport<TSatz>
{
public:
  using TSatzImport<TSatz>::TSatzImport;

  void DeleteOldData() override { DeleteAusser({}); }
  // The records with the given numbers stay as they are.
  void DeleteAusser(const QSet<int> &diese)
  {
    const TStamm &stamm = Stamm();
    const QSet<int> bleibt = diese + (SchontVerwendete() ? Verwendet() + stamm.Bleibt : QSet<int>());
    TWKCursor &tabelle = this->Cursor(stamm.Tabelle);
    for (tabelle.First(); !tabelle.Eof();)
      if (bleibt.contains(tabelle.Int(stamm.NrFeld))) {
        tabelle.Next();
      } else {
        BeforeDelete(tabelle);
        tabelle.Delete();
      }
  }

  void BeforeImport() override { OrdneZu(); }
  void AfterImport() override
  {
    TWKCursor &tabelle = this->Cursor(Stamm().Tabelle);
    for (const int nr : Verwendet())
      if (!tabelle.Locate(Stamm().NrFeld, nr))
        Verloren += nr;
  }

protected:
  virtual const TStamm &Stamm() const = 0;
  virtual bool SchontVerwendete() const { return true; }                    // when old data is deleted
  virtual QStringList Kuerze(const TTable &tabelle, TSatz &satz) const = 0; // see KuerzeFelder
  virtual QString &Nr(TSatz &satz) const = 0;                               // null when the file has none
  virtual bool LocateName(TWKCursor &tabelle, const TSatz &satz) const = 0; // a line without names: its number
  virtual bool Heisst(const TTable &tabelle, const TSatz &satz) const = 0;  // just so, and not only similar
  virtual int NaechsteNr(TWKCursor &tabelle) const = 0;
  virtual void PruefeNamen(TWKCursor &tabelle, TSatz &satz, bool gefunden) = 0;
  virtual void Speichere(TWKCursor &tabelle, const TSatz &satz) = 0; // into the record in edit
  virtual void BeforeDelete(TWKCursor & /*tabelle*/) {}
  virtual void AfterNummer(const QVariant & /*alt*/, const QVariant & /*neu*/) {} // a record has got another one

  void Import(TSatz &satz) override
  {
    const TStamm &stamm = Stamm();
    TWKCursor &tabelle = this->Cursor(stamm.Tabelle);
    const bool hatNr = !Nr(satz).isNull();
    const QStringList unlesbar = Kuerze(tabelle, satz);
    const QString nr = Nr(satz);
    if (hatNr && TextToInt(nr) < stamm.ErsteNr)
      throw EImportFehler{stamm.NrFehlt};
    this->NenneUnlesbare(unlesbar);
    const int aktion = this->Wahl.ImportAction;
    if (aktion == iaNurNeue || aktion == iaAlleNeu)
      throw EImportFehler{stamm.NichtImportiert};
    const bool nachNamen = GehtNachNamen(satz), gefunden = tabelle.GotoRowId(FGemeint.value(this->aktSatz));
    if (!gefunden && nachNamen && LocateName(tabelle, satz) && Heisst(tabelle, satz)) // another line has meant it
      throw EImportFehler{stamm.Doppelt};
    if (!gefunden && aktion == iaNurAendern)
      throw EImportFehler{stamm.Unbekannt};

    PruefeNr(tabelle, satz, gefunden, nachNamen);
    PruefeNamen(tabelle, satz, gefunden);
    if (gefunden) {
      tabelle.Edit();
    } else {
      tabelle.Append();
      this->Daten.InitRec(tabelle);
    }
    const QVariant alteNr = gefunden ? tabelle.Value(stamm.NrFeld) : QVariant();
    Speichere(tabelle, satz);
    PostWennAnders(tabelle);
    if (gefunden && alteNr != tabelle.Value(stamm.NrFeld))
      AfterNummer(alteNr, tabelle.Value(stamm.NrFeld));
    ++(gefunden ? this->Zahlen.Geaendert : this->Zahlen.Neu);
  }

  // So an import has called it, since another one had its name.
  bool IstErsatz(const TTable &tabelle, const QString &feld, const QString &name) const
  {
    const QString ersatz = "IMP" + tabelle.Str(Stamm().NrFeld) + " " + name;
    return MeintDasselbe(tabelle.Str(feld), KuerzeText(tabelle, feld, ersatz.trimmed()));
  }
  QString AndererName(const TTable &tabelle, const QString &bisher, const QString &neu) const
  {
    return QString("%1 %2 -> %3").arg(tabelle.Int(Stamm().NrFeld)).arg(bisher, neu);
  }

  bool FremdeNummern = false; // the list has numbers of its own, which mean nobody here
  QSet<int> Verloren;         // numbers that entries have and nobody else

private:
  bool GehtNachNamen(TSatz &satz) const
  {
    return Nr(satz).isNull() ||
           (this->Wahl.ImportIdentField == Stamm().IdentNachNamen && this->Wahl.ImportAction != iaNeuErzeugen);
  }

  struct TZeile {
    int Stelle, Nr;
    bool NachNamen;
    qint64 MitNr = 0, MitNamen = 0, Aehnlich = 0; // the records that it may mean; 0: none
  };

  std::vector<TZeile> LiesZeilen()
  {
    TWKCursor tabelle(this->Daten, Stamm().Tabelle);
    std::vector<TZeile> zeilen;
    for (int stelle = 0; stelle < this->Anzahl(); ++stelle) {
      TSatz satz = this->Saetze[stelle];
      const bool hatNr = !Nr(satz).isNull();
      Kuerze(tabelle, satz);
      TZeile zeile{stelle, TextToInt(Nr(satz)), GehtNachNamen(satz)};
      ++FZeilen[zeile.Nr];
      if (hatNr && zeile.Nr < Stamm().ErsteNr) // will be refused
        continue;
      if (tabelle.Locate(Stamm().NrFeld, zeile.Nr))
        zeile.MitNr = tabelle.RowId();
      if ((zeile.MitNr != 0 && Heisst(tabelle, satz)) || LocateName(tabelle, satz)) {
        zeile.Aehnlich = tabelle.RowId();
        zeile.MitNamen = Heisst(tabelle, satz) ? zeile.Aehnlich : 0;
      }
      zeilen.push_back(zeile);
    }
    return zeilen;
  }

  // Which record each line means. The name decides. A number alone means one that was renamed, unless it stands in
  // several lines by mistake; one that nobody has stands for a new one.
  void OrdneZu()
  {
    std::vector<TZeile> offene = LiesZeilen();
    QSet<qint64> vergeben;
    const auto ordne = [&](const auto &gemeint) {
      return std::erase_if(offene, [&](const TZeile &zeile) {
        const qint64 satz = gemeint(zeile);
        if (satz == 0 || vergeben.contains(satz))
          return false;
        vergeben += FGemeint[zeile.Stelle] = satz;
        return true;
      });
    };
    const size_t mitNr = ordne([](const TZeile &zeile) { return zeile.MitNr == zeile.MitNamen ? zeile.MitNr : 0; });

    size_t andere = 0; // lines that give one another number, maybe that of somebody else
    for (const TZeile &zeile : offene)
      if (zeile.Nr >= 0 && zeile.MitNamen != 0 && !vergeben.contains(zeile.MitNamen)) {
        ++andere;
        FremdeNummern = FremdeNummern || zeile.MitNr != 0;
      }
    FremdeNummern = FremdeNummern || andere > mitNr;
    const auto zaehltNr = [&](const TZeile &zeile) { return !zeile.NachNamen && !FremdeNummern; };
    std::erase_if(offene, [&](const TZeile &zeile) { return zaehltNr(zeile) && zeile.MitNr == 0; });

    ordne([](const TZeile &zeile) { return zeile.MitNamen; });
    ordne([](const TZeile &zeile) { return zeile.Aehnlich; });
    ordne([&](const TZeile &zeile) { return zaehltNr(zeile) && FZeilen[zeile.Nr] < 2 ? zeile.MitNr : 0; });
  }

  // A known one keeps its number, unless the user goes by names and nobody uses it. A new one gets the next when its
  // own is taken.
  void PruefeNr(TWKCursor &tabelle, TSatz &satz, bool gefunden, bool nachNamen)
  {
    const TStamm &stamm = Stamm();
    const int nr = TextToInt(Nr(satz)), alteNr = gefunden ? tabelle.Int(stamm.NrFeld) : -1;
    const bool istFrei = nr >= 0 && !TWKCursor(this->Daten, stamm.Tabelle).Locate(stamm.NrFeld, nr);
    if (!gefunden && !istFrei && nr >= 0 && FZeilen.value(nr) > 1)
      throw EImportFehler{stamm.NrVorhanden};
    const bool bleibt = Verwendet().contains(alteNr) || stamm.Bleibt.contains(alteNr);
    if (nachNamen && istFrei && bleibt)
      this->Hinweis("Die alte Nummer bleibt, weil sie noch verwendet wird", ": " + QString::number(alteNr));
    if (!istFrei || (gefunden && (bleibt || !nachNamen)))
      Nr(satz) = QString::number(gefunden ? alteNr : NaechsteNr(tabelle));
  }

  const QSet<int> &Verwendet()
  {
    if (!FVerwendet)
      FVerwendet = GetNummern(this->Cursor("Teiln"), Stamm().TeilnFelder);
    return *FVerwendet;
  }

  std::optional<QSet<int>> FVerwendet;
  QHash<int, qint64> FGemeint; // the records, by the lines that mean them
  QHash<int, int> FZeilen;     // by number
};
