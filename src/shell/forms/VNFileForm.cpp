/*
 * Lets the user choose a file in a modal dialog, with a name field and a file list beside the
 * folder controls of the base class. The breadcrumb holds the current folder, and its Changed
 * signal refills the list. SelectFile sets the allowed extensions before it fills the list, and
 * after OK joins folder and typed name.
 */
#include "shell/forms/VNFileForm.h"

#include "foundation/controls/Pictures.h"
#include "foundation/controls/VNListbox.h"
#include "foundation/settings/SystemHelpers.h"
#include "foundation/text/Allgemein.h"
#include "platform/files/IniFile.h"
#include "platform/files/Paths.h"
#include "shell/forms/VNBreadcrumb.h"

#include <QDir>
#include <QFileInfo>
#include <QRegularExpression>
#include <QTreeView>

namespace {
constexpr int IsFolderRole = Qt::UserRole, TreeWidth = 240;
constexpr char Section[] = "Form";
} // namespace

TVNFileForm::TVNFileForm(QWidget *owner, bool allowNeuVerz)
    : TVNVerzForm(owner),
      FAllowNeuVerz(allowNeuVerz)
{
}

void TVNFileForm::BuildControls(TBuild &page)
{
  TVNVerzForm::BuildControls(page);
  setWindowTitle("Datei auswaehlen");
  HelpContext = 10310;
  btn_NeuVerz->setVisible(FAllowNeuVerz);
  miNeuVerz->setVisible(FAllowNeuVerz);
  VerzSplitter->setMinimumWidth(640);

  auto *panel = new TVNMenuPanel(VerzSplitter);
  panel->setObjectName("FilePanel");
  TBuild files(panel);
  files.Add(VN(fld_Dateiname), "Datei");
  files.Add(VN(fld_DateiSelect));
  fld_DateiSelect->setIconSize({16, 16});
  VerzSplitter->setStretchFactor(1, 1);

  Connect(fld_AktVerz, &TVNBreadcrumb::Changed, this, &TVNFileForm::ListFiles);
  // With nothing selected, as after a clear, this passes null and TakeName leaves the typed name
  // alone.
  Connect(fld_DateiSelect, &QListWidget::itemSelectionChanged, this,
          [this] { TakeName(fld_DateiSelect->selectedItems().value(0)); });
  Connect(fld_DateiSelect, &QListWidget::itemActivated, this, &TVNFileForm::OpenItem);
  Connect(fld_Dateiname, &QLineEdit::returnPressed, this, &TVNFileForm::btn_OKClick);
}

void TVNFileForm::DoInit()
{
  const int stored = TIniFile(GetIniDateiName()).ReadInteger(Section, "Splitter", 0);
  // Files must keep some room: in a window 800 wide, a stored 600 becomes 400, while 599 stays.
  // Nothing stored gives 240.
  const int tree = stored <= 0 ? TreeWidth : stored >= width() * 3 / 4 ? width() / 2 : stored;
  VerzSplitter->setSizes({tree, width() - tree});
}

void TVNFileForm::DoAfterShow()
{
  TVNVerzForm::DoAfterShow();
  fld_Dateiname->setFocus();
  fld_Dateiname->selectAll();
}

void TVNFileForm::DoBeforeClose()
{
  TIniFile(GetIniDateiName()).WriteInteger(Section, "Splitter", fld_Verz->width());
}

bool TVNFileForm::IsAllowed(const QString &name) const
{
  // Extensions are compared with the end of the name and so need their dot; an empty list allows
  // no name.
  return std::any_of(aktExt.begin(), aktExt.end(), [&](const QString &extension) {
    return extension == ".*" || name.endsWith(extension, Qt::CaseInsensitive);
  });
}

bool TVNFileForm::IsListed(const QString &name) const
{
  static const QRegularExpression splitPart(R"(_\d{4}\.[^.]*$)");
  return IsAllowed(name) && (ShowAll || !name.contains(splitPart));
}

void TVNFileForm::ListFiles()
{
  const QIcon folder = GetPicture("Ordner"), file = GetPicture("Datei");
  fld_DateiSelect->clear();
  for (const QFileInfo &entry :
       QDir(fld_AktVerz->Path())
           .entryInfoList(QDir::AllEntries | QDir::NoDotAndDotDot, QDir::DirsFirst | QDir::Name | QDir::IgnoreCase))
    if (entry.isDir() || IsListed(entry.fileName())) {
      auto *item = new QListWidgetItem(entry.isDir() ? folder : file, entry.fileName(), fld_DateiSelect);
      item->setData(IsFolderRole, entry.isDir());
    }
}

void TVNFileForm::TakeName(const QListWidgetItem *item)
{
  static const QRegularExpression timeStamp(R"(^\d{8}_\d{6}(\d{3})?_)");
  if (item && !item->data(IsFolderRole).toBool())
    fld_Dateiname->setText(ShowAll ? item->text() : item->text().remove(timeStamp));
}

void TVNFileForm::OpenItem(const QListWidgetItem *item)
{
  // Changed refills the list, which deletes this item, so it must not be used after SetPath.
  if (item->data(IsFolderRole).toBool())
    return fld_AktVerz->SetPath(fld_AktVerz->Path() + item->text());
  // The name may have been edited since the item was selected, so it is taken again.
  TakeName(item);
  btn_OKClick();
}

QString TVNFileForm::TypedPath() const
{
  return QDir(fld_AktVerz->Path()).filePath(fld_Dateiname->text()); // an absolute one stays as it is
}

void TVNFileForm::EingabePruefen()
{
  const QString name = DequoteStr(fld_Dateiname->text(), '"');
  // TypedPath reads the field later, so the name without quotes has to go back there.
  fld_Dateiname->setText(name);
  CheckFeldEingabe(fld_Dateiname);
  // An empty name ends here; below, a single extension would turn it into a file called ".csv".
  AbortOnFehler();
  if (IsAllowed(name))
    return;
  // With ".csv" alone allowed, "Liste" becomes "Liste.csv" and "Liste.txt" becomes
  // "Liste.txt.csv". Among several the code cannot choose.
  if (aktExt.size() == 1)
    fld_Dateiname->setText(name + aktExt.first());
  else
    AddFeldFehler(fld_Dateiname, "Dieser Dateityp ist hier nicht erlaubt.");
}

bool TVNFileForm::SelectFile(QString &fileName, const QStringList &extensions, bool showAll)
{
  aktExt = extensions;
  ShowAll = showAll;
  // "/data/a.csv" splits into "/data/" and "a.csv". An existing folder leaves the name empty, and
  // a text without a slash is all name, as -1 + 1 is 0.
  const qsizetype nameStart = FolderExists(fileName) ? fileName.size() : fileName.lastIndexOf('/') + 1;
  const QString name = fileName.mid(nameStart);
  GoTo(fileName.left(nameStart));
  // The breadcrumb emits nothing for an unchanged folder, so the list is filled here for the new
  // extensions.
  ListFiles();
  fld_DateiSelect->setCurrentItem(fld_DateiSelect->findItems(name, Qt::MatchExactly).value(0));
  // This follows the selection, which runs TakeName and could strip a time stamp from the offered
  // name.
  fld_Dateiname->setText(name);
  if (ShowModal() != mrOk)
    return false;
  fileName = TypedPath();
  return true;
}

bool SelectFile(QWidget *owner, QString &fileName, const QStringList &extensions, bool showAll, bool allowNeuVerz)
{
  return CreateDlg<TVNFileForm>(owner, allowNeuVerz)->SelectFile(fileName, extensions, showAll);
}

QString TypedFile(const QString &text, const QString &offered)
{
  const QString name = DequoteStr(text.trimmed(), '"');
  // "b.csv" with "/data/a.csv" offered gives "/data/b.csv"; a text with a slash keeps its own
  // folder, and an empty one stays empty.
  return name.isEmpty() || name.contains('/') ? name : JoinPath(QFileInfo(offered).path(), name);
}
