#include "imports/BahnSatz.h"

#include <QRegularExpression>
#include <cmath>

QVariant KommaZahl(const QString &text)
{
  bool isNumber = false;
  const double zahl = QString(text).replace(',', '.').toDouble(&isNumber);
  return isNumber && std::isfinite(zahl) ? QVariant(zahl) : QVariant();
}

QVariant GanzeZahl(const QString &text)
{
  const QVariant zahl = KommaZahl(text);
  return zahl.isNull() || std::abs(zahl.toDouble()) > INT_MAX ? QVariant() : int(std::nearbyint(zahl.toDouble()));
}

QVariant MeterAlsKm(const QString &text)
{
  constexpr double meter = 1000;
  const QVariant zahl = GanzeZahl(text);
  return zahl.isNull() ? zahl : zahl.toInt() / meter;
}

QVariant Ziffern(const QString &text)
{
  return GanzeZahl(QString(text).remove(QRegularExpression("\\D")));
}

QList<int> TBahnSatz::Codes() const
{
  QList<int> codes;
  for (const TPosten &posten : Posten)
    codes += posten.CodeNr;
  return codes;
}

void TBahnSatz::AddPosten(const QString &code, const QString &punkte)
{
  bool isNumber = false;
  const int codeNr = code.toShort(&isNumber);
  if (!isNumber && Fehler.isEmpty())
    Fehler = MLTranslate("Die Code-Nr. ist keine Zahl") + ": " + code;
  const QVariant zahl = GanzeZahl(punkte);
  Posten += {codeNr, zahl.isNull() ? std::nullopt : std::optional(zahl.toInt())};
}

QString TBahnZuordnung::Zeile() const
{
  QStringList teile{Bahn, KatNr, Kat, StartNr};
  teile.removeAll("");
  return teile.join("; ");
}
