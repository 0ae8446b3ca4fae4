// Notes on runners go to another event and come back the same.
#include "imports/ImportTest.h"
#include "speaker/Biografien.h"

namespace {

class BiografieImportTest : public TImportTest
{
protected:
  QString Notizen()
  {
    QStringList texte;
    TTable memo = WKDaten->CreateWKTable("SpMemo");
    for (OpenDBTable(memo); !memo.Eof(); memo.Next())
      texte += memo.Str("Text") + (memo.Bool("SpVIP") ? "!" : "");
    return texte.join('\n');
  }
};

TEST_F(BiografieImportTest, NotesAreTheSameAfterExportAndImport)
{
  CheckBiografien();
  const int anzahl = Anzahl("Teiln");
  for (int idNr = 1; idNr <= anzahl - 5; ++idNr) // a few runners have none
    StoreBiografie(idNr, QString("O'Brien \"%1\";\r\nZeile 2, 'x'").arg(idNr), idNr % 7 == 0);
  const QString vorher = Notizen();
  const QString datei = Export("TZRRptSpBiografieForm", 6080001);
  for (int idNr = 1; idNr <= anzahl; ++idNr)
    StoreBiografie(idNr, "alt", false);
  const auto list = Import("TZRRptSpBioImportForm", 6090001, datei, {{"Action", "0"}, {"IdentField", "StartNr"}});
  EXPECT_EQ(ListText(list, {fidMeldung}), "");
  EXPECT_EQ(Notizen(), vorher);
}

} // namespace
