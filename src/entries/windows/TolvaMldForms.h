#pragma once
// The entries window and the entry desk of a score event: with the date of birth, by which rogaining teams are classed,
// and without second cards and individual courses.

#include "entries/windows/ZRMldDirektForm.h"

TGridColumns MitGebDatum(TGridColumns spalten);
bool IsGebDatumNoetig();
void WarnOfTeamKat(QWidget *owner, const TTable &teiln); // when his team does not fit its class

template <class TForm> class TTolvaMeldungen : public TForm
{
public:
  using TForm::TForm;

protected:
  TGridColumns Spalten() override { return MitGebDatum(TForm::Spalten()); }
  void EingabePruefenExtra() override
  {
    if (!IsGebDatumNoetig())
      return;
    if (this->WorkDB.IsNull("GebDatum"))
      this->MarkFeld("GebDatum", "Eingabe fehlt");
    this->AbortOnFehler();
  }
  void WorkDBAfterPost(TTable &table) override
  {
    const bool warNeu = this->WasInsert; // his team is not complete yet
    TForm::WorkDBAfterPost(table);
    if (this->IsTeilnView() && !warNeu && IsGebDatumNoetig())
      WarnOfTeamKat(this, table);
  }
};

class TTolvaMldTeilnehmerForm : public TTolvaMeldungen<TZRMldTeilnehmerForm>
{
  Q_OBJECT
public:
  using TTolvaMeldungen::TTolvaMeldungen;
};

class TTolvaMldDirektForm : public TTolvaMeldungen<TZRMldDirektForm>
{
  Q_OBJECT
public:
  using TTolvaMeldungen::TTolvaMeldungen;
};
