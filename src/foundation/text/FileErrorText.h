#pragma once

#include <QString>

// Why a file cannot be read or written, in the user's words; empty for a rare reason. The settings object hands it to
// EFileError.
QString FileErrorText(int systemError);
