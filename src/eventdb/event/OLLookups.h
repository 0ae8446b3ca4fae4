#pragma once
// Numbers of clubs, classes and addresses as the texts that lists and windows show. Null or a negative number gives an
// empty text, an unknown one "???". The tables are those of an event or of an archive, open.

#include "platform/tables/Table.h"

QString GetClubStr(const QVariant &clubNr, TTable &club, bool abkFirst);
QString FormatClubAbkOrt(const QString &ort, const QString &abk); // "OLV Berg"
QString FormatClubOrtAbk(const QString &ort, const QString &abk); // "Berg, OLV"
QString GetKatKurzStr(const QVariant &katNr, TTable &kat);
QString GetKatLangStr(const QVariant &katNr, TTable &kat);
QString GetKatTypName(const QVariant &katTyp, TTable &katTypen);
QStringList GetKatTypNamen(TTable &katTypen); // position k has class type k + 1
QString GetAdressStr(const QVariant &adressNr, TTable &adress, bool withName);
QString FormatAdressStr(const TTable &adress, bool withName); // of the current record

// Finds a club also when place and abbreviation stand together in one text; the table then stands on it.
bool LocateClub(const QString &ort, const QString &abk, TTable &club);
// May the club be stored under this name?
bool IsClubUnique(TTable &club, const QString &ort, const QString &abk, bool isNew);
bool IsClubFieldUnique(TTable &club, const QString &ort, const QString &abk); // of the record in edit

// Below the reserve class and the club of additional chips, which only events have.
int GetNextKatNr(TTable &kat);
int GetNextClubNr(TTable &club);
// Where clubs keep their numbers of the archive, those that it does not know begin here.
inline constexpr int ErsteEigeneClubNr = 90001;
