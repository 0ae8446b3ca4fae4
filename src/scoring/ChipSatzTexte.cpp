// A read-out as texts for lists, exports and windows.
#include "foundation/exchange/IOFXml.h"
#include "foundation/settings/AppCfg.h"
#include "foundation/text/Allgemein.h"
#include "foundation/text/MLTranslate.h"
#include "scoring/ChipSatz.h"

#include <QStringBuilder>

namespace {

QString Letter(int pNr)
{
  return QChar('A' + pNr - 1);
}

} // namespace

QString TChipSatz::CodeNrStr(int index) const
{
  return index < Stempel.size() ? QString::number(Stempel[index].CodeNr) : QString();
}

QString TChipSatz::CodeNrStrPNr(int index) const
{
  QString code = CodeNrStr(index);
  const int pNr = index < Stempel.size() ? Stempel[index].PNr : 0;
  if (pNr <= 0 || (IsTeamCC() && pNr >= FreiePNr))
    return code;
  const QString nr = pNr >= FreiePNr ? "#" : IsTeamCC() ? Letter(pNr) : QString::number(pNr);
  return nr % '(' % code % ')'; // a list has 150,000 of them: in one piece
}

QString TChipSatz::FehlCodeNrStr(int index) const
{
  if (index >= FehlendeStempel.size())
    return {};
  const int code = FehlendeStempel[index].CodeNr;
  return QString::number(HiddenCodeMode ? GetOriginalCode(code) : code);
}

// --- times

QString TChipSatz::ZeitStr(int zeit, bool absolut) const
{
  if (zeit == FehlenderPosten)
    return QStringLiteral("-----");
  const TWKZeit text(zeit, RptZeitFormat, Nullzeit, absolut);
  return ExcelFormat && !absolut ? text.RptExcelText() : text.RptText();
}

QString TChipSatz::StempelZeitStr(int codeZeit) const
{
  return ZeitStr(codeZeit, RptZeitAbsolut);
}

QString TChipSatz::CodeZeitStr(int index) const
{
  return index < Stempel.size() ? StempelZeitStr(Stempel[index].CodeZeit) : QString();
}

QString TChipSatz::FehlZeitStr(int index) const
{
  return index < FehlendeStempel.size() ? StempelZeitStr(FehlendeStempel[index].CodeZeit) : QString();
}

QString TChipSatz::CodeZeitStrXMLV3(int index) const
{
  return index < Stempel.size() ? WKZeitToSecText(Stempel[index].CodeZeit, RptZeitFormat) : QString();
}

QString TChipSatz::TeilZeitStr(int index) const
{
  return index < TeilZeiten.size() ? ZeitStr(TeilZeiten[index].CodeZeit, false) : QString();
}

// --- exports

QString TChipSatz::LoadExportCSV() const
{
  QStringList fields{StempelZeitStr(StartStempel.CodeZeit), StempelZeitStr(ZielStempel.CodeZeit)};
  for (int i = 0; i < Stempel.size(); ++i)
    fields += {CodeNrStr(i), CodeZeitStr(i)};
  for (int i = 0; i < FehlendeStempel.size(); ++i)
    fields += {FehlCodeNrStr(i), FehlZeitStr(i)};
  return CSVFields(fields);
}

QString TChipSatz::CSVFields(const QStringList &fields)
{
  const QString delimiter = GetCSVDelimiter();
  return fields.join(delimiter) + delimiter;
}

QString TChipSatz::LoadExportXML() const
{
  QString text;
  for (int i = 0; i < Stempel.size(); ++i)
    text += XMLStartTagAttr("SplitTime", "sequence", QString::number(i + 1)) + "\r\n" +
            XMLTag("ControlCode", CodeNrStr(i)) + "\r\n" + XMLTag("Time", CodeZeitStr(i)) + "\r\n" +
            XMLEndTag("SplitTime") + "\r\n";
  return text;
}

QString TChipSatz::LoadExportXMLV3() const
{
  constexpr int jeStempel = 90; // characters; a result list has a hundred thousand of them
  static const QString zeilenEnde = "\r\n", beginn = XMLStartTag("SplitTime") + zeilenEnde,
                       beginnFehlt = XMLStartTagAttr("SplitTime", "status", "Missing") + zeilenEnde,
                       ende = XMLEndTag("SplitTime") + zeilenEnde;
  QString text;
  text.reserve(Stempel.size() * jeStempel);
  for (int i = 0; i < Stempel.size(); ++i) {
    text += IsVerpasst(Stempel[i]) ? beginnFehlt : beginn;
    text += XMLTag("ControlCode", CodeNrStr(i)) + zeilenEnde;
    if (const QString zeit = CodeZeitStrXMLV3(i); !zeit.isEmpty())
      text += XMLTag("Time", zeit) + zeilenEnde;
    text += ende;
  }
  return text;
}
