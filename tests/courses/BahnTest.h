#pragma once
// What the tests of the windows for courses share: keys, and what is stored.

#include "foundation/messages/MessageDlg.h"
#include "kit/ChipTest.h"
#include "kit/GridKit.h"
#include "kit/WindowKit.h"
#include "platform/tables/Folder.h"
#include "shell/forms/BaseWorkForm.h"

#include <numeric>

class TBahnTest : public TChipTest
{
protected:
  using TChipTest::TChipTest;

  void Open(const QString &className)
  {
    if (Form) {
      ASSERT_TRUE(CloseWindow(Form));
    }
    Form = qobject_cast<TBaseWorkForm *>(OpenWindow(className));
  }
  TGridView *View() const { return Form->WorkGrid->ActiveView(); }
  void ClickItem(const char *name) const { Click(Control<QWidget>(*Form, name)); }
  void NextTab() const { PressKey(Qt::Key_Tab, Qt::ControlModifier); }

  void Type(int row, const char *column, const QString &keys) const
  {
    ClickCell(View(), row, column);
    Keys(keys);
  }

  // The record was refused at this column; the change is taken back.
  void ExpectRefusedAt(const char *column) const
  {
    EXPECT_GT(MarkCount(View()), 0) << column;
    EXPECT_EQ(View()->FocusedColumn()->Name(), column);
    Click(Form->miCancel);
  }

  // Runs the steps in the dialog for the controls of the focused course, and confirms it.
  void EditPosten(const std::function<void(QWidget &dialog)> &steps, const char *button = "btn_OK")
  {
    OnNextDialog([=](QWidget &dialog) {
      steps(dialog);
      Click(Control<QWidget>(dialog, button));
    });
    ClickCell(View(), View()->FocusedRow(), "Posten");
    PressKey(Qt::Key_F4);
    Activate(Form);
  }

  static QList<int> Codes(int first, int count)
  {
    QList<int> codes(count);
    std::iota(codes.begin(), codes.end(), first);
    return codes;
  }

  void Netz(const QList<int> &codes)
  {
    TBatch batch(WKDaten->aktWKVerz);
    for (const int code : codes)
      Neu("PosBes1", {{"CodeNr", code}, {"PBes", "Stein"}, {"Score", 10}});
    batch.Commit();
  }

  static QList<int> Stored(int bahnNr)
  {
    TTable bahnen = WKDaten->CreateWKTable("Bahnen1");
    OpenDBTable(bahnen);
    return TChipSatz::ReadZRBahnPostenFromDB(bahnNr, bahnen);
  }

  // All records, their fields joined by ":".
  static QString Dump(const QString &tableName, const QStringList &fields)
  {
    TTable table = WKDaten->CreateWKTable(tableName);
    OpenDBTable(table);
    QStringList records;
    for (table.First(); !table.Eof(); table.Next()) {
      QStringList values;
      for (const QString &field : fields)
        values += table.Str(field);
      records += values.join(':');
    }
    return records.join(", ");
  }

  QPointer<TBaseWorkForm> Form;
};
