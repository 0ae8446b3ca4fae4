/*
 * Shows and edits a club together with its addresses: the club of the focused record or, when the
 * grid's own record is a club, only the addresses of that club. ShowClub reads the rows and hands
 * them to the field groups, which remember the texts shown. BeginNeu turns the same edits over to
 * a club that has no row yet, and FNeu marks that state until the next Fill. Pruefen judges what
 * was typed, and Write stores the club, its addresses and the links between them.
 */
#include "entries/windows/ClubPanel.h"

#include "entries/StammPruefung.h"
#include "entries/WKCursor.h"
#include "entries/lists/ClubAdressen.h"
#include "eventdb/event/OLLookups.h"
#include "eventdb/event/TolvaWKDaten.h"

namespace {

QString AdressFeld(int nr)
{
  return "AdressIdNr" + QString::number(nr);
}

// The user may have given the address a name of his own.
QString GetClubAdresseCaption(int nr)
{
  // An address 2 named "Kassier" gives "Kassier (Adresse 2)"; a name that differs from the
  // standard one only in case adds nothing and is left out.
  const QString name = ClubAdresseName(nr), standard = MLTranslate("Adresse") + " " + QString::number(nr);
  return name.compare(standard, Qt::CaseInsensitive) == 0 ? standard : name + " (" + standard + ")";
}

} // namespace

TClubPanel::TClubPanel(QWidget *parent)
    : TDetailPanel(parent)
{
  TBuild page = BuildPage();
  TBuild buttons = page.Row();
  buttons.Add(VN(btn_ClubNeu), "Neuer Verein", "Einen neuen Verein anlegen");
  buttons.Stretch();
  buttons.Add(VN(btn_ClubClose), "", "Vereinsdetails ausblenden")->setFocusPolicy(Qt::NoFocus);

  TBuild club = page.Panel(VN(gb_ClubClub), "Verein");
  Watch(club.Add(VN(fld_ClubClubNr), "Nr"), FClub.Geaendert);
  fld_ClubAbk = AddEdit(club, FClub, "fld_ClubAbk", "Abk", "Abk");
  fld_ClubOrt = AddEdit(club, FClub, "fld_ClubOrt", "Ort", "Ort");
  AddEdit(club, FClub, "fld_ClubNat", "Nat", "Nat");
  AddEdit(club, FClub, "fld_ClubClubOrt", "ClubOrt", "Club_Location");
  AddEdit(club, FClub, "fld_ClubRegion", "Region", "Region");
  FClub.SetZiel("Club", [this] { return fld_ClubClubNr->Value(); });

  for (int nr = 1; nr <= Adressen; ++nr) {
    const QString suffix = QString::number(nr);
    TBuild adresse = page.Panel(gb_ClubAdress[nr], qPrintable("gb_ClubAdress" + suffix));
    gb_ClubAdress[nr]->SetShowOpenButton(true);
    AddEdit(adresse, FAdresse[nr], "fld_Vorname" + suffix, "Vorname", "Vorname");
    AddEdit(adresse, FAdresse[nr], "fld_Name" + suffix, "Name", "Nachname");
    AddAdresse(adresse, FAdresse[nr], suffix);
    // In the club view the link is in the grid's record itself. Elsewhere the stored club is
    // looked up at the moment of the comparison, so a link set by another computer in the meantime
    // is followed. A club that is not found gives a null number, for which FremdeWerte reports
    // nothing.
    FAdresse[nr].SetZiel("Adress", [this, nr] {
      if (IsClubSatz())
        return Satz->Value(AdressFeld(nr));
      TWKCursor stored(*Daten, "Club");
      return stored.Locate("ClubNr", fld_ClubClubNr->Value()) ? stored.Value(AdressFeld(nr)) : QVariant();
    });
  }
}

bool TClubPanel::IsClubSatz() const
{
  return Satz->TableName() == Daten->NameOf("Club");
}

void TClubPanel::Fill()
{
  FNeu = false;
  btn_ClubNeu->setVisible(!IsClubSatz());
  btn_ClubNeu->setEnabled(true);
  gb_ClubClub->setVisible(!IsClubSatz());
  fld_ClubClubNr->setEnabled(false);
  if (IsClubSatz()) {
    SetCaption(FormatClubAbkOrt(Satz->Str("Ort"), Satz->Str("Abk")));
    return ShowClub(*Satz, HasSatz());
  }
  SetCaption(MLTranslate("Vereinsdetails"));
  TWKCursor club(*Daten, "Club");
  ShowClub(club, club.Locate("ClubNr", Satz->Value("ClubNr")));
}

void TClubPanel::ShowClub(const TTable &club, bool found)
{
  fld_ClubClubNr->SetValue(found ? club.Value("ClubNr") : QVariant());
  FClub.Show(club, found);
  gb_ClubClub->setEnabled(found);
  TWKCursor adress(*Daten, "Adress");
  for (int nr = 1; nr <= Adressen; ++nr) {
    // One cursor can serve the addresses in turn because Show copies the texts into the edits.
    // Without a club its link is not even read, and the group is emptied.
    FAdresse[nr].Show(adress, found && adress.Locate("IdNr", club.Value(AdressFeld(nr))));
    gb_ClubAdress[nr]->SetCaption(GetClubAdresseCaption(nr));
    gb_ClubAdress[nr]->SetIsOpen(!FAdresse[nr].IsLeer());
    gb_ClubAdress[nr]->setEnabled(found);
  }
}

void TClubPanel::BeginNeu(const QString &ort)
{
  // BeginEdit comes first because it throws when the record cannot be edited, and then nothing has
  // been cleared yet. ShowClub has to run before the number and the name are filled in, as it
  // empties the edits and resets the change flags of the groups.
  BeginEdit();
  Satz->Clear("ClubNr");
  TWKCursor club(*Daten, "Club");
  ShowClub(club, false);
  FNeu = true;
  SetCaption(MLTranslate("Neuer Verein"));
  gb_ClubClub->setEnabled(true);
  for (TVNGroupbox *adresse : gb_ClubAdress)
    adresse->setEnabled(true);
  fld_ClubClubNr->setEnabled(true);
  fld_ClubClubNr->SetValue(GetNextClubNr(club));
  // Without a given name, number 57 leads to the translated "Verein" followed by 57. The text is
  // selected so that typing replaces it.
  fld_ClubOrt->setText(ort.isEmpty() ? MLTranslate("Verein") + " " + fld_ClubClubNr->text() : ort);
  fld_ClubOrt->selectAll();
  fld_ClubOrt->setFocus();
  btn_ClubNeu->setEnabled(false);
}

QString TClubPanel::NeuerClub() const
{
  return IsNeu() ? FormatClubOrtAbk(fld_ClubOrt->text(), fld_ClubAbk->text()) : QString();
}

QList<TFeldFehler> TClubPanel::Pruefen() const
{
  if (!IsGeaendert() || IsClubSatz())
    return {};
  QList<TFeldFehler> fehler;
  TWKCursor club(*Daten, "Club");
  // Looked up for an existing club too, which leaves the cursor on its row when it is passed to
  // IsClubUnique below.
  const bool vorhanden = club.Locate("ClubNr", fld_ClubClubNr->Value());
  if (IsNeu() && fld_ClubClubNr->IsNull())
    fehler += TFeldFehler{fld_ClubClubNr, "Eingabe fehlt"};
  else if (IsNeu() && vorhanden)
    fehler += TFeldFehler{fld_ClubClubNr, "Club-Nr. schon vorhanden"};
  else if (IsNeu() && IsReserviert(*Daten, "ClubNr", fld_ClubClubNr->Value().toInt()))
    fehler += TFeldFehler{fld_ClubClubNr, "Club-Nr. unzulaessig"};
  // Also checked when only an address was changed. A faulty number and a faulty name are reported
  // together, with one message at most for each.
  if (const QString ort = fld_ClubOrt->text().trimmed(); ort.isEmpty())
    fehler += TFeldFehler{fld_ClubOrt, "Eingabe fehlt"};
  else if (!IsClubUnique(club, ort, fld_ClubAbk->text().trimmed(), IsNeu()))
    fehler += TFeldFehler{fld_ClubOrt, "Verein schon vorhanden"};
  return fehler;
}

void TClubPanel::Write()
{
  if (!IsGeaendert())
    return;
  // The grid's record is the club here, so the address links go straight into it, and posting it
  // is left to the caller.
  if (IsClubSatz())
    return WriteAdressen(*Satz);
  TWKCursor club(*Daten, "Club");
  // The number that Add returns becomes the link in the entry's record. An existing club that is
  // no longer found is left alone, its addresses included.
  if (IsNeu())
    Satz->Set("ClubNr", club.Add(FClub.Werte() + TDefaults{{"ClubNr", fld_ClubClubNr->Value()}}));
  else if (!club.Locate("ClubNr", fld_ClubClubNr->Value()))
    return;
  club.Edit();
  // An existing club gets only the fields that were touched, so what other computers stored in the
  // others stays.
  if (FClub.Geaendert)
    SetWerte(club, IsNeu() ? FClub.Werte() : FClub.GeaenderteWerte());
  // Has to come before Post, because it puts the address numbers into the club row that is still
  // in edit.
  WriteAdressen(club);
  club.Post();
}

void TClubPanel::WriteAdressen(TTable &club) const
{
  for (int nr = 1; nr <= Adressen; ++nr)
    WriteAdresse(FAdresse[nr], club, AdressFeld(nr));
}
