#include "chipreading/windows/OLChipInsCodeForm.h"

#include "eventdb/event/TolvaWKDaten.h"
#include "foundation/controls/VNCombobox.h"
#include "scoring/TeilnStempel.h"

#include <QLineEdit>

namespace {
constexpr int ListLength = 80;
}

void TOLChipInsCodeForm::BuildControls(TBuild &page)
{
  setWindowTitle("Posten werten");
  HelpContext = 5050;
  page.Add<TVNLabel>("lbl_Text", "Geben Sie die Code-Nr. des Postens an, der gewertet werden soll.");
  page.Add(VN(fld_CodeNr), "Posten");
  page.Add(VN(lbl_Spaetere), "Er zaehlt nur fuer Chips, die schon eingelesen sind. Wiederholen Sie das am Ende!");
  page.Add<TVNLabel>("lbl_Warnung", "Diese Aktion kann nur manuell rueckgaengig gemacht werden!");
  fld_CodeNr->setEditable(true);
  fld_CodeNr->setCompleter(nullptr); // 13 must not become 137
  Connect(fld_CodeNr->lineEdit(), &QLineEdit::returnPressed, this, [this] { btn_OKClick(); });
}

int TOLChipInsCodeForm::GetInsCodeNr(const QString &wem, bool isForMany)
{
  lbl_Spaetere->setVisible(isForMany);
  setWindowTitle(MLTranslate("Posten werten") + " - " + wem);
  WKDaten->ReadInsCodes();
  fld_CodeNr->clear();
  fld_CodeNr->addItems(WKDaten->InsCodeList.split(' ', Qt::SkipEmptyParts));
  fld_CodeNr->setCurrentText(WKDaten->LastInscode > 0 ? QString::number(WKDaten->LastInscode) : QString());
  fld_CodeNr->lineEdit()->selectAll();
  return ShowModal() == mrOk ? CodeNr() : -1;
}

int TOLChipInsCodeForm::CodeNr() const
{
  return fld_CodeNr->currentText().trimmed().toInt();
}

void TOLChipInsCodeForm::EingabePruefen()
{
  if (CodeNr() <= 0 || CodeNr() > MaxStempelCode)
    AddFeldFehler(fld_CodeNr, "Ungueltige Eingabe");
}

void TOLChipInsCodeForm::DoOK()
{
  QStringList codes = WKDaten->InsCodeList.split(' ', Qt::SkipEmptyParts);
  if (const QString code = QString::number(CodeNr()); !codes.contains(code))
    codes += code;
  while (codes.join(' ').size() > ListLength)
    codes.removeFirst();
  WKDaten->InsCodeList = codes.join(' ');
  WKDaten->LastInscode = CodeNr();
  WKDaten->WriteInsCodes();
}
