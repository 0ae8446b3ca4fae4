#pragma once
// Files as a whole. Every function throws EFileError when it cannot do its work.

#include <QByteArray>
#include <QString>

// Writes a file so that it is there as a whole or not at all.
void WriteFileAtomic(const QString &fileName, const QByteArray &content, bool ownerOnly = false);
QByteArray ReadFileBytes(const QString &fileName);
void MakeFolder(const QString &folder); // with those above it

// The folder of an event or archive may come from elsewhere, and a link in it show to any file of this user. So no link
// to a file is followed there: for a reader it is missing, and what is written replaces it.
inline const QString DataFileName = QStringLiteral("WKCfg.Dat"); // marks such a folder
bool IsForeignLink(const QString &fileName);
void DropForeignLink(const QString &fileName); // before a file is opened to be written in its place

// For content that is written piece by piece: a file beside the later one, which takes its place when Finish is called
// and vanishes otherwise.
class TNewFile
{
public:
  explicit TNewFile(const QString &fileName, bool ownerOnly = false);
  ~TNewFile();
  Q_DISABLE_COPY(TNewFile)

  QString TempName() const { return FTempName; }
  void Write(const QByteArray &content);
  void Finish();

private:
  const QString FFileName;
  QString FTempName;
  int FFile = -1;
};
