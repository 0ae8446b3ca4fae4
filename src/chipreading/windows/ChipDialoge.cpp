#include "chipreading/windows/ChipDialoge.h"

#include "entries/WKCursor.h"
#include "eventdb/event/OLLookups.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "foundation/controls/Panels.h"
#include "foundation/text/Allgemein.h"

#include <QKeyEvent>
#include <QRegularExpression>

TChipFrageForm::TChipFrageForm(QWidget *owner)
    : TBaseDlgForm(owner)
{
  IsDarkLayer = false;
}

void TChipFrageForm::keyPressEvent(QKeyEvent *event)
{
  if (event->key() != Qt::Key_Return && event->key() != Qt::Key_Enter)
    TBaseDlgForm::keyPressEvent(event);
  else if (!event->isAutoRepeat()) // one still held from the dialog before answers nothing
    btn_OK->click();
}

// --- a runner by name or number

namespace {
constexpr int IdNrRole = Qt::UserRole, StartNrRole = Qt::UserRole + 1, NameRole = Qt::UserRole + 2;

QStringList Woerter(const QString &text)
{
  static const QRegularExpression Trenner("[^\\w]+", QRegularExpression::UseUnicodePropertiesOption);
  return text.split(Trenner, Qt::SkipEmptyParts);
}

// Is each word his number, or the beginning of another one of his names?
bool IstGemeint(const QListWidgetItem &item, QStringList words)
{
  QStringList namen = Woerter(item.data(NameRole).toString());
  words.removeAll(item.data(StartNrRole).toString());
  std::ranges::sort(words, std::greater(), &QString::size); // "M Meyer"
  return std::ranges::all_of(words, [&](const QString &word) {
    const auto name =
        std::ranges::find_if(namen, [&](const QString &each) { return each.startsWith(word, Qt::CaseInsensitive); });
    if (name == namen.end())
      return false;
    namen.erase(name);
    return true;
  });
}

TGewaehlt GewaehltIn(const QListWidget &liste)
{
  const QList<QListWidgetItem *> items = liste.selectedItems();
  return items.isEmpty() ? TGewaehlt()
                         : TGewaehlt{items[0]->data(IdNrRole).toInt(), items[0]->data(NameRole).toString()};
}
} // namespace

TChipTeilnWahlForm::TChipTeilnWahlForm(QWidget *owner, int etappe, const MLText &titel, const MLText &hinweis,
                                       const QList<int> &zuerst)
    : TChipFrageForm(owner),
      FEtappe(etappe),
      FTitel(titel),
      FHinweis(hinweis),
      FZuerst(zuerst)
{
  UseTable(TeilnDB, "Teiln");
  UseTable(KatDB, "Kat");
  UseTable(ClubDB, "Club");
}

void TChipTeilnWahlForm::BuildControls(TBuild &page)
{
  setWindowTitle(FTitel);
  if (!FHinweis.isEmpty())
    page.Add<TVNLabel>("lbl_Hinweis", FHinweis);
  if (!FZuerst.isEmpty())
    page.Add<TVNLabel>("lbl_Zuerst", "Wer in Frage kommt, steht fett ganz oben.");
  page.Add(VN(fld_Suchen), "Name oder Startnummer", "", &TChipTeilnWahlForm::Suchen);
  page.Add(VN(fld_Teiln));
  fld_Teiln->setMinimumSize(460, 240);
  fld_Teiln->installEventFilter(this);
  Connect(fld_Teiln, &QListWidget::itemDoubleClicked, this, [this] { btn_OKClick(); });
}

void TChipTeilnWahlForm::DoInit()
{
  int oben = 0;
  fld_Teiln->clear();
  TeilnDB.SetIndexName("Name");
  for (TeilnDB.First(); !TeilnDB.Eof(); TeilnDB.Next()) {
    if (!TeilnDB.Bool(Feld::MldKen[FEtappe]) || TeilnDB.Int("KatNr") == ReserveKatNr)
      continue;
    QStringList parts{GetLayoutName(TeilnDB, 1), TeilnDB.Str("StartNr"), GetKatKurzStr(TeilnDB.Value("KatNr"), KatDB),
                      GetClubStr(TeilnDB.Value("ClubNr"), ClubDB, true)};
    parts.removeAll(QString());
    const bool kommtInFrage = FZuerst.contains(TeilnDB.Int("IdNr"));
    auto *item = new QListWidgetItem(parts.join(", "));
    fld_Teiln->insertItem(kommtInFrage ? oben++ : fld_Teiln->count(), item);
    item->setFont(GetAppFont(kommtInFrage));
    item->setData(IdNrRole, TeilnDB.Int("IdNr"));
    item->setData(StartNrRole, TeilnDB.Str("StartNr"));
    item->setData(NameRole, GetLayoutName(TeilnDB, 0));
  }
}

// Letters typed in the list go on in the search: Qt would also find the runners that it hides.
bool TChipTeilnWahlForm::eventFilter(QObject *watched, QEvent *event)
{
  const auto *key = event->type() == QEvent::KeyPress ? static_cast<QKeyEvent *>(event) : nullptr;
  if (watched != fld_Teiln || !key || !IsTypedText(*key))
    return TChipFrageForm::eventFilter(watched, event);
  fld_Suchen->setFocus();
  fld_Suchen->end(false);
  fld_Suchen->insert(' ' + key->text());
  return true;
}

void TChipTeilnWahlForm::Suchen()
{
  ClearFehler();
  if (!Filtern())
    Nachlesen();
}

// He may have been entered since the dialog opened.
void TChipTeilnWahlForm::Nachlesen()
{
  FormTables.Refresh();
  DoInit();
  Filtern();
}

// Leaves those who have the typed number or, when nobody has it, every typed word. Enter takes only the one whom the
// words name: "Stein" is nobody of the club Steinwald.
bool TChipTeilnWahlForm::Filtern()
{
  const QStringList words = Woerter(fld_Suchen->text());
  const auto hatNummer = [&](const QListWidgetItem *item) {
    return words == QStringList(item->data(StartNrRole).toString());
  };
  const auto hatWoerter = [&](const QListWidgetItem *item) {
    return std::ranges::all_of(words,
                               [&](const auto &word) { return item->text().contains(word, Qt::CaseInsensitive); });
  };
  const QList<QListWidgetItem *> alle = fld_Teiln->findItems({}, Qt::MatchContains);
  const bool isNummer = std::ranges::any_of(alle, hatNummer);
  QList<QListWidgetItem *> gezeigt, gemeint;
  for (QListWidgetItem *item : alle) {
    item->setHidden(isNummer ? !hatNummer(item) : !hatWoerter(item));
    if (!item->isHidden())
      gezeigt += item;
    if (!item->isHidden() && !words.isEmpty() && IstGemeint(*item, words))
      gemeint += item;
  }
  fld_Teiln->setCurrentItem(gemeint.size() == 1 ? gemeint.first() : nullptr);
  FFehler = words.isEmpty()                             ? "Eingabe fehlt"
            : isNummer                                  ? "Mehrere haben diese Startnummer: Bitte waehlen!"
            : words.size() == 1 && words[0].toInt() > 0 ? "Startnummer unbekannt"
            : gezeigt.isEmpty()                         ? "Keine Teilnehmer gefunden"
                                                        : "Bitte waehlen";
  return !gezeigt.isEmpty();
}

void TChipTeilnWahlForm::EingabePruefen()
{
  if (fld_Teiln->selectedItems().isEmpty())
    Nachlesen();
  if (fld_Teiln->selectedItems().isEmpty())
    AddFeldFehler(fld_Suchen, FFehler);
}

void TChipTeilnWahlForm::DoOK()
{
  Gewaehlt = GewaehltIn(*fld_Teiln);
}

// --- two read-outs for one runner

namespace {

QString Beschreibung(const MLText &was, const TChipSatz &satz)
{
  return MLTranslate(was) + ": " +
         MLTranslate("Chip %1, %2 Stempel, gelesen um %3")
             .arg(satz.ChipNr)
             .arg(satz.Stempel.size())
             .arg(satz.LeseZeit.Time.toString("HH:mm:ss"));
}

} // namespace

TChipKonfliktForm::TChipKonfliktForm(QWidget *owner, const QString &name, const TChipSatz &bisher, const TChipSatz &neu,
                                     bool mitAnderem)
    : TChipFrageForm(owner),
      FName(name),
      FBisher(bisher),
      FNeu(neu),
      FMitAnderem(mitAnderem)
{
}

void TChipKonfliktForm::BuildControls(TBuild &page)
{
  setWindowTitle("Chip schon eingelesen");
  const QStringList lines{MLTranslate("Fuer %1 wurde schon ein Chip eingelesen.").arg(FName), QString(),
                          Beschreibung("Bisher", FBisher), Beschreibung("Jetzt", FNeu)};
  auto *text = page.Add<TVNLabel>("lbl_Frage");
  text->setTextFormat(Qt::PlainText);
  text->setText(lines.join('\n'));
  TBuild wahl = page.Panel("gb_Wahl", "Was soll zaehlen?");
  wahl.Add(VN(fld_Lassen), "Die bisherigen Stempel behalten");
  wahl.Add(VN(fld_Mischen), "Mischen: fehlende Posten aus dem zweiten Chip ergaenzen");
  wahl.Add(VN(fld_Tauschen), "Tauschen: die neuen Stempel zaehlen");
  wahl.Add(VN(fld_Anderer), "Mit diesem Chip ist jetzt jemand anderer gelaufen");
  fld_Anderer->setVisible(FMitAnderem);
  fld_Lassen->setChecked(true);
  if (FBisher.ChipNr == FNeu.ChipNr) // two runs of one card
    fld_Mischen->hide();
}

void TChipKonfliktForm::DoOK()
{
  Wahl = fld_Mischen->isChecked()    ? Mischen
         : fld_Tauschen->isChecked() ? Tauschen
         : fld_Anderer->isChecked()  ? Anderer
                                     : Lassen;
}

// --- a new runner

TChipAnmeldungForm::TChipAnmeldungForm(QWidget *owner, int etappe, int chipNr, TAnmeldung &anmeldung)
    : TChipFrageForm(owner),
      FEtappe(etappe),
      FChipNr(chipNr),
      FAnmeldung(anmeldung)
{
  UseTable(TeilnDB, "Teiln");
  UseTable(ChipDB, Tabelle::Chip[etappe]);
  UseTable(KatDB, "Kat");
  UseTable(ClubDB, "Club");
}

void TChipAnmeldungForm::BuildControls(TBuild &page)
{
  setWindowTitle(MLTranslate("Chip nicht gefunden") + ": " + QString::number(FChipNr));
  page.Container()->setMinimumWidth(420); // for the caption
  page.Add(VN(fld_Vorname), "Vorname", "", &TChipAnmeldungForm::ShowGemeldete);
  page.Add(VN(fld_Name), "Nachname", "", &TChipAnmeldungForm::ShowGemeldete);
  lbl_Gemeldet = page.Add<TVNLabel>("lbl_Gemeldet", "Ist es einer von diesen? Er behaelt Kategorie und Verein.");
  page.Add(VN(fld_Gemeldet));
  page.Add(VN(fld_Club), "Verein");
  page.Add(VN(fld_Kat), "Kategorie");
  page.Add(VN(fld_Sex), "Geschlecht")->addItems({MLTranslate("M_Male"), MLTranslate("W_Female")});
  for (TVNCombobox *liste : {fld_Club, fld_Kat, fld_Sex})
    liste->ClearsUnknown = true;
  fld_Sex->setCurrentIndex(-1);
  const auto update = [this] {
    for (QWidget *feld : {static_cast<QWidget *>(fld_Club), static_cast<QWidget *>(fld_Kat)})
      feld->setEnabled(GewaehlteNr() <= 0);
    fld_Sex->setEnabled(GewaehlteNr() <= 0 && IsGemischt());
  };
  Connect(fld_Kat, &TVNCombobox::Changed, this, update);
  Connect(fld_Gemeldet, &TVNListbox::Changed, this, update);
  Link(fld_Vorname, FAnmeldung.Vorname);
  Link(fld_Name, FAnmeldung.Name);
}

void TChipAnmeldungForm::DoInit()
{
  QList<std::pair<QString, int>> clubs;
  for (ClubDB.First(); !ClubDB.Eof(); ClubDB.Next())
    if (const int clubNr = ClubDB.Int("ClubNr"); clubNr != 0 && clubNr != BckChipClubNr)
      clubs += {GetClubStr(clubNr, ClubDB, false), clubNr};
  std::sort(clubs.begin(), clubs.end(), [](auto &a, auto &b) { return CompareTexts(a.first, b.first) < 0; });
  fld_Club->addItem({});
  for (const auto &[name, clubNr] : std::as_const(clubs))
    fld_Club->addItem(name, clubNr);
  for (KatDB.First(); !KatDB.Eof(); KatDB.Next())
    if (KatDB.Int("KatNr") != ReserveKatNr)
      fld_Kat->addItem(KatDB.Str("KatKurz"), KatDB.Int("KatNr"));
  fld_Kat->setCurrentIndex(fld_Kat->findData(FAnmeldung.KatNr));
  FBesitzer = GetKartenBesitzer(FChipNr, FEtappe, TeilnDB);
  ShowGemeldete();
}

// Who has this card, or this name, and is still out. He must not be entered a second time.
void TChipAnmeldungForm::ShowGemeldete()
{
  if (!TeilnDB.Active()) // the dialog is being made
    return;
  const QString name = fld_Name->text().trimmed(), vorname = fld_Vorname->text().trimmed();
  const auto gleich = [](const QString &getippt, const QString &wert) {
    return !getippt.isEmpty() && getippt.compare(wert, Qt::CaseInsensitive) == 0;
  };
  QList<int> gemeldete;
  int mitNamen = 0;
  for (TeilnDB.First(); !TeilnDB.Eof(); TeilnDB.Next()) {
    const int idNr = TeilnDB.Int("IdNr");
    const bool heisstSo = gleich(name, TeilnDB.Str("Name")) && gleich(vorname, TeilnDB.Str("Vorname"));
    if ((heisstSo || FBesitzer.contains(idNr)) && TeilnDB.Bool(Feld::MldKen[FEtappe]) &&
        TeilnDB.Int("KatNr") != ReserveKatNr && !ChipDB.Locate("IdNr", idNr)) {
      gemeldete += idNr;
      mitNamen = !heisstSo ? mitNamen : mitNamen == 0 ? idNr : -1;
    }
  }
  lbl_Gemeldet->setVisible(!gemeldete.isEmpty());
  fld_Gemeldet->setVisible(!gemeldete.isEmpty());
  const auto waehle = qScopeGuard([&] {
    if (mitNamen > 0)
      fld_Gemeldet->setCurrentRow(int(gemeldete.indexOf(mitNamen)));
  });
  if (gemeldete == FGemeldete && fld_Gemeldet->count() > 0)
    return;
  FGemeldete = gemeldete;
  fld_Gemeldet->clear();
  const auto add = [this](const QString &text, int idNr, const QString &name = {}) {
    auto *item = new QListWidgetItem(text, fld_Gemeldet);
    item->setData(IdNrRole, idNr);
    item->setData(NameRole, name);
  };
  for (const int idNr : std::as_const(gemeldete))
    if (TeilnDB.Locate("IdNr", idNr)) {
      QStringList teile{GetLayoutName(TeilnDB, 0), GetKatKurzStr(TeilnDB.Value("KatNr"), KatDB),
                        GetClubStr(TeilnDB.Value("ClubNr"), ClubDB, true)};
      teile.removeAll(QString());
      add(teile.join(", "), idNr, GetLayoutName(TeilnDB, 0));
    }
  add(MLTranslate("Nein, er ist noch nicht gemeldet"), 0);
  fld_Gemeldet->setCurrentRow(-1);
}

int TChipAnmeldungForm::GewaehlteNr() const
{
  return FGemeldete.isEmpty() ? 0 : GewaehltIn(*fld_Gemeldet).IdNr;
}

bool TChipAnmeldungForm::IsGemischt() const
{
  TWKCursor kat("Kat");
  return fld_Kat->currentIndex() >= 0 && kat.Locate("KatNr", fld_Kat->currentData()) && kat.IsNull("Maennlich");
}

void TChipAnmeldungForm::EingabePruefen()
{
  if (FGemeldete.isEmpty()) { // until now
    FormTables.Refresh();
    ShowGemeldete();
  }
  if (GewaehlteNr() < 0)
    AddFeldFehler(fld_Gemeldet, "Bitte waehlen");
  if (GewaehlteNr() != 0)
    return;
  CheckFeldEingabe(fld_Name);
  if (fld_Club->currentIndex() < 0) // letters that no club has; none is the first item
    AddFeldFehler(fld_Club, "Verein unbekannt");
  CheckFeldEingabe(fld_Kat);
  if (IsGemischt())
    CheckFeldEingabe(fld_Sex);
}

void TChipAnmeldungForm::DoOK()
{
  Gewaehlt = GewaehltIn(*fld_Gemeldet);
  FAnmeldung.ClubNr = fld_Club->currentData();
  FAnmeldung.KatNr = fld_Kat->currentData().toInt();
  FAnmeldung.Maennlich =
      IsGemischt() ? fld_Sex->currentIndex() == 0 : KatDB.Locate("KatNr", FAnmeldung.KatNr) && KatDB.Bool("Maennlich");
}
