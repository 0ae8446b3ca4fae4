#pragma once

#include "platform/tables/TableError.h"

#include <QList>
#include <QString>

enum class TFieldType : quint8 { Text, Int16, Int32, AutoInc, Boolean, Float, Currency, Date, Time, DateTime };

struct TFieldDef {
  QString Name;
  TFieldType Type = TFieldType::Int32;
  int Size = 0; // Text: the greatest number of characters, longer ones are cut; 0 = any length
  bool operator==(const TFieldDef &) const = default;
};

struct TIndexDef {
  QString Name;   // empty = the primary index
  QString Fields; // "KatNr" or "Ort;Abk"
  bool Unique = false;
  bool CaseInsensitive = false;
  bool operator==(const TIndexDef &) const = default;
};

// A table as data:
//     const TTableDef ClubDef{"Club",
//                             {{"ClubNr", TFieldType::Int32}, {"Ort", TFieldType::Text, 30}, {"Abk", TFieldType::Text,
//                             10}},
//                             {{"", "ClubNr", true}, {"OrtAbk", "Ort;Abk", true, true}}};
struct TTableDef {
  QString Name;
  QList<TFieldDef> Fields;
  QList<TIndexDef> Indexes;
};
