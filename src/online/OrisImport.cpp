/*
 * Cuts two texts with fixed columns into records and writes them to runners who are already in the
 * event: rank and points from the ranking, the start block of the first stage from the draw.
 * ReadText fills Saetze, and Import then takes one record at a time and moves the cursor to its
 * runner with LocateTeiln. ReadText has to run first, as for the ranking it also notes which lines
 * and registration numbers belong to the men.
 */
#include "online/OrisImport.h"

#include "eventdb/event/OLLookups.h"
#include "foundation/text/Allgemein.h"
#include "imports/ImportFelder.h"
#include "platform/files/IniFile.h"
#include "platform/files/TextFile.h"

namespace {

struct TSpalten {
  int Von, Breite;
  QString Aus(const QString &zeile) const { return SubStr(zeile, Von, Breite).trimmed(); }
};

constexpr TSpalten RangPlatz{1, 5}, RangDBIdNr{29, 7}, RangPunkte{36, 7};

// What the first line begins with tells the year's format; that of 2022 has no header.
struct TJugendFormat {
  const char *Kopf;
  TSpalten Kat, DBIdNr, Block; // the last one for the first race; the next races follow it
};
// The first entry whose Kopf begins the text is taken. The one with the empty Kopf fits any text,
// so it has to stay last; it also makes sure that the search in ReadText finds an entry.
constexpr TJugendFormat JugendFormate[] = {{"kat.", {1, 4}, {6, 7}, {35, 4}},
                                           {"Kat.   Registrace", {1, 7}, {8, 12}, {42, 4}},
                                           {"", {1, 9}, {10, 12}, {47, 5}}};
constexpr int DBIdNrLaenge = 7;

void WriteWichtig(TImportProtokoll &protokoll, const MLText &text)
{
  protokoll.Leer();
  protokoll.Log(QChar(1) + QString(5, ' ') + MLTranslate(text));
  protokoll.Leer();
}

} // namespace

bool TOrisImport::LocateTeiln(const TOrisZeile &zeile)
{
  TWKCursor &teiln = Cursor("Teiln");
  // The search is built for the first record and kept for the others.
  if (!FSuche)
    FSuche.emplace(teiln, FindeIdent("DBIdNr"), 1);
  const std::optional<int> idNr = FSuche->Finde({zeile.DBIdNr});
  return idNr && teiln.Locate("IdNr", *idNr);
}

// --- the ranking

void TOrisRangImport::ReadText(const QString &text)
{
  for (const QString &zeile : SplitLines(text))
    Saetze.push_back({.Text = zeile,
                      .DBIdNr = RangDBIdNr.Aus(zeile),
                      .Platz = RangPlatz.Aus(zeile),
                      .Punkte = RangPunkte.Aus(zeile)});
  // Limited to the lines read, so that the loop stays within Saetze: 500 in the ini file and 300
  // lines give 300. Without the key it is 0, and no line counts as one of the men.
  FHerrenZeilen = qMin(TIniFile(Wahl.IniFilename).ReadInteger("Import", OrisHerrenKey, 0), Anzahl());
  for (int nr = 0; nr < FHerrenZeilen; ++nr)
    FHerren += Saetze[nr].DBIdNr;
}

// A woman who runs among the men is ranked there; their lines come first.
void TOrisRangImport::Import(TOrisZeile &zeile)
{
  if (!LocateTeiln(zeile))
    return;
  TWKCursor &teiln = Cursor("Teiln"), &kat = Cursor("Kat");
  QString platz = zeile.Platz, punkte = zeile.Punkte, zusatz;
  // True for a woman who is entered in a class of men; any other runner takes rank and points as
  // they stand in the line.
  if (!teiln.Bool("Maennlich") && kat.Locate("KatNr", teiln.Value("KatNr")) && kat.Bool("Maennlich")) {
    // This is a line of the women's part. If she also has one among the men, that one holds and
    // must not be overwritten; if not, her rank is emptied and her points become 0, since a place
    // among women says nothing in this class.
    if (aktSatz >= FHerrenZeilen) {
      if (FHerren.contains(zeile.DBIdNr))
        return;
      platz.clear();
      punkte = "0";
    }
    ++FDamenInHerren;
    zusatz = " *!!! " + kat.Str("KatKurz");
  }
  teiln.Edit();
  SpeichereWert(teiln, "Rang", "" + platz, TImportArt::Zahl);
  SpeichereWert(teiln, "RangPunkte", "" + punkte, TImportArt::Kommazahl);
  PostWennAnders(teiln);
  ++Zahlen.Geaendert;
  Hinweis("OK", zusatz);
}

void TOrisRangImport::WriteSummary()
{
  constexpr int keine = TImportZahlen::Keine;
  Protokoll.Anzahl("Damen in Herren-Kategorien", {keine, FDamenInHerren, keine});
  WriteWichtig(Protokoll, "WICHTIG! Beachten Sie die Anleitung in ZR12 - Elite-Meldungen verteilen!");
}

// --- the draw of the youth classes

int TOrisJugendImport::Rennen() const
{
  return TIniFile(Wahl.IniFilename).ReadInteger("Import", OrisRennenKey, 1);
}

void TOrisJugendImport::ReadText(const QString &text)
{
  const QStringList zeilen = SplitLines(text);
  const QString kopf = zeilen.value(0, ""); // a null one would begin with none of them
  const TJugendFormat &format =
      *std::ranges::find_if(JugendFormate, [&](const TJugendFormat &eines) { return kopf.startsWith(eines.Kopf); });
  const bool hatKopf = *format.Kopf;
  // Without a header the registration number is the only sign of the right format: it must fill
  // exactly 7 characters of the first line. An empty file is refused here as well.
  if (!hatKopf && format.DBIdNr.Aus(kopf).size() != DBIdNrLaenge)
    throw EImportFehler{"Falsches Format der Import-Datei"};
  // The columns of the races stand side by side with equal width: with {47, 5} the third race
  // begins at 47 + 5 * 2 = 57.
  const TSpalten block{format.Block.Von + format.Block.Breite * (Rennen() - 1), format.Block.Breite};
  // As a number hatKopf is 1 or 0, so the first line is left out only if it is a header.
  for (const QString &zeile : zeilen.mid(hatKopf))
    if (!zeile.startsWith("---------"))
      Saetze.push_back({.Text = zeile,
                        .DBIdNr = format.DBIdNr.Aus(zeile),
                        .Kat = format.Kat.Aus(zeile),
                        .Block = TextToInt(block.Aus(zeile))});
}

void TOrisJugendImport::Import(TOrisZeile &zeile)
{
  if (!LocateTeiln(zeile))
    return;
  // Checked after the search, so a missing block is an error only for runners of this event, and
  // before Edit, so the runner stays as he was.
  if (zeile.Block <= 0)
    throw EImportFehler{MLTranslate("Kein Wert fuer Wettkampf Nummer:") + " " + QString::number(Rennen())};
  TWKCursor &teiln = Cursor("Teiln");
  teiln.Edit();
  teiln.Set("StBlock1", zeile.Block);
  PostWennAnders(teiln);
  ++Zahlen.Geaendert;
  const QString kat = GetKatKurzStr(teiln.Value("KatNr"), Cursor("Kat"));
  Hinweis("OK", "   " + kat + " " + GetLayoutName(teiln, 1) + "  #" + QString::number(zeile.Block));
  // Different classes bring a remark, but the block is stored all the same. Upper and lower case
  // do not matter.
  if (kat.compare(zeile.Kat, Qt::CaseInsensitive) != 0)
    Protokoll.Zeile({}, "*** " + MLTranslate("Unterschiedliche Kategorien"));
}

void TOrisJugendImport::WriteSummary()
{
  WriteWichtig(Protokoll, "WICHTIG! Die Startzeiten fuer diese Kategorien muessen in ZR12 ausgelost werden!");
}
