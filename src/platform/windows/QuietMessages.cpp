/*
 * Nests the quiet scopes of one thread; they must end in reverse order.
 */
#include "platform/windows/QuietMessages.h"

#include <utility>

thread_local TQuietMessages *TQuietMessages::Current = nullptr;

TQuietMessages::TQuietMessages()
    : FOuter(std::exchange(Current, this))
{
}

TQuietMessages::~TQuietMessages()
{
  Current = FOuter;
}
