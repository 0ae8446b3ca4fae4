#include "imports/BahnText.h"

#include "foundation/exchange/CSVLine.h"
#include "foundation/settings/AppCfg.h"
#include "foundation/text/Allgemein.h"
#include "imports/Import.h"
#include "scoring/BahnPosten.h"

#include <QRegularExpression>
#include <cmath>

namespace {

QStringList FelderDerZeile(const QString &line, QChar delimiter, QChar quote)
{
  QStringList felder;
  for (int position = 1; position <= line.size();)
    felder += GetCSVField(line, position, delimiter, quote);
  return felder;
}

TBahnSatz ReadBahnCSV(const QString &line)
{
  constexpr int codes = 9, punkte = codes + MaxPostenInBahn;
  const QStringList felder = FelderDerZeile(line, GetCSVDelimiter(), GetCSVQuote());
  TBahnSatz satz;
  satz.Zeile = QString(line).remove(QRegularExpression("[;,\\t]+$"));
  satz.BahnNr = TextToInt(felder.value(1));
  satz.Bez = felder.value(2);
  satz.Kopf = {{"BahnKm", KommaZahl(felder.value(3))},
               {"BahnHm", GanzeZahl(felder.value(4))},
               {"StartCodeNr", GanzeZahl(felder.value(5))},
               {"ZielStr", GanzeZahl(felder.value(6))}};
  satz.CodeCheckTyp = TextToInt(felder.value(7));
  satz.Teiler = GanzeZahl(felder.value(8));
  for (int i = 0; i < MaxPostenInBahn && !felder.value(codes + i).isEmpty(); ++i)
    satz.AddPosten(felder[codes + i], felder.value(punkte + i));
  return satz;
}

// Pairs of a leg's length and a code follow the head. What is punched nowhere, such as a marked route, has a letter and
// its number; at the end of the line it is the finish.
TBahnSatz ReadBahnOCAD(const QString &line)
{
  constexpr int kopf = 6;
  static const QRegularExpression ohneStempel("^([A-Z]+\\d{0,2})?$");
  const QStringList felder = FelderDerZeile(line, ';', '"');
  TBahnSatz satz;
  satz.Zeile = line;
  satz.Bez = felder.value(1);
  satz.StartNr = TextToInt(felder.value(2));
  satz.Kopf = {{"BahnKm", KommaZahl(felder.value(3))}};
  if (const int steigung = GanzeZahl(felder.value(4)).toInt(); steigung > 0)
    satz.Kopf += {"BahnHm", steigung};
  if (const QVariant start = Ziffern(felder.value(5)); !start.isNull())
    satz.Kopf += {"StartCodeNr", start};
  QVariant zielKm;
  for (int i = kopf; i < felder.size(); i += 2) {
    const QString code = felder.value(i + 1);
    const bool istPosten = !ohneStempel.match(code).hasMatch();
    zielKm = istPosten ? QVariant() : KommaZahl(felder[i]);
    if (istPosten)
      satz.AddPosten(code);
  }
  satz.Kopf += {"ZielStr", zielKm.isNull() ? zielKm : int(std::nearbyint(zielKm.toDouble() * 1000))};
  return satz;
}

// The name has ten characters. Behind it stand the length, a word that means nothing here, the start and the climb.
TBahnSatz ReadBahnCondes(const QString &kopf, const QString &codes)
{
  constexpr int name = 10, breite = 3, steigungVon = 6, steigungBreite = 10;
  const QString laenge = kopf.mid(name).section(' ', 0, 0), rest = kopf.mid(name).section(' ', 2);
  TBahnSatz satz;
  satz.Zeile = kopf.trimmed() + "   " + codes.trimmed();
  satz.Bez = kopf.left(name).trimmed();
  satz.Kopf = {{"BahnKm", laenge.size() < breite ? KommaZahl(laenge) : MeterAlsKm(laenge)}, {"ZielStr", 0}};
  if (const QVariant start = Ziffern(rest.left(breite)); !start.isNull())
    satz.Kopf += {"StartCodeNr", start};
  if (const int steigung = GanzeZahl(rest.mid(steigungVon, steigungBreite).trimmed()).toInt(); steigung > 0)
    satz.Kopf += {"BahnHm", steigung};
  for (qsizetype i = 0; !codes.mid(i, breite).trimmed().isEmpty(); i += breite)
    satz.AddPosten(codes.mid(i, breite).trimmed());
  return satz;
}

// A line without an end may have lost some of its controls, unless it shows that it is complete.
bool IstGanz(TBahnFormat format, const QString &text, const QStringList &lines)
{
  static const QRegularExpression mitZiel(";\"?F\\d*\"?;?$");
  if (text.isEmpty() || text.endsWith('\n') || text.endsWith('\r'))
    return true;
  constexpr int spalten = 200;
  if (const qsizetype kopf = lines.first().count(GetCSVDelimiter()); format == bfCSV)
    return kopf >= spalten && lines.last().count(GetCSVDelimiter()) >= kopf;
  return format == bfOCAD && mitZiel.match(text).hasMatch();
}

} // namespace

std::vector<TBahnSatz> ReadBahnText(TBahnFormat format, const QString &text, const QString &layout)
{
  const bool istCSV = format == bfCSV;
  const QStringList lines = istCSV ? SplitCSVLines(text) : SplitCSVLines(text, '\0', '\0');
  static const QRegularExpression andere("^\\s*(<|\"?[A-Za-z]+\\d{4}(_V\\d+)?\"?[;,\\t])");
  if (istCSV ? !lines.value(0).contains(layout) : lines.value(0).contains(andere))
    throw EImportFehler{"Falsches Format der Import-Datei"};
  if (!IstGanz(format, text, lines))
    throw EImportFehler{"Die Datei endet mitten in einer Zeile."};

  std::vector<TBahnSatz> bahnen;
  const int jeBahn = format == bfCondes ? 3 : 1;
  for (qsizetype i = istCSV; i < lines.size(); i += jeBahn) {
    if (lines.mid(i, jeBahn).join("").trimmed().isEmpty())
      continue;
    bahnen.push_back(istCSV               ? ReadBahnCSV(lines[i])
                     : format == bfCondes ? ReadBahnCondes(lines[i], lines.value(i + 2))
                                          : ReadBahnOCAD(lines[i]));
    if (!istCSV && bahnen.back().Posten.isEmpty())
      bahnen.back().Fehler = "Die Bahn hat keine Posten";
  }
  return bahnen;
}
