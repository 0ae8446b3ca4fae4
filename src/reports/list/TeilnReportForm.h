#pragma once
// A list of entries, whatever it tells of them: it has their tables, a stage and a time format, and can put them into
// groups.
//
//     UseGruppierung(NachVereinen);                      // in InitReport
//
//     const QList<int> teiln = TeilnDerGruppe();         // in LoadRecord
//     Kopf().Add(GruppenFelder(AnzahlText(teiln.size()))).Write(clubNr);
//     for (const int idNr : teiln)
//       if (TeilnDB.Locate("IdNr", idNr))
//         Zeile(1).Add(TeilnFelder(Quelle(), FormEtappe)).Write(idNr);

#include "eventdb/export/TeilnExport.h"
#include "reports/list/BaseReportForm.h"
#include "reports/list/Gruppierung.h"

class TTeilnReportForm : public TBaseReportForm
{
  Q_OBJECT
public:
  using TBaseReportForm::TBaseReportForm;

protected:
  void InitReport() override;
  void OpenDatabase() override;

  TTable TeilnDB, RefTeilnDB, RefTeamDB, KatDB, ClubDB, AdressDB, BahnenDB; // without filters, and left so
  TXMLWahl XMLWahl;                                                         // of its export
  TTeilnQuelle Quelle(bool nameIsTeam = false);                             // for field sets, exports and labels
  TErgRegeln Regeln = TErgRegeln::DesWettkampfs;                            // of its results
  // Runs the step with RefTeilnDB on each member of the team of the current entry.
  void ForMitglieder(const std::function<void()> &step);
  int CountMitglieder();
  static bool HatKat(const std::function<bool(const TTable &)> &test); // any of them, for options that few events need
  static bool HatKatOhneWertung();

  // With the selection of the grouping, or with another one of the same keys.
  void UseGruppierung(const TGruppierung &gruppierung) { UseGruppierung(gruppierung, gruppierung.Auswahl()); }
  void UseGruppierung(const TGruppierung &gruppierung, const TAuswahl &auswahl);
  // Is the entry on which TeilnDB stands one of the list? Unless a list says otherwise: entered for the stage, and
  // a single runner or the leader of a team.
  virtual bool NimmtTeil();
  void ShowBahnHinweis(); // above a list of all stages by course
  bool HatGruppierung() const { return FGruppierung; }
  bool IsGruppiertNach(const TGruppierung &gruppierung) const { return FGruppierung == &gruppierung; }
  QList<int> TeilnDerGruppe(); // of the row in LoadRecord, in the order that the user chose
  TFelder GruppenFelder(const QString &suffix = {});
  // Any other groups, in one pass through the entries.
  TGruppen Gruppieren(const TGruppierung &gruppierung, const std::function<bool()> &nimmtTeil);
  static QString AnzahlText(qsizetype count) { return "  (" + QString::number(count) + ')'; }

private:
  const TGruppierung *FGruppierung = nullptr;
  std::optional<TGruppen> FGruppen;
};
