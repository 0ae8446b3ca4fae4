#pragma once
// What the lists about courses, controls and rules share: they show one stage, and name it in their title. A list of a
// score event is its family's list with the points of the controls.

#include "reports/list/BaseReportForm.h"

class TBahnReportForm : public TBaseReportForm
{
  Q_OBJECT
public:
  using TBaseReportForm::TBaseReportForm;

protected:
  virtual bool MitPunkten() const { return false; }
  void UseBahnListe(const TListe &liste, const TAuswahl &auswahl); // for InitReport
  void SetListTitel() override;

  bool LocateBahn(int bahnNr) { return BahnenDB.Locate("BahnNr;TbNr", QVariantList{bahnNr, 1}); }
  QList<int> PostenOf(int bahnNr);
  TFelder BahnMitPunkten(const QVariant &bahnNr); // the fields of a course; none for an unknown one
  void LoadBahnKatLines(int aznr, int bahnNr);    // the names of its classes
  // As many lines as the layout needs for the texts. With a closing text, that one never stands alone.
  void LoadReihe(int aznr, int feldId, const QStringList &texts, const TFelder &firstLine = {}, bool closing = false);
  void LoadAnzahl(const MLText &text, int anzahl); // of all rows of the selection

  // A column of a selection that shows the name for the number in a field: "???" for an unknown one.
  static TAuswahl::TText NameOf(const QString &field, const QString &table, const QString &key, const QString &name);

  TTable BahnenDB, RefBahnenDB, PosbesDB, KatDB;
  bool ColorRecords = false; // in HTML, where further lines follow that of a record
};
