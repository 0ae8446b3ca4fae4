#pragma once
// What makes a result list by classes one of the print service: it prints one class at a time, for the runner whose
// card was read. The window has this as a member and hands these hooks on:
//
//     TKatDruck Druck{*this};
//
//     DoAfterCreate: Druck.Prepare();
//     DoBeforeLoad:  the base, then Druck.WriteKopf();

#include <QObject>

class TBaseReportForm;

class TKatDruck : public QObject
{
public:
  explicit TKatDruck(TBaseReportForm &form)
      : Form(form)
  {
  }

  void Prepare(); // hides what the service does not need
  void WriteKopf();

  bool SetPrinter();                                 // false when the user cancelled
  void PrintReport(const QString &teiln, int katNr); // with this text above the list; aborts when it was not printed

  TBaseReportForm &Form;

private:
  QString FTeiln;
};
