/*
 * Replaces the export text of the radio control list with XML in the service's own format.
 * InitReport picks the report id by service. GetExportText first gathers the rows of SpKatDB by
 * class and then writes one Class element, with its stations inside, for each class that KatDB
 * also knows.
 */
#include "online/lists/FpUploadForm.h"

#include "entries/WKCursor.h"
#include "foundation/exchange/IOFXml.h"
#include "foundation/exchange/XMLText.h"

static const TFormVariant FpUploads[] = {
    FormVariant<TFpUploadForm, TDienst::OlEvents>("TZRRptolEventsUploadFpForm"),
    FormVariant<TFpUploadForm, TDienst::OResults>("TZRRptOResultsUploadFpForm"),
};

void TFpUploadForm::InitReport()
{
  TUpload::InitReport();
  // The help context is the id without its last three digits: 83380001 / 1000 gives 83380.
  const int reportId = Dienst.Dienst == TDienst::OlEvents ? 83380001 : 83550001;
  UseListen({{reportId, "Funkposten hochladen"}});
  UseUpload(reportId / 1000);
  miExport->show();
}

void TFpUploadForm::DoAfterCreate()
{
  TUpload::DoAfterCreate();
  spAuswahl->hide();
}

QString TFpUploadForm::GetExportText()
{
  // QMap keeps its keys sorted, so the classes go out by ascending KatNr, whatever order the rows
  // come in.
  QMap<int, QList<TDefaults>> posten; // by class, in the order of the course
  SpKatDB.SetIndexName("KatNr");
  for (SpKatDB.First(); !SpKatDB.Eof(); SpKatDB.Next())
    if (const int katNr = SpKatDB.Int("KatNr"); katNr > 0) // else a station that is of no class
      posten[katNr] += GetWerte(SpKatDB, {"CodeNr", "PNr", "Text"});
  // Back to the default index, since the list works on the same SpKatDB.
  SpKatDB.SetIndexName({});

  TXMLText xml;
  const TXMLAttributes kopf = {{"xmlns", "https://" + Dienst.HostOf(WK)},
                               {"xmlns:xsi", "http://www.w3.org/2001/XMLSchema-instance"},
                               {"apiVersion", "1.0"},
                               {"createTime", DateTimeToXML(QDateTime::currentDateTime())},
                               {"creator", "Brenvold " + GetAppNameVersion()}};
  xml.Element("RadioControlList", kopf, [&] {
    for (const auto &[katNr, stellen] : posten.asKeyValueRange()) {
      // Locate also moves KatDB to the class, which KatKurz below is read from. A number without a
      // class is left out.
      if (!KatDB.Locate("KatNr", katNr))
        continue;
      xml.Element("Class", [&] {
        xml.Tag("Id", QString::number(katNr));
        xml.Tag("ShortName", KatDB.Str("KatKurz"));
        xml.Element("RadioControls", [&] {
          for (const TDefaults &stelle : stellen)
            xml.Element("RadioControlStation", [&] {
              // The indexes follow the field list given to GetWerte above: 0 is CodeNr, 1 is PNr,
              // 2 is Text. Change both together.
              xml.Tag("ControlCode", stelle[0].second.toString());
              xml.Tag("PositionOnCourse", stelle[1].second.toString());
              xml.Tag("Description", stelle[2].second.toString());
            });
        });
      });
    }
  });
  return "<?xml version=\"1.0\" encoding=\"utf-8\"?>\r\n" + xml.Text() + "\r\n";
}
