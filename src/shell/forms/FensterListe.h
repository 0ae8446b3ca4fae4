#pragma once

class QString;
class QWidget;

// What the main window does for the windows in its list. A window of any other owner is in no list.
class IFensterListe
{
public:
  virtual ~IFensterListe() = default;
  virtual void ChangeFensterItemCaption(QWidget *form, bool isReport, const QString &caption) = 0;
  virtual void ChangeFensterItemStatus(QWidget *form, bool isReport, bool isMinimized) = 0;
  virtual void RemoveFensterFromItems(QWidget *form, bool isReport) = 0;
};
