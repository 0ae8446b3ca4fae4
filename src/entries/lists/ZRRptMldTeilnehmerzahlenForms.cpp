#include "entries/lists/ZRRptMldTeilnehmerzahlenForms.h"

#include "eventdb/event/TolvaWKDaten.h"
#include "foundation/text/FieldText.h"

static const TFormRegistration<TZRRptMldTeilnehmerzahlenClubForm, TZRRptMldTeilnehmerzahlenClubMTForm,
                               TZRRptMldTeilnehmerzahlenKatForm, TZRRptMldTeilnehmerzahlenKatMTForm>
    Registration;

void TZRRptMldTeilnehmerzahlenForm::InitReport()
{
  TZRRptMldBaseForm::InitReport();
  EtappenSpalten = {{fidAnzahl, "E_Stage", true}};
  miFormate->hide();
}

void TZRRptMldTeilnehmerzahlenForm::DoBeforeLoad()
{
  FAlleTeiln.clear();
  FGruppenAnz = 0;
}

void TZRRptMldTeilnehmerzahlenForm::LoadRecord(int key)
{
  if (const TFelder gruppe = Gruppe(); !gruppe.isEmpty()) {
    ++FGruppenAnz;
    LoadGruppe(gruppe, TeilnDerGruppe(), key);
  }
}

void TZRRptMldTeilnehmerzahlenForm::LoadGruppe(const TFelder &gruppe, const QList<int> &teiln, int key)
{
  FAlleTeiln += teiln;
  Zeile(1).Add(gruppe).Add(AnzahlFelder(teiln)).Write(key);
}

void TZRRptMldTeilnehmerzahlenForm::LoadSummen(int nameFeld, const MLText &anzahlText, int vorhanden)
{
  WriteLeer();
  Zeile(1).Set(nameFeld, MLTranslate("Gesamt")).Add(AnzahlFelder(FAlleTeiln)).Write();
  WriteLeer();
  const QString anteil = QString("%1/%2").arg(FGruppenAnz).arg(vorhanden);
  Zeile(1).Set(nameFeld, MLTranslate(anzahlText)).Set(fidAnzahl, anteil).Write();
}

TFelder TZRRptMldTeilnehmerzahlenForm::AnzahlFelder(const QList<int> &teiln)
{
  const QString alle = QString::number(teiln.size());
  if (!IsSpecialFormat)
    return {{fidAnzahl, alle}};
  TFelder felder{{fidSumme, alle}};
  for (int etappe = 1; etappe <= WKDaten->IstEtappenAnz; ++etappe) {
    const auto isGemeldet = [&](int idNr) {
      return TeilnDB.Locate("IdNr", idNr) && TeilnDB.Bool(Feld::MldKen[etappe]);
    };
    felder += {fidAnzahl, QString::number(std::ranges::count_if(teiln, isGemeldet)), etappe};
  }
  return felder;
}

// --- by club

void TZRRptMldTeilnehmerzahlenClubForm::InitReport()
{
  TZRRptMldTeilnehmerzahlenForm::InitReport();
  UseListen({{2010007, "Teilnehmerzahlen nach Vereinen"}});
  UseGruppierung(NachVereinen);
  ReportWriter.TeilnReportTyp = rtPlain;
}

void TZRRptMldTeilnehmerzahlenClubForm::DoBeforeLoad()
{
  TZRRptMldTeilnehmerzahlenForm::DoBeforeLoad();
  AuswahlKey.clear();
  if (const QList<int> ohneVerein = TeilnDerGruppe(); !ohneVerein.isEmpty())
    LoadGruppe({{fidVerein, MLTranslate("- ohne Verein -")}}, ohneVerein, IdNrNone);
}

void TZRRptMldTeilnehmerzahlenClubForm::DoAfterLoad()
{
  LoadSummen(fidVerein, "Anzahl Vereine", ClubDB.RecordCount());
}

// --- by class

void TZRRptMldTeilnehmerzahlenKatForm::InitReport()
{
  TZRRptMldTeilnehmerzahlenForm::InitReport();
  UseListen({{2010008, "Teilnehmerzahlen nach Kategorien"}});
  UseGruppierung(NachKategorien, KatAuswahl());
  ReportWriter.TeilnReportTyp = rtPlain;
}

TFelder TZRRptMldTeilnehmerzahlenKatForm::Gruppe()
{
  TFelder felder = GruppenFelder();
  if (felder.isEmpty())
    return {};
  felder += {fidKatNr, VarToIntStrZero(AuswahlKey, false)};
  for (int etappe = 1; etappe <= (IsSpecialFormat ? WKDaten->IstEtappenAnz : 1); ++etappe)
    felder += {fidMaxTeiln, KatDB.Str(Feld::KatAnzTeiln[etappe]), IsSpecialFormat ? etappe : 0};
  return felder;
}

void TZRRptMldTeilnehmerzahlenKatForm::DoAfterLoad()
{
  LoadSummen(fidKatLang, "Anzahl Kategorien", KatDB.RecordCount());
}
