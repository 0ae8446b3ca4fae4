#include "chipreading/windows/LetzterChipPanel.h"

#include "foundation/controls/Build.h"
#include "foundation/controls/Style.h"

#include <QGridLayout>

namespace {

using VNColor::Rgb;
struct TFarben {
  QColor Feld, Band, Schrift;
};
constexpr int CardPoints = 22, UrteilPoints = 24, LeastPoints = 12;
constexpr TFarben Farben[] = {
    {Rgb(0xDDFFDD), Rgb(0x14883A), Rgb(0xFFFFFF)}, // in the order of TChipAnzeige::TFarbe
    {Rgb(0xFFDDDD), Rgb(0xD01818), Rgb(0xFFFFFF)},
    {Rgb(0xFFEECC), Rgb(0xFFA928), Rgb(0x000000)},
};

} // namespace

void SetLabelColors(QLabel *label, const QColor &fill, const QColor &text)
{
  QPalette colors = label->palette();
  colors.setColor(QPalette::Window, fill);
  colors.setColor(QPalette::WindowText, text);
  label->setPalette(colors);
  label->setAutoFillBackground(true);
}

void SetLargeFont(QLabel *label, int points)
{
  QFont font = GetAppFont(true);
  font.setPointSize(points);
  label->setFont(font);
  label->setAlignment(Qt::AlignCenter);
  label->setMargin(4);
}

TLetzterChipPanel::TLetzterChipPanel(QWidget *parent)
    : TVNPanel(parent)
{
  auto *grid = new QGridLayout(this);
  grid->setContentsMargins({});
  grid->setSpacing(4);
  const auto add = [this](TVNLabel *&label, const char *name, const MLText &hint, int points) {
    label = new TVNLabel(this);
    label->setObjectName(name);
    label->setToolTip(hint);
    label->setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Fixed); // no text moves the others
    SetLargeFont(label, points);
    label->setFixedHeight(label->sizeHint().height()); // also with a smaller text
    SetLabelColors(label, VNColor::Normal);
    return label;
  };
  grid->addWidget(add(VN(fld_LesChipNr), MLText("Chipnummer"), CardPoints), 0, 0);
  grid->addWidget(add(VN(fld_LesName), MLText("Name"), CardPoints), 0, 1);
  grid->addWidget(add(VN(fld_LesStartnr), MLText("Startnummer"), CardPoints), 0, 2);
  grid->addWidget(add(VN(fld_LesKat), MLText("Kategorie"), CardPoints), 0, 3);
  for (int column = 0; const int share : {3, 7, 2, 3})
    grid->setColumnStretch(column++, share);

  auto *band = new QHBoxLayout;
  grid->addLayout(band, 1, 0, 1, 4);
  band->addWidget(add(VN(fld_LesUrteil), {}, UrteilPoints), 2);
  band->addWidget(add(VN(fld_LesLeihchip), {}, 36), 1);
  fld_LesUrteil->setWordWrap(true);
  fld_LesUrteil->setFixedHeight(fld_LesUrteil->fontMetrics().lineSpacing() * 2 + 16);
  fld_LesLeihchip->setFixedHeight(fld_LesUrteil->minimumHeight());
  fld_LesLeihchip->setText("Leihchip");
  SetLabelColors(fld_LesLeihchip, Rgb(0xFFE100));
  fld_LesLeihchip->hide();
  setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Fixed);
}

void TLetzterChipPanel::ShowKarte(const QColor &farbe, const TChipAnzeige *anzeige)
{
  const std::pair<TVNLabel *, QString> felder[] = {
      {fld_LesChipNr, anzeige ? QString::number(anzeige->ChipNr) : QString()},
      {fld_LesName, anzeige ? anzeige->Name : QString()},
      {fld_LesStartnr, anzeige ? anzeige->StartNr : QString()},
      {fld_LesKat, anzeige ? anzeige->Kat : QString()}};
  for (const auto &[label, text] : felder) {
    label->setText(text);
    SetLabelColors(label, farbe);
  }
  fld_LesLeihchip->setVisible(anzeige && anzeige->IsLeihchip);
}

void TLetzterChipPanel::FitTexts()
{
  layout()->activate(); // "Leihchip" has come or gone
  for (TVNLabel *label : {fld_LesChipNr, fld_LesName, fld_LesStartnr, fld_LesKat, fld_LesUrteil})
    for (int points = label == fld_LesUrteil ? UrteilPoints : CardPoints; points >= LeastPoints; points--) {
      SetLargeFont(label, points);
      const QRect platz = label->rect().marginsRemoved(QMargins() + label->margin());
      const int umbruch = label->wordWrap() ? Qt::TextWordWrap : 0;
      if (platz.contains(label->fontMetrics().boundingRect(platz, umbruch, label->text())))
        break;
    }
}

void TLetzterChipPanel::resizeEvent(QResizeEvent *event)
{
  TVNPanel::resizeEvent(event);
  FitTexts();
}

void TLetzterChipPanel::ZeigeStoerung(const MLText &text)
{
  FIsStoerung = true;
  ShowKarte(VNColor::Normal, nullptr);
  fld_LesUrteil->setText(MLTranslate(text));
  SetLabelColors(fld_LesUrteil, Farben[TChipAnzeige::Rot].Band, Farben[TChipAnzeige::Rot].Schrift);
  FitTexts();
}

void TLetzterChipPanel::EndeStoerung()
{
  if (!std::exchange(FIsStoerung, false))
    return;
  fld_LesUrteil->clear();
  SetLabelColors(fld_LesUrteil, VNColor::Normal);
}

void TLetzterChipPanel::Zeige(const TChipAnzeige &anzeige)
{
  Anzeige = anzeige;
  FIsStoerung = false;
  const TFarben &farben = Farben[anzeige.Farbe];
  ShowKarte(farben.Feld, &anzeige);
  QStringList urteil;
  if (anzeige.Farbe == TChipAnzeige::Gruen) {
    bool isPunkte = false;
    anzeige.Ergebnis.toInt(&isPunkte); // else his status
    urteil += isPunkte ? MLTranslate("OK, %1 Punkte").arg(anzeige.Ergebnis) : anzeige.Ergebnis;
  }
  urteil += anzeige.Bemerkung;
  urteil.removeAll(QString());
  fld_LesUrteil->setText(urteil.join('\n'));
  SetLabelColors(fld_LesUrteil, farben.Band, farben.Schrift);
  FitTexts();
}
