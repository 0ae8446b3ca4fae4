/*
 * Holds the fields and pictures of a label in one list, and does the geometry of placing, aligning
 * and selecting them. Load and the two list getters convert between this list and the two lists of
 * the layout. Selected and Lead point into Items, so its elements must not change their addresses
 * while it grows, and Lead is null exactly when nothing is selected. An item is stored by its left
 * and lower edge in millimetres; RectOf derives the rest, and most placing rests on it.
 */
#include "reports/editors/LabelItems.h"

#include "foundation/report/LayoutPictures.h"
#include "foundation/settings/AppCfg.h"
#include "platform/canvas/PageCanvas.h"
#include "platform/files/Paths.h"
#include "reports/editors/VNLayoutControls.h"

#include <QFileInfo>
#include <cmath>

namespace {
constexpr int NewWidth = 40, UnknownPictureWidth = 50;

TLabelItem MakePicture(const TGrafikFeld &picture)
{
  TLabelItem item;
  item.IsGrafik = true;
  item.IsEmitLabel = picture.IsEmitLabel;
  item.Dateiname = picture.IsEmitLabel ? JoinPath(ProgramDataFolder(), "pictures/emitlabel.svg") : picture.Dateiname;
  item.PictureSize = GetPictureSize(item.Dateiname);
  item.XPos = picture.XPos;
  item.YPos = picture.YPos;
  // A picture without a stored width would have no area, so it gets a default one.
  item.Breite = picture.Breite > 0 ? picture.Breite : UnknownPictureWidth;
  return item;
}
} // namespace

QString TLabelItem::DisplayText() const
{
  if (!IsGrafik)
    return FeldId == fidText ? GetFixedText() : GetDescription();
  if (IsEmitLabel)
    return MLTranslate("Emit Backup-Label");
  return Dateiname.isEmpty() ? MLTranslate("Kein Bild definiert") : MissingPicturesText({Dateiname});
}

QRectF TLabelItems::RectOf(const TLabelItem &item) const
{
  // An item of full width reaches from its XPos to the right edge of the label; its Breite is only
  // a marker.
  const double width = item.IsGanz() ? std::max<double>(LeastWidth, SizeMM.width() - item.XPos) : item.Breite;
  double height = 1;
  if (item.IsGrafik)
    height = item.PictureSize.isEmpty() ? width : width * item.PictureSize.height() / item.PictureSize.width();
  else if (!item.IsLinie())
    height = std::max(1.0, std::round(GetTextMetricsInfo(FontOf(item), 254).Height / 10.0));
  // YPos is the lower edge: a picture of 800 x 600 pixels and width 40 is 30 high, and with YPos
  // 50 its top is at 20.
  return {double(item.XPos), item.YPos - height, width, height};
}

// What stands on the lower edge itself is not printed.
int TLabelItems::LowestYPos() const
{
  // Heights of 50 and of 49.98 both give 49.
  return int(std::ceil(SizeMM.height())) - 1;
}

const TLabelItem *TLabelItems::FindOutside() const
{
  const double width = std::round(SizeMM.width()); // a label of 70 mm may have only 69.98 in dots
  const auto found = std::ranges::find_if(Items, [&](const TLabelItem &item) {
    return item.YPos > LowestYPos() || item.XPos + (item.IsGanz() ? 0 : item.Breite) > width;
  });
  return found == Items.end() ? nullptr : &*found;
}

// --- from and to the layout

void TLabelItems::Load(const TLabelFeldListe &fields, const TGrafikFeldListe &pictures)
{
  // Comes first, since the selection points to the items that are cleared next.
  ClearSelectedFields();
  Items.clear();
  // Assigns only the TLabelFeld part; the members for pictures keep their defaults.
  for (const TLabelFeld &feld : fields)
    static_cast<TLabelFeld &>(Items.emplace_back()) = feld;
  for (const TGrafikFeld &picture : pictures)
    Items.push_back(MakePicture(picture));
}

TLabelFeldListe TLabelItems::FeldListe() const
{
  TLabelFeldListe fields;
  for (const TLabelItem &item : Items)
    if (!item.IsGrafik)
      fields.append(item);
  return fields;
}

TGrafikFeldListe TLabelItems::GrafikListe() const
{
  TGrafikFeldListe pictures;
  for (const TLabelItem &item : Items)
    if (item.IsGrafik)
      pictures.append({item.Dateiname, item.XPos, item.YPos, item.Breite, item.IsEmitLabel});
  return pictures;
}

// --- selecting

void TLabelItems::SelectField(TLabelItem &item, bool toggle)
{
  // Toggling a selected item takes it out, and the last one left takes over when it was the lead.
  // Without toggle, an item that is already selected just becomes the lead and the others stay
  // selected.
  if (toggle && Selected.removeOne(&item)) {
    if (Lead == &item)
      Lead = Selected.isEmpty() ? nullptr : Selected.last();
    return;
  }
  if (!IsSelected(item)) {
    if (!toggle)
      Selected.clear();
    Selected.append(&item);
  }
  Lead = &item;
}

void TLabelItems::SelectWithin(const QRectF &rect)
{
  // Toggles, so items inside the rectangle that were selected before are deselected.
  for (TLabelItem &item : Items)
    if (rect.contains(RectOf(item)))
      SelectField(item, true);
}

void TLabelItems::KeepLikeLead()
{
  Selected.removeIf([this](const TLabelItem *item) { return item != Lead && (item->IsGrafik || Lead->IsGrafik); });
}

void TLabelItems::ClearSelectedFields()
{
  Selected.clear();
  Lead = nullptr;
}

// --- changing

void TLabelItems::PutAt(TLabelItem &item, const QPoint &topLeft) const
{
  item.XPos = topLeft.x();
  // The height is rounded up so that the top never lies above the wanted point: a height of 26.67
  // at y = 10 gives YPos 37 and a top of 10.33.
  item.YPos = topLeft.y() + int(std::ceil(RectOf(item).height()));
}

void TLabelItems::Insert(TLabelItem item, const QPoint &topLeft)
{
  // Must precede PutAt, because the height of a picture follows from its width.
  item.Breite = NewWidth;
  PutAt(item, topLeft);
  SelectField(Items.emplace_back(item));
}

void TLabelItems::InsertNewField(const QPoint &topLeft)
{
  TLabelItem item;
  item.Feldname = "Text";
  item.FixedText = MLTranslate("Neu");
  Insert(item, topLeft);
}

void TLabelItems::InsertNewGrafikField(const QPoint &topLeft, bool isEmitLabel)
{
  TGrafikFeld picture;
  picture.IsEmitLabel = isEmitLabel;
  Insert(MakePicture(picture), topLeft);
  if (!Lead->PictureSize.isEmpty())
    LoadImage(*Lead, Lead->Dateiname);
}

void TLabelItems::LoadImage(TLabelItem &item, const QString &fileName) const
{
  // A missing picture that turns up under the same file name, perhaps in another folder, keeps the
  // width and place it was given.
  const bool isFoundAgain =
      item.PictureSize.isEmpty() && QFileInfo(fileName).fileName() == QFileInfo(item.Dateiname).fileName();
  item.Dateiname = fileName;
  const QSize size = item.PictureSize = GetPictureSize(fileName);
  if (size.isEmpty() || isFoundAgain)
    return;
  // The greatest width at which the picture still fits in both directions. On a label of 70 x 50
  // mm, LowestYPos is 49: a picture of 400 x 800 pixels gets 24, one of 800 x 400 gets 70.
  const int room = int(std::min(SizeMM.width(), double(LowestYPos()) * size.width() / size.height()));
  item.Breite = std::max(LeastWidth, std::min(TLayoutZoom().PixelToMM(size.width()), room));
  item.XPos = std::max(0, std::min(item.XPos, int(SizeMM.width()) - item.Breite));
  // First low enough for the top to stay on the label, then no lower than LowestYPos, which wins
  // if both cannot be met.
  item.YPos = std::min(std::max(item.YPos, int(std::ceil(RectOf(item).height()))), LowestYPos());
}

void TLabelItems::DuplicateFields()
{
  // Each entry of the selection is replaced by its copy, so afterwards the copies are selected and
  // the last one leads.
  for (TLabelItem *&item : Selected)
    Lead = item = &Items.emplace_back(*item);
  MoveSelectedFields({1, 1});
}

void TLabelItems::DeleteSelectedFields()
{
  // The selection is cleared only afterwards, as it decides which items go.
  Items.remove_if([this](const TLabelItem &item) { return IsSelected(item); });
  ClearSelectedFields();
  if (!Items.empty())
    SelectField(Items.back());
}

void TLabelItems::MoveSelectedFields(QPoint by)
{
  // The shift is first limited for all items and then applied, so that the group keeps its
  // arrangement: with XPos 3 and 10, a move by -5 becomes -3 and gives 0 and 7. YPos stays at
  // least 1, and there is no limit to the right or below.
  for (const TLabelItem *item : Selected) {
    if (!item->IsGanz())
      by.rx() = std::max(by.x(), -item->XPos);
    by.ry() = std::max(by.y(), 1 - item->YPos);
  }
  for (TLabelItem *item : Selected) {
    if (!item->IsGanz())
      item->XPos += by.x();
    item->YPos += by.y();
  }
}

void TLabelItems::AlignSelectedFields(TEdge edge)
{
  if (!Lead)
    return;
  const QRectF lead = RectOf(*Lead);
  // Right moves an item and keeps its width. For Width, a picture takes the drawn width of the
  // lead, because the marker for full width is no size for it; a text copies the marker too.
  for (TLabelItem *item : Selected)
    if (edge == Left)
      item->XPos = Lead->XPos;
    else if (edge == Right && !item->IsGanz())
      item->XPos = std::max(0, int(lead.right()) - item->Breite);
    else if (edge == Bottom)
      item->YPos = Lead->YPos;
    else if (edge == Width)
      item->Breite = item->IsGrafik ? int(lead.width()) : Lead->Breite;
}

void TLabelItems::SetXAllToSelectedFields(bool ganz)
{
  for (TLabelItem *item : Selected) {
    // Otherwise one millimetre stays free on both sides: a label of 70 mm gives a width of 68.
    item->XPos = ganz ? 0 : 1;
    item->Breite = ganz ? LabelBreiteGanz : std::max(LeastWidth, int(std::lrint(SizeMM.width())) - 2);
  }
}

int TLabelItems::RecallFields()
{
  ClearSelectedFields();
  int count = 0;
  // Fetches only items that begin beyond the right or lower edge; one that just sticks out stays.
  // They are placed at (0, 0), (1, 1) and so on, so that none hides another's corner.
  for (TLabelItem &item : Items)
    if (item.XPos > SizeMM.width() || RectOf(item).top() > SizeMM.height()) {
      PutAt(item, {count, count});
      ++count;
    }
  return count;
}
