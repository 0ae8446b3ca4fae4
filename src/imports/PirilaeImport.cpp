#include "imports/PirilaeImport.h"

#include "eventdb/event/TolvaWKDaten.h"
#include "foundation/text/Allgemein.h"

static QStringList PirilaeFelder(const QString &line)
{
  constexpr int mitNation = 9;
  QStringList felder;
  for (int position = 1; felder.size() < mitNation;)
    felder += "" + GetCSVField(line, position, ',', '"');
  return felder;
}

void TPirilaeImport::ReadText(const QString &text)
{
  const auto isGrenze = [](const QString &line) { return line.startsWith('='); };
  const QStringList lines = SplitCSVLines(text, ',', '"');
  const auto von = std::ranges::find_if(lines, isGrenze);
  if (von == lines.end())
    throw EImportFehler{"Falsches Format der Import-Datei"};
  QList<QStringList> zeilen;
  for (auto line = von; line != lines.end() && ++line != lines.end() && !isGrenze(*line);)
    zeilen += PirilaeFelder(*line);
  const bool mitNation =
      std::ranges::any_of(zeilen, [](const QStringList &felder) { return !felder.last().isEmpty(); });

  for (QStringList &felder : zeilen) {
    if (mitNation)
      felder.removeAt(6);
    TMeldeSatz satz;
    satz.TeilnOK = satz.Club.ClubOK = true;
    satz.KatKurz = felder[0];
    satz.DBIdNr = felder[1];
    const qsizetype blank = felder[2].lastIndexOf(' ');
    satz.NachName = blank < 0 ? felder[2] : felder[2].left(blank).trimmed();
    satz.Vorname = blank < 0 ? "" : felder[2].mid(blank + 1);
    satz.Club.Ort = satz.Club.Text1 = felder[3];
    satz.MietChip = felder[4] == "0" ? "X" : "0";
    satz.Jgg = felder[5];
    satz.IstStartgeld = felder[7];
    for (int etappe = 1; etappe <= WKDaten->IstEtappenAnz; ++etappe) {
      if (!EineEtappe || etappe == Etappe)
        satz.ChipNr[etappe] = felder[4];
      if (!EineEtappe)
        satz.MldKen[etappe] = felder[6] == "0" || felder[6].contains(QString::number(etappe)) ? "X" : "0";
    }
    Saetze.push_back(satz);
  }
}
