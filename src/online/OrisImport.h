#pragma once
// Two text files of ORIS with fixed columns: the ranking of men and women, and the draw of the youth classes. Both find
// runners of the event by their registration number.

#include "imports/Import.h"
#include "imports/TeilnSuche.h"

inline constexpr char OrisHerrenKey[] = "MenLines";     // how many lines of the ranking are those of the men
inline constexpr char OrisRennenKey[] = "EventYouthNo"; // which race of the series the event is, from 1 to 8

struct TOrisZeile {
  QString Text, DBIdNr, Platz, Punkte, Kat;
  int Block = -1;
};

class TOrisImport : public TSatzImport<TOrisZeile>
{
public:
  using TSatzImport::TSatzImport;
  MLText Name() const override { return "Teilnehmers"; }
  MLText FehlerTitel() const override { return "Fehler und weitere Informationen"; }
  QString FehlerMarke() const override { return "* "; }
  QString Zeile(int nr) const override { return Saetze.at(nr).Text; }
  bool LoeschtDaten() const override { return false; }

protected:
  void Columns(TCSVColumns &, TOrisZeile &) const override {} // they are no CSV
  bool LocateTeiln(const TOrisZeile &zeile);                  // false: he is not here

private:
  std::optional<TTeilnSuche> FSuche;
};

class TOrisRangImport : public TOrisImport
{
public:
  using TOrisImport::TOrisImport;
  void ReadText(const QString &text) override;
  void WriteSummary() override;

protected:
  void Import(TOrisZeile &zeile) override;

private:
  int FHerrenZeilen = 0;
  QSet<QString> FHerren; // who has a place among the men; women may have one, too
  int FDamenInHerren = 0;
};

class TOrisJugendImport : public TOrisImport
{
public:
  using TOrisImport::TOrisImport;
  void ReadText(const QString &text) override;
  void WriteSummary() override;

protected:
  void Import(TOrisZeile &zeile) override;

private:
  int Rennen() const;
};
