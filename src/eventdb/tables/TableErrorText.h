#pragma once

#include "foundation/text/MLTranslate.h"

MLText TableErrorText(int code); // what the user is told of an ETableError; empty for an unknown one
