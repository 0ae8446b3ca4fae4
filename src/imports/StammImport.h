#pragma once
// What imports of classes and of clubs share: which record a line means, and its number. A class or club that entries
// of an event use is neither deleted nor renumbered.

#include "eventdb/event/Besitz.h"
#include "foundation/text/Allgemein.h"
#include "imports/Import.h"
#include "imports/ImportFelder.h"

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
  virtual QString &Nr(TSatz &satz) const = 0; // null when the file has none; then the name decides
  virtual bool LocateName(TWKCursor &tabelle, const TSatz &satz) const = 0;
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
    const bool nachNamen =
        nr.isNull() || (this->Wahl.ImportIdentField == stamm.IdentNachNamen && aktion != iaNeuErzeugen);
    const bool gefunden = nachNamen ? LocateName(tabelle, satz) : tabelle.Locate(stamm.NrFeld, TextToInt(nr));
    if (!gefunden && aktion == iaNurAendern)
      throw EImportFehler{stamm.Unbekannt};
    if (gefunden && !IstGemeint(tabelle, satz, nachNamen))
      throw EImportFehler{nachNamen ? stamm.Doppelt : stamm.NrVorhanden};

    PruefeNr(tabelle, satz, gefunden);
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

  // The record found has entries, which are now those of another name.
  QString AndererName(TTable &tabelle, const QString &bisher, const QString &neu)
  {
    const int nr = tabelle.Int(Stamm().NrFeld);
    return Verwendet().contains(nr) ? QString("%1 %2 -> %3").arg(nr).arg(bisher, neu) : QString();
  }

  QSet<int> Verloren; // numbers that entries have and nobody else

private:
  // A number may stand in several lines by mistake. Then only the one with the record's own name changes it.
  bool IstGemeint(const TWKCursor &tabelle, const TSatz &satz, bool nachNamen)
  {
    const int nr = tabelle.Int(Stamm().NrFeld);
    if (FZeilen.isEmpty())
      for (TSatz zeile : this->Saetze)
        ++FZeilen[TextToInt(Nr(zeile))];
    if (FImportiert.contains(nr))
      return false;
    TWKCursor andere(this->Daten, Stamm().Tabelle);
    return nachNamen || FZeilen.value(nr) < 2 || (LocateName(andere, satz) && andere.RowId() == tabelle.RowId());
  }

  void PruefeNr(TWKCursor &tabelle, TSatz &satz, bool gefunden)
  {
    const TStamm &stamm = Stamm();
    const int alteNr = gefunden ? tabelle.Int(stamm.NrFeld) : -1;
    const bool hatNr = !Nr(satz).isNull();
    if (!hatNr)
      Nr(satz) = QString::number(gefunden ? alteNr : NaechsteNr(tabelle));
    const int nr = TextToInt(Nr(satz));
    if (nr == alteNr)
      return;
    if (TWKCursor(this->Daten, stamm.Tabelle).Locate(stamm.NrFeld, nr))
      throw EImportFehler{stamm.NrVorhanden};
    if (gefunden && (Verwendet().contains(alteNr) || stamm.Bleibt.contains(alteNr))) {
      this->Hinweis("Die alte Nummer bleibt, weil sie noch verwendet wird", ": " + QString::number(alteNr));
      Nr(satz) = QString::number(alteNr);
    }
  }

  const QSet<int> &Verwendet()
  {
    if (!FVerwendet)
      FVerwendet = GetNummern(this->Cursor("Teiln"), Stamm().TeilnFelder);
    return *FVerwendet;
  }

  std::optional<QSet<int>> FVerwendet;
  QSet<int> FImportiert;
  QHash<int, int> FZeilen; // by number
};
