#pragma once

#include "chipreading/net/ReaderServer.h"
#include "chipreading/windows/TolvaZielChipsLesenForm.h"

// "Chips einlesen" with the cards of other computers as well; it prints their slips and asks their questions.
class TTolvaZielChipReaderServerForm : public TTolvaZielChipsLesenForm
{
  Q_OBJECT
public:
  explicit TTolvaZielChipReaderServerForm(QWidget *owner);
  TReaderServer Server;

protected:
  TListe Art() const override;
  void StartStation() override;
  void BuildNetzwerk(TBuild &panel) override;
  void StartNetzwerk() override;
  void DoBeforeClose() override;
};
