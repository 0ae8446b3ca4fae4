#include "reports/output/OutputFiles.h"
#include "foundation/messages/MessageDlg.h"
#include "foundation/text/Allgemein.h"
#include "platform/files/FileError.h"
#include "platform/files/Paths.h"
#include "platform/files/TextFile.h"

#include <QDir>
#include <QFileInfo>
#include <QHash>
#include <QLabel>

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

QString GetOutputName(const QString &fileName, bool isUnique)
{
  return isUnique ? InsertFileNamePrefix(GetTimeStamp(), fileName) : fileName;
}

MLText CheckOutputName(QString &name, const QString &extension)
{
  name = DequoteStr(name.trimmed(), '"');
  const QFileInfo file(name);
  if (file.isDir() || file.fileName().isEmpty())
    return "Geben Sie bitte einen Dateinamen an!";
  if (file.isRelative() || !file.dir().exists())
    return "Ordner nicht gefunden";
  if (!name.endsWith(extension, Qt::CaseInsensitive))
    name += extension;
  return {};
}

static size_t &Exportiert(const QString &fileName) // its content: the time of a file on a stick is coarse
{
  static QHash<QString, size_t> dateien;
  return dateien[fileName];
}

void MerkeExport(const QString &fileName, const QByteArray &content)
{
  Exportiert(fileName) = qHash(content);
}

bool IsFremdeDatei(const QString &fileName)
{
  QFile file(fileName);
  const QByteArray content = file.open(QFile::ReadOnly) ? file.readAll() : QByteArray();
  return !content.isEmpty() && Exportiert(fileName) != qHash(content);
}

QByteArray EncodePlainFile(const TLayoutFile &layout, const QString &text)
{
  const QByteArray bytes = EncodeAnsi(text);
  auto *hint = layout.ReportForm ? layout.ReportForm->findChild<QLabel *>("stf_Hint") : nullptr;
  if (hint && bytes.count('?') > text.count('?')) {
    hint->setText(MLTranslate("Einige Buchstaben gibt es in einer solchen Datei nicht. Dort steht ein Fragezeichen."));
    hint->parentWidget()->show();
  }
  return bytes;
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
