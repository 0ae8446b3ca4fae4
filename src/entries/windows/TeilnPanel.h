#pragma once
// The address of the focused runner and, in an event, his team.

#include "entries/windows/DetailPanel.h"
#include "foundation/controls/VNNumberEdits.h"

class TTeilnPanel : public TDetailPanel
{
  Q_OBJECT
public:
  explicit TTeilnPanel(QWidget *parent);
  void HideTeam();
  // As if it had been typed, in place of one taken before; also while the panel is hidden.
  void TakeAdresse(const TTable *adress);
  void BeginNeuesTeam();
  QString NeuesTeam() const; // its name; empty unless one is being entered
  void ReloadTeam();         // the entry got another one
  QList<TFeldFehler> Pruefen() const override;
  void Write() override;

  std::function<int()> NameLayout;
  TVNButton *btn_TeamNeu, *btn_AdresseClose;

private:
  void Fill() override;
  void ReloadAdresse();
  void WriteTeam() const;

  TVNGroupbox *gb_Adresse, *gb_Team;
  TVNIntegerEdit *fld_TeamIdNr;
  TVNTextEdit *fld_TeamName;
  TFeldGruppe FAdresse, FTeam;
  bool FMitTeam = true, FTeamNeu = false;
};
