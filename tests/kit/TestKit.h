#pragma once
// What every test stands on:
//
//     class ClubTest : public TAppTest {};
//
//     TEST_F(ClubTest, RefusesASecondClubOfThatName)
//     {
//       Script.Expect("schon vorhanden");
//       ...
//     }
//
// A test has empty user folders and an empty event folder of its own, removed afterwards. A message box that it did not
// expect, an expected one that did not come, a modal dialog that nobody closes, and an internal error fail it.

#include "platform/windows/Feedback.h"
#include "platform/windows/MessageScript.h"

#include <QProcess>
#include <QTemporaryDir>
#include <QtTest/QTest>
#include <array>
#include <gtest/gtest.h>

class TAppTest : public testing::Test
{
public:
  TAppTest();
  ~TAppTest() override;

protected:
  void TearDown() override;

  QString Folder(const QString &name = {}) const; // a new or existing folder below the test's own
  QString EventFolder() const { return Folder("Event"); }

  TMessageScript Script;

private:
  QTemporaryDir FRoot;
};

// Windows that are still open go, without being asked; before what they stand on goes.
void DeleteOpenWindows();
inline constexpr char TestTimerName[] = "TestTimer"; // of a timer of the application that ends with the test
inline constexpr char ExpectedDialog[] = "Expected"; // property of a modal dialog in which a test takes its time

// So that a failed comparison prints the text.
inline void PrintTo(const QString &text, std::ostream *out)
{
  *out << '"' << text.toStdString() << '"';
}

inline std::ostream &operator<<(std::ostream &out, const QString &text)
{
  return out << text.toStdString();
}

QString SourceFolder(); // of the project

// Shows the widget, lets it paint and, when TEST_PICTURES names a folder, saves its picture there. Native captions
// are shown in German for it; what the code has put together or filled into lists stays native.
void TakePicture(QWidget &widget, const QString &name);

// Starts this test program again as another process that runs the named step; see TProcessStep. For tests with several
// computers and for killed programs.
class TProcessStep
{
public:
  TProcessStep(const char *name, int (*step)(const QStringList &arguments));
  static std::unique_ptr<QProcess> Start(const char *name, const QStringList &arguments);
};

// Of all simulated stations this program sees only those that have this folder.
void SeeStationsOf(const QString &folder);

// For a scope: the disk takes no more data, in files of any kind.
class TFullDisk
{
public:
  TFullDisk();
  ~TFullDisk();
  Q_DISABLE_COPY(TFullDisk)

private:
  quint64 FLimit;
};

// For a scope: nothing can be created, replaced or deleted in the folder, also when the tests run as root.
class TReadOnlyFolder
{
public:
  explicit TReadOnlyFolder(const QString &folder);
  ~TReadOnlyFolder();
  Q_DISABLE_COPY(TReadOnlyFolder)

private:
  const QString FFolder;
  std::array<quint32, 6> FRights;
};

int RunTests(int argc, char **argv);
