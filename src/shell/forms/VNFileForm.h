#pragma once
// The file chooser, for files to read and to write:
//
//     if (SelectFile(this, fileName, {".csv", ".txt"}, true)) ...

#include "shell/forms/VNVerzForm.h"

class QListWidgetItem;
class TVNListbox;

class TVNFileForm : public TVNVerzForm
{
  Q_OBJECT
public:
  explicit TVNFileForm(QWidget *owner, bool allowNeuVerz = true);
  // Starts at the given file or folder. Extensions have their dot; ".*" is any. Without showAll the parts of a split
  // output ("_0001") are left out, and a chosen name loses the time stamp in front of it.
  bool SelectFile(QString &fileName, const QStringList &extensions, bool showAll);

protected:
  void BuildControls(TBuild &page) override;
  void DoInit() override;
  void DoAfterShow() override;
  void EingabePruefen() override;
  void DoBeforeClose() override;

private:
  void ListFiles();
  bool IsListed(const QString &name) const;
  bool IsAllowed(const QString &name) const;
  void TakeName(const QListWidgetItem *item);
  void OpenItem(const QListWidgetItem *item);
  QString TypedPath() const;

  const bool FAllowNeuVerz;
  QStringList aktExt;
  bool ShowAll = false;

  TVNTextEdit *fld_Dateiname;
  TVNListbox *fld_DateiSelect;
};

bool SelectFile(QWidget *owner, QString &fileName, const QStringList &extensions, bool showAll,
                bool allowNeuVerz = true);
// What was typed into a field for a file; a name alone means the folder that the field had offered.
QString TypedFile(const QString &text, const QString &offered);
