#pragma once
// The values of a record on their way into a table. Null means that the file says nothing of a value: its field stays.
//
//     constexpr TImportFeld<TOLClubExport> ClubFelder[] = {{"Ort", &TOLClubExport::Ort}, ...};
//     KuerzeFelder(ClubDB, club, ClubFelder);    // first, so that names are compared as they are stored
//     SpeichereFelder(ClubDB, club, ClubFelder); // in the record in edit

#include "platform/tables/Table.h"

#include <span>

enum class TImportArt { Text, Zahl, Betrag, Kommazahl, Ja }; // an amount may not be missing; "X" sets a flag

template <class TSatz> struct TImportFeld {
  const char *Feld;
  QString TSatz::*Wert;
  TImportArt Art = TImportArt::Text;
};

// A spreadsheet may give back "Dvorak" for "Dvořák". That means the same runner, and his name stays.
QString NachAnsi(const QString &text);
bool MeintDasselbe(const QString &gespeichert, const QString &ausDatei); // without regard to case

void SpeichereWert(TTable &table, const QString &feld, const QString &wert, TImportArt art = TImportArt::Text);
QString KuerzeText(const TTable &table, const QString &feld, const QString &text); // to the length of its field
// Makes a plain number of one that a spreadsheet has formatted: "2.001.248", "1998,0", "12,00 €". What is neither empty
// nor readable becomes null, so that the stored value stays, and is added to "unlesbar".
void LiesWert(QString &wert, TImportArt art, QStringList &unlesbar);

// Brings the values into the form in which they are stored; answers what could not be read.
template <class TSatz, class TFelder> QStringList KuerzeFelder(const TTable &table, TSatz &satz, const TFelder &felder)
{
  QStringList unlesbar;
  for (const TImportFeld<TSatz> &feld : felder)
    if (!table.HasField(feld.Feld)) // an archive knows less than an event
      continue;
    else if (feld.Art == TImportArt::Text)
      satz.*feld.Wert = KuerzeText(table, feld.Feld, satz.*feld.Wert);
    else
      LiesWert(satz.*feld.Wert, feld.Art, unlesbar);
  return unlesbar;
}

template <class TSatz, class TFelder> void SpeichereFelder(TTable &table, const TSatz &satz, const TFelder &felder)
{
  for (const TImportFeld<TSatz> &feld : felder)
    SpeichereWert(table, feld.Feld, satz.*feld.Wert, feld.Art);
}

bool IsMaennlich(const QString &geschlecht); // women are F, or W in a German list

// Posts the record in edit when a value of it differs from what is stored.
void PostWennAnders(TTable &table);

QStringList NummernTexte(const QSet<int> &nummern); // sorted

// What stands more than once; each further one counts.
template <class TWert, class TGleich = std::equal_to<>>
QStringList Doppelte(std::vector<std::pair<TWert, QString>> werte, TGleich gleich = {})
{
  std::ranges::sort(werte);
  QStringList doppelte;
  for (size_t i = 1; i < werte.size(); ++i)
    if (gleich(werte[i - 1].first, werte[i].first))
      doppelte += werte[i].second;
  return doppelte;
}
