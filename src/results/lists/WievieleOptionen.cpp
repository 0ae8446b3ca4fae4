#include "results/lists/WievieleOptionen.h"

#include "foundation/controls/Build.h"
#include "reports/list/ReportOptionen.h"

static constexpr int DefaultAnzahl = 3;

void TWievieleOptionen::Build(TBuild &panel, TReportOptionen &optionen, const QString &section, const MLText &caption,
                              const MLText &proGruppe)
{
  const auto enable = [this] {
    fld_keineNAng->setEnabled(fld_AnzTypAlle->isChecked());
    if (fld_AnzTypZahl)
      fld_ErgAnz->setEnabled(fld_AnzTypZahl->isChecked());
  };
  TBuild group = panel.Panel("gb_DrErgAnzKat", caption);
  QList<QAbstractButton *> typen{group.Add(VN(fld_AnzTypAlle), "Alle", "", enable)};
  group.Indented().Add(VN(fld_keineNAng), "keine N Ang");
  typen += group.Add(VN(fld_AnzTypkeinOW), "Nur gewertete", "", enable);
  if (!proGruppe.isEmpty()) {
    typen += group.Add(VN(fld_AnzTypZahl), "Nur die ersten", "", enable);
    TBuild anzahl = group.Indented().Row();
    anzahl.Add(VN(fld_ErgAnz))->setFixedWidth(50);
    anzahl.Add<TVNLabel>("lbl_AnzTypZahl", proGruppe)->SetControl(fld_ErgAnz);
    optionen.Add(fld_ErgAnz, section, "Number", DefaultAnzahl);
  }
  optionen.AddInverted(fld_keineNAng, section, "ShowDns", true);
  optionen.AddChoice(typen, section, "Type");
}

TRangOptionen TWievieleOptionen::Wahl() const
{
  TRangOptionen wahl{.MitNichtAngetretenen = true};
  if (!fld_AnzTypAlle)
    return wahl;
  wahl.MitUnplatzierten = fld_AnzTypAlle->isChecked();
  wahl.MitNichtAngetretenen = !(wahl.MitUnplatzierten && fld_keineNAng->isChecked());
  if (fld_AnzTypZahl && fld_AnzTypZahl->isChecked()) {
    if (fld_ErgAnz->IsNull()) // else only headers are left
      fld_ErgAnz->SetValue(DefaultAnzahl);
    wahl.Wieviele = fld_ErgAnz->Value().toInt();
  }
  return wahl;
}

void TWievieleOptionen::NimmAlle() const
{
  if (fld_AnzTypZahl && fld_AnzTypZahl->isChecked())
    fld_AnzTypAlle->setChecked(true);
}
