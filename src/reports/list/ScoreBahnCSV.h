#pragma once
// The course in CSV files: the labels of its columns, and the cells. Where points count, with its time limit.

#include <QString>
#include <QVariant>

class TTable;

QString BahnCSVLabel();
QString BahnCSV(const QVariant &bahnNr, TTable &bahnen);
QString ScoreBahnCSVLabel();
QString ScoreBahnCSV(const QVariant &bahnNr, const QString &zeitLimit, TTable &bahnen, TTable &posbes);
