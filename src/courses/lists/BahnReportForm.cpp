#include "courses/lists/BahnReportForm.h"

#include "eventdb/event/TolvaWKDaten.h"
#include "scoring/ChipSatz.h"

void TBahnReportForm::UseBahnListe(const TListe &liste, const TAuswahl &auswahl)
{
  HelpContext = 3150;
  UseEtappe();
  UseListen({liste});
  UseAuswahl(auswahl);
  UseTable(BahnenDB, Tabelle::Bahnen);
  UseTable(RefBahnenDB, Tabelle::Bahnen);
  UseTable(PosbesDB, Tabelle::PosBes);
  UseTable(KatDB, "Kat");
  miFormate->hide();
}

void TBahnReportForm::SetListTitel()
{
  TBaseReportForm::SetListTitel();
  ReportWriter.HTMLColorZeile[1] = ColorRecords;
}

QList<int> TBahnReportForm::PostenOf(int bahnNr)
{
  return TChipSatz::ReadZRBahnPostenFromDB(bahnNr, RefBahnenDB);
}

TFelder TBahnReportForm::BahnMitPunkten(const QVariant &bahnNr)
{
  return MitPunkten() ? ScoreBahnFelder(bahnNr, RefBahnenDB, PosbesDB) : BahnFelder(bahnNr, RefBahnenDB);
}

void TBahnReportForm::LoadBahnKatLines(int aznr, int bahnNr)
{
  QStringList names;
  for (KatDB.First(); !KatDB.Eof(); KatDB.Next())
    if (KatDB.Value(Feld::BahnNr[FormEtappe]) == bahnNr)
      names += KatDB.Str("KatLang");
  LoadReihe(aznr, fidKatLang, names);
}

void TBahnReportForm::LoadReihe(int aznr, int feldId, const QStringList &texts, const TFelder &firstLine, bool closing)
{
  const qsizetype columns = ReportWriter.GetAnzReihenFelder(aznr, feldId);
  for (qsizetype next = 0; columns > 0 && next < texts.size();) {
    const qsizetype left = texts.size() - next;
    const qsizetype count = closing && columns > 1 && left == columns + 1 ? columns - 1 : std::min(columns, left);
    TZeile zeile = Zeile(aznr);
    if (next == 0)
      zeile.Add(firstLine);
    for (int column = 1; column <= count; ++column)
      zeile.Set(feldId, texts[next++], column);
    zeile.Write();
  }
}

void TBahnReportForm::LoadAnzahl(const MLText &text, int anzahl)
{
  WriteLeer();
  ReportWriter.WriteLog(MLTranslate(text) + QString(" %1/%2").arg(anzahl).arg(spAuswahl->AuswDB.RecordCount()));
  WriteLeer();
}

TAuswahl::TText TBahnReportForm::NameOf(const QString &field, const QString &table, const QString &key,
                                        const QString &name)
{
  return [=](const TGridRecord &record, TAuswahlDaten &daten) -> QString {
    if (record.Int(field) <= 0)
      return {};
    TTable &names = daten.Table(table);
    return names.Locate(key, record.Int(field)) ? names.Str(name) : "???";
  };
}
