#pragma once
// Values of layout files: texts in quotes, then numbers, then the rest.

#include <QList>
#include <QString>

QString QuoteIniField(const QString &text); // inner quotes doubled

// Takes a quoted text and its comma off the value. A value that does not begin with a quote stays as it is.
QString TakeQuotedField(QString &value);
// The same for a text that may also stand there without quotes, up to the first comma.
QString TakeTextField(QString &value);

QString TakeToken(QString &value); // up to the next "," or ";", trimmed
// Takes whole numbers, separated in the same way, into the targets; false at the first that is none.
bool TakeNumbers(QString &value, const QList<int *> &targets);
