/*
 * Declares the form that compares two layout folders and copies between them. The list is filled
 * from the disk once the form is visible and again after each change of folder or kind, so nothing
 * in it outlives a refill, ticks included.
 */
#pragma once

#include "shell/forms/BaseWorkForm.h"

struct TLayoutFileInfo;

// Compares the layout files of two folders and copies the ticked ones.
class TOLExtrasReportsForm : public TBaseWorkForm
{
  Q_OBJECT
public:
  using TBaseWorkForm::TBaseWorkForm;

  TVNTextEdit *fld_QuellVerz, *fld_ZielVerz;
  TVNRadioButton *rb_Reports, *rb_Labels;
  TVNButton *btn_SwitchVerz, *btn_Start, *btn_SelectAll, *btn_SelectNone;
  TGridView *tvLayouts;

protected:
  void BuildViews() override;
  void ReadSettings() override;
  void WriteSettings() override;
  void DoAfterShow() override { SyncZielBand(); }
  void DoAfterVisible() override { FillLayoutListe(); }

private:
  struct TSeite { // do all files of a folder fit this program?
    bool VersionOK = true, AppIdOK = true;
    void Add(const TLayoutFileInfo &file);
    bool IsOK() const { return VersionOK && AppIdOK; }
  };

  void BuildFolders();
  void BuildGrid();
  void ConnectVerzFeld(TVNTextEdit *field);
  // Source and target band by their position in the grid; band 0 holds the tick.
  void SyncZielBand() { tvLayouts->CopyBandLayout(1, 2); }
  void FillLayoutListe();
  void MarkFolders(const TSeite &quelle, const TSeite &ziel);
  void UpdateLayoutCounts();
  void SelectAll(bool on);
  void btn_SwitchVerzClick();
  void btn_StartClick();

  // Set while the two folder fields trade their texts, so that their change signals do not fill
  // the list halfway.
  bool Swapping = false;
  // Files of the chosen kind in the target folder, including those without a counterpart in the
  // source.
  int AnzZielGesamt = 0;
};
