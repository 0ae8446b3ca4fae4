#pragma once
// The labels of a list: a sheet of equal labels, and what stands on each of them.

#include "foundation/report/LabelFeld.h"
#include "foundation/report/LayoutFile.h"

struct TLabelFeldDef {
  MLText Name;
  int FeldId;
};

class TVNLabelLayout : public TLayoutFile
{
public:
  explicit TVNLabelLayout(QWidget *reportForm = nullptr);

  TLabelFeldListe FeldListe;
  bool AllowEmitLabel = false; // the list brings read-out pictures

  // --- what the list offers to the label editor
  QList<TLabelFeldDef> DefListe;
  void InsertFeldDef(const MLText &name, int feldId);
  void InsertCommonFeldDef();

  // --- the sheet
  int AnzSpalten = 1, AnzReihen = 1; // labels side by side, and below each other
  int ORandMM = 0, URandMM = 0, LRandMM = 0, RRandMM = 0;

  // --- the same in dots of the printer or PDF page, from the first dot that it reaches. Known after CalcLabelSize: it
  // asks the printer, which takes its time, so reading a layout does not.
  double HorzFaktor = TPrinterInfo::DotsPerMM, VertFaktor = TPrinterInfo::DotsPerMM; // dots in a millimetre
  int LRand = 0, RRand = 0, URand = 0, ORand = 0;
  int DruckBreite = 0, Druckhoehe = 0; // of all labels
  int LabelBreite = 0, LabelHoehe = 0; // of one
  void CalcLabelSize();                // for the chosen printer
  void CalcLabelSize(const TPrinterInfo &sheet, double oben, double unten, double links,
                     double rechts); // margins in mm

  // --- the layout file
  bool ReadFromFile(const QString &fileName = {}, int layoutId = -1, bool autoreset = false) override;
  void CopyFrom(TVNLabelLayout &layout); // the current layout, as it is in memory
  bool SaveGeneralSettings(const QString &fileName = {}) override;
  bool SavePrinterSettings(const QString &fileName = {}) override;
  bool SavePdfSettings(const QString &fileName = {}) override;
  bool SaveLAyoutSettings(const QString &fileName = {});

private:
  void ReadLayout(TIniFile &ini);
  void WriteLayout(TIniFile &ini) override;
  void SheetKeys(TIniGroup &group);
  void MarginKeys(TIniGroup &group);
  void WriteFields(TIniFile &ini);
  void WritePrinter(TIniFile &ini);
};
