#pragma once
// Every text that the user sees passes through here. In the code it stands as the German native text, ASCII only
// ("ueber"), and data/Tolvaro.MLF has its Deutsch and its English.

#include <QString>

// A native text that will be translated by whoever takes it. Use it in place of QString for parameters, fields, tables
// and results that hold one: the test "Language" finds the texts by it and fails for each that has no translation.
//     void AddMenuItem(const QString &name, const MLText &caption);
using MLText = QString;

class QWidget;

// The current language's text; the native text itself when there is none. "\\\\n" in the code is a line break.
QString MLTranslate(const MLText &text);
void MLTranslateForm(QWidget *form); // captions, titles and hints of all its controls
