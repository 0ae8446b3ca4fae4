#pragma once
// The dialogs before the imports of what online services send. OK asks the service; only an answer with something in it
// ends the dialog and opens the list of the same report id, which imports it.

#include "imports/windows/ZRImportTeilnForms.h"
#include "online/WebAbfrage.h"
#include "online/windows/WebAnzeige.h"
#include "platform/files/TextFile.h"

// The file with the answer. A message tells of one without content, and aborts.
QString LadeDatei(QWidget *form, const TWebDienst &dienst, const TWebWK &wk, TAufruf aufruf);

// An import dialog that gets its file from the service.
template <class TForm> class TMitDienst : public TForm
{
public:
  TMitDienst(QWidget *owner, TDienst dienst)
      : TForm(owner),
        Dienst(GetWebDienst(dienst)),
        WK(ReadWebWK(Dienst))
  {
  }

protected:
  void BuildControls(TBuild &page) override
  {
    TForm::BuildControls(page);
    this->template findChild<QWidget *>("gb_Datei")->setVisible(HatDatei);
    this->template findChild<QWidget *>("gb_Dateiformat")->hide(); // there is one only
  }
  void BuildDienst(TBuild &page, bool mitWettkampf = true)
  {
    if (mitWettkampf)
      BuildWebWK(page, Dienst);
    BuildServer(page, Dienst, WK);
    this->Eintrag({}, [this] {
      return Dienst.Dienst != TDienst::Eventor
                 ? QString()
                 : MLTranslate("Server") + ": " + (WK.IstTest ? "TestEventor" : "Eventor");
    });
    if (mitWettkampf)
      this->Eintrag({}, [this] {
        return Dienst.FuerDienst("Wettkampf Eventor") + ": " + QString::number(WK.IdNr) + " " + WK.Bez;
      });
  }
  void SetTitel(const MLText &titel)
  {
    this->setWindowTitle(titel);
    this->HelpContext = this->FormArgument.toInt() / 1000; // of the report id
  }
  void DoInit() override
  {
    TForm::DoInit();
    ShowWebWK(*this, Dienst, WK);
    this->btn_OK->setText(MLTranslate(HatDatei ? "Importieren" : "Herunterladen"));
  }

  const TWebDienst &Dienst;
  const TWebWK WK;
  bool HatDatei = false; // the user chooses it
};

// Classes, and the clubs and runners of the archive.
class TWebDownloadForm : public TMitDienst<TOLImportBaseForm>
{
  Q_OBJECT
public:
  TWebDownloadForm(QWidget *owner, TDienst dienst, TAufruf aufruf)
      : TMitDienst(owner, dienst),
        FAufruf(aufruf)
  {
  }

protected:
  void BuildWahl(TBuild &page) override;
  void EingabePruefen() override;

private:
  const TAufruf FAufruf;
};

class TZRDownloadMldForm : public TMitDienst<TZRMldImportForm>
{
  Q_OBJECT
public:
  using TMitDienst::TMitDienst;

protected:
  void BuildWahl(TBuild &page) override;
  void EingabePruefen() override;

private:
  void BuildTage(TBuild group);
};

class TZROrisDownloadRankForm : public TMitDienst<TOLImportBaseForm>
{
  Q_OBJECT
public:
  explicit TZROrisDownloadRankForm(QWidget *owner)
      : TMitDienst(owner, TDienst::Oris)
  {
  }

protected:
  void BuildWahl(TBuild &page) override;
  void EingabePruefen() override;
  bool MitXML() const override { return false; }
  bool MitTrennzeichen() const override { return false; }

private:
  QStringList LadeListe(const char *geschlecht, TEncoding &encoding);

  int FHerrenZeilen = 0;
};

class TZROrisImportStlJugendForm : public TMitDienst<TOLImportBaseForm>
{
  Q_OBJECT
public:
  explicit TZROrisImportStlJugendForm(QWidget *owner)
      : TMitDienst(owner, TDienst::Oris)
  {
    HatDatei = true;
  }

protected:
  void BuildWahl(TBuild &page) override;
  void EingabePruefen() override;
  bool MitXML() const override { return false; }
  bool MitTrennzeichen() const override { return false; }
  QString Endung() const override { return ".txt"; }

private:
  TVNIntegerEdit *fld_WKNrJugend;
};
