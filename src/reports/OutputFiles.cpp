/*
 * Derives the numbered and time-stamped names of output files, and uses the same numbering to
 * remove the files of an earlier run.
 */
#include "reports/OutputFiles.h"
#include "foundation/Allgemein.h"
#include "foundation/MessageDlg.h"
#include "platform/files/FileError.h"
#include "platform/files/Paths.h"

#include <QFile>
#include <QFileInfo>

QString GetSplitFileName(const QString &mainName, int number)
{
  const QFileInfo file(mainName);
  const QString extension = file.suffix().isEmpty() ? QString() : '.' + file.suffix();
  const QString digits = QString::number(number).rightJustified(4, '0');
  // The extension includes its dot, so "list.pdf" with 12 loses four characters and becomes
  // "list_0012.pdf"; a name without a suffix just gets "_0012".
  return mainName.chopped(extension.size()) + '_' + digits + extension;
}

void DeleteSplitFiles(const QString &mainName)
{
  // Ends at the first number that cannot be removed, whether it is absent or locked.
  for (int number = 1; QFile::remove(GetSplitFileName(mainName, number));)
    ++number;
}

QString GetOutputName(const QString &fileName, bool isUnique)
{
  return isUnique ? InsertFileNamePrefix(GetTimeStamp(), fileName) : fileName;
}

void SaveOutputFile(TLayoutFile &layout, const TUploadFile &file, const QByteArray &content)
{
  try {
    WriteFileAtomic(file.FileName, content);
  } catch (const EFileError &error) {
    layout.UploadFiles.clear();
    FehlerDlgAbort(layout.ReportForm, MLTranslate("Datei konnte nicht gespeichert werden:") + '\n' + error.Message);
  }
  layout.UploadFiles.append(file);
}
