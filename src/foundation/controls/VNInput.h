#pragma once

#include "foundation/controls/InputControl.h"
#include "foundation/controls/Style.h"
#include "foundation/controls/VNFehlerHintPanel.h"

#include <QAbstractScrollArea>
#include <QApplication>
#include <QPointer>
#include <QWheelEvent>

// Would the key put a character into a text? False for commands and shortcuts.
bool IsTypedText(const QKeyEvent &event);

// What all input controls share: the error bubble and the read-only state. TBase is the Qt widget they are built on.
template <class TBase> class TVNInput : public TBase, public IVNInputControl
{
public:
  explicit TVNInput(QWidget *parent)
      : TBase(parent)
  {
    this->setFocusPolicy(Qt::StrongFocus); // the wheel scrolls the window, it does not choose another field
    if constexpr (requires { this->setTextMargins(2, 0, 2, 0); })
      this->setTextMargins(2, 0, 2, 0);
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

  // What a window changes about the look; it lasts while the control is read-only.
  void SetReadOnlyColor(const QColor &color, int alpha)
  {
    if (this->isReadOnly())
      SetColor(QPalette::Base, QColor(color.red(), color.green(), color.blue(), alpha));
  }
  void SetFontColor(const QColor &color) { SetColor(QPalette::Text, color); }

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
    if (std::is_base_of_v<QAbstractScrollArea, TBase> || this->hasFocus())
      TBase::wheelEvent(event);
    else
      event->ignore();
  }
  void changeEvent(QEvent *event) override
  {
    TBase::changeEvent(event);
    if constexpr (requires { this->isReadOnly(); })
      if (event->type() == QEvent::ReadOnlyChange) {
        this->setFocusPolicy(this->isReadOnly() ? Qt::NoFocus : Qt::StrongFocus);
        SetColor(QPalette::Base, this->isReadOnly() ? VNColor::Light : QApplication::palette(this).base().color());
      }
  }

private:
  void SetColor(QPalette::ColorRole role, const QColor &color)
  {
    QPalette colors = this->palette();
    for (const auto group : {QPalette::Active, QPalette::Inactive})
      colors.setColor(group, role, color);
    this->setPalette(colors);
  }

  QPointer<TVNFehlerHintPanel> FHint;
};
