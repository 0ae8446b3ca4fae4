#pragma once
// "Startliste erstellen": draws the starts of a stage as they are planned, shows who starts when in which box or in one
// class, and gives out start numbers. By course it is the same window with another value.
//
// The panel shows an entry, or by its negative number a class or course alone.

#include "foundation/controls/VNWKZeitEdit.h"
#include "startlists/Startfeld.h"
#include "startlists/windows/StartNrDlg.h"
#include "startlists/windows/StartboxForm.h"
#include "startlists/windows/StarterGrid.h"

class TZRStlErstellenKatForm : public TStartboxForm
{
  Q_OBJECT
public:
  using TStartboxForm::TStartboxForm;

protected:
  virtual const TPlanArt &Art() const { return PlanKategorien; }

  void BuildCommands(TBuild &menu) override;
  void BuildSettings(TBuild &panel) override;
  void BuildViews() override;
  void OpenDatabase() override;
  void ReadSettings() override;
  void WriteSettings() override;
  void DoAfterCreate() override;
  void DoAfterVisible() override;
  void DoCloseQuery(bool &canClose) override;
  void DoEtappeChange() override;
  void UpdateForm() override;
  void UpdateMenuExtra() override;
  void UpdateWKZeitSpalte() override;
  void WorkGridFocusedViewChanged() override;
  void EingabePruefen() override;

  void ShowBoxen() override;
  void LoadPanel(int nr) override;
  void StorePanel() override;
  int NrInListe() const override { return -Gruppe(); }
  void SelectNr(int nr) override;
  void ListeGewaehlt(bool zeileChanged) override;

private:
  bool IstBahn() const { return Art().IstBahn; }
  MLText JeArt(const MLText &kat, const MLText &bahn) const { return IstBahn() ? bahn : kat; }
  bool IstStarterAnsicht() const { return ActiveView() == Starter->View; }
  TStartAuftrag Auftrag(int nr) const { return {Art(), FormEtappe, nr}; }
  int Gruppe() const; // the class or course in use
  const TPlanGruppe *GruppeOf(int nr) const { return FFeld ? FFeld->Plan.Find(nr) : nullptr; }
  MLText StatusText(int status) const;

  // --- showing
  void BuildTeilnPanel();
  void BuildDragging();
  void FillBoxen();
  void FillListe();
  void FillStarter();
  QString NameOf(int idNr);
  QVariantList StarterZeile(int idNr);
  void StarterRowChanged();
  void FocusGruppe(int nr, bool mitMeldung);
  void ShowHinweise();

  // --- dragging
  QString StartDrag(int vonRow);
  void DropInBox(int row);
  void DropInKat(int row);
  void SetzeStarts(const QHash<int, int> &starts); // or says that somebody has finished, and aborts

  // --- commands
  TLosRegeln PruefeRegeln();
  void LoseAus(int nr);
  void FrageKatPlan(int nr); // aborts unless the draw may go on
  void VerschiebeKat();
  void Trenne(int nr);
  void NummeriereAlle();
  void NummeriereKat();
  void NummeriereClubs();
  void VergebeXStartNr();
  void LoescheXStartNr();
  void ShowErgebnis(const TStartErgebnis &ergebnis, int nr);
  void ShowVakant(const TStartErgebnis &ergebnis, int nr);
  void ShowTrennung(const TTrennung &trennung);
  void Fertig(int nr); // shows everything anew
  void ShowPruefBericht();

  std::optional<TStartfeld> FFeld;
  QHash<int, TStlStatus> FStatus; // by class or course
  TStarterGrid *Starter = nullptr;
  TTable TeilnDB, RefTeilnDB, TeamDB, ClubDB, KatDB;
  int FDragRow = -1, FDragBox = 0, FDragNr = 0;
  bool FIstExklusiv = true, FMitBericht = false; // he should look at the check before he closes
  TStartNrWahl FNrWahl, FXNrWahl;

  TVNMenuItem *miStlZeiten, *miStlVerschiebenKat, *miStlZeitenAlle, *miStlZeitenKat, *miStlStartNr, *miStlXStartNr,
      *miStlStartNrAlle, *miStlStartNrKat, *miStlStartNrClub, *miStlXStartNrDel, *miStlClubTrennen,
      *miStlClubTrennenAlle, *miStlClubTrennenKat, *miStlPruefen;
  TVNSubMenu *smStlZeiten, *smStlStartNr, *smStlClubTrennen;
  TVNGroupbox *gb_StBlock, *gb_ClubTrennen, *gb_StlVakant, *gb_Zeitblock;
  TVNCombobox *fld_StlSortItem, *fld_StlSortOrder, *fld_StlVakant;
  TVNCheckbox *fld_ClubTrennenAuto;
  TVNRadioButton *fld_ClubTrennenVorwaerts, *fld_ClubTrennenRueckwaerts;
  TVNIntegerEdit *fld_StlOrgZeitblockAnz;
  TVNWKZeitEdit *fld_StlOrgZeitblockLaenge, *fld_LastStartzeit, *fld_Start;
  TVNTextEdit *fld_StartNr, *fld_KatKurz, *fld_Name, *fld_Vakant, *fld_Club, *fld_StartBlock;
  TVNLabel *fld_StlStatus, *fld_TeilnStatus;
};

class TZRStlErstellenBahnForm : public TZRStlErstellenKatForm
{
  Q_OBJECT
public:
  using TZRStlErstellenKatForm::TZRStlErstellenKatForm;

protected:
  const TPlanArt &Art() const override { return PlanBahnen; }
};
