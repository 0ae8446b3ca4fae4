#pragma once
// The entries window, worked by keys alone.

#include "entries/WKCursor.h"
#include "entries/windows/TolvaMldForms.h"
#include "eventdb/archive/ArchivDaten.h"
#include "kit/GridKit.h"
#include "kit/WKTest.h"
#include "kit/WindowKit.h"
#include "platform/grid/GridCellEdit.h"
#include "platform/tables/Folder.h"

// A user at the window; it needs no test, so that another process can be one too.
class TMeldeKeys
{
public:
  using TEingaben = QList<std::pair<QString, QString>>;

  void Open(const QString &className = "TTolvaMldTeilnehmerForm")
  {
    Form = qobject_cast<TZRMldTeilnehmerForm *>(OpenWindow(className, {}, {1366, 700}));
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
      if (View()->CellEdit() && View()->CellEdit()->IsDroppedDown())
        Enter();
    }
  }
  void Store(const TEingaben &eingaben) const
  {
    Fill(eingaben);
    Enter();
  }

  QPointer<TZRMldTeilnehmerForm> Form;
};

class TMeldungenTest : public TWKTest, public TMeldeKeys
{
public:
  using TWKTest::TWKTest;

protected:
  // The texts of all marks that the user sees, and where he is.
  QString Refusal() const
  {
    QStringList texts;
    for (const QLabel *mark : View()->findChildren<QLabel *>())
      if (mark->isVisible())
        texts += mark->text();
    return View()->FocusedColumn()->Name() + ": " + texts.join(" | ");
  }

  // One line for each record, with these fields; none = all.
  static QString Dump(const QString &tableName, const QStringList &fields = {})
  {
    TTable table = WKDaten->CreateWKTable(tableName);
    QStringList lines;
    for (OpenDBTable(table); !table.Eof(); table.Next()) {
      QStringList values;
      for (int i = 0; i < (fields.isEmpty() ? table.FieldCount() : fields.size()); ++i)
        values += fields.isEmpty() ? table.Str(i) : table.Str(fields[i]);
      lines += values.join(',');
    }
    return lines.join("; ");
  }
  static QString DumpAll()
  {
    QString all;
    for (const QString &table : TableNames(WKDaten->aktWKVerz))
      all += table + ": " + Dump(table) + "\n";
    return all;
  }

  // Ida Lind (12 years, OK Ravinen, with an address), Per Holm without a card, and the card for rent 777.
  void MakeArchiv()
  {
    AppCfg->LAstArchivVerz = Folder("Archiv");
    TArchivDaten().CreateNeuesArchiv(AppCfg->LAstArchivVerz);
    const auto archiv = OpenWKDaten<TArchivDaten>(AppCfg->LAstArchivVerz);
    const auto add = [&](const QString &name, const TWerte &werte) {
      TTable table = archiv->CreateWKTable(name);
      OpenDBTable(table);
      table.Append();
      archiv->InitRec(table);
      ::SetWerte(table, werte);
      table.Post();
    };
    add("ArAdress", {{"IdNr", 4}, {"Name", "Lind"}, {"EMail", "ida@example.org"}});
    add("ArClub", {{"ClubNr", 321}, {"Ort", "Ravinen"}, {"Abk", "OK"}});
    add("ArTeiln", {{"IdNr", 1},
                    {"Name", "Lind"},
                    {"Vorname", "Ida"},
                    {"Maennlich", false},
                    {"ClubNr", 321},
                    {"Jgg", QDate::currentDate().year() - 12},
                    {"ChipNr", 555},
                    {"ChipNrEmit", 214807},
                    {"AdressIdNr", 4}});
    add("ArTeiln", {{"IdNr", 2}, {"Name", "Holm"}, {"Vorname", "Per"}, {"Maennlich", true}});
    add("ArTeiln", {{"IdNr", 3}, {"Name", "Leihchip"}, {"ChipNr", 777}, {"MietChip", true}});
  }
};
