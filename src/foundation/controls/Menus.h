#pragma once
// The menu system: a bar of items; an item may open a sub-menu, a panel over the window's content that holds groups of
// further items, choices and edits. Build.h has the short way to write them.
//
// By keyboard: F10 or Tab reaches the bar, the arrows move, Down or Enter opens, Escape closes.

#include "foundation/controls/Buttons.h"
#include "foundation/controls/Panels.h"

#include <QPointer>

class TVNSubMenu;

// A bar whose content draws together and then scrolls when it is too long, by arrows at its ends. Lying by default.
class TVNToolBar : public TVNPanel
{
  Q_OBJECT
public:
  explicit TVNToolBar(QWidget *parent = nullptr);
  void SetVertical(bool vertical);
  void SetThickness(int thickness);
  QWidget *Content() override { return FContent; }
  void ScrollTo(QWidget *control); // brings it into view
  QSize sizeHint() const override;
  QSize minimumSizeHint() const override;

protected:
  void resizeEvent(QResizeEvent *event) override;
  void wheelEvent(QWheelEvent *event) override;
  bool eventFilter(QObject *watched, QEvent *event) override;

private:
  int Along(const QSize &size) const { return FVertical ? size.height() : size.width(); }
  int ContentLength() const;
  void Arrange();
  void ScrollBy(int distance);

  QWidget *FView, *FContent;
  QAbstractButton *FBack, *FForward;
  bool FVertical = false;
  int FThickness = 35, FOffset = 0;
};

class TVNMenuBar : public TVNToolBar
{
  Q_OBJECT
public:
  explicit TVNMenuBar(QWidget *parent = nullptr);
  QWidget *FocusBefore() const { return FFocusBefore; } // where the user worked before he came here

protected:
  void focusInEvent(QFocusEvent *event) override;
  void keyPressEvent(QKeyEvent *event) override;

private:
  bool FocusFirstItem(Qt::FocusReason reason);

  QPointer<QWidget> FFocusBefore;
  bool FHadFocus = false;
};

// An entry of a bar or sub-menu. Its hint shows the shortcut text by itself; the window handles the key.
class TVNMenuItem : public TVNButton
{
  Q_OBJECT
  Q_PROPERTY(QString ShortCutText READ ShortCutText WRITE SetShortCutText)
public:
  explicit TVNMenuItem(QWidget *parent = nullptr);
  TVNSubMenu *SubMenu() const { return FSubMenu; }
  void SetSubMenu(TVNSubMenu *subMenu);
  QString ShortCutText() const { return FShortCutText; }
  void SetShortCutText(const QString &text) { FShortCutText = text; }
  void ShowSubMenu();
  QSize minimumSizeHint() const override;

protected:
  void paintEvent(QPaintEvent *) override;
  void keyPressEvent(QKeyEvent *event) override;
  void focusInEvent(QFocusEvent *event) override;
  bool event(QEvent *event) override;
  bool focusNextPrevChild(bool next) override;

private:
  void BeforeClick();

  QPointer<TVNSubMenu> FSubMenu;
  QString FShortCutText;
  bool FHadFocus = false;
};

// Closes when the focus leaves it, by Escape, and by a click anywhere else; a list opened from it counts as inside. It
// stays open while an edit in it holds a wrong text.
class TVNSubMenu : public TVNPanel
{
  Q_OBJECT
public:
  explicit TVNSubMenu(QWidget *form);
  ~TVNSubMenu() override;
  QWidget *Content() override { return FScroll->widget(); }
  QWidget *FocusBefore() const { return FFocusBefore; }
  void PopupFromPos(const QPoint &pos); // as a context menu, at a point of its window
  void Close();                         // the focus goes back to where it was before

protected:
  bool eventFilter(QObject *watched, QEvent *event) override;
  void keyPressEvent(QKeyEvent *event) override;
  bool focusNextPrevChild(bool next) override;
  void hideEvent(QHideEvent *event) override;

private:
  friend class TVNMenuItem;
  void Open(const QPoint &pos);
  void Arrange();
  bool Holds(const QObject *object) const; // also in a list opened from it
  void CheckFocus(const QWidget *now);

  QPointer<TVNMenuItem> FMenuItem;
  QPointer<QWidget> FFocusBefore;
  QScrollArea *FScroll;
  QPoint FPos;
};

class TVNMenuSeparator : public QWidget
{
  Q_OBJECT
public:
  explicit TVNMenuSeparator(QWidget *parent = nullptr);
  QSize sizeHint() const override { return {6, 6}; }

protected:
  void paintEvent(QPaintEvent *) override;
};

// Closes every open sub-menu of the program, or of one window.
void HideSubMenus(const QWidget *form = nullptr);
