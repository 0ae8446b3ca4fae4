#pragma once
// The names of files that outputs write: "list.pdf", "list_0001.pdf" for each group, "<time stamp>_list.pdf".

#include "foundation/report/LayoutFile.h"

QString GetSplitFileName(const QString &mainName, int number); // from 1
void DeleteSplitFiles(const QString &mainName);                // of earlier runs: _0001, _0002 ... up to the first gap

QString GetOutputName(const QString &fileName, bool isUnique); // with the time stamp in front

// A name that the user typed: without quotes, with the extension. What is wrong with it, or an empty text.
MLText CheckOutputName(QString &name, const QString &extension);

// Is there another file than the one that was exported since the start of the program, or has somebody changed it?
bool IsFremdeDatei(const QString &fileName);
void MerkeExport(const QString &fileName, const QByteArray &content);

// For text and CSV files. When letters became "?", the list's window says so in its status line.
QByteArray EncodePlainFile(const TLayoutFile &layout, const QString &text);

// Writes the file as a whole and notes it for the upload. A failure is shown, nothing is uploaded then, and the output
// ends in the silent abort.
void SaveOutputFile(TLayoutFile &layout, const TUploadFile &file, const QByteArray &content);
