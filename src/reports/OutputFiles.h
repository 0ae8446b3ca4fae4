#pragma once
// The names of files that outputs write: "list.pdf", "list_0001.pdf" for each group, "<time stamp>_list.pdf".

#include <QString>

class QWidget;

QString GetSplitFileName(const QString &mainName, int number); // from 1
void DeleteSplitFiles(const QString &mainName);                // of earlier runs: _0001, _0002 ... up to the first gap

// Writes the file as a whole; a failure is shown and gives false.
bool SaveOutputFile(QWidget *owner, const QString &fileName, const QByteArray &content);
