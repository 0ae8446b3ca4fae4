/*
 * Carries requests to the online services, from the path to the message about a failure. Get and
 * Post stop if OhneZugang names missing access data, then Sende lets Adressiere fill in host, path
 * and credentials and waits for the result. CheckAntwort returns only for hrOK and otherwise tells
 * the reason and aborts; a Post with a progress bar reports through that instead. Punches go
 * without dialogs: StempelCall prepares a call that the caller sends, and StempelFehler turns its
 * result into text. Answers are stored in the log folder, which CheckLogFiles thins out.
 */
#include "online/WebAbfrage.h"

#include "eventdb/event/TolvaWKDaten.h"
#include "foundation/controls/Panels.h"
#include "foundation/messages/MessageDlg.h"
#include "foundation/text/Allgemein.h"
#include "foundation/text/LocaleFormats.h"
#include "platform/files/Paths.h"
#include "platform/files/TextFile.h"
#include "platform/windows/Abort.h"

#include <QDir>
#include <QUrl>

namespace {

struct TPfad {
  TAufruf Aufruf;
  QString Pfad; // "#" is the number of the event, "*" its key
};

// What a service can be asked for. PfadOf expects to find the pair of service and request, so a
// new request needs its line here before it is sent.
const QHash<TDienst, QList<TPfad>> Pfade = {
    {TDienst::Eventor,
     {{TAufruf::Wettkaempfe, "/api/events"},
      {TAufruf::Konto, "/api/authenticatePerson"},
      {TAufruf::Kategorien, "/api/export/classes?eventId=#&version=3.0"},
      {TAufruf::Meldungen, "/api/export/entries?eventId=#&includeContactDetails=true&version=3.0"},
      {TAufruf::Vereine, "/api/export/organisations?version=3.0"},
      {TAufruf::ArchivVereine, "/api/export/clubs?version=3.0"},
      {TAufruf::ArchivTeilnehmer, "/api/export/cachedcompetitors?organisationIds=1&zip=false&version=3.0"},
      {TAufruf::Startliste, "/api/import/startlist"},
      {TAufruf::Ergebnis, "/api/import/resultlist"}}},
    {TDienst::Oris,
     {{TAufruf::Wettkaempfe, "/api/?format=xml&method=getEventList&all=1"},
      {TAufruf::Kategorien, "/ExportIOF30?agenda=classes&comp=#"},
      {TAufruf::Meldungen, "/ExportIOF30?agenda=entries&comp=#"},
      {TAufruf::Rangliste, "/ranking_export"},
      {TAufruf::ArchivVereine, "/ExportIOF30?agenda=clubs&officialonly=false"},
      {TAufruf::ArchivTeilnehmer, "/ExportIOF30?agenda=registration"}}},
    {TDienst::OlEvents,
     {{TAufruf::Wettkaempfe, "/api/iof/v1/eventlist"},
      {TAufruf::Kategorien, "/api/iof/v1/races/#/classlist"},
      {TAufruf::Meldungen, "/api/iof/v1/races/#/entrylist"},
      {TAufruf::Startliste, "/api/iof/v1/races/#/startlist"},
      {TAufruf::Ergebnis, "/api/iof/v1/races/#/resultlist"},
      {TAufruf::Funkposten, "/api/xml/v1/races/#/radiocontrollist"}}},
    {TDienst::SICenter,
     {{TAufruf::Wettkaempfe, "/api/rest/v1/events"}, {TAufruf::Ergebnis, "/api/rest/v1/events/#/results"}}},
    {TDienst::OResults,
     {{TAufruf::Wettkaempfe, "/events/*"},
      {TAufruf::Startliste, "/start-lists"},
      {TAufruf::Ergebnis, "/results"},
      {TAufruf::Funkposten, "/courses"},
      {TAufruf::Stempel, "/punches/external"}}},
};

const std::pair<TAufruf, MLText> AlleTitel[] = {
    {TAufruf::Wettkaempfe, "Wettkaempfe herunterladen"},
    {TAufruf::Konto, "Zugangsberechtigung pruefen"},
    {TAufruf::Kategorien, "Kategorien herunterladen"},
    {TAufruf::Meldungen, "Meldungen herunterladen"},
    {TAufruf::Vereine, "Vereine herunterladen"},
    {TAufruf::ArchivVereine, "Archiv-Vereine herunterladen"},
    {TAufruf::ArchivTeilnehmer, "Archiv-Teilnehmer herunterladen"},
    {TAufruf::Rangliste, "Rangliste herunterladen"},
    {TAufruf::Startliste, "Startliste hochladen"},
    {TAufruf::Ergebnis, "Ergebnis hochladen"},
    {TAufruf::Funkposten, "Funkposten hochladen"},
    {TAufruf::Stempel, "Online-Stempel senden"},
};

const std::pair<TAufruf, MLText> UploadHints[] = {
    {TAufruf::Startliste, "Startliste zu Eventor hochladen"},
    {TAufruf::Ergebnis, "Ergebnis zu Eventor hochladen"},
    {TAufruf::Funkposten, "Definitionen der Funkposten zu Eventor hochladen"},
};

// Encodes whatever has a meaning in an address: "a&b=c" becomes "a%26b%3Dc" and stays one value.
QString Escaped(const QString &wert)
{
  return QString::fromLatin1(QUrl::toPercentEncoding(wert));
}

QString PfadOf(TDienst dienst, TAufruf aufruf, const TWebWK &wk, const TWebWerte &werte)
{
  const QList<TPfad> pfade = Pfade[dienst];
  // The order does no harm: the number brings only digits, and in the escaped key a "#" or "*" has
  // become "%23" or "%2A". With number 512 "/api/iof/v1/races/#/entrylist" becomes
  // "/api/iof/v1/races/512/entrylist".
  QString pfad = QString(std::ranges::find(pfade, aufruf, &TPfad::Aufruf)->Pfad)
                     .replace('#', QString::number(wk.IdNr))
                     .replace('*', Escaped(wk.Key));
  // The first value opens the query unless the path already has one: "/ranking_export" with a=1
  // and b=2 gives "/ranking_export?a=1&b=2". Names are not escaped, so they must be plain.
  for (const auto &[name, wert] : werte)
    pfad += (pfad.contains('?') ? '&' : '?') + name + '=' + Escaped(wert);
  return pfad;
}

// The service ends each of its sentences with "., ".
QString EventorFehler(QString text)
{
  constexpr int hoechstens = 2000;
  // Cut before the sentences are parted, so the limit counts the text as it came: of 2500
  // characters the first 1999 stay, followed by a mark that something is missing.
  if (text.size() > hoechstens)
    text = text.left(hoechstens - 1) + "\r\n.....>>.....>>.....>>..... + ";
  text.replace("., ", "\r\n");
  return text.endsWith('\'') ? text.chopped(1) : text;
}

} // namespace

// The request must have an entry in AlleTitel, as the result of the search is used directly. The
// reference stays valid, since the table lasts as long as the program.
const MLText &GetTitel(TAufruf aufruf)
{
  return std::ranges::find(AlleTitel, aufruf, &std::pair<TAufruf, MLText>::first)->second;
}

// To be called for start list, results and radio controls only; other requests have no hint in the
// table.
const MLText &GetUploadHint(TAufruf aufruf)
{
  return std::ranges::find(UploadHints, aufruf, &std::pair<TAufruf, MLText>::first)->second;
}

// CheckLogFiles finds these files by "*.xml" and "*.html", so one with another ending would not be
// cleared away.
QString TWebAbfrage::NeueDatei(const QString &endung) const
{
  return JoinPath(WKDaten->GetAktLogVerz(), Dienst.Prefix + GetTimeStamp() + endung);
}

void TWebAbfrage::Fehler(const QString &text) const
{
  FehlerDlgAbort(Form, text);
}

// Gives the reason, or an empty text if nothing is missing. Eventor needs user and password of the
// chosen installation; of the other services only those with a key need something. It opens no
// dialog, so TLiveStempel can use it too.
QString TWebAbfrage::OhneZugang() const
{
  const bool fehlt = Dienst.Dienst == TDienst::Eventor ? AppCfg->EvUsername[WK.Installation].isEmpty() ||
                                                             AppCfg->EvPassword[WK.Installation].isEmpty()
                                                       : Dienst.HatKey() && WK.Key.isEmpty();
  return fehlt ? Dienst.FuerDienst("Auf diesem Computer fehlen die Zugangsdaten fuer Eventor. Geben Sie sie in den "
                                   "Einstellungen ein.")
               : QString();
}

void TWebAbfrage::Adressiere(THttpCall &call, TAufruf aufruf, const TWebWerte &werte) const
{
  const bool istEventor = Dienst.Dienst == TDienst::Eventor;
  call.UserAgent = "Brenvold " + GetAppNameVersion();
  call.Servername = Dienst.Name;
  call.Title = GetTitel(aufruf);
  // Punches have a kind of their own, while every other request goes by that of the service.
  call.Kind = aufruf == TAufruf::Stempel ? hkOResultsPunches : Dienst.Kind;
  call.Host = Dienst.HostOf(WK);
  call.Path = PfadOf(Dienst.Dienst, aufruf, WK, werte);
  call.User = istEventor ? AppCfg->EvUsername[WK.Installation] : " ";
  call.Key = istEventor ? AppCfg->EvPassword[WK.Installation] : Dienst.HatKey() ? WK.Key : " ";
}

int TWebAbfrage::Sende(THttpCall &call, TAufruf aufruf, const TWebWerte &werte) const
{
  Adressiere(call, aufruf, werte);
  return DoRequest(Form, call);
}

void TWebAbfrage::CheckAntwort(int result, const THttpCall &call) const
{
  if (result == hrOK)
    return;
  // An HTTP status comes as a negative result: 404 is -404, hence the minus. The lists hold the
  // statuses for which the service has its own text, and they differ for downloads and uploads.
  if ((call.DoGet ? Dienst.GetUnbekannt : Dienst.PostUnbekannt).contains(-result))
    Fehler(Dienst.FuerDienst(Dienst.Unbekannt));
  // A cancelled request also ends as hrFailed, so it has to be sorted out before the message about
  // the connection below. A download ends without a word, an upload with a short notice.
  if (result == hrFailed && call.IsCancelled) { // he knows why nothing has come
    if (!call.DoGet)
      MeldungDlg(Form, Dienst.Name, "Hochladen wurde abgebrochen");
    Abort();
  }
  if (result == hrNotSaved)
    Fehler(MLTranslate("Datei konnte nicht gespeichert werden:") + "\r\n" + call.Text);
  CheckHttpResult(Form, result, result == hrEmpty ? MLTranslate("Die Antwort ist leer.") : call.Text,
                  Dienst.FuerDienst("Verbindung zu Eventor konnte nicht hergestellt werden."));
  Abort(); // a file or folder was missing
}

// Returns the name of the file that holds the answer. It comes back only after success, so the
// caller needs no check of its own.
QString TWebAbfrage::Get(TAufruf aufruf, const TWebWerte &werte) const
{
  if (const QString grund = OhneZugang(); !grund.isEmpty())
    Fehler(grund);
  THttpCall call{.UseWarteBox = true, .DownFilename = NeueDatei("_Down.xml")};
  CheckAntwort(Sende(call, aufruf, werte), call);
  // A complete file ends with a line feed or with the four characters \r\n written out.
  if (aufruf == TAufruf::Rangliste && call.IsOpenEnded) // a number of its last line may be cut
    if (const QString text = ReadTextFile(call.DownFilename);
        !text.endsWith('\n') && !text.endsWith("\\r\\n", Qt::CaseInsensitive))
      Fehler(MLTranslate("Die Datei endet mitten in einer Zeile."));
  return call.DownFilename;
}

// With a progress bar the outcome stands in its status text and success opens no box; without one
// a wait box and dialogs tell it. A failure aborts in both cases.
void TWebAbfrage::Post(TAufruf aufruf, const QString &datei, TVNProgressbar *progressbar)
{
  if (const QString grund = OhneZugang(); !grund.isEmpty()) {
    if (progressbar)
      progressbar->SetStatusText(LongTimeText() + " " + grund);
    Fehler(grund);
  }
  THttpCall call{.DoGet = false,
                 .UseWarteBox = !progressbar,
                 .Progressbar = progressbar,
                 .UpFilename = datei,
                 .DownFilename = NeueDatei("_Down.html")};
  const int result = Sende(call, aufruf, {});
  // Set before the lines below can abort, so that it also holds after a failed upload.
  FAbgebrochen = call.IsCancelled;
  if (progressbar) {
    // Has to come before the next check, which shows the status text in its dialog.
    if (Dienst.PostUnbekannt.contains(-result))
      progressbar->SetStatusText(LongTimeText() + " " + Dienst.FuerDienst(Dienst.Unbekannt));
    if (result != hrOK)
      Fehler(progressbar->StatusText());
    return;
  }
  // With 400 or 422 the service has refused the content and may say why. Ablehnung gives nothing
  // for a service whose answers it does not read, and CheckAntwort then tells the failure.
  if (const QString grund = result == -400 || result == -422 ? Ablehnung(call) : QString(); !grund.isEmpty())
    FehlerDlgCaptionAbort(Form, "Fehler beim Hochladen", grund);
  CheckAntwort(result, call);
  MeldungDlg(Form, Dienst.Name, "HTTP Hochladen wurde komplett ausgefuehrt.");
}

// The call holds a pointer to verbindung, which therefore has to outlive it.
THttpCall TWebAbfrage::StempelCall(const QString &json, TTransfer &verbindung) const
{
  THttpCall call{.DoGet = false, .Connection = &verbindung, .Text = json};
  Adressiere(call, TAufruf::Stempel, {});
  return call;
}

QString TWebAbfrage::StempelFehler(int result, const THttpCall &call) const
{
  if (result == hrOK)
    return {};
  // The service's own text for a status goes first, then what the answer says, and the general
  // text for the result only if the answer was empty.
  if (Dienst.PostUnbekannt.contains(-result))
    return Dienst.FuerDienst(Dienst.Unbekannt);
  return call.Text.isEmpty() ? GetHttpFehlerText(result) : call.Text;
}

QString TWebAbfrage::Ablehnung(const THttpCall &call) const
{
  if (Dienst.Dienst == TDienst::Eventor)
    return EventorFehler(call.Text);
  if (Dienst.Dienst != TDienst::OlEvents && Dienst.Dienst != TDienst::OResults)
    return {};
  static const QString marke = "{\"error\":";
  // For OlEvents the rest behind the mark counts, without the closing brace: {"error":"No such
  // race"} gives "No such race" with its quotes. For OResults each line that is not empty is a
  // message.
  QStringList fehler;
  for (const QString &zeile : ReadLines(call.DownFilename))
    if (const qsizetype nach = zeile.indexOf(marke); Dienst.Dienst == TDienst::OlEvents && nach >= 0)
      fehler += zeile.mid(nach + marke.size()).chopped(1);
    else if (Dienst.Dienst == TDienst::OResults && !zeile.isEmpty())
      fehler += zeile;
  return fehler.isEmpty() ? "*** " + Dienst.FuerDienst("Keine Fehlerdetails von Eventor gefunden.")
                          : Dienst.FuerDienst("Fehlermeldungen von Eventor:") + "\r\n\r\n" + fehler.join("\r\n");
}

// Keeps the last maxAnz files by name, counted separately for each ending; 0 or less keeps
// everything.
void CheckLogFiles(bool isAutoStart, int maxAnz)
{
  if (maxAnz <= 0)
    return;
  const QDir ordner(WKDaten->GetAktLogVerz());
  for (const char *art : {"*.xml", "*.html"}) {
    const QStringList dateien = ordner.entryList({art}, QDir::Files, QDir::Name | QDir::IgnoreCase);
    // At an automatic start each surplus file goes at once, otherwise only when half as many again
    // have gathered: with maxAnz 100, 150 files stay untouched, while of 151 the first 51 are
    // removed.
    if (dateien.size() > (isAutoStart ? maxAnz : maxAnz * 3 / 2))
      for (const QString &datei : dateien.first(dateien.size() - maxAnz))
        QFile::remove(ordner.filePath(datei));
  }
}
