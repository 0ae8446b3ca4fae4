/*
 * Fetches lists from an online service into a file and gives its name to the import dialog.
 * BuildWahl sets up ImportHandler and registers entries, each a function that stores keys and one
 * that returns a line of text. EingabePruefen downloads as part of the input check, through
 * LadeDatei for XML and LadeListe for the ranking, and fills fld_Dateiname only if the answer was
 * usable. The draw of the youth classes differs: the user chooses the file, and the number of the
 * race is checked.
 */
#include "online/windows/DownloadForms.h"

#include "foundation/text/Allgemein.h"
#include "online/OrisImport.h"
#include "platform/files/IniFile.h"
#include "platform/windows/Feedback.h"
#include "shell/events/OLWKSichernForm.h"

#include <QRegularExpression>
#include <QThread>

static const TFormVariant DownloadVariants[] = {
    FormVariant<TWebDownloadForm, TDienst::Eventor, TAufruf::Kategorien>("TOLEventorDownloadKatForm"),
    FormVariant<TWebDownloadForm, TDienst::Oris, TAufruf::Kategorien>("TOLOrisDownloadKatForm"),
    FormVariant<TWebDownloadForm, TDienst::OlEvents, TAufruf::Kategorien>("TOLolEventsDownloadKatForm"),
    FormVariant<TWebDownloadForm, TDienst::Eventor, TAufruf::ArchivVereine>("TOLEventorDownloadArchivClubsForm"),
    FormVariant<TWebDownloadForm, TDienst::Oris, TAufruf::ArchivVereine>("TOLOrisDownloadArchivClubsForm"),
    FormVariant<TWebDownloadForm, TDienst::Eventor, TAufruf::ArchivTeilnehmer>("TOLEventorDownloadArchivTeilnForm"),
    FormVariant<TWebDownloadForm, TDienst::Oris, TAufruf::ArchivTeilnehmer>("TOLOrisDownloadArchivTeilnForm"),
    FormVariant<TZRDownloadMldForm, TDienst::Eventor>("TZREventorDownloadMldForm"),
    FormVariant<TZRDownloadMldForm, TDienst::Oris>("TZROrisDownloadMldForm"),
    FormVariant<TZRDownloadMldForm, TDienst::OlEvents>("TZRolEventsDownloadMldForm"),
};
static const TFormRegistration<TZROrisDownloadRankForm, TZROrisImportStlJugendForm> Registration;

namespace {

// What sets one kind of XML download apart from another. Fields that are left out stay empty, as
// with the entries, whose dialog sets its own identification and shows no explanation.
struct TDownload {
  TAufruf Aufruf;
  QStringList Enden; // the answer has one of these, or nothing to import
  MLText Leer, Erklaerung;
  QString IdentField;
};

// The texts name Eventor throughout; FuerDienst is applied to them before they are shown for a
// service.
const TDownload Downloads[] = {
    {TAufruf::Kategorien,
     {"</Class>"},
     "Es sind keine Kategorien auf Eventor definiert fuer diesen Wettkampf.",
     "Diese Funktion laedt die Kategorien aus Eventor in den Wettkampf.",
     "KatNr"},
    {TAufruf::Meldungen,
     {"</PersonEntry>", "</TeamEntry>"},
     "Es sind keine Meldungen auf Eventor vorhanden fuer diesen Wettkampf."},
    {TAufruf::ArchivVereine,
     {"</Organisation>"},
     "Es konnten keine Vereine von Eventor geladen werden.",
     "Diese Funktion laedt die Vereine aus Eventor in das Archiv.",
     "ClubNr"},
    {TAufruf::ArchivTeilnehmer,
     {"</Competitor>"},
     "Es konnten keine Teilnehmer von Eventor geladen werden.",
     "Diese Funktion laedt die Teilnehmer aus Eventor in das Archiv.",
     "DBIdNr"},
};

// The result of find is dereferenced unchecked, so aufruf must have a row in Downloads. Rangliste
// has none and does not come through here.
const TDownload &GetDownload(TAufruf aufruf)
{
  return *std::ranges::find(Downloads, aufruf, &TDownload::Aufruf);
}

void BuildErklaerung(TBuild &page, const QString &text)
{
  page.Add<TVNLabel>("VNLabel1", text);
  page.Add<TVNLabel>("VNLabel2", "Beachten Sie dazu die Hinweise in der Hilfe!");
}

} // namespace

// Downloads the answer and returns its file name only after three tests: it contains a list
// element, it is not cut off, and it holds at least one record of the wanted kind. Each failed
// test ends in FehlerDlgAbort with a message of its own, so callers need not check the result.
QString LadeDatei(QWidget *form, const TWebDienst &dienst, const TWebWK &wk, TAufruf aufruf)
{
  TWebWerte werte;
  if (dienst.Dienst == TDienst::Oris && aufruf == TAufruf::ArchivTeilnehmer)
    werte = {{"sport", QString::number(wk.SportId)}};
  const QString datei = TWebAbfrage(form, dienst, wk).Get(aufruf, werte);
  const QString inhalt = ReadTextFile(datei);
  // Matches the start tag of an element whose name ends in List, with or without a prefix, such as
  // "<EntryList " or "<x:ClassList>".
  static const QRegularExpression beginn("<(\\w+:)?\\w+List[\\s/>]");
  if (!inhalt.contains(beginn)) // a page for people, such as that of a service under repair
    FehlerDlgAbort(form, "Die Antwort des Dienstes ist nicht lesbar.");
  // A connection that broke may look like the end of the answer.
  if (const qsizetype ende = inhalt.lastIndexOf("</"); ende >= 0 && inhalt.indexOf("List>", ende) < 0)
    FehlerDlgAbort(form, "Die Antwort des Dienstes ist unvollstaendig. Versuchen Sie es noch einmal.");
  // The test for a broken answer looks at the last "</": after "</Class></ClassList>" it finds
  // "List>" and passes, but a text that stops after "</Class>" fails. An answer like
  // "<ClassList/>" has no "</" at all, skips that test and is reported here as empty.
  const TDownload &download = GetDownload(aufruf);
  if (std::none_of(download.Enden.begin(), download.Enden.end(),
                   [&](const QString &ende) { return inhalt.contains(ende); }))
    FehlerDlgAbort(form, dienst.FuerDienst(download.Leer));
  return datei;
}

// --- classes and the archive

void TWebDownloadForm::BuildWahl(TBuild &page)
{
  const TDownload &download = GetDownload(FAufruf);
  SetTitel(GetTitel(FAufruf));
  ImportHandler->ImportTyp = TExportTyp::XML;
  ImportHandler->ImportAction = 0; // all is deleted and created anew
  ImportHandler->ImportIdentField = download.IdentField;
  BuildErklaerung(page, Dienst.FuerDienst(download.Erklaerung));
  // The archive belongs to no single event, so BuildDienst leaves the event out for it, and the
  // keys below are stored for the archive only.
  const bool istArchiv = FAufruf != TAufruf::Kategorien;
  BuildDienst(page, !istArchiv);
  if (!istArchiv)
    return;
  AddArchivBez(page, true);
  Eintrag(
      [this] {
        for (const char *key : {"ClubNew", "ClassNew", "DomaxImpClubNo"})
          Store(key, "0");
      },
      [] { return QString(); });
}

void TWebDownloadForm::EingabePruefen()
{
  // The download is part of the check: if LadeDatei aborts, the field keeps its old text and the
  // dialog stays open.
  fld_Dateiname->setText(LadeDatei(this, Dienst, WK, FAufruf));
}

// --- entries

void TZRDownloadMldForm::BuildWahl(TBuild &page)
{
  // The base comes first, because the findChild calls below use its controls without testing for
  // null. A renamed control there would crash here.
  TZRMldImportForm::BuildWahl(page);
  SetTitel(GetTitel(TAufruf::Meldungen));
  ImportHandler->ImportTyp = TExportTyp::XML;
  findChild<TVNRadioButton *>("rb_IdentEntryIdNr")->setChecked(true);
  // These are switched off as well as hidden below, as a hidden box that is still checked would
  // keep its effect unseen.
  for (const char *name : {"fld_MldMitArchiv", "fld_MldUseStgAdd"})
    findChild<TVNCheckbox *>(name)->setChecked(false);
  for (const char *name :
       {"gb_TeilnIdent", "fld_MldMitArchiv", "fld_UseArchivClubNr", "fld_MldUseStgAdd", "fld_StgAdd", "fld_StgAddUnit"})
    findChild<QWidget *>(name)->hide();
  const bool istOlEvents = Dienst.Dienst == TDienst::OlEvents;
  findChild<QWidget *>("gb_NAchmeldungen")->setVisible(!istOlEvents);
  BuildTage(page.Panel("gb_Datum", istOlEvents ? MLText("Meldungen") : MLText("Welche Meldungen?")));
  BuildDienst(page);
}

void TZRDownloadMldForm::BuildTage(TBuild group)
{
  // The dates are kept as ISO text, such as 2024-05-31, so they can be read back whatever the
  // display format is.
  const TIniFile ini(ImportHandler->IniFilename);
  QList<std::pair<QString, TVNDateEdit *>> felder;
  felder.emplaceBack("FromDate", group.Add<TVNDateEdit>("fld_AnfDatum", "von"));
  felder.emplaceBack("ToDate", group.Beside<TVNDateEdit>("fld_EndeDatum", "bis"));
  for (const auto &[key, feld] : felder)
    feld->SetDate(QDate::fromString(ini.ReadString("Import", key), Qt::ISODate));
  // Both functions run after BuildTage has returned, so they hold their own copy of felder. The
  // controls that it points to belong to the dialog.
  Eintrag(
      [this, felder] {
        for (const auto &[key, feld] : felder)
          Store(key, feld->Date().toString(Qt::ISODate));
      },
      [felder] {
        QString zeile = MLTranslate("Welche Meldungen?") + " ";
        // A date that is not set counts as no limit: with just the first one given, the line has
        // that date after "von" and "Alle" after "bis".
        for (const auto &[key, feld] : felder)
          zeile += " " + LabelOf(feld)->text() + " " + (feld->IsNull() ? MLTranslate("Alle") : feld->text());
        return zeile;
      });
  if (Dienst.Dienst == TDienst::OlEvents)
    Schalter(group, "fld_ImportStartzeiten", "Startzeiten importieren", "StartTimes", false);
}

void TZRDownloadMldForm::EingabePruefen()
{
  fld_Dateiname->setText(LadeDatei(this, Dienst, WK, TAufruf::Meldungen));
}

// --- the ranking of ORIS: one list of the men and one of the women

void TZROrisDownloadRankForm::BuildWahl(TBuild &page)
{
  SetTitel(GetTitel(TAufruf::Rangliste));
  ImportHandler->ImportAction = 1;
  ImportHandler->ImportIdentField = "DBIdNr";
  BuildErklaerung(page, "Diese Funktion laedt die Ranglisten-Punkte aus ORIS in den Wettkampf.");
  BuildDienst(page);
  // The number is read when the entry is stored. At this point it is still 0; EingabePruefen sets
  // it after both lists have come.
  Eintrag([this] { Store(OrisHerrenKey, QString::number(FHerrenZeilen)); }, [] { return QString(); });
}

// Sometimes the service writes the line breaks as they stand in a program.
QStringList TZROrisDownloadRankForm::LadeListe(const char *geschlecht, TEncoding &encoding)
{
  // A first line longer than this is taken as a sign that the whole list came as one line, with
  // backslash, r, backslash, n as plain characters. Those are then turned into real breaks. A
  // normal header is shorter, and its list stays untouched.
  constexpr int laengsteZeile = 200;
  const QString datei = TWebAbfrage(this, Dienst, WK)
                            .Get(TAufruf::Rangliste, {{"sport", QString::number(WK.SportId)}, {"gender", geschlecht}});
  QString text = ReadTextFile(datei, &encoding);
  if (text.section('\n', 0, 0).size() > laengsteZeile)
    text.replace("\\r\\n", "\r\n", Qt::CaseInsensitive);
  const QStringList zeilen = SplitLines(text);
  // The header must be there and be followed by something. value(0) gives an empty string for an
  // empty list, so that case ends here too.
  if (!zeilen.value(0).startsWith("Poradi") || zeilen.size() == 1) // an empty one would take the points of women
    FehlerDlgAbort(this, "Es konnten keine Ranglisten von ORIS geladen werden.");
  // The header is dropped from both lists, so the joined file consists of data lines only.
  return zeilen.mid(1);
}

void TZROrisDownloadRankForm::EingabePruefen()
{
  constexpr int pauseMs = 700; // the service refuses whom it takes for a machine
  // The joined file is written in the encoding of the men's list. The one of the women's list is
  // read but not used, since both texts are already decoded.
  TEncoding encoding, damenEncoding;
  const QStringList herren = LadeListe("M", encoding);
  // Lets the window repaint before msleep blocks it.
  ProcessMessages();
  QThread::msleep(pauseMs);
  const QStringList damen = LadeListe("F", damenEncoding);
  FHerrenZeilen = int(herren.size());
  const QString datei = TWebAbfrage(this, Dienst, WK).NeueDatei("_Down_Rank.csv");
  WriteTextFile(datei, (herren + damen).join("\r\n") + "\r\n", encoding);
  fld_Dateiname->setText(datei);
}

// --- the draw of the youth classes: a file that the user has got

void TZROrisImportStlJugendForm::BuildWahl(TBuild &page)
{
  SetTitel("Jugend-Auslosung importieren");
  ImportHandler->ImportAction = 1;
  ImportHandler->ImportIdentField = "DBIdNr";
  BuildErklaerung(page, "Diese Funktion importiert die Auslosung der Jugend-Kategorien.");
  page.Panel("gb_WKNrJugend", "Wettkampf-Nummer")
      .Add(VN(fld_WKNrJugend), "Dieser Wettkampf ist der Ranglistenlauf Nummer (1-8)");
  // The default of -1 means that no number was stored; the field then stays empty instead of
  // showing a wrong race.
  if (const int nr = TIniFile(ImportHandler->IniFilename).ReadInteger("Import", OrisRennenKey, -1); nr > 0)
    fld_WKNrJugend->SetValue(nr);
  BuildDienst(page);
  Eintrag([this] { Store(OrisRennenKey, fld_WKNrJugend->text()); },
          [this] { return LabelOf(fld_WKNrJugend)->text() + ": " + fld_WKNrJugend->text(); });
}

void TZROrisImportStlJugendForm::EingabePruefen()
{
  constexpr int rennen = 8;
  CheckFeldEingabe(fld_WKNrJugend);
  // An empty field is left to CheckFeldEingabe and gets no range message. A 9 gets one, since 1 to
  // 8 are allowed.
  if (!fld_WKNrJugend->IsNull() && !fld_WKNrJugend->CheckBereich(1, rennen))
    AddFeldFehler(fld_WKNrJugend, GetRangeText(1, rennen));
  // Nothing is downloaded here: the base class goes on with the file that the user has chosen.
  TOLImportBaseForm::EingabePruefen();
}
