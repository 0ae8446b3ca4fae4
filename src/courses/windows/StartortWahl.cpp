#include "courses/windows/StartortWahl.h"

#include "courses/Startorte.h"
#include "eventdb/tables/Felder.h"

static bool IsTicked(const TVNCheckCombobox &liste, const QString &text)
{
  const int item = liste.findData(text);
  return liste.IsChecked(0) || (item > 0 && liste.IsChecked(item));
}

void TStartortWahl::Build(TBuild &panel)
{
  panel.Add(VN(fld_Startplatz), "Startplaetze");
  panel.Add(VN(fld_Startbox), "Startboxen");
  for (TVNCheckCombobox *liste : {fld_Startplatz, fld_Startbox})
    Connect(liste, &TVNCombobox::CloseUp, liste, &TVNCheckCombobox::CheckAlleIfNone);
}

void TStartortWahl::Fill(int etappe)
{
  FEtappe = etappe;
  fld_Startplatz->ClearCheckItems();
  for (const QString &platz : Startplaetze(etappe))
    fld_Startplatz->AddCheckItem(platz, false);
  fld_Startbox->ClearCheckItems();
  const QMap<int, QStringList> boxen = Startboxen(etappe);
  for (auto box = boxen.cbegin(); box != boxen.cend(); ++box)
    fld_Startbox->AddCheckItemDetail(QString::number(box.key()), box->join(' '), false);
}

bool TStartortWahl::IsGewaehlt(const TTable &kat, TTable &bahnen) const
{
  return IsTicked(*fld_Startplatz, kat.Str(Feld::StartPlatz[FEtappe])) &&
         IsTicked(*fld_Startbox, QString::number(GetStartbox(kat, bahnen, FEtappe)));
}
