#pragma once
// Message boxes answered by a script, so that tests run without a person. Whoever shows a modal message asks
// AnswerFromScript first.

#include <QStringList>
#include <functional>
#include <optional>

// While one exists, every message box is answered by it. Expected boxes are named in their order by a part of their
// text; an unexpected one, or an expected one that never came, is a failure that Failures() tells.
class TMessageScript
{
public:
  TMessageScript();
  ~TMessageScript();
  Q_DISABLE_COPY(TMessageScript)

  // 1 OK, 2 Cancel, 6 Yes, 7 No, 12 All; meanwhile: what others do before he answers.
  TMessageScript &Expect(const QString &partOfText, int answer = 1, const std::function<void()> &meanwhile = {});
  QStringList Failures() const; // unexpected boxes, and those still expected
  QStringList Shown() const;    // all texts shown so far
  void Clear();

private:
  friend std::optional<int> AnswerFromScript(const QString &caption, const QString &text);
  struct TExpected {
    QString Text;
    int Answer;
    std::function<void()> Meanwhile;
  };
  QList<TExpected> FExpected;
  QStringList FUnexpected, FShown;
  TMessageScript *FOuter;
};

// The answer of the running script; none when a person is there to answer.
std::optional<int> AnswerFromScript(const QString &caption, const QString &text);
