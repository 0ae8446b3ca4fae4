#pragma once
// The frame of a window that takes over what is kept elsewhere: the user picks records from a list, a run takes those
// that the event lacks, and the log tells what became of each.
//
//     class TMyForm : public TNachlesen<TEtappenLog<TTeilnReportForm>>

#include "foundation/controls/Panels.h"
#include "foundation/messages/MessageDlg.h"
#include "foundation/text/Allgemein.h"
#include "reports/list/AuswahlSuche.h"
#include "reports/list/EtappenLog.h"

struct TNachleseTexte {
  MLText Anleitung, Beginn, Ende, Abbruch, Fertig, Laeuft;
  MLText KeineAuswahl = "Keine Chips ausgewaehlt";
};

template <class TBase> class TNachlesen : public TBase
{
public:
  using TBase::TBase;

protected:
  using TTexte = TNachleseTexte;
  using TSummen = QList<std::pair<MLText, int>>;
  virtual TTexte Texte() const = 0;
  virtual QString Herkunft() const = 0;           // for the protocol
  virtual void BuildHerkunft(TBuild &row) = 0;    // the controls that choose it
  virtual void CheckHerkunft() {}                 // before a run; may abort
  virtual TAuswahl Datensaetze() = 0;             // to pick from
  virtual void Nachlesen(QList<int> nummern) = 0; // the picked ones, in their order
  virtual TSummen Summen() const = 0;

  void InitReport() override
  {
    TBase::InitReport();
    this->UseAuswahl(Datensaetze());
    AddSuche(*this->spAuswahl);
    TBuild row = this->UseStartLeiste(Texte().Anleitung);
    BuildHerkunft(row);
    row.Add(this->btn_Start, "btn_Start", "Start_Action", "Die ausgewaehlten Daten einlesen", [this] { Start(); });
    TBuild(this->ReportStatusLine).Add(VN(pb_Status));
    pb_Status->hide();
  }

  void DoBeforeLoad() override
  {
    FIsFertig = false;
    this->WriteHint(Texte().Laeuft);
    this->WriteLeer();
    this->WriteZeile('\001' + MLTranslate(Texte().Beginn) + ": " + GetNowText());
    this->WriteZeile(Herkunft());
    this->WriteZeile(MLTranslate("Ausgewaehlte Chips") + ": " + this->spAuswahl->fld_Anz->text());
    this->WriteLeer();
  }

  void LoadSelectedRecords() override
  {
    QList<int> nummern;
    for (const QVariant &key : this->spAuswahl->SelectedKeys())
      nummern += key.toInt();
    std::sort(nummern.begin(), nummern.end()); // the first one of several counts, however the list is sorted
    pb_Status->setRange(0, int(nummern.size()));
    pb_Status->setValue(0);
    pb_Status->show();
    Nachlesen(nummern);
    FIsFertig = true;
  }
  void ShowFortschritt(qsizetype done)
  {
    pb_Status->setValue(int(done));
    ProcessMessages();
  }

  void DoAfterReport() override
  {
    const TTexte texte = Texte();
    pb_Status->hide();
    this->WriteHint({});
    this->WriteLeer();
    for (const auto &[text, count] : Summen())
      this->WriteZeile(MLTranslate(text) + ": " + QString::number(count));
    this->WriteZeile(MLTranslate(texte.Ende) + ": " + GetNowText());
    if (FIsFertig)
      MeldungDlg(this, texte.Fertig, "Vergessen Sie nicht, das Protokoll ueber diese Aktion zu drucken!");
    else
      this->WriteZeile(MLTranslate(texte.Abbruch), true);
  }

private:
  void Start()
  {
    if (this->spAuswahl->SelectedKeys().isEmpty())
      FehlerDlgAbort(this, Texte().KeineAuswahl);
    CheckHerkunft();
    this->DoRefresh();
  }

  TVNProgressbar *pb_Status;
  bool FIsFertig = false;
};
