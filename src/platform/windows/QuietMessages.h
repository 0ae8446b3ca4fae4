#pragma once
// For work that nobody watches, such as a report that prints itself every five minutes: as long as this lives, its
// messages are collected in place of being shown, and its questions are cancelled. Whatever else happens meanwhile, in
// timers and other windows, speaks as always.

#include <QStringList>

class TQuietMessages
{
public:
  TQuietMessages();
  ~TQuietMessages();
  Q_DISABLE_COPY(TQuietMessages)

  QStringList Texts;
  static thread_local TQuietMessages *Current; // null while messages are shown

private:
  TQuietMessages *const FOuter;
};
