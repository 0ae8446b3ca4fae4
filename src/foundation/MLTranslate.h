#pragma once

#include <QString>

// The current language's text for a German native text; the native text itself when there is none.
QString MLTranslate(const QString &text);
