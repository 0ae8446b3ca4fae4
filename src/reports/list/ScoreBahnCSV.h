#pragma once
// Course and time limit of a class in the CSV files of a score event: the labels of their columns, and the cells.

#include <QString>
#include <QVariant>

class TTable;

QString ScoreBahnCSVLabel();
QString ScoreBahnCSV(const QVariant &bahnNr, const QString &zeitLimit, TTable &bahnen, TTable &posbes);
