/*
 * Builds one line of the window list: a wide link button with the caption and two narrow picture
 * buttons. SwitchToFav turns the line into a favourite, after which btnClose serves as the sign
 * that ShowOpenIndicator shows or hides.
 */
#include "foundation/controls/FensterMenuItem.h"

#include "foundation/controls/Pictures.h"

#include <QHBoxLayout>

namespace {
TVNButton *AddMark(QHBoxLayout *line, const char *name, const char *picture)
{
  auto *button = new TVNButton;
  button->setObjectName(name);
  button->setFlat(true);
  button->setFixedWidth(20);
  button->setIcon(GetPicture(picture));
  // Focus by Tab only: a click leaves the focus in the field in use.
  button->setFocusPolicy(Qt::TabFocus);
  // The button was made without a parent; the layout gives it the menu item as its parent, which
  // then owns it.
  line->addWidget(button);
  return button;
}
} // namespace

TVNFensterMenuItem::TVNFensterMenuItem(QWidget *list)
    : TVNMenuPanel(list)
{
  auto *line = new QHBoxLayout(this);
  line->setContentsMargins(0, 0, 2, 0);
  line->setSpacing(0);
  btnForm = new TVNButton(this);
  btnForm->setObjectName("btnForm");
  btnForm->SetLinkButton(true);
  btnForm->SetAlignment(Qt::AlignLeft);
  btnForm->SetWordWrap(true);
  btnForm->setCursor(Qt::PointingHandCursor);
  btnForm->setFocusPolicy(Qt::TabFocus);
  line->addWidget(btnForm, 1);
  btnFav = AddMark(line, "btnFav", "Favorit");
  btnClose = AddMark(line, "btnClose", "FensterZu");
}

void TVNFensterMenuItem::CaptionChanged()
{
  btnForm->setText(Caption());
}

void TVNFensterMenuItem::SwitchToFav()
{
  IsFavorit = true;
  btnFav->setIcon(GetPicture("KeinFavorit"));
  btnClose->setIcon(GetPicture("FensterOffen"));
  // A favourite counts as not open until ShowOpenIndicator(true) is called.
  btnClose->hide();
}

void TVNFensterMenuItem::ShowOpenIndicator(bool open)
{
  btnClose->setVisible(open);
}
