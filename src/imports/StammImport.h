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
    if (FZeilen.isEmpty())
      LiesNummern();
    const bool nachNamen =
        nr.isNull() || (this->Wahl.ImportIdentField == stamm.IdentNachNamen && aktion != iaNeuErzeugen);
    const bool gefunden = Finde(tabelle, satz, TextToInt(nr), nachNamen);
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
    FImportiert += tabelle.Int(stamm.NrFeld);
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
  // Before anything is stored.
  void LiesNummern()
  {
    TWKCursor tabelle(this->Daten, Stamm().Tabelle);
    int andere = 0; // lines that give one another number
    for (TSatz zeile : this->Saetze) {
      Kuerze(tabelle, zeile);
      const int nr = TextToInt(Nr(zeile));
      ++FZeilen[nr];
      if (tabelle.Locate(Stamm().NrFeld, nr) && Heisst(tabelle, zeile))
        FGenannte += nr;
      else if (LocateName(tabelle, zeile) && Heisst(tabelle, zeile)) {
        FAndere += tabelle.Int(Stamm().NrFeld);
        andere += nr >= 0;
      }
    }
    FremdeNummern = FremdeNummern || andere > FGenannte.size();
  }

  // The name decides. A number alone means one that was renamed, unless it stands in several lines by mistake; one that
  // nobody has stands for a new one.
  bool Finde(TWKCursor &tabelle, const TSatz &satz, int nr, bool nachNamen)
  {
    const auto hatNr = [&] { return tabelle.Locate(Stamm().NrFeld, nr); };
    const auto meintAndereZeile = [&] { // the record found
      const int ihre = tabelle.Int(Stamm().NrFeld);
      return FImportiert.contains(ihre) || (ihre != nr && FGenannte.contains(ihre)) ||
             (!Heisst(tabelle, satz) && (FGenannte.contains(ihre) || FAndere.contains(ihre)));
    };
    if (hatNr() && Heisst(tabelle, satz) && !FImportiert.contains(nr))
      return true;
    const bool zaehltNr = !nachNamen && !FremdeNummern;
    if (zaehltNr && !hatNr())
      return false;
    if (LocateName(tabelle, satz)) {
      if (!meintAndereZeile())
        return true;
      if (nachNamen && Heisst(tabelle, satz))
        throw EImportFehler{Stamm().Doppelt};
    }
    return zaehltNr && FZeilen.value(nr) < 2 && hatNr() && !meintAndereZeile();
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
  QSet<int> FImportiert;
  QSet<int> FGenannte, FAndere; // whom a line names with number and name, or by the name alone
  QHash<int, int> FZeilen;      // by number
};
