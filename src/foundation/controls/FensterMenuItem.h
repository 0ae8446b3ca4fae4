#pragma once

#include "foundation/controls/Menus.h"

// One entry of the main window's list of windows: the window's button, the star that makes it a favourite, and the
// cross that closes it. An entry of the favourites shows whether its window is open.
class TVNFensterMenuItem : public TVNMenuPanel
{
  Q_OBJECT
public:
  explicit TVNFensterMenuItem(QWidget *list);

  QPointer<TVNMenuItem> OrgMenuItem; // whose command opened the window
  QPointer<QWidget> OrgForm;         // none for a favourite that is not open
  bool IsFavorit = false;
  TVNButton *btnForm, *btnFav, *btnClose;

  void SwitchToFav();
  void ShowOpenIndicator(bool open);

protected:
  void CaptionChanged() override;
};
