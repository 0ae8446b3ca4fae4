#pragma once
// A column of a grid view, and the table of column data by which a window declares its columns:
//
//     tvClubDB->AddColumns({
//         // field    caption           width  cell             options  sorted
//         {"ClubNr",  "Nr",             60,    GridInteger(7),  coKeep,  1},
//         {"Ort",     "",               180},
//         {"ClubOrt", "Club_Location",  120,   {},              coHidden},
//     });

#include "platform/grid/GridEditor.h"

#include <QList>

class TGridRecord;
class TGridView;

enum TGridColumnOption {
  coNone = 0,
  coHidden = 1,      // not shown until the user or the program shows it
  coReadOnly = 2,    // can have the focus, not an editor
  coNoFocus = 4,     // cannot have the focus either
  coKeep = 8,        // the user cannot hide it
  coNotOffered = 16, // not in the column chooser while it is hidden
  coNoSort = 32,
  coNoMove = 64,
  coFilter = 128, // its header has a list of values to filter by
  coUnbound = 256 // no field, even if the table has one of that name
};

struct TGridColumnDef {
  QString Name;              // the table's field, and the column's name in its view
  MLText Caption;            // empty = the name
  int Width = 80;            // in pixels at 100 %
  TGridEditorFactory Editor; // none = what suits the field
  int Options = coNone;
  int Sort = 0; // 1 = first sorted column, 2 = second; negative = descending
  int Band = 0;
  int Line = 0; // columns of a band may stand in several lines below each other
};
using TGridColumns = QList<TGridColumnDef>;

enum class TGridSort { None, Ascending, Descending };

class TGridColumn
{
public:
  TGridColumn(TGridView *view, const TGridColumnDef &def);
  ~TGridColumn();
  Q_DISABLE_COPY(TGridColumn)

  TGridView *View() const { return FView; }
  QString Name() const { return FName; }
  QString Field() const { return FField; }
  void SetField(const QString &field); // a column whose field changes with the stage
  TGridEditor &Editor() const { return *FEditor; }
  template <class TEditor> TEditor *EditorAs() const { return dynamic_cast<TEditor *>(FEditor.get()); }

  // --- look
  QString Caption() const { return FCaption; }
  void SetCaption(const QString &caption);
  QString ChooserCaption() const;      // the caption on one line, or another one for the column chooser
  int Width() const { return FWidth; } // at 100 %
  void SetWidth(int width);
  bool Visible() const { return !HasOption(coHidden); }
  void SetVisible(bool visible);
  int Band() const { return FBand; }
  int Line() const { return FLine; } // within the band
  void SetLine(int line);
  Qt::Alignment Alignment() const;
  void SetAlignment(Qt::Alignment alignment);
  int Index() const; // among the columns of the view, hidden ones included
  int Tag = 0;       // for the window

  bool HasOption(TGridColumnOption option) const { return FOptions & option; }
  void SetOption(TGridColumnOption option, bool on);

  // --- order; a number says which of several sorted columns comes first
  TGridSort Sort() const { return FSort; }
  int SortIndex() const { return FSortIndex; } // -1 = not sorted
  bool SortsByText() const;
  void SetSortsByText(bool byText); // the default is the editor's: numbers by value, looked-up texts by text
  // A click on this header sorts the other column with it: family name and first name.
  TGridColumn *SortPartner = nullptr;

  static constexpr int MinimumWidth = 10;
  int Slot() const { return FSlot; }             // among the values of rows of its own
  int FieldIndex() const { return FFieldIndex; } // in the open table, -1 = unbound

  // The text of a cell when it is not the editor's. It serves for sorting by text and for searching, too.
  std::function<QString(const TGridRecord &record)> OnGetText;
  // Has room in a column that fits itself to its texts, though no row may have it yet.
  QString LongestText;

private:
  friend class TGridView;
  friend class TTableRows;
  TGridView *FView;
  QString FName, FField, FCaption;
  std::unique_ptr<TGridEditor> FEditor;
  int FWidth, FBand, FLine, FOptions;
  std::optional<Qt::Alignment> FAlignment;
  std::optional<bool> FSortsByText;
  TGridSort FSort = TGridSort::None;
  int FSortIndex = -1;
  int FFieldIndex = -1, FSlot = -1;
  bool FOwnEditor; // named by the window, not derived from the field
};

// A column by its name or itself, wherever a view asks for one.
class TColumnRef
{
public:
  TColumnRef(const TGridColumn *column)
      : Column(column)
  {
  }
  TColumnRef(const char *name)
      : Name(QLatin1StringView(name))
  {
  }
  TColumnRef(const QString &name)
      : Name(name)
  {
  }
  const TGridColumn *Column = nullptr;
  QAnyStringView Name;
};
