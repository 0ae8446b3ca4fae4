/*
 * Holds what the link dialogs of all services share, with WK as the draft between the database and
 * the controls. BuildControls reads it, a search puts another event into it through Zeige, and
 * DoOK writes it back. Derived forms supply the controls for the access, read them into WK in
 * LeseZugang and do the search itself. FGefunden remembers the last assigned event with its key
 * and server, so that a change of server or key can be noticed.
 */
#include "online/windows/WebCfgForm.h"

#include "foundation/text/Allgemein.h"
#include "online/WebAntwort.h"
#include "online/windows/WebAnzeige.h"
#include "platform/files/IniFile.h"
#include "platform/windows/Feedback.h"

static constexpr char VonKey[] = "FromDate", BisKey[] = "ToDate";

TWebCfgForm::TWebCfgForm(QWidget *owner, TDienst dienst, int helpContext)
    : TBaseDlgForm(owner),
      Dienst(GetWebDienst(dienst)),
      FHelpContext(helpContext)
{
}

void TWebCfgForm::BuildControls(TBuild &page)
{
  // This happens on opening, so it stands even if the user cancels. WK must be read before
  // BuildZugang, because the derived forms fill their controls from it.
  CreateWebWK(Dienst);
  WK = FGefunden = ReadWebWK(Dienst);
  setWindowTitle(Dienst.FuerDienst("Eventor - Einstellungen"));
  HelpContext = FHelpContext;
  BuildZugang(page);
  BuildWebWK(page, Dienst);
}

void TWebCfgForm::DoInit()
{
  ShowWebWK(*this, Dienst, WK);
  // The date fields exist only if the derived form called BuildZeitraum. DoOK makes the same test.
  if (!fld_AnfDatum)
    return;
  const TIniFile ini(GetIniDateiName());
  const int jahr = QDate::currentDate().year();
  const auto read = [&](const char *key, const QDate &standard) {
    return QDate::fromString(ini.ReadString(objectName(), key, standard.toString(Qt::ISODate)), Qt::ISODate);
  };
  fld_AnfDatum->SetDate(read(VonKey, QDate(jahr, 1, 1)));
  fld_EndeDatum->SetDate(read(BisKey, QDate(jahr, 12, 31)));
}

// --- the search

TBuild TWebCfgForm::BuildZeitraum(TBuild &page)
{
  TBuild group = page.Panel("gb_Suchen", Dienst.FuerDienst("Wettkampf in Eventor suchen und zuordnen"));
  group.Add(VN(fld_AnfDatum), "von");
  group.Beside(VN(fld_EndeDatum), "bis");
  group.Beside<TVNButton>("btn_WKSuchen", "Suchen", Dienst.FuerDienst("Wettkampf in Eventor suchen und zuordnen"),
                          [this] { btn_SuchenClick(); });
  return group;
}

// A date that the user has cleared is left out of the query, which is then not limited on that
// side.
TWebWerte TWebCfgForm::Zeitraum(const QString &von, const QString &bis) const
{
  TWebWerte werte;
  for (const auto &[name, feld] : {std::pair(von, fld_AnfDatum), std::pair(bis, fld_EndeDatum)})
    if (!feld->IsNull())
      werte.emplaceBack(name, feld->Date().toString(Qt::ISODate));
  return werte;
}

void TWebCfgForm::btn_SuchenClick()
{
  ClearFehler();
  CheckZugang();
  // Missing entries end the search here, before LeseZugang changes WK and before a request goes
  // out.
  AbortOnFehler();
  LeseZugang();
  const TWaitCursor wartend;
  Suche();
}

QList<TWebWK> TWebCfgForm::LadeWettkaempfe(const TWebWerte &werte)
{
  const QString datei = Abfrage().Get(TAufruf::Wettkaempfe, werte);
  return LiesAntwort(this, [&] { return ReadWettkaempfe(Dienst.Dienst, datei); });
}

TWebAuswahl TWebCfgForm::WKAuswahl(const QList<TWebWK> &liste, const QList<TSpalte> &spalten) const
{
  TWebAuswahl auswahl{
      .Name = "WKListe",
      .Titel = Dienst.FuerDienst("Waehlen Sie den richtigen Wettkampf aus Eventor!"),
      .OhneZeilen = "Kein Wettkampf gefunden",
      .HelpContext = HelpContext,
      .Spalten = {{"IdNr", "Nr", 80}, {"WKBez", "Bezeichnung", 260}, {"WKNzDatum", "Datum", 90, GridDate(), coNone, 1}},
      .LetzteZeile = true};
  // The columns of the service follow the three fixed ones, and the values below are added in the
  // same order. Both must stay in step.
  for (const TSpalte &spalte : spalten)
    auswahl.Spalten += spalte.Spalte;
  for (const TWebWK &wk : liste) {
    QVariantList zeile{IntToVar(wk.IdNr), wk.Bez, wk.NzDatum.isValid() ? wk.NzDatum.date() : QVariant()};
    for (const TSpalte &spalte : spalten)
      zeile += spalte.Wert(wk);
    auswahl.Zeilen += zeile;
  }
  return auswahl;
}

void TWebCfgForm::WaehleWettkampf(const QList<TWebWK> &liste, const QList<TSpalte> &spalten)
{
  const auto dialog = CreateDlg<TWebAuswahlForm>(this, WKAuswahl(liste, spalten));
  // WKAuswahl adds one row for each event in the order of the list, so the chosen index fits
  // liste.
  if (dialog->ShowModal() == mrOk)
    Zeige(liste[dialog->Gewaehlt()]);
}

// --- the event

void TWebCfgForm::Zeige(const TWebWK &gefunden)
{
  // Only the event is replaced. Key and server, and for Eventor and Oris the club, are taken over
  // from the former WK; for the other services the club belongs to the event found.
  const TWebWK zugang = std::exchange(WK, gefunden);
  WK.Key = zugang.Key;
  WK.Installation = zugang.Installation;
  WK.IstTest = zugang.IstTest;
  if (Dienst.Dienst == TDienst::Eventor || Dienst.Dienst == TDienst::Oris) { // the club is the user's
    WK.ClubId = zugang.ClubId;
    WK.Club = zugang.Club;
    WK.ClubKurz = zugang.ClubKurz;
  }
  // An empty event does not overwrite FGefunden, so ServerGeaendert can bring the last one back.
  if (gefunden.IstZugeordnet())
    FGefunden = WK;
  ShowWebWK(*this, Dienst, WK);
}

// LeseZugang must come first, as IstSelberServer compares with the server now in WK. If the user
// ticks the test system, the event vanishes; if he unticks it, FGefunden is shown again.
void TWebCfgForm::ServerGeaendert()
{
  LeseZugang();
  Zeige(IstSelberServer(FGefunden) ? TWebWK(FGefunden) : TWebWK());
}

bool TWebCfgForm::IstSelberServer(const TWebWK &wk) const
{
  return wk.Installation == WK.Installation && wk.IstTest == WK.IstTest;
}

// Reads the record afresh and changes only the access in it, because WK may hold an event not yet
// confirmed by OK. If the stored event is on another server, nothing is written: its number would
// otherwise point to a different event there.
void TWebCfgForm::StoreZugang()
{
  TWebWK wk = ReadWebWK(Dienst);
  if (wk.IstZugeordnet() && !IstSelberServer(wk))
    return;
  wk.Key = WK.Key;
  wk.ClubId = WK.ClubId;
  wk.Club = WK.Club;
  wk.ClubKurz = WK.ClubKurz;
  wk.Installation = WK.Installation;
  wk.IstTest = WK.IstTest;
  WriteWebWK(Dienst, wk);
}

void TWebCfgForm::EingabePruefen()
{
  LeseZugang();
  // ol-events and OResults may leave the type empty; for the others it is required, and for Oris
  // the sport as well.
  const bool hatTyp = Dienst.Dienst != TDienst::OlEvents && Dienst.Dienst != TDienst::OResults;
  if (!WK.IstZugeordnet() || !WK.NzDatum.isValid() || (hatTyp && WK.Typ.isEmpty()) ||
      (Dienst.Dienst == TDienst::Oris && WK.Sport.isEmpty()))
    MarkiereWettkampf();
}

void TWebCfgForm::MarkiereWettkampf()
{
  // The mark goes to the name, a field that BuildWebWK creates for every service.
  AddFeldFehler(FindWebWKFeld(*this, Dienst, "Bez"),
                Dienst.FuerDienst("Bitte ordnen Sie den richtigen Wettkampf aus Eventor zu!"));
}

void TWebCfgForm::DoOK()
{
  if (fld_AnfDatum) {
    TIniFile ini(GetIniDateiName());
    ini.WriteString(objectName(), VonKey, fld_AnfDatum->Date().toString(Qt::ISODate));
    ini.WriteString(objectName(), BisKey, fld_EndeDatum->Date().toString(Qt::ISODate));
    ini.Save();
  }
  // WK already holds what the controls say, since EingabePruefen has called LeseZugang.
  WriteWebWK(Dienst, WK);
}
