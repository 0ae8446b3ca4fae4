#pragma once

#include "foundation/controls/FensterMenuItem.h"
#include "foundation/controls/Groupbox.h"

// The window list beside the main window: the user's favourite commands, and every open work window and list.
class TWKMainFensterForm : public QWidget
{
  Q_OBJECT
public:
  explicit TWKMainFensterForm(QWidget *mainForm);

  void AddFenster(TVNMenuItem *item, QWidget *form, bool isReport); // the item is the command that opened it
  void RemoveFenster(const QWidget *form);
  TVNFensterMenuItem *FindFenster(const QWidget *form) const;
  static void BringBack(QWidget *form);

  void AddFavorit(TVNMenuItem *item);  // nothing when it is one
  void UpdateFavoriten(bool isWKOpen); // they follow their menu items

  QList<TVNMenuItem *> Favoriten() const { return ItemsOf(fld_Favoriten); }
  QList<TVNMenuItem *> OpenWorks() const { return ItemsOf(fld_OpenWorks); }

signals:
  void FavoritenChanged(); // by the user

protected:
  void closeEvent(QCloseEvent *event) override;

private:
  static QList<TVNFensterMenuItem *> EntriesOf(TVNGroupbox *group);
  static QList<TVNMenuItem *> ItemsOf(TVNGroupbox *group);
  static TVNFensterMenuItem *AddEntry(TVNGroupbox *group, TVNMenuItem *item);
  void RemoveEntry(TVNFensterMenuItem *entry);
  void UpdateMarks();
  void btnFavClick(TVNMenuItem *item);
  static void CloseAll(TVNGroupbox *group);

  TVNToolBar *tbFenster;
  TVNGroupbox *fld_Favoriten, *fld_OpenWorks, *fld_OpenReports;
  TVNLabel *lbl_KeineFavoriten;
  TVNButton *miCloseWorkForms, *miCloseReportForms;
};
