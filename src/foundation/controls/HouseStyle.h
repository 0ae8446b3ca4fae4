/*
 * A proxy style answers whatever it does not override from the style it wraps, so what is declared
 * here covers just the points where the house look departs from that base.
 */
#pragma once
// The widget style behind Style.h: paints every standard control in the house look. Nobody else needs it.

#include <QProxyStyle>

class THouseStyle : public QProxyStyle
{
  Q_OBJECT
public:
  THouseStyle();

  QPalette standardPalette() const override;
  // Overriding this overload hides the ones for palette and application; the using line below
  // brings them back.
  void polish(QWidget *widget) override;
  using QProxyStyle::polish;
  int pixelMetric(PixelMetric metric, const QStyleOption *option, const QWidget *widget) const override;
  int styleHint(StyleHint hint, const QStyleOption *option, const QWidget *widget,
                QStyleHintReturn *data) const override;
  void drawPrimitive(PrimitiveElement element, const QStyleOption *option, QPainter *painter,
                     const QWidget *widget) const override;
  void drawControl(ControlElement element, const QStyleOption *option, QPainter *painter,
                   const QWidget *widget) const override;
  void drawComplexControl(ComplexControl control, const QStyleOptionComplex *option, QPainter *painter,
                          const QWidget *widget) const override;
  // Qt also uses these rectangles for mouse hits, so they must match what drawComplexControl
  // paints.
  QRect subControlRect(ComplexControl control, const QStyleOptionComplex *option, SubControl part,
                       const QWidget *widget) const override;
};
