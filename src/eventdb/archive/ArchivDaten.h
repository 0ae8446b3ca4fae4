#pragma once
// The open archive: runners, clubs, addresses and classes that are kept from one event to the next.

#include "eventdb/event/UrWKDaten.h"

class TArchivDaten : public TUrWKDaten
{
public:
  TArchivDaten()
      : TUrWKDaten("V120AC")
  {
  }
  QDateTime NzDatum; // reference date

  // Creates the folder with empty tables; an archive that is there already is replaced. Called on an object without an
  // open folder. Fill the class types of the new archive with InitArKatTypDB.
  void CreateNeuesArchiv(const QString &folder) const;
  static bool InitArKatTypDB(TTable &katTyp) { return FillKatTypen(katTyp, "Cat_type_", 10); }

  QString NameOf(const QString &tableName) const override;
  MLText GetIncompleteDataText() const override;
  QList<TWKTable> Tables() const override;

protected:
  void SetDirectories() override;
  bool ConfirmDBUpdate() override;
  QList<TCfgField> CfgFields() override;
  QList<TUpdateStep> UpdateSteps() override;
};

// The archive that the user has chosen, open for as long as a window lives; null when there is none. One that cannot be
// opened is not the chosen one any more; the user is told why, unless it is simply gone and the window does without.
std::unique_ptr<TArchivDaten> OpenLastArchiv(bool isNeeded = true);
