#pragma once
// Label layouts with series, from a table whose form docs/recipes/slips.md describes.

#include <QMap>
#include <QStringList>

class TLabelMaker
{
public:
  explicit TLabelMaker(QMap<QString, QString> &files)
      : FFiles(files)
  {
  }
  void Read(const QStringList &words); // of one line; throws std::runtime_error

private:
  struct TVariant {
    QString FileName;
    int Y = 0;    // of the last row
    int Rows = 0; // that fill the label
  };
  void BeginFiles(const QStringList &words);
  void BeginLayout(const QStringList &words);
  void AddRow(TVariant &variant, const QStringList &words);
  void AddField(const QString &fileName, const QString &word, int y);

  QMap<QString, QString> &FFiles;
  QList<TVariant> FVariants;
  QString FDate;
  int FLayoutId = -1, FWidth = 0, FHeight = 0, FPoints = 0, FKey = 0;
};
