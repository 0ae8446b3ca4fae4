#include "foundation/report/VNLabelPrintBase.h"
#include "foundation/messages/MessageDlg.h"
#include "platform/canvas/PageCanvas.h"
#include "platform/windows/Abort.h"
#include "platform/windows/Feedback.h"
#include "platform/windows/FormMessages.h"

#include <QFile>
#include <QRegion>
#include <cmath>

TVNLabelPrintBase::TVNLabelPrintBase(const MLText &title, TVNLabelLayout &labelLayout)
    : Title(MLTranslate(title)),
      OrgLabelLAyout(labelLayout),
      PrintLabelLayout(labelLayout.ReportForm)
{
  PrintLabelLayout.SetReportId(labelLayout.ReportId);
  PrintLabelLayout.IsSpecialFormat = labelLayout.IsSpecialFormat;
  if (!PrintLabelLayout.ReadFromFile({}, labelLayout.aktLAyoutId))
    PrintLabelLayout.CopyFrom(labelLayout); // another window has deleted it, and the next runner wants his slip
}

// A job that did not come to its end leaves no read-out pictures behind.
TVNLabelPrintBase::~TVNLabelPrintBase()
{
  for (const TEntry &entry : FDruckListe)
    if (entry.Kind == Emit)
      QFile::remove(entry.Text);
}

// --- filling

void TVNLabelPrintBase::WriteNewHeader(int idNr)
{
  FDruckListe.append({NewHeader, idNr, {}});
}

void TVNLabelPrintBase::WriteNewLabel()
{
  FDruckListe.append({NewLabel, -1, {}});
}

void TVNLabelPrintBase::WriteEmit(const QString &fileName)
{
  FDruckListe.append({Emit, -1, fileName});
}

// The index counts the fields of that number, from 1; 0 means the first.
int TVNLabelPrintBase::FindFeld(int feldId, int index) const
{
  const TLabelFeldListe &fields = PrintLabelLayout.FeldListe;
  for (int i = 0; i < fields.size(); ++i)
    if (fields[i].FeldId == feldId && --index <= 0)
      return i;
  return -1;
}

void TVNLabelPrintBase::WriteFeld(const QString &text, int feldId, int index)
{
  const TLabelFeldListe &fields = PrintLabelLayout.FeldListe;
  const int only = index > 0 ? FindFeld(feldId, index) : -1;
  for (int i = 0; i < fields.size(); ++i)
    if (index > 0 ? i == only : fields[i].FeldId == feldId)
      FDruckListe.append({Feld, i, text});
}

void TVNLabelPrintBase::WriteFeldtextAll(const QString &text)
{
  const TLabelFeldListe &fields = PrintLabelLayout.FeldListe;
  for (int i = 0; i < fields.size(); ++i)
    if (!fields[i].IsFixed())
      FDruckListe.append({Feld, i, text});
}

void TVNLabelPrintBase::DeleteFields(int feldId)
{
  for (int i = FDruckListe.size() - 1; i >= 0 && FDruckListe[i].Kind != NewLabel; --i)
    if (FDruckListe[i].Kind == Feld && PrintLabelLayout.FeldListe[FDruckListe[i].Number].FeldId == feldId)
      FDruckListe.removeAt(i);
}

int TVNLabelPrintBase::GetSerienFeldCount(int feldId, QSize emitPicture) const
{
  QRegion covered;
  for (const TGrafikFeld &picture : PrintLabelLayout.GrafikListe)
    if (picture.IsEmitLabel && !emitPicture.isEmpty()) {
      const int height = picture.Breite * emitPicture.height() / emitPicture.width() + 2; // with a gap
      covered += QRect(picture.XPos, picture.YPos - height, picture.Breite, height + 1);
    }
  int count = 0;
  for (const TLabelFeld &feld : PrintLabelLayout.FeldListe) {
    if (feld.FeldId == feldId && covered.intersects(QRect(feld.XPos, feld.YPos, feld.Breite, 1)))
      break;
    count += feld.FeldId == feldId;
  }
  return count;
}

// --- before the first label

void TVNLabelPrintBase::InitPrintout()
{
  FWeight = GetTextMetricsInfo(PrintLabelLayout.DefaultFont, TPrinterInfo::Dpi).PenWidth;
  const int misfits = ScaleFields();
  if (misfits == 0)
    return;
  if (KeepQuiet)
    PostFormMessage(OrgLabelLAyout.ReportForm, TFormMsg::LabelFieldsMisfit, misfits);
  else
    MeldungDlg(OrgLabelLAyout.ReportForm, "Warnung",
               "Einige Felder passen nicht auf das verwendete Etikett.\\\\nUeberpruefen Sie bitte ggf. die "
               "Druckereinstellung und das Layout.");
}

int TVNLabelPrintBase::ScaleFields()
{
  TVNLabelLayout &layout = PrintLabelLayout;
  const auto across = [&](int mm) { return int(std::lrint(mm * layout.HorzFaktor)); };
  const auto down = [&](int mm) { return int(std::lrint(mm * layout.VertFaktor)); };
  const int rounding = across(1) / 2; // a label of 70 mm may have a few dots less
  int misfits = 0;
  for (TLabelFeld &feld : layout.FeldListe) {
    const bool isWhole = feld.Breite == LabelBreiteGanz;
    feld.XPos = across(feld.XPos);
    feld.YPos = down(feld.YPos);
    feld.Breite = across(feld.Breite);
    if (feld.XPos >= layout.LabelBreite || feld.YPos >= layout.LabelHoehe) {
      feld.Breite = -1;
      ++misfits;
    } else if (const int beyond = feld.XPos + feld.Breite - layout.LabelBreite; beyond > 0) {
      feld.Breite -= beyond;
      misfits += !isWhole && beyond > rounding;
    }
  }
  for (TGrafikFeld &picture : layout.GrafikListe) {
    picture.XPos = across(picture.XPos);
    picture.YPos = down(picture.YPos);
    picture.Breite = across(picture.Breite);
    if (picture.XPos >= layout.LabelBreite || picture.YPos >= layout.LabelHoehe) {
      picture.XPos = picture.YPos = -1;
      ++misfits;
    }
  }
  return misfits;
}

// --- printing

bool TVNLabelPrintBase::Print()
{
  const TWaitCursor wait;
  return RunGuarded([this] { DoPrint(); });
}

bool TVNLabelPrintBase::BeginsPage() const
{
  return false;
}

void TVNLabelPrintBase::PrintDruckListe()
{
  for (const TEntry &entry : FDruckListe) {
    switch (entry.Kind) {
    case NewHeader:
      IsNewHeader = true;
      HeaderIdNr = entry.Number;
      continue;
    case NewLabel:
      NextLabel();
      break;
    case Emit:
      for (const TGrafikFeld &picture : PrintLabelLayout.GrafikListe)
        if (picture.IsEmitLabel)
          PrintPicture(picture, entry.Text);
      QFile::remove(entry.Text);
      break;
    case Feld:
      PrintText(PrintLabelLayout.FeldListe[entry.Number], entry.Text);
      break;
    }
    IsNewHeader = false;
  }
}

void TVNLabelPrintBase::NextLabel()
{
  const TVNLabelLayout &layout = PrintLabelLayout;
  if (++FSpalte > layout.AnzSpalten) {
    FSpalte = 1;
    ++FReihe;
  }
  if (FReihe == 0 || FReihe > layout.AnzReihen || BeginsPage()) {
    NewPage();
    FSpalte = FReihe = 1;
  }
  FPosX = (FSpalte - 1) * layout.LabelBreite + layout.LRand;
  FPosY = (FReihe - 1) * layout.LabelHoehe + layout.ORand;
  if (testModus)
    Canvas().DrawFrame(QRectF(FPosX, FPosY, layout.LabelBreite, layout.LabelHoehe), 1);
  for (const TGrafikFeld &picture : layout.GrafikListe)
    if (!picture.IsEmitLabel)
      PrintPicture(picture, picture.Dateiname);
  for (const TLabelFeld &feld : layout.FeldListe)
    if (feld.FeldId == fidText)
      PrintText(feld, feld.GetFixedText());
    else if (feld.FeldId == fidLinie && feld.Breite > 0) {
      const double x = FPosX + feld.XPos, y = FPosY + feld.YPos - FWeight / 2;
      Canvas().DrawLine({x, y}, {x + feld.Breite, y}, FWeight);
    }
}

void TVNLabelPrintBase::PrintText(const TLabelFeld &feld, const QString &text)
{
  if (feld.Breite <= 0 || FReihe == 0)
    return;
  TFont font = feld.Font.value_or(PrintLabelLayout.DefaultFont);
  QString rest = text.contains('\n') ? text.simplified() : text;
  font.Style |= ExtractStyleCodes(rest);
  // A long name is rather small than cut.
  for (const int least = font.Size / 2; font.Size > least && GetTextWidth(font, rest, TPrinterInfo::Dpi) > feld.Breite;)
    --font.Size;
  const double x = FPosX + feld.XPos, baseline = FPosY + feld.YPos;
  Canvas().SetFont(font);
  Canvas().DrawText(x, x + feld.Breite, baseline, rest, feld.Format);
  if (!testModus)
    return;
  const TTextMetrics metrics = GetTextMetricsInfo(font, TPrinterInfo::Dpi);
  Canvas().DrawFrame(QRectF(x, baseline + metrics.Descent - metrics.Height, feld.Breite, metrics.Height), 1);
}

void TVNLabelPrintBase::PrintPicture(const TGrafikFeld &picture, const QString &fileName)
{
  if (picture.XPos >= 0 && FReihe > 0)
    Canvas().DrawPicture(fileName, FPosX + picture.XPos, FPosY + picture.YPos, picture.Breite);
}
