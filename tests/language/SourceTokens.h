#pragma once

#include <QList>
#include <QString>

// A C++ source as tokens, without comments and preprocessor lines. Adjacent string literals are one, and
// VN(member) is what the macro makes of it.
struct TToken {
  enum TKind { End, Name, Literal, Number, Sign };
  TKind Kind = End;
  QString Text; // of a literal: what it stands for; signs are single characters, except "::", "->", "==" and "!="
  int Line = 0;

  bool Is(const char *text) const { return Kind != Literal && Text == QLatin1StringView(text); }
};

QList<TToken> ReadTokens(const QString &source);
