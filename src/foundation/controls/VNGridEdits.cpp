#include "foundation/controls/VNGridEdits.h"

#include "foundation/text/MLTranslate.h"

QString TVNDXWKZeitEditProperties::DisplayText(const QVariant &value) const
{
  if (!value.isValid())
    return {};
  TWKZeit zeit(value.toInt(), WKZeitFormat, WKNullzeit, WKZeitAbs);
  zeit.ShowSIErrText = ShowSIErrText;
  return MitStunden ? zeit.RptExcelText() : zeit.RptText();
}

bool TVNDXWKZeitEditProperties::IsValidChar(const QString &, int, QChar character) const
{
  if (character == '-')
    return NegativErlaubt;
  return (character >= '0' && character <= '9') || IsWKZeitSeparator(character);
}

TGridInput TVNDXWKZeitEditProperties::TextOver(const QVariant &stored, const QString &text) const
{
  const TGridInput input = Lies(text, stored.isValid() ? stored.toInt() : KeineZeit);
  return input.Valid && text.trimmed() == EditText(stored).trimmed() ? TGridInput{true, stored, {}} : input;
}

TGridInput TVNDXWKZeitEditProperties::Lies(const QString &text, qint32 bisher) const
{
  TWKZeit zeit(bisher, WKZeitFormat, WKNullzeit, WKZeitAbs);
  if (!zeit.CheckFormat(text) || (zeit.Wert < 0 && !NegativErlaubt && !WKZeitAbs))
    return {false, {}, MLTranslate("Bitte so eingeben") + ": " + Beispiel()};
  return {true, zeit.Wert, {}};
}

QString TVNDXWKZeitEditProperties::Beispiel() const
{
  return TWKZeit(WKZeitAbs ? 0 : 90 * ZeitMinute, WKZeitFormat, WKNullzeit, WKZeitAbs).RptText();
}

std::unique_ptr<TGridEditor> TVNDXWKZeitEditProperties::FilterEditor() const
{
  auto editor = std::make_unique<TVNDXWKZeitEditProperties>();
  editor->SetFormat(WKZeitFormat, WKZeitAbs, WKNullzeit);
  return editor;
}

void TVNDXWKZeitEditProperties::SetFormat(TWKZeitFormat format, bool absolut, qint32 nullzeit)
{
  WKZeitFormat = format;
  WKZeitAbs = absolut;
  WKNullzeit = nullzeit;
}

TGridEditorFactory GridWKZeit(TWKZeitFormat format)
{
  return GridCell<TVNDXWKZeitEditProperties>([=](auto &editor) { editor.WKZeitFormat = format; });
}

TGridEditorFactory GridZeitlimit()
{
  return GridCell<TVNDXWKZeitEditProperties>([](auto &editor) { editor.MitStunden = true; });
}
