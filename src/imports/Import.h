#pragma once
// One kind of import: how a line of its file is built, and what becomes of a record. It asks nothing and has no
// widgets. RunImport (ImportLauf.h) reads the whole file, then stores all of it in one batch, or nothing.
//
//     class TOrtImport : public TSatzImport<TOrt>
//     {
//     public:
//       using TSatzImport::TSatzImport;
//       MLText Name() const override { return "Orte"; }
//     protected:
//       void Columns(TCSVColumns &csv, TOrt &ort) const override { OrtColumns(csv, ort); }
//       void Import(TOrt &ort) override
//       {
//         if (ort.Name.isEmpty())
//           throw EImportFehler{"Name fehlt"}; // this record only
//         ...
//         Zahlen.Neu++;
//       }
//     };
//
// docs/recipes/imports.md tells the whole way from the menu to the protocol.

#include "entries/WKCursor.h"
#include "eventdb/event/UrWKDaten.h"
#include "foundation/exchange/CSVLine.h"
#include "foundation/exchange/ImportHandler.h"
#include "imports/ImportProtokoll.h"

class TXMLImport;

// As the settings file keeps it.
enum TImportAktion { iaNeuErzeugen = 0, iaNurAendern = 1, iaNurNeue = 2, iaNeueUndAendern = 3, iaAlleNeu = 4 };

// The record is refused, and its line stands in the protocol.
struct EImportFehler {
  MLText Meldung;
};

// What "Delete and create anew" takes away. The user is told before.
struct TImportVerlust {
  int Meldungen = 0, Auslesungen = 0;
};

class TImport
{
public:
  TImport(const TUrWKDaten &daten, const TImportHandler &wahl, TImportProtokoll &protokoll)
      : Daten(daten),
        Wahl(wahl),
        Protokoll(protokoll)
  {
  }
  virtual ~TImport() = default;
  Q_DISABLE_COPY(TImport)

  virtual MLText Name() const = 0; // of what is imported
  virtual MLText FehlerTitel() const { return "Fehlerhafte Zeilen (nicht importiert)"; }
  virtual QString FehlerMarke() const { return {}; } // tells refused lines from many others that only inform

  // --- reading; nothing is stored yet
  virtual bool LiestDatei() const { return true; } // else the records are there already
  virtual void ReadText(const QString &text);      // of a file that is not XML; calls ReadLine for each line
  virtual void ReadHeader(const QString &) {}
  virtual void ReadLine(const QString &) {}
  virtual std::unique_ptr<TXMLImport> CreateXMLImport(); // its records go into this import
  virtual int Anzahl() const = 0;                        // of the records read

  // --- storing, all in one batch
  virtual TImportVerlust Verlust() const { return {}; }
  virtual bool LoeschtDaten() const { return Wahl.ImportAction == iaNeuErzeugen; }
  virtual void DeleteOldData() {} // when it does
  virtual void BeforeImport() {}  // what concerns several records; none is stored yet
  virtual void ImportSatz(int nr) = 0;
  void CancelSatz();                       // it was refused half way
  virtual QString Zeile(int nr) const = 0; // for the protocol
  virtual void AfterImport() {}            // all records are stored: what concerns several of them, and last checks

  // --- protocol, behind the count of what is imported
  virtual void WriteSummary() {}
  virtual void WriteWarnings() {}

  bool IsXML() const { return Wahl.ImportTyp == TExportTyp::XML; }
  virtual QString Datei() const { return IsXML() ? Wahl.XMLFilename : Wahl.CSVFilename; }
  const TUrWKDaten &Daten; // an event or an archive
  const TImportHandler &Wahl;
  TImportProtokoll &Protokoll;
  TImportZahlen Zahlen;
  TWKCursor &Cursor(const QString &tabelle); // of the import's own, open until its end

  bool Option(const QString &key, bool standard) const; // one of the dialog's own

protected:
  // Tells something of the record at work without refusing it.
  void Hinweis(const MLText &meldung, const QString &zusatz = {}) { Protokoll.Zeile(Zeile(aktSatz), meldung, zusatz); }

  void NenneUnlesbare(const QStringList &werte)
  {
    if (!werte.isEmpty())
      Hinweis("Der Wert ist nicht lesbar", ": " + werte.join(", "));
  }

  void NenneAnderen(const QString &name) // whom a number of the line means here
  {
    if (!name.isEmpty())
      Hinweis("Die Nummer gehoert zu:", " " + name);
  }

  int aktSatz = 0;

private:
  std::map<QString, TWKCursor> FTabellen;
};

// Values go by their place in the line. A column that was moved in a spreadsheet would change every record.
void CheckSpalten(const QString &header, const QString &unsere);

// With records of one type, whose columns are described once for reading and for the protocol.
template <class TSatz> class TSatzImport : public TImport
{
public:
  using TImport::TImport;

  void ReadHeader(const QString &line) override
  {
    TCSVColumns csv;
    TSatz leer;
    Columns(csv, leer);
    CheckSpalten(line, csv.Line);
  }
  void ReadLine(const QString &line) override
  {
    TCSVColumns csv(line);
    QString leer; // the first cell stands below the format's name
    csv.PlainColumn({}, leer);
    Columns(csv, Saetze.emplace_back());
    FZeilen += line;
  }
  int Anzahl() const override { return int(Saetze.size()); }
  void ImportSatz(int nr) override
  {
    aktSatz = nr;
    if (AcceptLine(Saetze.at(nr)))
      Import(Saetze.at(nr));
  }
  QString Zeile(int nr) const override
  {
    if (nr < FZeilen.size())
      return FZeilen[nr];
    TCSVColumns csv(TCSVColumns::Write);
    TSatz satz = Saetze.at(nr);
    Columns(csv, satz);
    return csv.Line;
  }

  std::vector<TSatz> Saetze;

protected:
  virtual void Columns(TCSVColumns &csv, TSatz &satz) const = 0;
  virtual void Import(TSatz &satz) = 0;
  virtual bool AcceptLine(const TSatz &) { return true; } // false leaves the record out, without a word

private:
  QStringList FZeilen;
};
