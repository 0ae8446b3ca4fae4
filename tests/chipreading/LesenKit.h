#pragma once
// The windows that read cards, as the operator and the runners use them.

#include "chipreading/ZielTest.h"
#include "chipreading/windows/TolvaZielChipReaderServerForm.h"
#include "chipreading/windows/TolvaZielLogDateienForm.h"
#include "foundation/controls/VNNumberEdits.h"
#include "foundation/messages/MessageDlg.h"
#include "kit/ListKit.h"
#include "kit/ServerKit.h"
#include "simulator/SimStation.h"

inline QString LastLine(const TBaseReportForm *form)
{
  return ListText(form, {fidChipNr, fidName, fidScoreErgebnis, fidText}).section('\n', -1).remove('\001');
}

inline int CountLines(const TBaseReportForm *form)
{
  return int(ListShape(form).count('1'));
}

// The dialog that the window opens by itself, answered by the steps.
inline void Answer(const std::function<void(QWidget &dialog)> &steps)
{
  bool isAnswered = false;
  OnNextDialog([&](QWidget &dialog) {
    isAnswered = true;
    steps(dialog);
  });
  ASSERT_TRUE(RunUntil([&] { return isAnswered; }));
}

inline void PressOK(QWidget &dialog)
{
  Control<QAbstractButton>(dialog, "btn_OK")->click();
}

inline void TypeStartNr(QWidget &dialog, int startNr)
{
  auto *nummer = Control<QLineEdit>(dialog, "fld_Suchen");
  nummer->selectAll();
  QTest::keyClicks(nummer, QString::number(startNr));
  QTest::keyClick(nummer, Qt::Key_Return);
}

// Of a server, or of a client for the server on this computer.
inline void SetNetzwerk(TTolvaZielChipsLesenForm *form, int port, const QString &password)
{
  if (auto *server = form->findChild<QLineEdit *>("fld_Server"))
    server->setText("127.0.0.1");
  Control<TVNSpinEdit>(*form, "fld_Port")->SetValue(port);
  auto *passwort = Control<QLineEdit>(*form, "fld_Passwort");
  passwort->setText(password);
  emit passwort->editingFinished();
}

class TLesenTest : public TZielTest
{
protected:
  // Presses Start; answers the three sums.
  QString Nachlesen(TZielNachlesenForm *form)
  {
    Script.Expect("Vergessen Sie nicht");
    form->btn_Start->click();
    QStringList sums;
    for (const QString &line : LogText(form).section('\n', -4, -2).split('\n'))
      sums += line.section(' ', -1);
    return sums.join(' ');
  }

  // For a scope, as when the network fails.
  auto TakeEventAway()
  {
    const QString here = EventFolder(), away = here + ".away";
    EXPECT_TRUE(QDir().rename(here, away));
    return qScopeGuard([here, away] { EXPECT_TRUE(QDir().rename(away, here)); });
  }
};
