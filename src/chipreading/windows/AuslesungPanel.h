#pragma once
// The punches of one entry, and where they count its points. A punch without its tick is taken away; ticked again, it
// is the punch of the card. The controls that he missed stand below, without a tick: a tick or a time makes a punch of
// them. Nothing is stored here.

#include "foundation/controls/Build.h"
#include "foundation/controls/SlidePanel.h"
#include "platform/grid/Grid.h"
#include "scoring/TeilnStempel.h"

#include <optional>

class TChipSatz;
struct TStartZiel;
class TVNLabel;

inline constexpr QRgb Grau = 0x707070, Rot = 0xC00000; // what does not count, and what is wrong

class TAuslesungPanel : public TVNSlidePanel
{
  Q_OBJECT
public:
  explicit TAuslesungPanel(QWidget *parent);

  // With the punches of MitEntfernten.
  void Show(const QString &name, const QString &ergebnis, const TChipSatz &satz, TStartZiel lauf,
            const TTeilnStempelList &stempel, bool isRead);
  void ShowNobody();
  void AddStempel(int codeNr);                        // and asks for its time
  void DeleteStempel();                               // the focused one
  std::optional<TTeilnStempelList> Geaendert() const; // all punches, when they differ from those that were shown

  TGridView *tvStempel;

signals:
  void Editing(); // the user changes something

private:
  using TRows = QList<QVariantList>;
  void ShowRows(const TRows &rows);
  void ShowWerte(const QStringList &werte);
  void ValueChanged(TGridColumn *column);
  static void DrawCell(TGridCellLook &cell);

  TVNLabel *stf_Name, *stf_Auslesung;
  QList<TVNLabel *> FWerte;
  TTeilnStempelList FStempel; // as shown at first; they are the first rows
  TRows FRows;
  int FIdNr = -1;
  bool FIsTouched = false;
};
