#include "reports/output/MissingPictures.h"
#include "foundation/controls/Build.h"
#include "foundation/report/LayoutFile.h"
#include "foundation/report/LayoutPictures.h"

void BuildMissingPictures(TBuild &page, const TLayoutFile &layout)
{
  QStringList missing;
  for (const TGrafikFeld &picture : layout.GrafikListe)
    if (IsPictureMissing(picture) && !missing.contains(picture.Dateiname))
      missing += picture.Dateiname;
  if (missing.isEmpty())
    return;
  auto *label = page.Add<TVNLabel>("lbl_MissingPictures");
  label->setTextFormat(Qt::PlainText);
  label->setWordWrap(true);
  label->setText(MissingPicturesText(missing));
  QPalette colors = label->palette();
  colors.setColor(QPalette::WindowText, Qt::red);
  label->setPalette(colors);
}
