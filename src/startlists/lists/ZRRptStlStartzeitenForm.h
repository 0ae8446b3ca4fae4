#pragma once
// The list from which the starter calls the runners: minute by minute, whoever starts at his place and his boxes.

#include "courses/windows/StartortWahl.h"
#include "foundation/controls/VNWKZeitEdit.h"
#include "startlists/lists/ZRRptStlBaseForm.h"

#include <span>

class TZRRptStlStartzeitenForm : public TZRRptStlBaseForm
{
  Q_OBJECT
public:
  using TZRRptStlBaseForm::TZRRptStlBaseForm;

protected:
  void InitReport() override;
  void DoAfterCreate() override { Startorte.Fill(FormEtappe); }
  void DoEtappeChange() override;
  void UpdateWKZeitSpalte() override;
  void EnableForm(bool enabled) override;
  void DoBeforeLoad() override;
  void LoadReport() override;
  TZeile TeilnZeile(int lfdNr) override;

private:
  struct TStart {
    int Zeit, Box, StartNr, IdNr;
    auto operator<=>(const TStart &) const = default;
  };
  QList<TStart> LoadStarts();
  int WaehleZeitraum(QList<TStart> &starts) const; // answers where the list begins
  void LoadMinute(int minute, std::span<const TStart> starts, bool jederMitZeit);

  TStartortWahl Startorte;
  TVNWKZeitEdit *fld_StartZVon, *fld_StartZbis;
  QString FZeitText; // of the next line
};
