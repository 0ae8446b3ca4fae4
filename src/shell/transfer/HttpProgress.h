#pragma once

#include <QObject>
#include <QPointer>

class TVNProgressbar;
class TWartebox;
struct THttpCall;
struct TTransferProgress;

// What the user sees of a running request: a wait box, the caller's bar, or nothing. It keeps the calling window from
// closing under the request.
class THttpProgress : public QObject
{
public:
  THttpProgress(QWidget *form, const THttpCall &call);
  ~THttpProgress() override;

  bool Show(const TTransferProgress &progress); // false when the user wants no more
  void ShowResult(int result);
  bool IsCancelled() const { return FCancelled; }

protected:
  bool eventFilter(QObject *window, QEvent *event) override;

private:
  void ShowStep(const QString &step, qint64 done = 0, qint64 total = 0);

  const QString Servername;
  const QPointer<QWidget> FWindow;
  const QPointer<TVNProgressbar> Progressbar;
  QPointer<TWartebox> WarteBox;
  QString FStep;
  bool FCancelled = false, FCloseWanted = false;
};
