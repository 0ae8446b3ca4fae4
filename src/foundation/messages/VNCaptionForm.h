#pragma once

#include <QDialog>

class QLabel;
class QVBoxLayout;
class TVNLabel;

// A small window without a frame: a coloured band with the caption, by which it can be moved, and its content below.
class TVNCaptionForm : public QDialog
{
  Q_OBJECT
public:
  TVNCaptionForm(QWidget *owner, Qt::WindowFlags flags);
  void SetCaption(const QString &caption); // as it is
  void SetCaptionColor(const QColor &color);

protected:
  QVBoxLayout *Content() const { return FContent; }
  // For a label that wraps: what has no place to break, such as a file name, may break anywhere.
  static QString Breakable(const QString &text, const QLabel &label, int width);
  void paintEvent(QPaintEvent *event) override;
  bool eventFilter(QObject *watched, QEvent *event) override;

private:
  TVNLabel *CaptionText;
  QVBoxLayout *FContent;
  QPoint FGrip;
};
