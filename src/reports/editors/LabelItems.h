#pragma once
// The texts, lines and pictures on a label or page while they are edited, and which of them are selected. In
// millimetres; as on paper an item stands on YPos, which is the baseline of a text and the lower edge of a picture.

#include "foundation/report/GrafikFeld.h"
#include "foundation/report/LabelFeld.h"

#include <QRectF>
#include <list>

struct TLabelItem : TLabelFeld {
  bool IsGrafik = false, IsEmitLabel = false;
  QString Dateiname;
  QSize PictureSize; // empty: a square with a message stands for it

  bool IsLinie() const { return !IsGrafik && FeldId == fidLinie; }
  bool IsGanz() const { return Breite == LabelBreiteGanz; } // reaches to the right edge
  QString DisplayText() const;
};

class TLabelItems
{
public:
  static constexpr int LeastWidth = 2;
  enum TEdge { Left, Right, Bottom, Width };

  QSizeF SizeMM = {80, 40};
  TFont DefaultFont;
  std::list<TLabelItem> Items;
  QList<TLabelItem *> Selected; // in the order of selecting
  TLabelItem *Lead = nullptr;   // the one of them that was clicked last

  QRectF RectOf(const TLabelItem &item) const;
  const TFont &FontOf(const TLabelItem &item) const { return item.Font ? *item.Font : DefaultFont; }
  const TLabelItem *FindOutside() const; // the first one that does not fit, or null

  // --- from and to the layout
  void Load(const TLabelFeldListe &fields, const TGrafikFeldListe &pictures);
  TLabelFeldListe FeldListe() const;
  TGrafikFeldListe GrafikListe() const;

  // --- selecting
  bool IsSelected(const TLabelItem &item) const { return Selected.contains(&item); }
  void SelectField(TLabelItem &item, bool toggle = false);
  void SelectWithin(const QRectF &rect);
  void KeepLikeLead(); // a picture stands alone, a text with other texts
  void ClearSelectedFields();

  // --- changing
  void InsertNewField(const QPoint &topLeft);
  void InsertNewGrafikField(const QPoint &topLeft, bool isEmitLabel);
  // In its own size, as far as there is room. A picture that is missing, or was so until now, keeps place and width.
  void LoadImage(TLabelItem &item, const QString &fileName) const;
  void DuplicateFields();
  void DeleteSelectedFields();
  void MoveSelectedFields(QPoint by); // not over the left or upper edge
  void AlignSelectedFields(TEdge edge);
  void SetXAllToSelectedFields(bool ganz);
  int RecallFields(); // those beyond the edges; how many

private:
  void PutAt(TLabelItem &item, const QPoint &topLeft) const;
  void Insert(TLabelItem item, const QPoint &topLeft);
  int LowestYPos() const;
};
