#include "imports/ImportFelder.h"

#include "eventdb/tables/DBTable.h"
#include "platform/files/TextFile.h"

#include <QRegularExpression>

QString NachAnsi(const QString &text)
{
  return DecodeAnsi(EncodeAnsi(text));
}

bool MeintDasselbe(const QString &gespeichert, const QString &ausDatei)
{
  return gespeichert.compare(ausDatei, Qt::CaseInsensitive) == 0 ||
         NachAnsi(gespeichert).compare(ausDatei, Qt::CaseInsensitive) == 0;
}

void SpeichereWert(TTable &table, const QString &feld, const QString &wert, TImportArt art)
{
  if (wert.isNull() || !table.HasField(feld)) // an archive knows less than an event
    return;
  switch (art) {
  case TImportArt::Text:
    if (NachAnsi(table.Str(feld)) != wert)
      table.Set(feld, wert);
    break;
  case TImportArt::Zahl:
    SetFieldFromIntText(table, feld, wert);
    break;
  case TImportArt::Betrag:
    if (wert.isEmpty() && table.State() == TTableState::Edit && table.IsNull(feld)) // no amount is as good as 0
      break;
    [[fallthrough]];
  case TImportArt::Kommazahl:
    SetFieldFromCurrText(table, feld, wert, art == TImportArt::Betrag);
    break;
  case TImportArt::Ja:
    table.Set(feld, wert.compare("X", Qt::CaseInsensitive) == 0);
  }
}

QString KuerzeText(const TTable &table, const QString &feld, const QString &text)
{
  const int size = table.FieldDef(feld).Size;
  return size > 0 && text.size() > size ? text.first(size).trimmed() : text;
}

static std::optional<QString> LiesZahl(QString text)
{
  static const QRegularExpression gruppen("^[-+]?\\d{1,3}(?:\\.\\d{3})+$|^[-+]?\\d{1,3}(?:,\\d{3})+$"),
      nullen("[.,]0+$"), trenner("[.,]");
  if (!gruppen.match(text).hasMatch())
    text.remove(nullen);
  if (gruppen.match(text).hasMatch())
    text.remove(trenner);
  bool ok = false;
  text.toInt(&ok);
  return ok ? std::optional(text) : std::nullopt;
}

static std::optional<QString> LiesBetrag(QString text)
{
  static const QRegularExpression waehrung("^(?:\\p{L}{1,3}\\.?|\\p{Sc})|(?:\\p{L}{1,3}\\.?|\\p{Sc})$|[.,]-+$"),
      betrag("^[-+]?\\d*(?:[.,]\\d*)?$");
  text.remove(waehrung);
  const QChar komma = text.lastIndexOf('.') > text.lastIndexOf(',') ? '.' : ',', tausender = komma == '.' ? ',' : '.';
  text.remove(tausender);
  if (text.count(komma) > 1)
    text.remove(komma);
  const bool istBetrag = betrag.match(text).hasMatch() && text.contains(QRegularExpression("\\d"));
  return istBetrag ? std::optional(text) : std::nullopt;
}

void LiesWert(QString &wert, TImportArt art, QStringList &unlesbar)
{
  static const QRegularExpression luecken("[\\s'\u2019]");
  if (wert.isEmpty() || art == TImportArt::Text)
    return;
  const QString text = QString(wert).remove(luecken);
  const std::optional<QString> gelesen = text.isEmpty()                              ? std::optional(text)
                                         : art == TImportArt::Zahl                   ? LiesZahl(text)
                                         : art != TImportArt::Ja                     ? LiesBetrag(text)
                                         : text == "0" || text == "X" || text == "x" ? std::optional(text)
                                                                                     : std::nullopt;
  if (!gelesen)
    unlesbar += wert;
  wert = gelesen ? "" + *gelesen : QString();
}

void PostWennAnders(TTable &table)
{
  bool anders = table.State() == TTableState::Insert;
  for (int feld = 0; feld < table.FieldCount() && !anders; ++feld)
    anders = table.Value(feld) != table.OldValue(feld);
  anders ? table.Post() : table.Cancel();
}

QStringList NummernTexte(const QSet<int> &nummern)
{
  QList<int> sortiert(nummern.begin(), nummern.end());
  std::ranges::sort(sortiert);
  QStringList texte;
  for (const int nummer : sortiert)
    texte += QString::number(nummer);
  return texte;
}

bool IsMaennlich(const QString &geschlecht)
{
  return geschlecht.compare('F', Qt::CaseInsensitive) != 0 && geschlecht.compare('W', Qt::CaseInsensitive) != 0;
}
