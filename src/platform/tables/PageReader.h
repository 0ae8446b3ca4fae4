#pragma once
// Reads records straight from the pages of a damaged SQLite file. SQLite itself refuses a file that is cut off, and can
// go round in circles in one whose pages point at each other; here every page is visited once and nothing is believed.

#include <QFile>
#include <QVariantList>
#include <functional>
#include <vector>

inline constexpr int DataPageSize = 4096;

struct TRawRecord {
  qint64 Id = 0;
  QVariantList Values; // the first one stands for the id and is Null
};

class TPageReader
{
public:
  using TTake = std::function<void(const TRawRecord &)>;
  explicit TPageReader(const QString &fileName);

  bool ReadTree(qint64 rootPage, const TTake &take); // false when a part of it could not be read
  void ReadStrayPages(const TTake &take);            // those to which no tree has led

private:
  QByteArray Page(qint64 number);
  bool ReadLeaf(QByteArrayView page, int header, const TTake &take);
  TRawRecord ReadCell(QByteArrayView page, int place);

  QFile FFile;
  std::vector<bool> FVisited; // by page number, which counts from 1
};
