#pragma once
// A window with start boxes, used by mouse and keys.

#include "kit/GridKit.h"
#include "kit/ListKit.h"
#include "kit/WKTest.h"
#include "startlists/windows/StartboxForm.h"

class TStartboxTest : public TWKTest
{
protected:
  using TWKTest::TWKTest;

  void OpenForm(const QString &className)
  {
    Form = qobject_cast<TStartboxForm *>(OpenWindow(className, {}, {1366, 720}));
    ASSERT_TRUE(Form);
    Org = Control<TGridView>(*Form, "tvOrg");
  }
  template <class T = QAbstractButton> T *Ctl(const char *name) const { return Control<T>(*Form, name); }
  void Fill(const char *field, const QString &text) const
  {
    auto *edit = Ctl<QLineEdit>(field);
    edit->setFocus();
    edit->selectAll();
    TypeText(text);
  }

  QString FocusedText() const // of a cell in sight
  {
    const QPoint cell = Org->CellRect(Org->FocusedRow(), Org->FocusedColumn(), false).center();
    return Org->viewport()->rect().contains(cell) ? Org->Text(Org->FocusedRow(), Org->FocusedColumn()) : QString();
  }

  static QPoint Mitte(TGridView *view, int row, const TColumnRef &column)
  {
    return view->CellRect(row, view->Column(column)).center();
  }
  static void Drag(TGridView *from, const QPoint &start, TGridView *to, const QPoint &end)
  {
    QTest::mousePress(from->viewport(), Qt::LeftButton, {}, start);
    const auto move = [&](const QPoint &point) {
      const QPoint global = to->viewport()->mapToGlobal(point), local = from->viewport()->mapFromGlobal(global);
      QMouseEvent event(QEvent::MouseMove, local, global, Qt::NoButton, Qt::LeftButton, {});
      QApplication::sendEvent(from->viewport(), &event);
    };
    move(end - QPoint(0, 3));
    move(end);
    const QPoint global = to->viewport()->mapToGlobal(end);
    QMouseEvent release(QEvent::MouseButtonRelease, from->viewport()->mapFromGlobal(global), global, Qt::LeftButton,
                        Qt::NoButton, {});
    QApplication::sendEvent(from->viewport(), &release);
    QTest::qWait(1);
  }

  QPointer<TStartboxForm> Form;
  TGridView *Org = nullptr;
};
