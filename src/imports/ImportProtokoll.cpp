#include "imports/ImportProtokoll.h"

#include "foundation/settings/AppCfg.h"
#include "reports/list/Zeile.h"

constexpr int ZeileFehler = 1, ZeileAnzahl = 2; // the line definitions of every import

static QString ZahlText(int zahl)
{
  return zahl < 0 ? QString() : QString::number(zahl);
}

void TImportProtokoll::Titel(const MLText &titel)
{
  Leer();
  FWriter.WriteLog(QChar(1) + MLTranslate(titel));
  Leer();
}

void TImportProtokoll::Log(const QString &text)
{
  FWriter.WriteLog(text);
}

void TImportProtokoll::Leer()
{
  FWriter.WriteLeer();
}

void TImportProtokoll::Zeile(const QString &zeile, const MLText &meldung, const QString &zusatz)
{
  const QString text = GetCSVDelimiter() == '\t' ? QString(zeile).replace('\t', ';') : zeile;
  TZeile(FWriter, ZeileFehler).Set(fidImportZeile, text).Set(fidMeldung, MLTranslate(meldung) + zusatz).Write();
}

void TImportProtokoll::Spalten(const MLText &neu, const MLText &geaendert, const MLText &fehler)
{
  TZeile zeile(FWriter, ZeileAnzahl);
  int spalte = 0;
  for (const MLText &text : QList<MLText>{neu, geaendert, fehler})
    zeile.Set(fidAnzahl, text.isEmpty() ? QString() : MLTranslate(text), ++spalte);
  zeile.Write();
}

void TImportProtokoll::Anzahl(const MLText &name, const TImportZahlen &zahlen)
{
  TZeile zeile(FWriter, ZeileAnzahl);
  zeile.Set(fidText, MLTranslate(name)).Set(fidAnzahl, ZahlText(zahlen.Neu), 1);
  zeile.Set(fidAnzahl, ZahlText(zahlen.Geaendert), 2).Set(fidAnzahl, ZahlText(zahlen.Fehler), 3).Write();
}

void TImportProtokoll::Werte(const MLText &name, const QStringList &werte)
{
  Liste(name, werte, 10, 100);
}

void TImportProtokoll::Eintraege(const MLText &name, const QStringList &eintraege, int hoechstens)
{
  Liste(name, eintraege, 1, hoechstens);
}

void TImportProtokoll::Liste(const MLText &name, const QStringList &eintraege, int jeZeile, int hoechstens)
{
  const QString einzug(5, ' ');
  Anzahl(name, int(eintraege.size()));
  const QStringList gezeigt = eintraege.first(qMin<qsizetype>(hoechstens, eintraege.size()));
  for (qsizetype i = 0; i < gezeigt.size(); i += jeZeile)
    Log(einzug + gezeigt.mid(i, jeZeile).join(' '));
  if (eintraege.size() > hoechstens)
    Log(einzug + ".....>>.....>>.....>>..... + " + QString::number(eintraege.size() - hoechstens));
  Leer();
}
