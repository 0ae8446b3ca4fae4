#pragma once
// The club of the focused entry with its three addresses, or a new club for it. For a record of the club view only the
// addresses.

#include "entries/windows/DetailPanel.h"
#include "eventdb/tables/Felder.h"
#include "foundation/controls/VNNumberEdits.h"

class TClubPanel : public TDetailPanel
{
  Q_OBJECT
public:
  explicit TClubPanel(QWidget *parent);
  void BeginNeu(const QString &ort = {});
  QString NeuerClub() const; // as the grid shows a club; empty unless one is being entered
  QList<TFeldFehler> Pruefen() const override;
  void Write() override;

  TVNButton *btn_ClubNeu, *btn_ClubClose;

private:
  static constexpr int Adressen = 3;
  void Fill() override;
  void ShowClub(const TTable &club, bool found);
  bool IsClubSatz() const; // not that of a runner
  bool IsNeu() const { return FNeu && IsGeaendert(); }
  void WriteAdressen(TTable &club) const;

  TVNGroupbox *gb_ClubClub;
  TArray1<TVNGroupbox *, Adressen> gb_ClubAdress;
  TVNIntegerEdit *fld_ClubClubNr;
  TVNTextEdit *fld_ClubAbk, *fld_ClubOrt;
  TFeldGruppe FClub;
  TArray1<TFeldGruppe, Adressen> FAdresse;
  bool FNeu = false;
};
