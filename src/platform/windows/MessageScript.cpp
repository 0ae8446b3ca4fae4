/*
 * Scripts form a stack through Current: a new one puts itself on top, and its destructor brings
 * back the one before. AnswerFromScript compares a message only with the first expectation of the
 * top script, so boxes must come in the order in which they were expected.
 */
#include "platform/windows/MessageScript.h"

#include "platform/windows/Abort.h"
#include "platform/windows/Undisturbed.h"

namespace {
TMessageScript *Current = nullptr;
} // namespace

TMessageScript::TMessageScript()
    : FOuter(std::exchange(Current, this))
{
}

TMessageScript::~TMessageScript()
{
  Current = FOuter;
}

TMessageScript &TMessageScript::Expect(const QString &partOfText, int answer, const std::function<void()> &meanwhile)
{
  FExpected.append({partOfText, answer, meanwhile});
  return *this;
}

QStringList TMessageScript::Failures() const
{
  QStringList failures;
  for (const QString &text : FUnexpected)
    failures += "unexpected message: " + text;
  for (const TExpected &expected : FExpected)
    failures += "message did not come: " + expected.Text;
  return failures;
}

QStringList TMessageScript::Shown() const
{
  return FShown;
}

void TMessageScript::Clear()
{
  FExpected.clear();
  FUnexpected.clear();
  FShown.clear();
}

std::optional<int> AnswerFromScript(const QString &caption, const QString &text)
{
  constexpr int Cancel = 2;
  // Comes before any script is asked, so an expectation cannot excuse a message inside undisturbed
  // work.
  if (IsUndisturbed()) { // nobody may wait for an answer now
    ReportDisturbance("message " + text);
    Abort();
  }
  if (!Current)
    return std::nullopt;
  const QString all = caption + ": " + text;
  Current->FShown += all;
  if (!Current->FExpected.isEmpty() && all.contains(Current->FExpected.first().Text)) {
    // Taken off the list before Meanwhile runs, because that may show further boxes, which are
    // then matched with the next expectation.
    const auto expected = Current->FExpected.takeFirst();
    if (expected.Meanwhile)
      expected.Meanwhile();
    return expected.Answer;
  }
  Current->FUnexpected += all;
  return Cancel;
}
