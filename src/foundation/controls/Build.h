#pragma once
// How a window is written. The header declares the controls as members; BuildControls creates them, one line each, with
// name, caption, hint and, where it does something, its handler:
//
//     void TClubDlg::BuildControls()
//     {
//       TBuild page(this);
//       TBuild club = page.Panel(VN(gb_Club), "Verein");
//       club.Add(VN(fld_Ort), "Name", "Name des Vereins");          // a row: caption, edit
//       club.Add(VN(fld_PLZ), "PLZ / Ort");
//       club.Beside(VN(fld_AdrOrt));                                 // in the same row
//       club.Add(VN(fld_Aktiv), "Verein ist aktiv", "", &TClubDlg::UpdateControls);
//       page.Add(VN(btn_Neu), "Neuer Verein", "Einen neuen Verein anlegen", &TClubDlg::btn_NeuClick);
//     }
//
// VN(member) stands for the member and its name, which becomes the object name: settings, translation and tests find
// the control by it. The class comes from the member. Captions and hints are native texts; the window translates them
// all at once. A control without an own text gets a label before it, named "lbl_..." like the control, hidden and
// disabled with it. Controls that need no member are named by a text: club.Add<TVNLabel>("lbl_Hinweis", "Bitte
// auswaehlen").
//
// Containers made by Panel stack their controls in rows; menu bars, status lines and Row() put them side by side.
// A menu bar with a sub-menu:
//
//     TBuild menu = page.Panel(VN(mnWorkMenue));
//     menu.Item(VN(miPost), "Speichern", "Eingabe pruefen und speichern", "key_Enter", &TClubForm::miPostClick);
//     TBuild layout = menu.SubMenu(VN(miLayout), VN(smLayout), "Layout", "Tabellen-Layout");
//     TBuild table = layout.Panel("gb_Layout", "Tabellen-Layout");
//     table.Item("miOptimize", "Optimieren", "Spaltenbreiten optimieren", "", &TClubForm::OptimizeGrid);
//     table.Add(VN(fld_GroupBy), "Gruppieren");

#include "foundation/controls/Groupbox.h"
#include "foundation/controls/Menus.h"
#include "foundation/text/MLTranslate.h"
#include "platform/windows/Abort.h"

#define VN(member) member, #member

// A handler: a function of the window, or anything that can be called without arguments.
class TClick
{
public:
  TClick() = default;
  template <class TForm> TClick(void (TForm::*handler)())
      : FBind([handler](QWidget *control) -> std::function<void()> {
          for (QWidget *widget = control; widget; widget = widget->parentWidget())
            if (auto *form = dynamic_cast<TForm *>(widget))
              return [form, handler] { (form->*handler)(); };
          qFatal("the handler of %s belongs to none of its windows", qPrintable(control->objectName()));
        })
  {
  }
  template <class THandler>
  requires std::invocable<THandler> TClick(THandler handler)
      : FBind([handler](QWidget *) { return std::function<void()>(handler); })
  {
  }
  explicit operator bool() const { return bool(FBind); }
  std::function<void()> BoundTo(QWidget *control) const { return FBind(control); }

private:
  std::function<std::function<void()>(QWidget *control)> FBind;
};

// Does the control show its caption itself? All others get a label.
template <class T>
concept HasCaption = !requires
{
  typename T::TNeedsLabel;
}
&&(std::derived_from<T, QAbstractButton> || std::derived_from<T, QLabel> || std::derived_from<T, TVNPanel>);

class TBuild
{
public:
  // Continues when the container has controls already.
  explicit TBuild(QWidget *container);

  // A new row with the control.
  template <class T>
  T *Add(T *&member, const char *name, const MLText &caption = {}, const MLText &hint = {}, TClick handler = {})
  {
    return member = Create<T>(name, caption, hint, handler, false);
  }
  template <class T> T *Add(const char *name, const MLText &caption = {}, const MLText &hint = {}, TClick handler = {})
  {
    return Create<T>(name, caption, hint, handler, false);
  }

  // In the row of the last control.
  template <class T>
  T *Beside(T *&member, const char *name, const MLText &caption = {}, const MLText &hint = {}, TClick handler = {})
  {
    return member = Create<T>(name, caption, hint, handler, true);
  }
  template <class T>
  T *Beside(const char *name, const MLText &caption = {}, const MLText &hint = {}, TClick handler = {})
  {
    return Create<T>(name, caption, hint, handler, true);
  }

  // A container, to be filled by what it returns; a group box when it has no member.
  template <class T> TBuild Panel(T *&member, const char *name, const MLText &caption = {}, const MLText &hint = {})
  {
    return TBuild(Add(member, name, caption, hint));
  }
  template <class T = TVNGroupbox> TBuild Panel(const char *name, const MLText &caption = {})
  {
    return TBuild(Add<T>(name, caption));
  }

  // Parts without a look of their own.
  TBuild Row();      // what it gets stands side by side
  TBuild Column();   // what it gets stands one below the other
  TBuild Indented(); // a column a little to the right: what belongs to the choice above it
  void Stretch();    // the free room is here
  TBuild &Tight();   // no gaps: the large parts of a window stand edge to edge

  // Menus
  template <class TItem> TItem *Item(TItem *&member, const char *name, const MLText &caption, const MLText &hint = {},
                                     const MLText &shortCut = {}, TClick handler = {})
  {
    auto *item = Add(member, name, caption, hint, handler);
    item->SetShortCutText(shortCut);
    return item;
  }
  TVNMenuItem *Item(const char *name, const MLText &caption, const MLText &hint = {}, const MLText &shortCut = {},
                    TClick handler = {})
  {
    TVNMenuItem *item;
    return Item(item, name, caption, hint, shortCut, handler);
  }
  void Separator();
  TBuild SubMenu(TVNMenuItem *&item, const char *itemName, TVNSubMenu *&subMenu, const char *subMenuName,
                 const MLText &caption, const MLText &hint = {}, TClick handler = {});

  QWidget *Container() const { return FContainer; }

private:
  template <class T>
  T *Create(const char *name, const MLText &caption, const MLText &hint, const TClick &handler, bool beside)
  {
    constexpr bool hasCaption = HasCaption<T>;
    auto *control = new T(FContainer); // owned by the container
    Place(control, name, caption, hint, hasCaption, beside);
    if (handler) {
      if constexpr (requires { &T::Changed; })
        Connect(control, &T::Changed, control, handler.BoundTo(control));
      else if constexpr (std::derived_from<T, QAbstractButton>)
        Connect(control, &T::clicked, control, handler.BoundTo(control));
    }
    return control;
  }
  void Place(QWidget *control, const char *name, const MLText &caption, const MLText &hint, bool hasCaption,
             bool beside);

  QWidget *FContainer;
};

// The label that Add made for the control; null when it has none.
TVNLabel *LabelOf(const QWidget *control);
