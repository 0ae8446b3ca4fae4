#include "courses/windows/TolvaBahnBahnenForm.h"

#include "courses/Bahnen.h"
#include "foundation/messages/MessageDlg.h"

static const TFormRegistration<TTolvaBahnBahnenForm> Registration;

void TTolvaBahnBahnenForm::BuildCommands(TBuild &menu)
{
  TZRBahnBahnenForm::BuildCommands(menu);
  menu.Item(VN(miBahnInsertAlle), "Alle Posten", "Alle Posten in die Bahn einfuegen", "",
            [this] { RunBahnCommand([this](int bahnNr) { return InsertAlle(bahnNr); }); });
}

void TTolvaBahnBahnenForm::BuildViews()
{
  TZRBahnBahnenForm::BuildViews();
  tvWorkGridDB->Column("Posten")->SetWidth(720);
  tvPosten->AddColumns({{"Score", "Punkte", 70, GridInteger(4), coKeep}});
  ShowCodeCheckColumns();
}

void TTolvaBahnBahnenForm::ShowCodeCheckColumns()
{
  for (const char *name : {"BahnKm", "BahnHm", "CodeCheckTyp", "PNrEnde1"}) {
    tvWorkGridDB->Column(name)->SetVisible(false);
    tvWorkGridDB->Column(name)->SetOption(coNotOffered, true);
  }
}

// Points are worked out anew for every list and slip.
void TTolvaBahnBahnenForm::OpenDatabase()
{
  TZRBahnBahnenForm::OpenDatabase();
  ChipsDa = false;
}

void TTolvaBahnBahnenForm::UpdateMenuExtra()
{
  TZRBahnBahnenForm::UpdateMenuExtra();
  miBahnInsertAlle->setEnabled(!FGeaendert);
  miBahnInsertAlle->setVisible(IsBahnView());
}

void TTolvaBahnBahnenForm::DoNewRecord()
{
  TZRBahnBahnenForm::DoNewRecord();
  if (IsBahnView())
    WorkDB.Set("BahnKm", 0);
  else
    PosbesDB.Set("Score", neuScore);
}

void TTolvaBahnBahnenForm::EingabePruefen()
{
  if (IsBahnView()) {
    for (const char *field : {"ZielStr", "BahnKm", "CodeCheckTyp"})
      WorkDB.Set(field, 0);
    WorkDB.Clear("ZielTyp");
  } else {
    for (const char *name : {"CodeNr", "PBes", "Score"})
      CheckSpalteEingabe(tvPosten->Column(name));
    AbortOnFehler();
  }
  TZRBahnBahnenForm::EingabePruefen();
}

int TTolvaBahnBahnenForm::InsertAlle(int bahnNr)
{
  const MLText caption = "Alle Posten einfuegen";
  if (!WorkDB.IsNull("CodeNr1") &&
      !FrageDlg(this, caption,
                "Diese Bahn hat bereits Posten.\\\\nSie wird mit den restlichen Posten aus dem Postennetz ergaenzt."))
    return bahnNr;
  if (!SetzeAllePostenEin(bahnNr, FormEtappe))
    MeldungDlg(this, caption, "Es konnten nicht alle Posten aus dem Postennetz eingefuegt werden.");
  return bahnNr;
}
