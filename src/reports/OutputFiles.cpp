#include "reports/OutputFiles.h"
#include "foundation/MLTranslate.h"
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
  return mainName.chopped(extension.size()) + '_' + digits + extension;
}

void DeleteSplitFiles(const QString &mainName)
{
  for (int number = 1; QFile::remove(GetSplitFileName(mainName, number));)
    ++number;
}

bool SaveOutputFile(QWidget *owner, const QString &fileName, const QByteArray &content)
{
  try {
    WriteFileAtomic(fileName, content);
    return true;
  } catch (const EFileError &error) {
    FehlerDlg(owner, MLTranslate("Datei konnte nicht gespeichert werden:") + '\n' + error.Message);
    return false;
  }
}
