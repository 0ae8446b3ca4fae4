#include "imports/RanglisteImport.h"

#include "foundation/text/Allgemein.h"
#include "imports/IOFReader.h"
#include "imports/ImportFelder.h"

namespace {
class TRanglisteXML : public TXMLRecords
{
public:
  explicit TRanglisteXML(std::vector<TRangSatz> &saetze)
      : TXMLRecords({"RankList"}),
        FSaetze(saetze)
  {
  }

protected:
  bool ReadRecord(const TXMLElement &record) override
  {
    if (!IsTag(record.Name, "Competitor"))
      return false;
    TRangSatz satz{record.Text("Person/PersonId|PersonId"), record.Joined("Person/PersonName/Given"),
                   record.Joined("Person/PersonName/Family")};
    if (satz.Id.isEmpty())
      satz.Id = record.Text("PersonId");
    for (const TXMLElement *rank : record.All("Rank"))
      if (!IsTag(rank->Text("Name"), "Swedish Vacancy List")) { // which orders those who wait for a place
        satz.Rang = rank->Text("RankPosition");
        satz.Punkte = rank->Text("RankValue");
      }
    FSaetze.push_back(satz);
    return true;
  }

private:
  std::vector<TRangSatz> &FSaetze;
};
} // namespace

std::unique_ptr<TXMLImport> TRanglisteImport::CreateXMLImport()
{
  return std::make_unique<TRanglisteXML>(Saetze);
}

// The file of the federation has had different delimiters; its header line tells.
void TRanglisteImport::ReadText(const QString &text)
{
  const QString header = text.section('\n', 0, 0);
  const QString delimiters = ";,\t";
  const QChar delimiter = *std::ranges::max_element(delimiters, {}, [&](QChar c) { return header.count(c); });
  for (const QString &line : SplitCSVLines(text, delimiter, '"').mid(1)) {
    int position = 1;
    const auto next = [&] { return GetCSVField(line, position, delimiter, '"'); };
    TRangSatz satz{next(), next(), next()};
    next();
    satz.Rang = "" + next();
    satz.Punkte = "" + next();
    Saetze.push_back(satz);
  }
}

void TRanglisteImport::Columns(TCSVColumns &csv, TRangSatz &satz) const
{
  for (QString *wert : {&satz.Id, &satz.Vorname, &satz.NachName, &satz.Rang, &satz.Punkte})
    csv.Cell({}, *wert, false);
}

void TRanglisteImport::Import(TRangSatz &satz)
{
  TWKCursor &teiln = Cursor("Teiln");
  if (!FSuche)
    FSuche.emplace(teiln, FindeIdent(IsXML() ? "DBIdNr" : "IOFIdNr"), 1);
  const std::optional<int> idNr = FSuche->Finde({satz.Id});
  if (!idNr || !teiln.Locate("IdNr", *idNr)) // one of the many who are not here
    return;
  QStringList unlesbar;
  LiesWert(satz.Rang, TImportArt::Zahl, unlesbar);
  LiesWert(satz.Punkte, TImportArt::Kommazahl, unlesbar);
  NenneUnlesbare(unlesbar);
  teiln.Edit();
  SpeichereWert(teiln, IsXML() ? "Rang" : "RangIOF", satz.Rang, TImportArt::Zahl);
  SpeichereWert(teiln, IsXML() ? "RangPunkte" : "RangPunkteIOF", satz.Punkte, TImportArt::Kommazahl);
  PostWennAnders(teiln);
  ++Zahlen.Geaendert;
  const bool istGleich = IsXML() || (teiln.Str("Name").compare(satz.NachName, Qt::CaseInsensitive) == 0 &&
                                     teiln.Str("Vorname").compare(satz.Vorname, Qt::CaseInsensitive) == 0);
  Hinweis("OK", istGleich ? QString()
                          : " - " + teiln.Str("Vorname") + ";" + teiln.Str("Name") + ":  " +
                                MLTranslate("IOF-Id: Anderer Name"));
}
