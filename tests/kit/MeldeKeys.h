#pragma once
// A user who works the entries window, or the editor of an archive, by keys alone. It needs no test, so that another
// process can be one too.

#include "entries/windows/TolvaMldForms.h"
#include "kit/GridKit.h"
#include "kit/WindowKit.h"
#include "platform/grid/GridCellEdit.h"

class TMeldeKeys
{
public:
  using TEingaben = QList<std::pair<QString, QString>>;

  void Open(const QString &className = "TTolvaMldTeilnehmerForm")
  {
    Form = qobject_cast<TBaseWorkForm *>(OpenWindow(className, {}, {1366, 700}));
  }
  TGridView *View() const { return Form->WorkGrid->ActiveView(); }
  template <class T = QAbstractButton> T *Ctl(const QString &name) const { return Control<T>(*Form, name); }
  QString Cell(const QString &column) const { return View()->Text(View()->FocusedRow(), column); }

  static void Key(int key, Qt::KeyboardModifiers modifiers = {})
  {
    PressKey(key, modifiers);
    QCoreApplication::processEvents();
  }
  static void Enter() { Key(Qt::Key_Return); }
  static void Escape() { Key(Qt::Key_Escape); }
  // Presses the key until the condition holds.
  static void KeyUntil(int key, const std::function<bool()> &there)
  {
    for (int presses = 0; !there(); ++presses) {
      if (presses == 60)
        throw std::runtime_error(qPrintable(QKeySequence(key).toString() + " does not lead there; the focus is at " +
                                            QApplication::focusWidget()->objectName()));
      Key(key);
    }
  }
  static void KeyTo(int key, const QString &control)
  {
    KeyUntil(key, [&] { return QApplication::focusWidget()->objectName() == control; });
  }
  // An item of the window's menu bar.
  void Menu(const QString &item) const
  {
    KeyUntil(Qt::Key_F10, [this] { return Form->mnWorkMenue->isAncestorOf(QApplication::focusWidget()); });
    KeyTo(Qt::Key_Right, item);
    Enter();
  }
  void GoTo(const QString &column) const
  {
    const TGridColumn *target = View()->Column(column);
    KeyUntil(target->Index() < View()->FocusedColumn()->Index() ? Qt::Key_Backtab : Qt::Key_Tab,
             [&] { return View()->FocusedColumn() == target; });
  }
  void GoToRow(const QString &name) const
  {
    Key(Qt::Key_Home, Qt::ControlModifier);
    KeyUntil(Qt::Key_Down, [&] { return Cell("Name") == name; });
  }
  // An empty text empties the cell.
  void Fill(const TEingaben &eingaben) const
  {
    for (const auto &[column, text] : eingaben) {
      GoTo(column);
      Key(Qt::Key_A, Qt::ControlModifier); // what was refused is still there
      if (text.isEmpty())
        Key(Qt::Key_Delete);
      TypeText(text);
    }
  }
  void Store(const TEingaben &eingaben) const
  {
    Fill(eingaben);
    Enter();
  }
  // Takes the runner of the archive, which is open.
  void NimmAusArchiv(const QString &name) const
  {
    KeyTo(Qt::Key_F6, "miArchivSuchen");
    Key(Qt::Key_A, Qt::ControlModifier);
    TypeText(name);
    Enter();
  }
  void NeuesTeam(const QString &name) const
  {
    KeyTo(Qt::Key_F6, "btn_TeamNeu");
    Enter();
    TypeText(name);
  }

  QPointer<TBaseWorkForm> Form;
};
