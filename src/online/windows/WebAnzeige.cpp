/*
 * One table, WebFelder, drives both the building and the filling of the read-only group for the
 * linked event. BuildWebWK creates an edit for each entry that applies to the service, and
 * ShowWebWK finds these edits again by object name, so both take the name from FeldName. No
 * pointers are kept between the calls: the children of the form are the only state, and a field
 * that was not built is skipped. BuildServer adds a panel of its own, for Eventor alone.
 */
#include "online/windows/WebAnzeige.h"

#include "foundation/controls/VNCustomEdit.h"
#include "foundation/text/FieldText.h"

namespace {

const QString Staging = "STAGING!!", TestEventor = "TestEventor";

QString ZeitOf(const TWebWK &wk)
{
  return TWKZeit(wk.Nullzeit, SSMMSS, 0, true).RptText();
}

// An empty Dienste means every service. A Name may stand in several entries, as "Typ" does, but a
// service may match only one of them, because the object name is made from it.
struct TWebFeld {
  QList<TDienst> Dienste;
  QString Name;
  MLText Caption;
  int Breite;
  QString (*Text)(const TWebWK &wk);
};

const TWebFeld WebFelder[] = {
    {{}, "IdNr", "Wettkampf-Id", 70, [](const TWebWK &wk) { return VarToIntStrZero(wk.IdNr, false); }},
    {{}, "Bez", "Bezeichnung", 330, [](const TWebWK &wk) { return wk.Bez; }},
    {{TDienst::Eventor}, "Typ", "Typ", 130, [](const TWebWK &wk) { return wk.Typ; }},
    {{TDienst::OlEvents, TDienst::SICenter, TDienst::OResults},
     "Typ",
     "Wettkampf-Typ",
     100,
     [](const TWebWK &wk) { return wk.Typ; }},
    {{TDienst::Oris}, "Typ", "ol_Discipline", 130, [](const TWebWK &wk) { return wk.Typ; }},
    {{TDienst::Oris}, "SportId", "ol_Sport", 80, [](const TWebWK &wk) { return wk.Sport; }},
    {{}, "NzDatum", "Datum", 80, [](const TWebWK &wk) { return VarToDateStr(wk.NzDatum.date()); }},
    {{TDienst::Eventor, TDienst::OlEvents, TDienst::OResults}, "Nullzeit", "Nullzeit", 70, ZeitOf},
    {{TDienst::OlEvents}, "Club", "Verein", 130, [](const TWebWK &wk) { return wk.Club; }},
    {{TDienst::OResults}, "Organiser", "Organisator", 130, [](const TWebWK &wk) { return wk.Club; }},
    {{TDienst::SICenter, TDienst::OResults},
     "Location",
     "event_Location",
     130,
     [](const TWebWK &wk) { return wk.Ort; }},
};

bool HatFeld(const TWebFeld &feld, const TWebDienst &dienst)
{
  return feld.Dienste.isEmpty() || feld.Dienste.contains(dienst.Dienst);
}

// "Bez" becomes fld_EvWKBez for Eventor, fld_OrisWKBez for Oris and fld_WebWKBez for the others.
// "IdNr" has no WK in the first two: fld_EvIdNr, fld_OrisIdNr.
QString FeldName(const TWebDienst &dienst, const QString &feld)
{
  if (dienst.Dienst != TDienst::Eventor && dienst.Dienst != TDienst::Oris)
    return "fld_WebWK" + feld;
  const QString wk = feld == "Bez" || feld == "Typ" ? "WK" : "";
  return (dienst.Dienst == TDienst::Eventor ? "fld_Ev" : "fld_Oris") + wk + feld;
}

} // namespace

void BuildWebWK(TBuild &page, const TWebDienst &dienst)
{
  const char *name = dienst.Dienst == TDienst::Eventor ? "gb_Eventor"
                     : dienst.Dienst == TDienst::Oris  ? "gb_Oris"
                                                       : "gb_WebWK";
  TBuild group = page.Panel(name, dienst.FuerDienst("Wettkampf Eventor"));
  constexpr int ersteZeile = 2;
  int nr = 0;
  for (const TWebFeld &feld : WebFelder) {
    if (!HatFeld(feld, dienst))
      continue;
    const QByteArray feldName = FeldName(dienst, feld.Name).toLatin1();
    // nr counts the fields built, not the table entries. Number and name, which every service has,
    // are 0 and 1 and share the first row; field 2 opens the second row, and the rest follow
    // beside it.
    auto *edit = nr == 0 || nr == ersteZeile ? group.Add<TVNTextEdit>(feldName.constData(), feld.Caption)
                                             : group.Beside<TVNTextEdit>(feldName.constData(), feld.Caption);
    edit->setReadOnly(true);
    edit->setMinimumWidth(feld.Breite);
    ++nr;
  }
}

QWidget *FindWebWKFeld(const QWidget &form, const TWebDienst &dienst, const QString &feld)
{
  return form.findChild<QWidget *>(FeldName(dienst, feld));
}

void ShowWebWK(const QWidget &form, const TWebDienst &dienst, const TWebWK &wk)
{
  for (const TWebFeld &feld : WebFelder) {
    auto *edit = qobject_cast<TVNTextEdit *>(FindWebWKFeld(form, dienst, feld.Name));
    // For Oris the "Typ" entry of Eventor finds fld_OrisWKTyp, too. Without HatFeld an entry of
    // another service would write into the same edit.
    if (!edit || !HatFeld(feld, dienst))
      continue;
    const bool fehlt = feld.Name == "Bez" && !wk.IstZugeordnet();
    // In a test system the marker takes the place of the type. Eventor keeps its type here, as
    // BuildServer shows the test system in a label.
    const bool istTest = feld.Name == "Typ" && wk.IstTest && dienst.Dienst != TDienst::Eventor;
    edit->setText(fehlt     ? dienst.FuerDienst("*** Kein Wettkampf aus Eventor zugeordnet")
                  : istTest ? Staging
                            : feld.Text(wk));
    // The colour is set on each call, also back to the normal one, so that a warning does not
    // outlive the event it was for.
    edit->SetReadOnlyColor(fehlt ? VNColor::Error : istTest ? VNColor::Rgb(0xFFDDFF) : VNColor::Light, 255);
    edit->setCursorPosition(0);
  }
}

void BuildServer(TBuild &page, const TWebDienst &dienst, const TWebWK &wk)
{
  if (dienst.Dienst != TDienst::Eventor)
    return;
  TBuild group = page.Panel("gb_Server", "Server");
  auto *installation = group.Add<TVNTextEdit>("fld_EvInstallId", "Eventor-Installation");
  installation->setReadOnly(true);
  installation->setMinimumWidth(70);
  installation->setText(GetInstallationName(wk.Installation));
  auto *server = group.Beside<TVNLabel>("fld_Server", wk.IstTest ? TestEventor : dienst.Name);
  QPalette farben = server->palette();
  farben.setColor(QPalette::WindowText, wk.IstTest ? Qt::red : Qt::darkGreen);
  server->setPalette(farben);
}
