#include "startlists/windows/StlOrganisationForm.h"

#include "entries/Meldungen.h"
#include "eventdb/event/TeilnHelpers.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "foundation/controls/VNGridEdits.h"
#include "foundation/messages/MessageDlg.h"
#include "foundation/text/Allgemein.h"
#include "platform/grid/GridView.h"
#include "platform/windows/Feedback.h"
#include "startlists/windows/ZRStlKopierenMTForm.h"

#include <QKeyEvent>
#include <QLayout>

static const TFormRegistration<TZRStlOrganisationKatForm> Kategorien;
static const TFormRegistration<TZRStlOrganisationBahnForm> Bahnen;
static const TFormRegistration<TTolvaStlOrganisationKatForm> ScoreKategorien;
static const TFormRegistration<TTolvaStlOrganisationBahnForm> ScoreBahnen;

// --- controls

void TZRStlOrganisationKatForm::BuildCommands(TBuild &menu)
{
  using TForm = TZRStlOrganisationKatForm;
  for (TVNMenuItem *item : {miInsert, miDelete, miPost, miCancel})
    item->hide();
  menu.Item(VN(miStlAnpassen), "Korrigieren", "Startzeit-Ueberschneidungen korrigieren", "",
            &TForm::miStlAnpassenClick);
  menu.Item(VN(miStlKopieren), "Kopieren",
            "Startlisten-Organisation einer anderen Etappe in die aktuelle Etappe kopieren", "",
            &TForm::miStlKopierenClick);
  menu.Item(VN(miRptUebersicht), "Uebersicht", "Uebersicht Startlisten-Organisation", "", [this] {
    StoreLinks();
    OpenReport(IstBahn() ? 4030001 : 4010001);
  });
  menu.Item(VN(miStlPruefen), "Pruefen", "Startlisten-Organisation pruefen", "", &TForm::miStlPruefenClick);
}

void TZRStlOrganisationKatForm::BuildSettings(TBuild &panel)
{
  TBuild vorgaben = panel.Panel("gb_Voreinstellungen", "Voreinstellungen");
  vorgaben.Add(VN(fld_StlDefStartboxen), "Startboxen");
  fld_StlDefStartboxen->SetRange(1, MaxBoxen);
  vorgaben.Add(VN(fld_StlDefVakantUnit));
  fld_StlDefVakantUnit->addItems({MLTranslate("% Vakante"), MLTranslate("Anz. Vakante")});
  vorgaben.Add(VN(fld_StlDefVakant), "Vakantplaetze");
  fld_StlDefVakant->SetRange(0, 999);
  vorgaben.Add(VN(fld_StlDefStartInt), "Startintervall");
  TBuild modus = panel.Panel("gb_Modus", "Modus");
  modus.Add(VN(fld_StlOrgZeitblock), "Zeitbloecke verwenden");
  for (QWidget *field : std::initializer_list<QWidget *>{fld_StlDefVakantUnit, fld_StlDefVakant})
    field->setVisible(!IstBahn());
  Link(fld_StlDefVakantUnit, WKDaten->StlDefVakantUnit);
  Link(fld_StlDefVakant, WKDaten->StlDefVakant);
  Link(fld_StlDefStartInt, WKDaten->StlDefStartInt);
  Link(fld_StlOrgZeitblock, WKDaten->StlOrgZeitBlock);
  gb_Settings->SetCaption("Startliste");
  spWorkLeft->show();
}

void TZRStlOrganisationKatForm::BuildViews()
{
  setWindowTitle(IstBahn() ? MLText("Startlisten-Organisation Bahnen") : MLText("Startlisten-Organisation Kategorien"));
  resize(1320, 680);
  HelpContext = IstBahn() ? 4030 : 4010;
  SetFormEtappe(WKDaten->aktEtappe);
  UseTable(KatDB, "Kat");
  UseTable(BahnenDB, Tabelle::Bahnen);
  BuildBoxen("- Keine Startlisten-Organisation definiert -");
  BuildListe("tvKat", IstBahn() ? MLText("Uebrige Bahnen") : MLText("Uebrige Kat."),
             IstBahn() ? MLText("- Keine uebrigen Bahnen -") : MLText("- Keine uebrigen Kategorien -"));
  const int nurKat = IstBahn() ? coHidden | coNotOffered : coNone;
  Liste->AddColumns({
      {"Nr", "Nr", 40, GridInteger(), coReadOnly | (IstBahn() ? coNone : coHidden | coNotOffered)},
      {"Name", IstBahn() ? MLText("Bahn") : MLText("Kategorie"), IstBahn() ? 130 : 80, {}, coReadOnly, 1},
      {"BahnNr", "Bahnnr", 50, GridInteger(), coReadOnly | coHidden},
      {"BahnBez", "Bahn", 54, {}, coReadOnly | nurKat},
      {"P1", MitZeitlimit() ? MLText("Zeitlimit") : MLText("1. Posten"), 70,
       MitZeitlimit() ? GridZeitlimit() : GridInteger(),
       coReadOnly | (IstBahn() && MitZeitlimit() ? coHidden | coNotOffered : coNone)},
  });
  TBuild oben = TBuild(TopPanel).Row();
  oben.Add(VN(fld_StartplatzAusw), "Startplatz");
  oben.Stretch();
  TopPanel->layout()->setContentsMargins(6, 4, 6, 4);
  TopPanel->setVisible(!IstBahn());
  BuildGruppe();
  BuildDragging();
}

void TZRStlOrganisationKatForm::BuildGruppe()
{
  TBuild gruppe = BuildPanel("gb_Kat", IstBahn() ? MLText("Bahn") : MLText("Kategorie"));
  TBuild kopf = gruppe.Row();
  NurLesen(kopf.Add(VN(fld_KatNr), "Nr"), 40);
  NurLesen(kopf.Add(VN(fld_KatKurz), "Kurz"), 75);
  NurLesen(kopf.Add(VN(fld_KatLang), "Lang"), 110);
  NurLesen(kopf.Add(VN(fld_Bahnnr), IstBahn() ? MLText("Nr") : MLText("Bahnnr")), 40);
  NurLesen(kopf.Add(VN(fld_BahnBez), IstBahn() ? MLText("Bezeichnung") : MLText("Bahn")), 90);
  NurLesen(kopf.Add(VN(fld_BahnP1), "1. Posten"), 40);
  kopf.Add(VN(fld_Zeitlimit), "Zeitlimit")->setReadOnly(true);
  NurLesen(kopf.Add(VN(fld_Anz), "Anzahl"), 40);
  BuildPfeile(kopf, "Kat", "Ueberschneidung: vorherige Kategorie", "Ueberschneidung: naechste Kategorie");
  kopf.Stretch();
  fld_Zeitlimit->setFixedWidth(65);
  fld_Zeitlimit->SetMitStunden(true);
  fld_Zeitlimit->setVisible(MitZeitlimit() && !IstBahn());
  fld_BahnP1->setVisible(!MitZeitlimit());
  for (QWidget *field : {fld_KatNr, fld_KatKurz, fld_KatLang})
    field->setVisible(!IstBahn());

  TBuild werte = gruppe.Row();
  const auto add = [&](auto *&field, const char *name, const MLText &caption, int width) {
    werte.Add(field, name, caption)->setFixedWidth(width);
    Watch(field);
  };
  add(VN(fld_Startbox), "Startbox", 35);
  add(VN(fld_StartPlatz), "Startplatz", 35);
  add(VN(fld_StartZ1), "1. Startzeit", 70);
  add(VN(fld_StartInt), "Startintervall", 60);
  add(VN(fld_Vakant), "Vakantplaetze", 35);
  for (TVNIntegerEdit *field : {fld_StartPlatz, fld_Vakant})
    field->SetMaxValue(999);
  for (QWidget *field : {fld_StartPlatz, fld_Vakant})
    field->setVisible(!IstBahn());
  werte.Add(VN(btn_ResetKat), "Entfernen", "", &TZRStlOrganisationKatForm::btn_ResetKatClick);
  BuildKnoepfe(werte);
  werte.Stretch();
}

void TZRStlOrganisationKatForm::DoAfterCreate()
{
  CheckEtappeFeld();
  miStlKopieren->setVisible(WKDaten->IsMTWK());
  miSuchen->setPlaceholderText(MLTranslate(IstBahn() ? MLText("Bahn suchen") : MLText("Kategorie suchen")));
  Connect(miSuchen, &QLineEdit::returnPressed, this, [this] { Suchen(miSuchen->text()); });
  Connect(fld_StlDefStartboxen, &TVNSpinEdit::Changed, this, [this] {
    FBoxen = fld_StlDefStartboxen->Value();
    fld_StlDefStartboxen->setMinimum(FBoxen); // an empty one goes with the next refresh
    Boxen->AddBoxen(FBoxen);
  });
  Connect(fld_StartplatzAusw, &TVNCombobox::Changed, this, [this] {
    aktStartPlatz = fld_StartplatzAusw->currentIndex() > 0 ? fld_StartplatzAusw->currentText().toInt() : 0;
    RefreshBoxen(Nr());
  });
  Connect(fld_StlOrgZeitblock, &TVNCheckbox::clicked, this, [this] { RefreshBoxen(Nr()); });
  const auto neueVorgabe = [this] {
    if (!FGeaendert)
      ShowInPanel(Nr());
  };
  Connect(fld_StlDefVakant, &TVNSpinEdit::Changed, this, neueVorgabe);
  Connect(fld_StlDefVakantUnit, &TVNCombobox::Changed, this, neueVorgabe);
}

void TZRStlOrganisationKatForm::DoAfterVisible()
{
  UpdateForm();
  ShowJagdstartHinweis();
}

void TZRStlOrganisationKatForm::ShowJagdstartHinweis()
{
  if (WKDaten->IsJagdstartEtappe(FormEtappe))
    MeldungDlg(this, "Hinweis",
               "Diese Etappe ist fuer den Jagdstart vorgesehen.\\\\nSeien Sie deshalb vorsichtig bei der Auslosung "
               "hier!");
}

void TZRStlOrganisationKatForm::DoEtappeChange()
{
  TStartboxForm::DoEtappeChange();
  UpdateForm();
  ShowJagdstartHinweis();
}

void TZRStlOrganisationKatForm::UpdateWKZeitSpalte()
{
  TStartboxForm::UpdateWKZeitSpalte();
  const TWKZeitFormat format = fld_ZeitFormat->WKZeitFormat();
  const int nullzeit = WKDaten->EtappeNullZeit[FormEtappe];
  LoadQuietly([&] {
    for (TVNWKZeitEdit *dauer : {fld_StlDefStartInt, fld_StartInt, fld_Zeitlimit}) {
      dauer->SetWKZeitFormat(format);
      dauer->SetWKNullzeit(0);
    }
    fld_StartZ1->SetWKZeitFormat(format);
    fld_StartZ1->SetWKNullzeit(nullzeit);
    fld_StartZ1->SetWKZeitAbs(fld_ZeitAbs->WKZeitAbs());
  });
  if (auto *limit = Liste->Column("P1")->EditorAs<TVNDXWKZeitEditProperties>())
    limit->WKZeitFormat = format;
}

void TZRStlOrganisationKatForm::UpdateMenuExtra()
{
  TStartboxForm::UpdateMenuExtra();
  for (QWidget *item : {miStlAnpassen, miStlKopieren, miRptUebersicht, miStlPruefen})
    item->setEnabled(!FGeaendert);
  btn_ResetKat->setEnabled(!FGeaendert && !fld_Startbox->IsNull());
  fld_StlDefStartboxen->setEnabled(!FGeaendert && aktStartPlatz == 0);
  fld_StartplatzAusw->setEnabled(!FGeaendert);
  Boxen->View->SetColumnMoving(fld_StlDefStartboxen->isEnabled());
}

// --- the usual values

void TZRStlOrganisationKatForm::StoreLinks()
{
  if (fld_StlDefStartInt->IsNull())
    fld_StlDefStartInt->SetWert(WKDaten->StlDefStartInt);
  TStartboxForm::StoreLinks();
}

// Escape takes back what was typed here and not used yet.
void TZRStlOrganisationKatForm::keyPressEvent(QKeyEvent *event)
{
  if (event->key() != Qt::Key_Escape || FGeaendert)
    return TStartboxForm::keyPressEvent(event);
  Links.Show();
  FBoxen = 1;
  RefreshBoxen(Nr());
}

bool TZRStlOrganisationKatForm::FrageAendern(const MLText &caption)
{
  return FrageNeinDlg(this, caption,
                      "Dies aendert die Startlisten-Organisation.\\\\nDas kann nicht rueckgaengig gemacht werden.\\\\n"
                      "Sind Sie sicher?");
}

// With time blocks the first starts become offsets, which cannot be taken back.
void TZRStlOrganisationKatForm::CheckZeitbloecke()
{
  if (!fld_StlOrgZeitblock->isChecked() || !BrauchtBlockversatz(Art(), FormEtappe))
    return;
  if (FrageAendern("Zeitbloecke verwenden"))
    return SetzeBlockversatz(Art(), FormEtappe);
  fld_StlOrgZeitblock->setChecked(false);
}

// --- showing the plan

void TZRStlOrganisationKatForm::UpdateForm()
{
  FBoxen = 1;
  StoreLinks();
  TStartboxForm::UpdateForm();
}

bool TZRStlOrganisationKatForm::IstSichtbar(const TPlanGruppe &gruppe) const
{
  return gruppe.IstGeplant() && gruppe.Box <= MaxBoxen && (aktStartPlatz == 0 || gruppe.Startplatz == aktStartPlatz);
}

void TZRStlOrganisationKatForm::ShowBoxen()
{
  CheckZeitbloecke();
  StoreLinks();
  KatDB.Refresh();
  BahnenDB.Refresh();
  FPlan.emplace(Art(), FormEtappe);
  FillStartplaetze();
  TBoxInhalt inhalt;
  for (const TPlanGruppe &gruppe : FPlan->Gruppen) {
    if (!IstSichtbar(gruppe))
      continue;
    QList<std::pair<int, TBoxStart>> starts;
    for (const int start : FPlan->Starts(gruppe)) {
      const QString platz = FPlan->Zeitbloecke        ? QString()
                            : gruppe.IstMassenstart() ? "  ***"
                                                      : "  " + QString::number(starts.size() + 1);
      starts += {start, {gruppe.Nr, gruppe.Name + platz, !gruppe.IstMassenstart()}};
    }
    inhalt.Add(gruppe.Box, starts);
  }
  inhalt.Boxen = std::max(inhalt.Boxen, FBoxen);
  const QMap<int, QList<int>> plaetze = FPlan->Startplaetze();
  for (auto box = plaetze.cbegin(); box != plaetze.cend(); ++box) {
    QStringList namen;
    for (const int platz : *box)
      namen += QString::number(platz);
    inhalt.Zusatz[box.key()] = namen.join(',');
  }
  Boxen->Show(inhalt, aktStartPlatz > 0);
  if (aktStartPlatz == 0) {
    const QSignalBlocker filling(fld_StlDefStartboxen);
    fld_StlDefStartboxen->SetRange(inhalt.Boxen, MaxBoxen);
    fld_StlDefStartboxen->SetValue(inhalt.Boxen);
  }
  FillListe();
}

void TZRStlOrganisationKatForm::FillStartplaetze()
{
  QStringList plaetze;
  for (const TPlanGruppe &gruppe : FPlan->Gruppen)
    if (gruppe.Startplatz > 0 && !plaetze.contains(QString::number(gruppe.Startplatz)))
      plaetze += QString::number(gruppe.Startplatz);
  plaetze.sort();
  const QSignalBlocker filling(fld_StartplatzAusw);
  fld_StartplatzAusw->clear();
  fld_StartplatzAusw->addItems(QStringList{MLTranslate("Alle")} + plaetze);
  fld_StartplatzAusw->setCurrentIndex(int(plaetze.indexOf(QString::number(aktStartPlatz))) + 1);
  if (fld_StartplatzAusw->currentIndex() == 0)
    aktStartPlatz = 0;
}

void TZRStlOrganisationKatForm::FillListe()
{
  const int nr = NrInListe();
  const TGridUpdate update(Liste);
  Liste->ClearRows();
  for (const TPlanGruppe &gruppe : FPlan->Gruppen) {
    if (gruppe.IstGeplant() || gruppe.IstJagdstart)
      continue;
    const QVariant bahnNr = IstBahn()                          ? QVariant(gruppe.Nr)
                            : KatDB.Locate("KatNr", gruppe.Nr) ? KatDB.Value(Feld::BahnNr[FormEtappe])
                                                               : QVariant();
    const bool hasBahn = !bahnNr.isNull() && BahnenDB.Locate("BahnNr;TbNr", QVariantList{bahnNr, 1});
    const QVariant letzte = MitZeitlimit() ? (IstBahn() ? QVariant() : KatDB.Value(Feld::ZeitLimit[FormEtappe]))
                            : hasBahn      ? BahnenDB.Value("CodeNr1")
                                           : QVariant();
    Liste->AppendRow(
        {gruppe.Nr, gruppe.Name, hasBahn ? bahnNr : QVariant(), hasBahn ? BahnenDB.Value("Bez") : QVariant(), letzte});
  }
  if (const int row = Liste->FindRow("Nr", nr); row >= 0)
    Liste->FocusRow(row);
}

void TZRStlOrganisationKatForm::SelectNr(int nr)
{
  const TBoxZelle &zelle = Boxen->Zelle();
  if (std::ranges::find(zelle, nr, &TBoxStart::Nr) == zelle.end())
    FocusGruppe(nr); // it has moved
  else
    TStartboxForm::SelectNr(nr);
}

// Where it starts first.
void TZRStlOrganisationKatForm::FocusGruppe(int nr)
{
  const TPlanGruppe *gruppe = FPlan ? FPlan->Find(nr) : nullptr;
  if (gruppe && IstSichtbar(*gruppe))
    LoadQuietly([&] { Boxen->FocusZelle(gruppe->Box, gruppe->StartZ1); });
  TStartboxForm::SelectNr(nr);
}

int TZRStlOrganisationKatForm::NrInListe() const
{
  return Liste->Value(Liste->FocusedRow(), "Nr").toInt();
}

// --- the class in use

void TZRStlOrganisationKatForm::LoadPanel(int nr)
{
  const TPlanGruppe *gruppe = FPlan ? FPlan->Find(nr) : nullptr;
  for (TVNTextEdit *field : {fld_KatNr, fld_KatKurz, fld_KatLang, fld_Anz, fld_Bahnnr, fld_BahnBez, fld_BahnP1})
    field->clear();
  fld_Zeitlimit->SetWert(KeineZeit);
  const auto number = [](int value) { return value > 0 ? QVariant(value) : QVariant(); };
  const TPlanGruppe werte = gruppe ? *gruppe : TPlanGruppe();
  fld_Startbox->SetValue(number(werte.Box));
  fld_StartPlatz->SetValue(number(werte.Startplatz));
  fld_StartZ1->SetWert(werte.StartZ1);
  fld_StartInt->SetWert(werte.StartInt);
  fld_Vakant->SetValue({});
  if (!gruppe)
    return;
  fld_KatNr->setText(QString::number(nr));
  fld_KatKurz->setText(gruppe->Name);
  fld_Anz->setText(QString::number(gruppe->Anz));
  fld_Vakant->SetValue(gruppe->Vakant.isNull()
                           ? VakantVorgabe(gruppe->Anz, fld_StlDefVakant->Value(), fld_StlDefVakantUnit->currentIndex())
                           : gruppe->Vakant);
  FGeladen = PanelWerte();
  QVariant bahnNr = nr;
  if (!IstBahn() && KatDB.Locate("KatNr", nr)) {
    fld_KatLang->setText(KatDB.Str("KatLang"));
    bahnNr = KatDB.Value(Feld::BahnNr[FormEtappe]);
    fld_Zeitlimit->SetWert(ZeitFeld(KatDB, Feld::ZeitLimit[FormEtappe]));
  }
  if (bahnNr.isNull() || !BahnenDB.Locate("BahnNr;TbNr", QVariantList{bahnNr, 1}))
    return;
  fld_Bahnnr->setText(bahnNr.toString());
  fld_BahnBez->setText(BahnenDB.Str("Bez"));
  fld_BahnP1->setText(BahnenDB.Str("CodeNr1"));
}

void TZRStlOrganisationKatForm::EingabePruefen()
{
  for (QWidget *field : std::initializer_list<QWidget *>{fld_Startbox, fld_StartZ1, fld_StartInt, fld_Vakant})
    if (!field->isHidden())
      CheckFeldEingabe(field);
  AbortOnFehler();
  if (!fld_Startbox->CheckBereich(1, MaxBoxen))
    AddFeldFehler(fld_Startbox, MLTranslate("Erlaubte Werte:") + QString(" 1-%1").arg(MaxBoxen));
}

TDefaults TZRStlOrganisationKatForm::PanelWerte() const
{
  const int interval = fld_StartInt->Wert(), start = fld_StartZ1->Wert();
  const TDefaults werte{{"Startbox#", fld_Startbox->Value()},
                        {"StartZ1#", fld_StlOrgZeitblock->isChecked() ? Blockversatz(start, interval) : start},
                        {"StartInt#", interval}};
  return IstBahn() ? werte
                   : werte + TDefaults{{"StartPlatz#", fld_StartPlatz->Value()}, {"Vakant", fld_Vakant->Value()}};
}

void TZRStlOrganisationKatForm::DoPost()
{
  TStartboxForm::DoPost();
  FocusGruppe(Nr());
}

// Only what was typed: another computer may have changed the rest of it.
void TZRStlOrganisationKatForm::StorePanel()
{
  TDefaults werte = PanelWerte();
  werte.removeIf([this](const auto &wert) { return FGeladen.contains(wert); });
  if (IstBahn())
    return SetzePlan(Art(), FormEtappe, Nr(), werte + TDefaults{{"Vakant", {}}}); // they are entries
  SetzePlan(Art(), FormEtappe, Nr(), werte, {{"Vakant", fld_Vakant->Value()}});
  if (aktStartPlatz != fld_StartPlatz->Value().toInt())
    aktStartPlatz = 0; // else it would be out of sight
}

void TZRStlOrganisationKatForm::btn_ResetKatClick()
{
  RunDBStep([this] { EntfernePlan(Art(), FormEtappe, Nr()); });
  RefreshBoxen(Nr());
}

// --- dragging

void TZRStlOrganisationKatForm::BuildDragging()
{
  for (TGridView *view : {Boxen->View, Liste}) {
    view->OnStartDrag = [this] {
      const TPlanGruppe *gruppe = FPlan ? FPlan->Find(Nr()) : nullptr;
      if (!CheckGeaendert() || !gruppe)
        Abort();
      IsDragging = true;
      FDragNr = gruppe->Nr;
      return gruppe->Name;
    };
    view->OnEndDrag = [this] {
      IsDragging = false;
      if (const int nr = std::exchange(FDragNr, 0))
        SelectNr(nr); // it was let go elsewhere
    };
  }
  Boxen->View->OnDragOver = [this](TGridView *, int row, TGridColumn *column) {
    const bool isCell = row >= 0 && column && column->Tag > 0;
    if (isCell)
      Boxen->View->FocusCell(row, column);
    return isCell;
  };
  Boxen->View->OnDragDrop = [this](TGridView *, int row, TGridColumn *column) { DropOn(row, column); };
  Connect(Boxen->View, &TGridView::ColumnMoved, this, &TZRStlOrganisationKatForm::BoxMoved);
}

void TZRStlOrganisationKatForm::DropOn(int row, const TGridColumn *column)
{
  StoreLinks();
  const int zeit = Boxen->View->Value(row, "Zeit").toInt();
  RunDBStep([&] { SetzeInBox(Art(), FormEtappe, FDragNr, column->Tag, zeit, aktStartPlatz); });
  const int nr = std::exchange(FDragNr, 0);
  IsDragging = false;
  FocusGrid();
  RefreshBoxen(nr);
}

void TZRStlOrganisationKatForm::BoxMoved(TGridColumn *column, int from)
{
  const int von = column->Tag, nach = column->Index();
  const QString caption = MLTranslate("Startbox verschieben") + ": " + column->Caption();
  Boxen->View->MoveColumn(nach, from); // what stands in the boxes moves, not they
  if (!FrageDlg(this, caption, "Diese Startbox wirklich verschieben?"))
    return;
  RunDBStep([&] { VerschiebeBox(Art(), FormEtappe, von, nach); });
  RefreshBoxen(Nr());
}

// --- searching

void TZRStlOrganisationKatForm::DoSuchen(const QString &text, bool fromStart)
{
  if (!fromStart) // the button; Enter does the same, typing alone nothing
    Suchen(text);
}

void TZRStlOrganisationKatForm::Suchen(const QString &text)
{
  if (text.trimmed().isEmpty())
    return Beep();
  const auto gruppe = std::ranges::find_if(FPlan->Gruppen, [&](const TPlanGruppe &each) {
    return each.Name.trimmed().compare(text.trimmed(), Qt::CaseInsensitive) == 0;
  });
  if (gruppe == FPlan->Gruppen.end())
    return FehlerDlg(this, "Kategorie unbekannt");
  if (gruppe->IstJagdstart)
    return MeldungDlg(this, "Hinweis",
                      IstBahn() ? MLText("Fuer diese Bahn wurde ein Jagdstart definiert.")
                                : MLText("Fuer diese Kategorie wurde ein Jagdstart definiert."));
  if (!gruppe->IstGeplant()) {
    Liste->FocusRow(Liste->FindRow("Nr", gruppe->Nr));
    Liste->setFocus();
    return;
  }
  if (aktStartPlatz > 0 && gruppe->Startplatz != aktStartPlatz)
    return FehlerDlg(this, "Kategorie hat einen anderen Startplatz");
  FocusGrid();
  LoadQuietly([&] { Boxen->FocusZelle(gruppe->Box, gruppe->StartZ1, true); });
  SelectNr(gruppe->Nr);
}

// --- commands

void TZRStlOrganisationKatForm::miStlAnpassenClick()
{
  if (!FrageAendern(miStlAnpassen->text()))
    return;
  if (fld_StlOrgZeitblock->isChecked())
    return MeldungDlg(this, "Zeitbloecke verwenden",
                      "Die Anpassung macht nur Sinn, falls keine Zeitbloecke verwendet werden.");
  aktStartPlatz = 0;
  RunDBStep([this] { PackeBoxen(Art(), FormEtappe); });
  RefreshBoxen(Nr());
}

void TZRStlOrganisationKatForm::miStlKopierenClick()
{
  const int von = AskQuellEtappe(this, FormEtappe);
  if (von <= 0 || (HatPlan(Art(), FormEtappe) &&
                   !FrageNeinDlg(this, miStlKopieren->text(),
                                 "In der aktuellen Etappe ist bereits eine Startlisten-Organisation definiert.\\\\n"
                                 "Diese ueberschreiben?")))
    return;
  aktStartPlatz = 0;
  bool isVollstaendig = true;
  RunDBStep([&] { isVollstaendig = KopierePlan(Art(), von, FormEtappe); });
  RefreshBoxen(Nr());
  if (!isVollstaendig)
    MeldungDlg(this, "Warnung", "Unterschiedliche Bahnen definiert in beiden Etappen");
}

void TZRStlOrganisationKatForm::miStlPruefenClick()
{
  aktStartPlatz = 0;
  RefreshBoxen(Nr());
  OpenReport(IstBahn() ? 4030002 : 4010002);
}

// --- by course

void TZRStlOrganisationBahnForm::UpdateForm()
{
  CheckVakantplaetze();
  TZRStlOrganisationKatForm::UpdateForm();
  CheckBahnZuordnung();
}
