#pragma once
// One half of a list window's layout bar: the user chooses, edits, adds, deletes and resets the layouts of its report
// or of its labels.
//
// The editors are dialogs (TBaseDlgForm) found by their class names, "TVNReportEditorForm" and "TVNLabelEditorForm".
// Their owner is the list window, their FormArgument holds its TVNReportWriter * or TVNLabelLayout *. They save what
// they change into the layout file, which is read again afterwards.

#include "foundation/controls/Build.h"
#include "foundation/controls/VNCombobox.h"

struct TLayoutArt;
class TLayoutFile;
class TVNLabelLayout;
class TVNReportWriter;

class TLayoutLeiste : public QObject
{
public:
  explicit TLayoutLeiste(TVNReportWriter &writer);
  explicit TLayoutLeiste(TVNLabelLayout &labelLayout);

  void Build(TBuild &bar);
  void Hide();
  // Reads the user's file; a missing or unreadable one becomes the shipped one. Aborts when there is none.
  void Read();
  void ReadFile();           // the same without a bar
  void InstallNewDefaults(); // those that came with an update of the program

  std::function<void()> OnChanged = [] {}; // the user has another layout now
  std::function<void()> OnBeforeStore;     // a list takes out the columns that it made itself; OnChanged follows

private:
  void FillNamen();
  void ReadLayout(int layoutId);
  void Edit();
  void Add();
  void Delete();
  void Reset();

  TLayoutFile &FLayout;
  const QVariant FEditorArgument;
  const TLayoutArt &FArt;
  TVNCombobox *FNamen = nullptr;
  TVNMenuItem *FEdit = nullptr;
  QList<QWidget *> FControls;
};
