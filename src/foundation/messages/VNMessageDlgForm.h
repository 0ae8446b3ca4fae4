#pragma once

#include "foundation/messages/MessageDlg.h"
#include "foundation/messages/VNCaptionForm.h"

#include <functional>

class QHBoxLayout;
class QScrollArea;
class TVNButton;
class TVNImage;
class TVNLabel;

// As ShowMessageDlg, but the message goes away by itself when isOver says so.
int ShowMessageDlgUntil(const std::function<bool()> &isOver, QWidget *owner, TVNMsgDlgTyp kind, const MLText &caption,
                        const MLText &text);

// The dialog behind the functions of MessageDlg.h. Dialogs with more to say derive from it and fill ShowExtras.
class TVNMessageDlgForm : public TVNCaptionForm
{
  Q_OBJECT
public:
  explicit TVNMessageDlgForm(QWidget *owner); // null: the active window, else the main window
  void SetMessage(TVNMsgDlgTyp kind, const MLText &caption, const MLText &text);
  int ShowModal(const std::function<bool()> &isOver = {}); // mrCancel when it is closed without a button

protected:
  virtual void ShowExtras() {}
  virtual void AdjustLayout(); // the size that suits text and buttons

  TVNButton *btn_Yes, *btn_No, *btn_OK, *btn_Cancel;
  TVNImage *imgIcon;
  TVNLabel *lblText;
  QVBoxLayout *MsgPanel; // below the text: room for extras

private:
  TVNButton *AddButton(const char *name, const MLText &caption, int result);

  QHBoxLayout *BottomPanel;
  QScrollArea *FTextBox;
};
