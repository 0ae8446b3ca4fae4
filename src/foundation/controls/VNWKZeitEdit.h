#pragma once

#include "foundation/controls/VNCustomEdit.h"
#include "foundation/text/WKZeit.h"

// Competition times. The typed text may use "," "." or the locale's separator; leaving the edit shows it in the format.
//
//     fld_Start->SetWKZeitAbs(true); // a clock time
//     fld_Start->SetWKNullzeit(WKDaten->Nullzeit());
//     fld_Start->SetWert(teiln.Int("Start1"));
class TVNWKZeitEdit : public TVNCustomEdit
{
  Q_OBJECT
public:
  using TVNCustomEdit::TVNCustomEdit;

  qint32 Wert() const { return FZeit.Wert; } // KeineZeit = empty
  qint32 WKNullzeit() const { return FZeit.Nullzeit; }
  bool WKZeitAbs() const { return FZeit.WKZeitAbs; }

  void SetWert(qint32 wert) // in place of whatever was typed
  {
    FZeit.Wert = wert;
    ValueToText();
  }
  void SetWKZeitFormat(TWKZeitFormat format) { Change(FZeit.WKZeitFormat, format); }
  void SetWKNullzeit(qint32 nullzeit) { Change(FZeit.Nullzeit, nullzeit); }
  void SetWKZeitAbs(bool absolut) { Change(FZeit.WKZeitAbs, absolut); }

  void SetMitStunden(bool on) { Change(FMitStunden, on); }            // to read: a minute is 0:01:00
  void SetNegativErlaubt(bool allowed) { FNegativErlaubt = allowed; } // clock times may always be before the zero time

  bool IsNull() const override { return text().isEmpty() || FZeit.Wert == KeineZeit; }

protected:
  bool IsValidChar(QChar key) override;
  bool TextToValue() override;
  void ClearValue() override { SetWert(KeineZeit); }
  void ValueToText() override { setText(FMitStunden ? FZeit.RptExcelText() : FZeit.RptText()); }

private:
  template <class T> void Change(T &field, T value)
  {
    if (std::exchange(field, value) != value)
      ValueToText();
  }

  TWKZeit FZeit = TWKZeit(KeineZeit, SSMMSS, KeineZeit, false);
  bool FNegativErlaubt = false, FMitStunden = false;
};
