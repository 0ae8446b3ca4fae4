#pragma once
// The calls of the online services; the table in the source file has a row for each.
//
//     const TWebAbfrage abfrage(this, GetWebDienst(TDienst::Oris), wk);
//     const QString datei = abfrage.Get(TAufruf::Kategorien);
//
// Both end the operation unless the service has done what it was asked for. What it answers stays in a file of the
// event's log folder.

#include "online/WebWK.h"

class TTransfer;
class TVNProgressbar;

enum class TAufruf {
  Wettkaempfe,
  Konto, // whose clubs are those of the user
  Kategorien,
  Meldungen,
  Vereine,
  ArchivVereine,
  ArchivTeilnehmer,
  Rangliste,
  Startliste,
  Ergebnis,
  Funkposten,
  Stempel,
};

const MLText &GetTitel(TAufruf aufruf);
const MLText &GetUploadHint(TAufruf aufruf); // about Eventor

using TWebWerte = QList<std::pair<QString, QString>>;

class TWebAbfrage
{
public:
  TWebAbfrage(QWidget *form, const TWebDienst &dienst, const TWebWK &wk)
      : Form(form),
        Dienst(dienst),
        WK(wk)
  {
  }

  QString Get(TAufruf aufruf, const TWebWerte &werte = {}) const; // the file with the answer
  // With a progress bar nobody is there to answer: it tells the outcome, and a success is told nowhere else.
  void Post(TAufruf aufruf, const QString &datei, TVNProgressbar *progressbar = nullptr);
  bool IstAbgebrochen() const { return FAbgebrochen; } // the user has cancelled it
  QString OhneZugang() const;                          // why nothing can be sent; empty: it can
  // A punch goes by SendSilently, in the background.
  THttpCall StempelCall(const QString &json, TTransfer &verbindung) const;
  QString StempelFehler(int result, const THttpCall &call) const; // why it has not arrived
  QString NeueDatei(const QString &endung) const;                 // in the log folder, named after service and time

private:
  void Adressiere(THttpCall &call, TAufruf aufruf, const TWebWerte &werte) const;
  int Sende(THttpCall &call, TAufruf aufruf, const TWebWerte &werte) const;
  void CheckAntwort(int result, const THttpCall &call) const;
  QString Ablehnung(const THttpCall &call) const; // what the service has against a file
  [[noreturn]] void Fehler(const QString &text) const;

  QWidget *const Form;
  const TWebDienst &Dienst;
  const TWebWK WK;
  bool FAbgebrochen = false;
};

// Limits the answers and uploads in the log folder, each of the two kinds to this number; 0 keeps all. Once there are
// so many, every upload would delete one: between the starts of an automatic upload half as many more may gather.
void CheckLogFiles(bool isAutoStart, int maxAnz);
