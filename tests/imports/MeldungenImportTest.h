#pragma once
// Entries from lists that a test writes: IOF XML, or CSV like our own.

#include "ImportTest.h"
#include "entries/WKCursor.h"

class MeldungenImportTest : public TImportTest
{
protected:
  QPointer<TBaseReportForm> Meldungen(const QString &datei, const QString &aktion, const QString &ident = "DBIdNr",
                                      const QString &clubNeu = "0")
  {
    return Import("TZRRptMldImportForm", 2010015, datei,
                  {{"Action", aktion}, {"IdentField", ident}, {"ClubNew", clubNeu}, {"UseArchive", "0"}},
                  aktion == "0" ? "Auslesungen: 40" : "Wissen Sie genau");
  }
  static QByteArray Liste(const QByteArray &entries)
  {
    return "<EntryList xmlns='http://www.orienteering.org/datastandard/3.0' iofVersion='3.0'>" + entries +
           "</EntryList>";
  }
  static QByteArray Person(const QByteArray &id, const QByteArray &family, const QByteArray &klasse,
                           const QByteArray &rest = {})
  {
    return "<PersonEntry><Person><Id>" + id + "</Id><Name><Family>" + family +
           "</Family><Given>Anna</Given></Name></Person><Organisation><Id>900</Id><Name>OLC Testdorf</Name>"
           "</Organisation>" +
           rest + "<Class><Name>" + klasse + "</Name></Class></PersonEntry>";
  }
  // Of a CSV file like our own: the columns with a value.
  static QByteArray Zeile(const QList<std::pair<int, QString>> &werte)
  {
    QStringList zellen(60);
    for (const auto &[spalte, wert] : werte)
      zellen[spalte] = wert;
    return zellen.join(';').toUtf8() + "\n";
  }
  // "H19 -> H45: Berger Anna", one line for each replaced value that the protocol tells.
  static QString Ersetztes(const TBaseReportForm *list)
  {
    QStringList lines = LogText(list).split('\n').filter(" -> ");
    for (QString &line : lines)
      line = line.trimmed();
    return lines.join('\n');
  }
  // "Anna: Lesná Hora", one line each, of all whose name begins so.
  QStringList Vereine(const QString &name)
  {
    QStringList alle;
    for (TWKCursor teiln("Teiln"); !teiln.Eof(); teiln.Next())
      if (teiln.Str("Name").startsWith(name))
        alle += teiln.Str("Name") + ": " + Wert("Club", teiln.Int("ClubNr"), "Ort").toString();
    return alle;
  }
  int IdNr(const QString &dbIdNr)
  {
    TTable teiln = WKDaten->CreateWKTable("Teiln");
    teiln.Open();
    return teiln.Locate("DBIdNr", dbIdNr) ? teiln.Int("IdNr") : 0;
  }
};
