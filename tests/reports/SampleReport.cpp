#include "reports/SampleReport.h"

#include "kit/ReportKit.h"

void DefineSampleLayout(TVNReportWriter &writer)
{
  writer.ListTitel = "Startliste nach Kategorien";
  writer.DefaultFont.Size = 9;
  AddColumn(writer.HeaderLabelListe, "Kategorie (lang)", fidKatLang, 0, 900, tfLeft, true, TFont{"ARIAL", 12, fsBold});
  AddColumn(writer.HeaderLabelListe, "Kategorie (kurz)", fidKatKurz, 1, 300, tfLeft, false);
  AddColumn(writer.RptLabelListe[1], "Stnr", fidStartNr, 0, 120, tfRight);
  AddColumn(writer.RptLabelListe[1], "Name", fidName, 120, 480);
  AddColumn(writer.RptLabelListe[1], "Verein", fidVerein, 600, 440);
  AddColumn(writer.RptLabelListe[1], "Zeit", fidZeit, 1040, 180, tfRight, true, TFont{"ARIAL", 9, fsBold});
  for (int i = 1; i <= 4; ++i)
    AddColumn(writer.RptLabelListe[1], "P" + QString::number(i), fidStempel, 1220 + (std::min(i, 4) - 1) * 180, 180,
              tfRight, i < 4);
  writer.RptLabelListe[1].SerienSpalten = "23,";
  writer.RptLabelListe[1].ApplySerienSpalten();
  writer.RptLabelListe[1].HeaderAusgeben = true;
}

void FillSampleReport(TVNReportWriter &writer, int groups, int linesPerGroup)
{
  static const char *const names[] = {"Meier, Anna", "Żółkiewski, Łukasz", "O'Brien & Sohn, Pfiffner",
                                      "Müller-Lüdenscheidt, Hans-Joachim Friedrich", "Дмитриев, Пётр"};
  static const char *const clubs[] = {"OLG Bern", "Järla IF", "Orientierungslaufgemeinschaft Schwarzwald-Baar-Heuberg"};
  writer.BeginUpdate();
  writer.ClearReport();
  int stnr = 0;
  for (int group = 1; group <= groups; ++group) {
    TRptZeile header = writer.InitRptZeile(0);
    writer.WriteRptColumn(0, header, QString("Herren %1 (%2)").arg(group * 10).arg(linesPerGroup), fidKatLang);
    writer.WriteRptColumn(0, header, QString("H%1").arg(group * 10), fidKatKurz);
    writer.WriteHeader(header, group);
    writer.WriteLeer();
    for (int i = 0; i < linesPerGroup; ++i) {
      TRptZeile line = writer.InitRptZeile(1);
      writer.WriteRptColumn(1, line, QString::number(++stnr), fidStartNr);
      writer.WriteRptColumn(1, line, names[stnr % 5], fidName);
      writer.WriteRptColumn(1, line, clubs[stnr % 3], fidVerein);
      writer.WriteRptColumn(1, line, QString("1:%1:07").arg(stnr % 60, 2, 10, QChar('0')), fidZeit);
      for (int leg = 1; leg <= 4; ++leg)
        writer.WriteRptColumn(1, line, QString("\2%1:%2").arg(leg * 3).arg(stnr % 60, 2, 10, QChar('0')), fidStempel,
                              leg);
      writer.WriteList(1, line, stnr);
    }
    writer.WriteLeer();
  }
  writer.EndUpdate();
}
