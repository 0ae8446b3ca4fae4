#pragma once
// Files as a whole. Every function throws EFileError when it cannot do its work.

#include <QByteArray>
#include <QString>

// Writes a file so that it is there as a whole or not at all.
void WriteFileAtomic(const QString &fileName, const QByteArray &content, bool ownerOnly = false);
QByteArray ReadFileBytes(const QString &fileName);
void MakeFolder(const QString &folder); // with those above it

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
