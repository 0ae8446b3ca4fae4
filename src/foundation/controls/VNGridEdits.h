#pragma once
// Competition times in the cells of a grid. The in-grid editor for whole numbers is the grid's own.
//
//     {"Start1", "Start", 80, GridWKZeit()},
//     auto *zeit = column->EditorAs<TVNDXWKZeitEditProperties>();
//     zeit->SetFormat(SSMMSS, true, WKDaten->GetAktNullzeit(1)); // can change while the grid is open

#include "foundation/text/WKZeit.h"
#include "platform/grid/GridEditor.h"

class TVNDXWKZeitEditProperties : public TGridEditor
{
public:
  QString DisplayText(const QVariant &value) const override;
  Qt::Alignment Alignment() const override { return Qt::AlignRight; }
  bool IsValidChar(const QString &text, int caret, QChar character) const override;
  TGridInput TextToValue(const QString &text) const override { return Lies(text, KeineZeit); }
  TGridInput TextOver(const QVariant &stored, const QString &text) const override;
  std::unique_ptr<TGridEditor> FilterEditor() const override;

  void SetFormat(TWKZeitFormat format, bool absolut, qint32 nullzeit);
  QString Beispiel() const; // of a time as it can be typed

  TWKZeitFormat WKZeitFormat = SSMMSS;
  bool WKZeitAbs = false;
  qint32 WKNullzeit = KeineZeit;
  bool NegativErlaubt = false;
  bool ShowSIErrText = false;
  bool MitStunden = false; // a minute is 0:01:00

private:
  TGridInput Lies(const QString &text, qint32 bisher) const;
};

TGridEditorFactory GridWKZeit(TWKZeitFormat format = SSMMSS);
TGridEditorFactory GridZeitlimit(); // one minute must not look like one hour
