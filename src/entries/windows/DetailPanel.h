#pragma once
// A slider at the right of the entries window that shows what belongs to the grid's record but lies in another table.
// Typing into it puts that record into edit; what was typed is checked and written when the record is posted.

#include "eventdb/tables/WKTables.h"
#include "foundation/controls/Build.h"
#include "foundation/controls/SlidePanel.h"
#include "foundation/controls/VNCustomEdit.h"

class TTable;
class TUrWKDaten;

// Edits that stand for text fields of one record.
class TFeldGruppe
{
public:
  void Add(TVNTextEdit *edit, const QString &field) { FEdits += {edit, field, {}}; }
  // The record that it will be written to; another computer may have linked another one since it was shown.
  void SetZiel(const QString &tabelle, const std::function<QVariant()> &nr)
  {
    FTabelle = tabelle;
    FNr = nr;
  }
  void Show(const TTable &table, bool found); // its current record, or nothing
  void Take(const TTable &table);             // the texts of another record, as if typed
  bool IsGenommen() const { return !FEdits.first().Gezeigt; }
  bool IsLeer() const;
  bool WirdLeer(const TTable &table) const; // its record, once what was typed is written
  TDefaults Werte() const;
  TDefaults GeaenderteWerte() const;                  // what was not touched belongs to the other computers
  QString FremdeWerte(const TUrWKDaten &daten) const; // a line for each that another computer has changed as well
  bool Geaendert = false;

private:
  struct TFeld {
    TVNTextEdit *Edit;
    QString Name;
    std::optional<QString> Gezeigt; // as stored
    bool IsGeaendert() const { return Edit->text() != Gezeigt; }
  };
  void SetTexte(const TTable &table, bool found);

  QList<TFeld> FEdits;
  QString FTabelle;
  std::function<QVariant()> FNr;
};

struct TFeldFehler {
  QWidget *Control;
  MLText Text;
};

class TDetailPanel : public TVNSlidePanel
{
  Q_OBJECT
public:
  explicit TDetailPanel(QWidget *parent);
  void SetSatz(TTable *satz) { Satz = satz; }
  const TUrWKDaten *Daten = nullptr; // the open event, or an archive
  void Reload();                     // forgets what was typed
  bool IsGeaendert() const { return FGeaendert; }
  QString FremdeWerte() const; // what other computers have stored since where he has typed
  virtual QList<TFeldFehler> Pruefen() const = 0;
  virtual void Write() = 0; // in the batch of the record, which gets the links; it may have to be repeated

signals:
  void Typed();
  void EnterPressed();

protected:
  virtual void Fill() = 0;
  TBuild BuildPage(); // scrolls when the window is too low for it
  TVNTextEdit *AddEdit(TBuild &box, TFeldGruppe &gruppe, const QString &name, const QString &field,
                       const MLText &caption);
  void AddAdresse(TBuild &box, TFeldGruppe &gruppe, const QString &suffix); // all but the name
  void Watch(TVNCustomEdit *edit, bool &geaendert);
  void BeginEdit(); // an abort leaves everything as it was
  bool HasSatz() const;
  // The address that the field of the record in edit links to; an empty one is deleted.
  void WriteAdresse(const TFeldGruppe &gruppe, TTable &owner, const QString &linkField,
                    const TDefaults &more = {}) const;

  TTable *Satz = nullptr;
  bool FFilling = false;

private:
  QList<const TFeldGruppe *> FGruppen;
  bool FGeaendert = false;
};
