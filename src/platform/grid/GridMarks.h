#pragma once
// Texts below cells of the focused record that say what is wrong with them.

#include "platform/grid/GridView.h"

#include <QLabel>

class TGridMarks
{
public:
  explicit TGridMarks(TGridView &view);
  ~TGridMarks();
  // A mark of the input goes away with the next key, one of the window when the window says so.
  void Add(TGridColumn *column, const QString &text, bool ofInput);
  void Clear(bool ofInputOnly);
  void Place(); // the view scrolled

private:
  struct TMark {
    TGridColumn *Column;
    std::unique_ptr<QLabel> Label;
    bool OfInput;
  };
  TGridView &FView;
  std::vector<TMark> FMarks;
};
