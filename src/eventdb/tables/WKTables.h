#pragma once
// The tables of event and archive folders as data: fields, indexes, and what a new record begins with. Creating,
// checking, rebuilding and copying folders are loops over these lists (TUrWKDaten::Tables).

#include "platform/tables/TableDef.h"

#include <QVariant>

inline constexpr int MaxEtappen = 6;    // tables and fields per stage end with its number: "Chip1", "Start1"
inline constexpr int PostenJeSatz = 64; // read-outs and courses with more go on in records with the next TbNr

inline constexpr char WebTableVersion[] = "V120AA"; // of the tables that link the event to online services

using TFields = QList<TFieldDef>;
using TDefaults = QList<std::pair<QString, QVariant>>;

struct TWKTable {
  enum TOrt {
    Ordner,    // once in the folder
    JeEtappe,  // in the folder, once per stage
    BeiBedarf, // in the folder, once a window that needs it has made it by CreateDB
    LogOrdner, // in a log folder
  };

  QString Name; // without stage number
  TOrt Ort = Ordner;
  TFields Fields;
  QList<TIndexDef> Indexes;
  TDefaults Defaults; // of a new record; all other fields are Null
};

// All tables of an event, in the order in which they are created. A product adds its own fields and tables.
QList<TWKTable> WKTables();

// These three are shared by events and archives. An archive's clubs lack the fields that only events use.
TWKTable AdressTable(const QString &name);
TWKTable ClubTable(const QString &name, bool archiv);
TWKTable KatTypTable(const QString &name);

// The list once for every number from 1, which takes the place of "#":
//     Repeat(2, {{"Start#", Int32}, {"Ziel#", Int32}}) is Start1, Ziel1, Start2, Ziel2
TFields Repeat(int count, const TFields &fields);
TDefaults RepeatDefaults(int count, const TDefaults &defaults);

QString TableNameOhneEtappe(const QString &tableName); // "Chip" for "Chip2", "ChipLog" for "ChipLog2_EM"
