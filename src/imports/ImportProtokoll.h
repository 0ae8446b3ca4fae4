#pragma once
// What an import tells the user, in the order in which it is written: lines of the file that were refused or need a
// word, counts, and warnings. The report writer's layout has the two lines of every import.

#include "foundation/text/MLTranslate.h"

class TVNReportWriter;

struct TImportZahlen {
  static constexpr int Keine = -1; // leaves its cell empty
  int Neu = 0, Geaendert = 0, Fehler = 0;
};

class TImportProtokoll
{
public:
  explicit TImportProtokoll(TVNReportWriter &writer)
      : FWriter(writer)
  {
  }

  void Titel(const MLText &titel);
  void Log(const QString &text);
  void Leer();
  // One of the error list. The message is translated; what stands behind it is not.
  void Zeile(const QString &zeile, const MLText &meldung, const QString &zusatz = {});

  // The counts: captions, then rows.
  void Spalten(const MLText &neu, const MLText &geaendert, const MLText &fehler);
  void Anzahl(const MLText &name, const TImportZahlen &zahlen);
  void Anzahl(const MLText &name, int anzahl) { Anzahl(name, {anzahl, TImportZahlen::Keine, TImportZahlen::Keine}); }

  // A count with what was counted: short values ten to a line, others one. Of very many only the first, unless nothing
  // else tells them.
  void Werte(const MLText &name, const QStringList &werte);
  void Eintraege(const MLText &name, const QStringList &eintraege, int hoechstens = 25);

private:
  void Liste(const MLText &name, const QStringList &eintraege, int jeZeile, int hoechstens);

  TVNReportWriter &FWriter;
};
