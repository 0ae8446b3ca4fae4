#pragma once

#include "foundation/controls/InputControl.h"
#include "foundation/controls/VNFehlerHintPanel.h"

#include <QLabel>
#include <QPointer>
#include <QWheelEvent>

// What all input controls share: the error bubble and the caption label. TBase is the Qt widget they are built on.
template <class TBase> class TVNInput : public TBase, public IVNInputControl
{
public:
  explicit TVNInput(QWidget *parent)
      : TBase(parent)
  {
    this->setFocusPolicy(Qt::StrongFocus); // the wheel scrolls the window, it does not choose another field
  }

  void ShowFehler(const QString &text) override
  {
    if (!FHint)
      FHint = new TVNFehlerHintPanel(this->parentWidget(), this);
    FHint->ShowFehlerText(text);
  }
  void HideFehler() override
  {
    if (FHint)
      FHint->HideFehlerText();
  }
  bool IsFormatFehler() const override { return FHint && FHint->IsFormatFehler; }

  // The caption beside the control: its access key leads here. Outside a layout it is centred on the control.
  void SetEditLabel(QLabel *label)
  {
    FEditLabel = label;
    if (label)
      label->setBuddy(this);
    AlignEditLabel();
  }
  QLabel *EditLabel() const { return FEditLabel; }
  virtual void AlignEditLabel()
  {
    if (FEditLabel && !this->parentWidget()->layout())
      FEditLabel->move(FEditLabel->x(), this->y() + (this->height() - FEditLabel->height()) / 2);
  }

protected:
  TVNFehlerHintPanel *Hint() const { return FHint; }

  void focusInEvent(QFocusEvent *event) override
  {
    TBase::focusInEvent(event);
    if (FHint)
      FHint->raise();
  }
  void wheelEvent(QWheelEvent *event) override
  {
    if (this->hasFocus())
      TBase::wheelEvent(event);
    else
      event->ignore();
  }

private:
  QPointer<TVNFehlerHintPanel> FHint;
  QPointer<QLabel> FEditLabel;
};
