#include "foundation/controls/Build.h"

#include "foundation/controls/FieldRow.h"
#include "foundation/controls/Pictures.h"
#include "foundation/controls/Style.h"

#include <QComboBox>
#include <QTabWidget>

namespace {
QWidget *ContentOf(QWidget *container)
{
  if (auto *panel = qobject_cast<TVNPanel *>(container))
    return panel->Content();
  if (auto *box = qobject_cast<QScrollArea *>(container))
    return box->widget();
  return container;
}

void SetCaption(QWidget *control, const MLText &caption)
{
  for (const char *property : {"Caption", "text", "windowTitle"})
    if (control->metaObject()->indexOfProperty(property) >= 0) {
      control->setProperty(property, caption);
      return;
    }
}

QString LabelName(const QString &controlName)
{
  return "lbl_" + controlName.mid(controlName.indexOf('_') + 1);
}

constexpr char LabelProperty[] = "Label";
constexpr int FieldSpacing = 8, TextInset = 4;
} // namespace

TBuild::TBuild(QWidget *container)
    : FContainer(ContentOf(container))
{
  EnsureHouseStyle();
  if (FContainer->layout() || qobject_cast<QTabWidget *>(FContainer))
    return;
  auto *rows = new TRows(FContainer);           // owned by the container
  if (qobject_cast<TVNMenuPanel *>(FContainer)) // only holds others together
    rows->setContentsMargins({});
}

void TBuild::Place(QWidget *control, const char *name, const MLText &caption, const MLText &hint, bool hasCaption,
                   bool beside)
{
  control->setObjectName(name);
  control->setToolTip(hint);
  if (auto *button = qobject_cast<QPushButton *>(control); button && button->icon().isNull())
    button->setIcon(GetPicture(name));
  if (auto *pages = qobject_cast<QTabWidget *>(FContainer))
    pages->addTab(control, {});
  TVNLabel *label = nullptr;
  if (hasCaption)
    SetCaption(control, caption);
  else if (!caption.isEmpty()) {
    label = new TVNLabel(FContainer);
    label->setObjectName(LabelName(name));
    label->setText(caption);
    label->setToolTip(hint);
    label->SetControl(control);
    control->setProperty(LabelProperty, QVariant::fromValue<QObject *>(label));
  }

  if (!FContainer->layout())
    return;
  if (auto *line = qobject_cast<QBoxLayout *>(FContainer->layout())) {
    if (label)
      line->addWidget(label);
    line->addWidget(control);
    return;
  }
  auto *rows = static_cast<TRows *>(FContainer->layout());
  const int last = rows->rowCount() - 1;
  if (beside) {
    auto *cell = static_cast<QBoxLayout *>(rows->itemAtPosition(last, 1)->layout());
    if (label)
      cell->addWidget(label);
    cell->addWidget(control);
    return;
  }
  const int row = rows->count() ? last + 1 : 0;
  const bool isContainer = qobject_cast<TVNPanel *>(control) || qobject_cast<QAbstractScrollArea *>(control);
  if (isContainer && !label) {
    rows->addWidget(control, row, 0, 1, 2);
    return;
  }
  if (qobject_cast<TVNMenuItem *>(control))
    rows->setVerticalSpacing(1);
  auto *cell = new TFieldRow;
  cell->setSpacing(FieldSpacing);
  cell->addWidget(control);
  const bool isHigh = control->sizePolicy().verticalPolicy() & QSizePolicy::ExpandFlag;
  if (label && isHigh)
    label->setContentsMargins(0, TextInset, 0, 0); // level with the first line
  if (label)
    rows->addWidget(label, row, 0, isHigh ? Qt::AlignTop : Qt::Alignment());
  if (qobject_cast<QComboBox *>(control)) // ends where the edits end
    control->setSizePolicy(QSizePolicy::Expanding, control->sizePolicy().verticalPolicy());
  rows->addLayout(cell, row, label ? 1 : 0, 1, label ? 1 : 2);
}

TBuild TBuild::Row()
{
  auto *part = new QWidget(FContainer);
  auto *line = new TFieldRow;
  line->setContentsMargins({});
  part->setLayout(line);
  Place(part, "", {}, {}, true, false);
  return TBuild(part);
}

TBuild TBuild::Column()
{
  auto *part = new QWidget(FContainer);
  Place(part, "", {}, {}, true, false);
  TBuild column(part);
  part->layout()->setContentsMargins({});
  return column;
}

TBuild TBuild::Indented()
{
  constexpr int Indent = 22;
  TBuild column = Column();
  column.FContainer->layout()->setContentsMargins(Indent, 0, 0, 0);
  return column;
}

TBuild &TBuild::Tight()
{
  QLayout *layout = FContainer->layout();
  layout->setContentsMargins({});
  layout->setSpacing(0);
  return *this;
}

void TBuild::Stretch()
{
  auto *room = new QWidget(FContainer);
  const bool isRow = qobject_cast<QBoxLayout *>(FContainer->layout());
  room->setSizePolicy(isRow ? QSizePolicy::Expanding : QSizePolicy::Preferred,
                      isRow ? QSizePolicy::Preferred : QSizePolicy::Expanding);
  Place(room, "", {}, {}, true, false);
}

void TBuild::Separator()
{
  Add<TVNMenuSeparator>("");
}

TBuild TBuild::SubMenu(TVNMenuItem *&item, const char *itemName, TVNSubMenu *&subMenu, const char *subMenuName,
                       const MLText &caption, const MLText &hint, TClick handler)
{
  Add(item, itemName, caption, hint, handler);
  subMenu = new TVNSubMenu(FContainer->window());
  subMenu->setObjectName(subMenuName);
  item->SetSubMenu(subMenu);
  return TBuild(subMenu);
}

TVNLabel *LabelOf(const QWidget *control)
{
  return qobject_cast<TVNLabel *>(control->property(LabelProperty).value<QObject *>());
}
