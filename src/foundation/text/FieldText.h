#pragma once
// Values of table fields as lists show them. Null is an empty text unless something else is said.

#include <QString>
#include <QVariant>

QString VarToIntStrZero(const QVariant &value, bool showZero);
// Without showZero every value up to 0 is empty.
QString VarToIntStrEx(const QVariant &value, bool showZero, bool withPlus, bool showNegative);
// Null counts as 0; without showZero only 0 is empty.
QString VarToIntStrNullAsZero(const QVariant &value, bool showZero, bool withPlus, bool showNegative);

QString VarToJgStr(const QVariant &value); // year of birth: 1985 = "85"
QString VarToJgStrEx(const QVariant &value, bool lastTwoDigits);

QString VarToCurrStrEx(const QVariant &value, bool showZero, bool asCurrency);
QString VarToFloatStr(const QVariant &value, int decimals);

QString VarToSexStr(const QVariant &value);     // translated: M, W, and mixed for Null
QString VarToSexLongStr(const QVariant &value); // translated
QString VarToSexLetter(const QVariant &value);  // M, F, and B for Null

QString VarToBoolStrEx(const QVariant &value, bool asWords); // translated J and N, else as VarToBoolX
QString VarToBoolX(const QVariant &value);                   // X
QString VarToBoolX0(const QVariant &value);                  // X and 0

QString VarToDateStr(const QVariant &value); // in the user's format
