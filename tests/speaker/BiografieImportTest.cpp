// Notes on runners go to another event and are the same there.
#include "imports/ImportTest.h"
#include "speaker/Biografien.h"

namespace {

class BiografieImportTest : public TImportTest
{
protected:
  // Beside the runners of the demo event.
  void Melde(const QList<int> &startNrn)
  {
    TBatch batch(EventFolder());
    for (const int nr : startNrn)
      Teiln(QString("Anna Nr%1").arg(nr), 1, 1, {{"StartNr", nr}});
    batch.Commit();
    CheckBiografien();
  }

  void ForAlle(const std::function<void(int startNr, int idNr)> &step)
  {
    TTable teiln = WKDaten->CreateWKTable("Teiln");
    for (OpenDBTable(teiln); !teiln.Eof(); teiln.Next())
      step(teiln.Int("StartNr"), teiln.Int("IdNr"));
  }

  QString Notizen()
  {
    // Sorted by start number and without the IdNr, since the two events may give the same runner
    // different ones.
    QMap<int, QString> texte;
    TTable memo = WKDaten->CreateWKTable("SpMemo");
    OpenDBTable(memo);
    ForAlle([&](int startNr, int idNr) {
      const QString text = GetBiografie(idNr, memo);
      // SpVIP is read from the row that GetBiografie has looked up, so the call above must come
      // first.
      texte[startNr] = QString("%1 %2").arg(startNr).arg(text) + (memo.Bool("SpVIP") ? "!" : "");
    });
    return QStringList(texte.values()).join('\n');
  }
};

TEST_F(BiografieImportTest, NotesAreTheSameInAnotherEvent)
{
  QList<int> startNrn(300);
  std::iota(startNrn.begin(), startNrn.end(), 1001);
  Melde(startNrn);
  const QStringList teile{"\"", ";", "'", ",", "\r\n", "O'Brien", "Müller-Lüdenscheidt, 3 × Meister", "€"};
  ForAlle([&](int startNr, int idNr) {
    // The digits of the product in base 8 pick the pieces, lowest first: 1001 * 7919 = 7926919 has
    // the digits 7 and then 0, so that note begins with the euro sign and a double quote.
    QString text;
    for (int rest = startNr * 7919; rest > 0; rest /= int(teile.size()))
      text += teile[rest % teile.size()];
    if (idNr % 50 != 0) // a few runners have none
      StoreBiografie(idNr, text, idNr % 7 == 0);
  });
  const QString vorher = Notizen(), datei = Export("TZRRptSpBiografieForm", 6080001);

  OpenDemo(Score);
  // The same start numbers now go to other IdNrs, so an import that matched by IdNr would mix up
  // the notes.
  std::ranges::reverse(startNrn);
  Melde(startNrn);
  // These old notes must give way, also for a runner who had none in the first event.
  ForAlle([](int, int idNr) { StoreBiografie(idNr, "alt", false); });
  const auto list = Import("TZRRptSpBioImportForm", 6090001, datei, {{"Action", "0"}, {"IdentField", "StartNr"}});
  EXPECT_EQ(ListText(list, {fidMeldung}), "");
  EXPECT_EQ(Notizen(), vorher);
  EXPECT_TRUE(CloseWindow(list));

  const QByteArray kopf = ReadTextFile(datei).section('\n', 0, 0).toLatin1();
  // One character more than fits: the message names the limit of 255, and the stored notes stay as
  // they were.
  const auto lang =
      Import("TZRRptSpBioImportForm", 6090001, Datei("lang.csv", kopf + "\n;1001;;;;;;" + QByteArray(256, 'x') + ";\n"),
             {{"Action", "3"}, {"IdentField", "StartNr"}});
  EXPECT_TRUE(ListText(lang, {fidMeldung}).contains("255")) << "it is not cut";
  EXPECT_EQ(Notizen(), vorher);
}

} // namespace
