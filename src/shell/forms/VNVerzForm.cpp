#include "shell/forms/VNVerzForm.h"

#include "foundation/controls/Pictures.h"
#include "foundation/settings/AppCfg.h"
#include "foundation/settings/SystemHelpers.h"
#include "platform/files/MountTable.h"
#include "platform/files/Paths.h"
#include "platform/windows/Feedback.h"
#include "shell/forms/VNBreadcrumb.h"

#include <QFileSystemModel>
#include <QHeaderView>
#include <QLineEdit>
#include <QScrollBar>
#include <QStyledItemDelegate>
#include <QTreeView>

namespace {
// Under another name the program would lose its event, its archive or its settings in the middle of the work.
bool IsInUse(const QString &folder)
{
  const auto liesInIt = [&](const QString &used) { return WithSlash(used).startsWith(WithSlash(folder)); };
  return AppCfg &&
         (liesInIt(AppCfg->LAstWKVerz) || liesInIt(AppCfg->LAstArchivVerz) || liesInIt(AppCfg->AppSettingsVerz));
}

class TFolderModel : public QFileSystemModel
{
public:
  explicit TFolderModel(QObject *parent)
      : QFileSystemModel(parent)
  {
    setFilter(QDir::AllDirs | QDir::NoDotAndDotDot);
    setReadOnly(false);
    setRootPath("/");
  }
  int columnCount(const QModelIndex &) const override { return 1; }
  Qt::ItemFlags flags(const QModelIndex &index) const override
  {
    const Qt::ItemFlags all = QFileSystemModel::flags(index);
    return IsInUse(filePath(index)) ? all & ~Qt::ItemIsEditable : all;
  }
  QVariant data(const QModelIndex &index, int role) const override
  {
    return role == Qt::DecorationRole ? QVariant(FPicture) : QFileSystemModel::data(index, role);
  }

private:
  const QIcon FPicture = GetPicture("Ordner");
};

class TNameDelegate : public QStyledItemDelegate
{
public:
  using QStyledItemDelegate::QStyledItemDelegate;
  QWidget *createEditor(QWidget *parent, const QStyleOptionViewItem &, const QModelIndex &) const override
  {
    return new QLineEdit(parent); // with a frame: one without lets the old name shine through
  }
  // What the model learns about the folder meanwhile must not replace what was typed.
  void setEditorData(QWidget *editor, const QModelIndex &index) const override
  {
    if (!static_cast<QLineEdit *>(editor)->isModified())
      QStyledItemDelegate::setEditorData(editor, index);
  }
};
} // namespace

void TVNVerzForm::BuildControls(TBuild &page)
{
  setWindowTitle("Ordner auswaehlen");
  HelpContext = 10360;
  AllowResize = true;
  IsDarkLayer = false;

  TBuild top = page.Row();
  top.Add(VN(fld_AktVerz), "", "", &TVNVerzForm::ShowAktVerz);
  top.Add(VN(btn_NeuVerz), "", "Neuer Ordner", &TVNVerzForm::NeuVerz);
  BuildPlaces(page);
  page.Add(VN(VerzSplitter));
  VerzSplitter->setChildrenCollapsible(false);
  VerzSplitter->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
  VerzSplitter->setMinimumSize(420, 340);
  BuildTree();

  smContext = new TVNSubMenu(this);
  smContext->setObjectName("smContext");
  TBuild menu = TBuild(smContext).Column();
  menu.Item(VN(miNeuVerz), "Neuer Ordner", "", "", &TVNVerzForm::NeuVerz);
  menu.Item("miRenameVerz", "Ordner umbenennen", "", "", &TVNVerzForm::RenameVerz);
}

// The tree hides the settings, and has a stick where nobody looks for it.
void TVNVerzForm::BuildPlaces(TBuild &page)
{
  TBuild row = page.Row();
  const auto add = [&](const char *name, const MLText &caption, const QString &folder) {
    row.Add<TVNButton>(name, caption, "", [this, folder] { fld_AktVerz->SetPath(GetExistingFolder(folder)); });
  };
  add("btn_Dokumente", "Dokumente", UserDocumentsFolder());
  if (AppCfg)
    add("btn_EinstellungsOrdner", "Programm-Einstellungen", AppCfg->AppSettingsVerz);
  for (const QString &drive : DriveFolders(ReadMountTable()))
    add("btn_Laufwerk", FolderNameOf(drive), drive);
  row.Stretch();
}

void TVNVerzForm::BuildTree()
{
  FFolders = new TFolderModel(this);
  // A listing that comes late drops a folder made meanwhile for a moment, and the tree moves on to another one. That is
  // not the user's choice. Connected before the tree is, so as to hear of it first.
  Connect(FFolders, &QFileSystemModel::rowsAboutToBeRemoved, this, [this] { FIsDropping = true; });
  Connect(FFolders, &QFileSystemModel::rowsRemoved, this, [this] { FIsDropping = false; });
  fld_Verz = new QTreeView(VerzSplitter);
  fld_Verz->setObjectName("fld_Verz");
  fld_Verz->setToolTip("Rechtsklick zeigt das Popup-Menu");
  fld_Verz->setModel(FFolders);
  fld_Verz->setItemDelegate(new TNameDelegate(fld_Verz));
  fld_Verz->setHeaderHidden(true);
  fld_Verz->header()->setSectionResizeMode(QHeaderView::ResizeToContents);
  fld_Verz->setIndentation(14);
  fld_Verz->setEditTriggers(QTreeView::NoEditTriggers);
  fld_Verz->setContextMenuPolicy(Qt::CustomContextMenu);

  const auto follow = [this] {
    if (FIsDropping && FolderExists(fld_AktVerz->Path()))
      QMetaObject::invokeMethod(this, &TVNVerzForm::ShowAktVerz, Qt::QueuedConnection);
    else if (fld_Verz->currentIndex().isValid())
      fld_AktVerz->SetPath(FFolders->filePath(fld_Verz->currentIndex()));
  };
  Connect(fld_Verz->selectionModel(), &QItemSelectionModel::currentChanged, this, follow);
  Connect(FFolders, &QFileSystemModel::fileRenamed, this, follow);
  // Folders arrive one by one and would push the chosen one out of sight. It stays until the user looks elsewhere.
  const auto keepInView = [this] {
    if (FKeepsInView)
      fld_Verz->scrollTo(fld_Verz->currentIndex());
  };
  const auto letGo = [this] { FKeepsInView = false; };
  Connect(FFolders, &QFileSystemModel::layoutChanged, this, keepInView, Qt::QueuedConnection);
  Connect(fld_Verz->verticalScrollBar(), &QScrollBar::actionTriggered, this, letGo);
  Connect(fld_Verz, &QTreeView::expanded, this, [this, letGo](const QModelIndex &folder) {
    if (!fld_AktVerz->Path().startsWith(WithSlash(FFolders->filePath(folder))))
      letGo();
  });
  Connect(fld_Verz, &QWidget::customContextMenuRequested, this, &TVNVerzForm::ShowContextMenu);
}

void TVNVerzForm::DoAfterShow()
{
  fld_Verz->setFocus();
  ShowAktVerz();
}

void TVNVerzForm::ShowAktVerz()
{
  const QModelIndex folder = FFolders->index(fld_AktVerz->Path());
  fld_Verz->setCurrentIndex(folder);
  fld_Verz->expand(folder);
  fld_Verz->scrollTo(folder);
  FKeepsInView = true;
}

void TVNVerzForm::ShowContextMenu(const QPoint &pos)
{
  if (const QModelIndex clicked = fld_Verz->indexAt(pos); clicked.isValid())
    fld_Verz->setCurrentIndex(clicked);
  fld_Verz->scrollTo(fld_Verz->currentIndex());
  const int below = fld_Verz->visualRect(fld_Verz->currentIndex()).bottom();
  smContext->PopupFromPos(fld_Verz->viewport()->mapTo(this, QPoint(pos.x(), below)));
  miNeuVerz->setFocus();
}

void TVNVerzForm::NeuVerz()
{
  const QString parent = fld_AktVerz->Path(), wanted = MLTranslate("Neuer Ordner");
  QString name = wanted;
  for (int number = 2; QFileInfo::exists(parent + name); ++number)
    name = wanted + QString(" (%1)").arg(number);
  const QModelIndex created = FFolders->mkdir(FFolders->index(parent), name);
  if (!created.isValid())
    FehlerDlgAbort(this, MLTranslate("Ordner kann nicht erstellt werden") + ": " + parent + name);
  fld_Verz->setCurrentIndex(created);
  RenameVerz();
}

void TVNVerzForm::RenameVerz()
{
  HideSubMenus(this);
  fld_Verz->setFocus();
  if (!FFolders->flags(fld_Verz->currentIndex()).testFlag(Qt::ItemIsEditable))
    return Beep();
  // after the menu has given the focus back
  QMetaObject::invokeMethod(
      this,
      [this] {
        ShowAktVerz();
        fld_Verz->edit(fld_Verz->currentIndex());
      },
      Qt::QueuedConnection);
}

void TVNVerzForm::GoTo(const QString &folder)
{
  fld_AktVerz->SetPath(ExistingFolderOrWarn(parentWidget(), folder));
}

bool TVNVerzForm::SelectVerz(QString &folder)
{
  GoTo(folder);
  if (ShowModal() != mrOk)
    return false;
  folder = fld_AktVerz->Path();
  return true;
}

bool SelectVerz(QWidget *owner, QString &folder)
{
  return CreateDlg<TVNVerzForm>(owner)->SelectVerz(folder);
}

QString ExistingFolderOrWarn(QWidget *owner, const QString &folder)
{
  if (!folder.isEmpty() && !FolderExists(folder))
    MeldungDlg(owner, "Warnung", MLTranslate("Ordner nicht gefunden") + ":\r\n" + folder);
  return WithSlash(GetExistingFolder(folder));
}
