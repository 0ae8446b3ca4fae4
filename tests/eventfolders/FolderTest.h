#pragma once

#include "kit/DemoTest.h"
#include "kit/WindowKit.h"
#include "shell/forms/BaseDlgForm.h"

// The score demo is the open event "Event" of the root folder. Dialogs are filled by the names of their controls.
class TFolderTest : public TDemoTest
{
protected:
  void SetUp() override
  {
    TDemoTest::SetUp();
    AppCfg->aktDatenVerz = WithSlash(QFileInfo(WithoutSlash(EventFolder())).path());
  }

  static QString Path(const QString &name) { return AppCfg->aktDatenVerz + name; }
  static QString AddDemo(TDemo demo, const QString &name)
  {
    TZipFile(GetSamplesFolder() + QString("Demo%1.vnb").arg(demo), TZipFile::Read).ExtractAll(Path(name));
    return Path(name);
  }
  static int Count(const QString &folder, const QString &name)
  {
    TTable table(folder, name);
    table.Open();
    return table.RecordCount();
  }

  // Texts for edits, true or false for check boxes, numbers for spin edits.
  using TInput = QList<std::pair<QString, QVariant>>;
  static void Fill(QWidget &dialog, const TInput &input)
  {
    for (const auto &[name, value] : input)
      if (auto *edit = dialog.findChild<TVNCustomEdit *>(name)) {
        edit->setFocus();
        edit->selectAll();
        edit->insert(value.toString());
        edit->clearFocus();
      } else if (auto *spin = dialog.findChild<TVNSpinEdit *>(name))
        spin->SetValue(value.toInt());
      else
        Control<QAbstractButton>(dialog, name)->setChecked(value.toBool());
  }

  // Fills the dialog and presses OK. Answers "OK" when it closed, else the mark of a field or "open".
  static QString Run(const QString &className, const TInput &input = {},
                     const std::function<void(QWidget &)> &beforeOK = {})
  {
    QString outcome = "open";
    OnNextDialog([&](QWidget &dialog) {
      Fill(dialog, input);
      if (beforeOK)
        beforeOK(dialog);
      Click(Control<QWidget>(dialog, "btn_OK"));
      for (const auto *mark : dialog.findChildren<TVNFehlerHintPanel *>())
        if (mark->isVisible())
          outcome = mark->text();
    });
    return CreateDlgByName(className, nullptr)->ShowModal() == mrOk ? "OK" : outcome;
  }
};

// Another computer that has the event open as long as this lives, and perhaps reads one card after the other.
class TOtherComputer
{
public:
  explicit TOtherComputer(const QString &folder, bool readsCards = false);
  ~TOtherComputer();

private:
  const std::unique_ptr<QProcess> FProcess;
};
