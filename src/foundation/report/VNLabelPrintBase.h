#pragma once
// Prints labels; printer and PDF output derive from it. A list fills it label by label, by field number, as it does
// with the columns of a report:
//
//     output.WriteNewHeader();              // a new group, for instance a club
//     output.WriteNewLabel();
//     output.WriteFeld("Meier", 1);         // into every field of that number
//     output.WriteFeld("12:03", 23, 2);     // into the second one
//     output.Print();
//
// The output works on a copy of the layout that it reads from the file, so what was not saved does not reach it.

#include "foundation/report/VNLabelLayout.h"

class TPageCanvas;

class TVNLabelPrintBase
{
public:
  TVNLabelPrintBase(const MLText &title, TVNLabelLayout &labelLayout);
  virtual ~TVNLabelPrintBase();
  Q_DISABLE_COPY(TVNLabelPrintBase)

  bool testModus = false; // frames around labels and texts
  bool KeepQuiet = false; // fields that do not fit are told to the list window, not to the user
  bool ShowBox = true;    // a progress box

  // --- filling
  void WriteNewHeader(int idNr = IdNrNone); // the record of the group
  void WriteNewLabel();
  void WriteFeld(const QString &text, int feldId, int index = 0);
  void WriteFeldtextAll(const QString &text); // into every field but fixed texts and lines
  void WriteEmit(const QString &fileName);    // a read-out picture; the file is deleted
  void DeleteFields(int feldId);              // of the current label
  // With the size of a read-out picture: only those in front of the first that it would cover.
  int GetSerienFeldCount(int feldId, QSize emitPicture = {}) const;

  bool Print(); // true when everything was printed or written; what went wrong was shown

protected:
  const QString Title;
  TVNLabelLayout &OrgLabelLAyout;  // the list's
  TVNLabelLayout PrintLabelLayout; // the copy; InitPrintout turns its positions into dots
  bool IsNewHeader = false;        // the label about to begin is the first of its group
  int HeaderIdNr = IdNrNone;       // the record of its group

  virtual void DoPrint() = 0; // a failure is shown and ends in the silent abort
  virtual void NewPage() = 0;
  virtual TPageCanvas &Canvas() = 0; // of the current page, in dots, from the first dot that the device reaches
  virtual bool BeginsPage() const;   // does the next label begin a page although this one has room?
  void InitPrintout();               // needs the label size of the copy
  void PrintDruckListe();

private:
  enum TKind { Feld, NewLabel, NewHeader, Emit };
  struct TEntry {
    TKind Kind;
    int Number; // index of the field, or the record of the group
    QString Text;
  };
  QList<TEntry> FDruckListe;
  int FWeight = 1;             // pen width of lines
  int FSpalte = 0, FReihe = 0; // of the current label, from 1
  int FPosX = 0, FPosY = 0;

  int FindFeld(int feldId, int index) const;
  int ScaleFields(); // how many do not fit
  void NextLabel();
  void PrintText(const TLabelFeld &feld, const QString &text);
  void PrintPicture(const TGrafikFeld &picture, const QString &fileName);
};
