#pragma once
// The organiser before the running program, with mouse and keys: he finds a command in its menu, fills in its dialog,
// prints, and writes files.
//
//     TBaseWorkForm *form = Open<TBaseWorkForm>("miBahnBahnen");
//     const QString page = Drucke(Open<TBaseReportForm>("miRptErgKatOffz"));

#include "chipreading/windows/TolvaZielChipsLesenForm.h"
#include "kit/ListKit.h"
#include "kit/MainTest.h"
#include "kit/MeldeKeys.h"
#include "kit/PdfKit.h"
#include "platform/canvas/Printers.h"
#include "simulator/SimStation.h"

class TOrganisator : public TMainTest
{
protected:
  void SetUp() override
  {
    TMainTest::SetUp();
    UseFilePrinters(Folder("Drucker"), {"Test"});
  }

  // --- the main window

  void Choose(const QString &command) const
  {
    Activate(Main.get());
    for (const TMenu &menu : MainMenus())
      for (const TMenuGroup &group : menu.Groups)
        if (std::ranges::count(group.Commands, command, &TCommand::Name))
          Click(Item(menu.Name));
    ASSERT_TRUE(Item(command)->isVisible() && Item(command)->isEnabled()) << command;
    Click(Item(command));
  }

  template <class TForm> TForm *Open(const QString &command) const
  {
    const QList<TWindowForm *> before = Forms();
    Choose(command);
    auto *form = Forms().size() > before.size() ? qobject_cast<TForm *>(Forms().last()) : nullptr;
    if (!form)
      throw std::runtime_error(qPrintable(command + " has not opened its window"));
    Activate(form);
    return form;
  }

  static void NextTab() { PressKey(Qt::Key_Tab, Qt::ControlModifier); }
  static void PreviousTab() { PressKey(Qt::Key_Tab, Qt::ControlModifier | Qt::ShiftModifier); }

  // --- the finish

  void BeginneEinlesen()
  {
    Lesen = Open<TTolvaZielChipsLesenForm>("miZielChipsLesen");
    ConfirmNextDialog();                                             // printer and paper
    QTest::keyClick(Lesen->Schnellw.fld_SchnellwModus, Qt::Key_End); // automatic slips
  }

  // What the operator reads in the line of this card.
  QString Lies(const QString &karte)
  {
    const qsizetype lines = ListShape(Lesen).count('1');
    EXPECT_TRUE(Station.Read(karte));
    EXPECT_TRUE(RunUntil([&] { return ListShape(Lesen).count('1') > lines && Lesen->Schnellw.Anzahl() == 0; }));
    return ListText(Lesen, {fidName, fidScoreErgebnis, fidText}).section('\n', -1).remove('\001');
  }
  QString Fehlende() // the list stays open behind the others
  {
    if (FehlendeListe)
      Choose("miZielReportsPruefen");
    else
      FehlendeListe = Open<TBaseReportForm>("miZielReportsPruefen");
    return ListText(FehlendeListe, {fidNachname}).simplified();
  }

  // --- what comes out

  // The text of each job that has left the printer since the last call.
  QStringList Gedruckt() const
  {
    QStringList jobs;
    for (const QFileInfo &job : QDir(Folder("Drucker")).entryInfoList(QDir::Files)) {
      jobs += PdfPages(job.filePath()).join('\n');
      QFile::remove(job.filePath());
    }
    return jobs;
  }

  QString Drucke(TBaseReportForm *list) const
  {
    ConfirmNextDialog();
    Click(list->miDrucker);
    return Gedruckt().join('\n');
  }

  QString Schreibe(QWidget *item, const QString &name, const TDialogInput &format = {}) const
  {
    const QString fileName = JoinPath(Folder("Stick"), name);
    ConfirmNextDialog(format + TDialogInput{{"fld_Dateiname", fileName}});
    Click(item);
    KeepFile(fileName);
    return fileName;
  }

  TSimStation Station;
  TTolvaZielChipsLesenForm *Lesen = nullptr;
  QPointer<TBaseReportForm> FehlendeListe;
};
