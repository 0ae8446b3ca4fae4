#include "shell/events/OLWKZielForm.h"

#include "eventdb/event/TolvaWKDaten.h"
#include "foundation/settings/AppCfg.h"
#include "foundation/text/Allgemein.h"
#include "platform/files/Paths.h"
#include "shell/events/WKQuestions.h"

TOLWKZielForm::TOLWKZielForm(QWidget *owner, TDatenArt art, TWarnung warnung)
    : TBaseDlgForm(owner),
      Art(art),
      Warnung(std::move(warnung))
{
}

void TOLWKZielForm::BuildZiel(TBuild target)
{
  target.Add(VN(fld_CreateNewEvent), "Neuen Wettkampf anlegen", "", &TOLWKZielForm::ShowZiel);
  target.Add(VN(fld_WKBez), "Bezeichnung", "", [this] {
    if (IsNewEvent() && !IsVerzEdited)
      fld_aktWKVerz->setText(MakeShortFileName(fld_WKBez->text()));
  });
  fld_WKBez->SetMaxLength(60);
  target.Beside(VN(fld_aktWKVerz), "Ordner", "Wettkampf-Ordner");
  Connect(fld_aktWKVerz, &QLineEdit::textEdited, this, [this] { IsVerzEdited = true; });
  target.Add(VN(lbl_RestoreWarnung));
}

void TOLWKZielForm::BuildProgress(TBuild &page)
{
  page.Add(VN(Progressbar))->setValue(0);
}

void TOLWKZielForm::ShowZiel()
{
  IsVerzEdited = false;
  fld_aktWKVerz->setReadOnly(!IsNewEvent());
  fld_WKBez->setText(IsNewEvent() ? QuellBez() : WKDaten->Bez);
  fld_aktWKVerz->setText(IsNewEvent() ? MakeShortFileName(fld_WKBez->text()) : FolderNameOf(WKDaten->aktWKVerz));
  lbl_RestoreWarnung->setText(MLTranslate(IsNewEvent() ? Warnung.Neu : Warnung.Ueberschreiben));
  ColorTargetWarning(fld_CreateNewEvent, lbl_RestoreWarnung);
}

void TOLWKZielForm::CheckZiel(const QString &quellVerz)
{
  if (IsNewEvent())
    fld_aktWKVerz->setText(MakeShortFileName(fld_aktWKVerz->text()));
  CheckFeldEingabe(fld_WKBez);
  CheckFeldEingabe(fld_aktWKVerz);
  AbortOnFehler();
  ZielVerz = IsNewEvent() ? JoinPath(AppCfg->aktDatenVerz, fld_aktWKVerz->text()) : WKDaten->aktWKVerz;
  if (IsSamePath(ZielVerz, quellVerz) ||
      WithoutSlash(ZielVerz).compare(WithoutSlash(quellVerz), Qt::CaseInsensitive) == 0)
    AddFeldFehler(fld_WKBez, "Die beiden Ordner muessen unterschiedlich sein.");
  AbortOnFehler();
}

void TOLWKZielForm::ShowStep(const MLText &text, int step, int stepCount)
{
  Progressbar->setRange(0, stepCount);
  Progressbar->setValue(step);
  Progressbar->SetStatusText(MLTranslate(text));
  Progressbar->repaint();
}

void TOLWKZielForm::Run(const std::function<void()> &work)
{
  const bool isDone = RunGuarded(work);
  Progressbar->setRange(0, 1);
  Progressbar->setValue(isDone);
  Progressbar->SetStatusText({});
  MeldungDlg(this, windowTitle(), isDone ? "Fertig!" : "Abgebrochen mit Fehler");
  if (WKDaten && !WKDaten->IsOpen()) { // its drive went away
    WKDaten.reset();
    AppCfg->LAstWKVerz.clear();
    reject();
  }
}

// The event that was open stays the open one until the new one is complete.
void TOLWKZielForm::OpenZiel()
{
  if (!WKDaten)
    WKDaten = std::make_unique<TTolvaWKDaten>();
  WKDaten->Open(ZielVerz);
  AppCfg->FollowWK(WKDaten->aktWKVerz); // the ticks for new entries were those of the event that was open
  Art.MakeCurrent(ZielVerz);
}
