/*
 * Lists the layout files of a source folder beside their namesakes in a target folder and copies
 * the ticked ones across. Changing a folder or the kind of layout leads to FillLayoutListe, which
 * reads both sides anew, fills the grid, updates the counts and lets MarkFolders decide whether
 * copying is allowed. The grid rows carry the full paths, so btn_StartClick copies from them
 * without searching again. The column names are built from the prefixes "Quell" and "Ziel", and
 * drawing, counting and copying rely on those names.
 */
#include "reports/editors/OLExtrasReportsForm.h"

#include "foundation/messages/MessageDlg.h"
#include "foundation/report/LayoutPictures.h"
#include "foundation/settings/AppCfg.h"
#include "foundation/settings/SystemHelpers.h"
#include "foundation/text/LocaleFormats.h"
#include "platform/files/FileError.h"
#include "platform/files/IniFile.h"
#include "platform/files/Paths.h"
#include "platform/windows/Feedback.h"
#include "reports/editors/LayoutFolder.h"
#include "shell/forms/VNVerzForm.h"

#include <QDir>
#include <QLayout>
#include <QScopedValueRollback>

static const TFormRegistration<TOLExtrasReportsForm> Registration;

namespace {
// The values are positions in the list given to SetBands, and SyncZielBand uses 1 and 2 for the
// same bands.
enum TBand { TickBand, QuellBand, ZielBand };
constexpr QColor LightRed(255, 221, 221), LightBlue(210, 233, 255);
constexpr int SameTimeMs = 2000; // sticks keep times no finer

QString OwnFolder()
{
  return AppCfg->GetAppSettingsSubVerz("Report");
}

// Both sides get the same four columns in the same order, which lets one band take over the layout
// of the other. The lambdas copy the column names, because they are called long after this
// function has returned.
void AddFileColumns(TGridView &view, const QString &side, TBand band)
{
  const QString titel = side + "Titel", datei = side + "Datei", datum = side + "Datum", layouts = side + "Layouts";
  view.AddColumns({{titel, "Titel", 185, {}, coReadOnly, 0, band},
                   {datei, "Datei", 130, {}, coReadOnly, 0, band},
                   {datum, "Datum", 115, {}, coReadOnly, 0, band},
                   {layouts, "Layouts", 115, {}, coReadOnly, 0, band}});
  view.Column(titel)->OnGetText = [=](const TGridRecord &row) {
    // The replacement text needs a file name, so a row without a target file stays blank there.
    return row.Str(titel).isEmpty() && !row.Str(datei).isEmpty() ? MLTranslate("--- Titel fehlt")
                                                                 : MLTranslate(row.Str(titel));
  };
  // The cell value remains the full path, which btn_StartClick and the test for a missing target
  // depend on.
  view.Column(datei)->OnGetText = [=](const TGridRecord &row) { return QFileInfo(row.Str(datei)).fileName(); };
  view.Column(datum)->OnGetText = [=](const TGridRecord &row) {
    return row.Value(datum).toDateTime().toString(LocaleFormats().ShortDate + " HH:mm");
  };
  // Sorted by the date value, since the shown text would put "01.12." before "02.01.".
  view.Column(datum)->SetSortsByText(false);
}

void DrawLayoutZelle(TGridCellLook &cell)
{
  const TGridRecord &row = cell.Record;
  const QString column = cell.Column.Name();
  cell.Bold = column.endsWith("Titel");
  if (cell.Column.Band() != ZielBand)
    return;
  // Target time minus source time, so a newer target gives a positive value. Either direction
  // counts: 1500 ms apart is taken as equal, 3000 ms turns the date red.
  const qint64 age = row.Value("QuellDatum").toDateTime().msecsTo(row.Value("ZielDatum").toDateTime());
  // Comes first, because without a target file there is no date or layout list to compare. The
  // whole target band of the row turns blue.
  if (row.Str("ZielDatei").isEmpty())
    cell.Fill = LightBlue;
  else if ((column == "ZielDatum" && std::abs(age) > SameTimeMs) ||
           (column == "ZielLayouts" && row.Str(column).compare(row.Str("QuellLayouts"), Qt::CaseInsensitive) != 0))
    cell.Fill = LightRed;
  // The fills are light, so the text must be dark even if the palette has light text.
  if (cell.Fill.isValid())
    cell.TextColor = Qt::black;
}
} // namespace

// --- creating

void TOLExtrasReportsForm::BuildViews()
{
  setWindowTitle("Berichts-Layouts verwalten");
  HelpContext = 7090;
  resize(1240, 620);
  for (QWidget *part : std::initializer_list<QWidget *>{mnWorkMenue, miFormate, miAnsicht, miWorkGridColumns, miInsert,
                                                        miDelete, miRefresh})
    part->hide();
  // The folder fields come first, but filling the list needs the grid. The radio button is
  // therefore ticked before its signal is connected, and ConnectVerzFeld ignores changes while
  // Creating is set.
  BuildFolders();
  BuildGrid();

  TBuild bottom = TBuild(BottomPanel).Row();
  bottom.Container()->layout()->setContentsMargins(6, 6, 6, 6);
  bottom.Add(VN(btn_Start), "Kopieren", "Ausgewaehlte Layouts kopieren", &TOLExtrasReportsForm::btn_StartClick);
  bottom.Add(VN(btn_SelectAll), "Alle", "Alle auswaehlen", [this] { SelectAll(true); });
  bottom.Add(VN(btn_SelectNone), "Keine", "Keins auswaehlen", [this] { SelectAll(false); });
  bottom.Stretch();
  BottomPanel->show();
}

void TOLExtrasReportsForm::BuildFolders()
{
  TBuild top = TBuild(TopPanel).Row();
  top.Container()->layout()->setContentsMargins(6, 6, 6, 6);
  TBuild kind = top.Panel("gb_Layouts", "Angezeigte Layouts").Row();
  kind.Add(VN(rb_Reports), "Berichte")->setChecked(true);
  kind.Add(VN(rb_Labels), "Etiketten");
  // The two buttons exclude each other, so listening to one of them catches a change in both
  // directions and fills the list once.
  Connect(rb_Labels, &QAbstractButton::toggled, this, &TOLExtrasReportsForm::FillLayoutListe);
  ConnectVerzFeld(top.Panel("gb_Quelle", "Quelle").Add(VN(fld_QuellVerz)));
  top.Add(VN(btn_SwitchVerz), "", "Quelle und Ziel vertauschen", &TOLExtrasReportsForm::btn_SwitchVerzClick);
  ConnectVerzFeld(top.Panel("gb_Ziel", "Ziel_Dest").Add(VN(fld_ZielVerz)));
  TopPanel->show();
}

void TOLExtrasReportsForm::ConnectVerzFeld(TVNTextEdit *field)
{
  field->setMinimumWidth(340);
  field->SetLeftButton("EigenerOrdner", "Ordner der eigenen Layouts");
  field->SetRightButton("Ordner", "Ordner auswaehlen");
  Connect(field, &TVNTextEdit::LeftButtonClick, this, [field] { field->setText(OwnFolder()); });
  Connect(field, &TVNTextEdit::RightButtonClick, this, [this, field] {
    // The dialog starts from the present folder and changes the local copy, so a cancel leaves the
    // field as it was.
    if (QString folder = field->text(); SelectVerz(this, folder))
      field->setText(folder);
  });
  Connect(field, &TVNTextEdit::Changed, this, [this, field] {
    // The colour follows the text at each change, also during a swap, while the list is left alone
    // then.
    field->SetFontColor(FolderExists(field->text()) ? palette().text().color() : Qt::red);
    if (!Creating && !Swapping)
      FillLayoutListe();
  });
}

void TOLExtrasReportsForm::BuildGrid()
{
  tvLayouts = AddView({.Name = "tvLayouts", .NoDataText = "Keine passenden Layouts im Quell-Ordner gefunden"});
  tvLayouts->SetAppending(false);
  tvLayouts->SetBands({"", "Quelle", "Ziel_Dest"});
  tvLayouts->AddColumn({"DoUpdate", "Ausgewaehlt", 90, GridCheck(), coKeep});
  AddFileColumns(*tvLayouts, "Quell", QuellBand);
  AddFileColumns(*tvLayouts, "Ziel", ZielBand);
  tvLayouts->OnDrawCell = DrawLayoutZelle;
  Connect(tvLayouts, &TGridView::ValueChanged, this, &TOLExtrasReportsForm::UpdateLayoutCounts);
  // Widths and order of the source columns are carried over to the target band, so that both sides
  // can be compared column by column.
  Connect(tvLayouts, &TGridView::BandResized, this, &TOLExtrasReportsForm::SyncZielBand);
  Connect(tvLayouts, &TGridView::ColumnResized, this, &TOLExtrasReportsForm::SyncZielBand);
  Connect(tvLayouts, &TGridView::ColumnMoved, this, &TOLExtrasReportsForm::SyncZielBand);
}

void TOLExtrasReportsForm::ReadSettings()
{
  TBaseWorkForm::ReadSettings();
  const TIniFile ini(FormIniDateiName);
  // A remembered folder may be gone, for instance on a stick that was removed. This is reported,
  // and the fallback is used; an entry that was never written gives the fallback without a
  // warning.
  const auto read = [&](const QString &key, const QString &fallback) {
    const QString folder = ini.ReadString(objectName(), key);
    if (FolderExists(folder))
      return folder;
    if (!folder.isEmpty())
      MeldungDlg(parentWidget(), "Warnung", MLTranslate("Ordner nicht gefunden") + ":\r\n" + folder);
    return fallback;
  };
  fld_QuellVerz->setText(read("SourceDir", OwnFolder()));
  // There is no sensible default for the target, so it stays empty until a folder is chosen.
  fld_ZielVerz->setText(read("DestDir", {}));
}

void TOLExtrasReportsForm::WriteSettings()
{
  TBaseWorkForm::WriteSettings();
  TIniFile ini(FormIniDateiName);
  ini.WriteString(objectName(), "SourceDir", fld_QuellVerz->text());
  ini.WriteString(objectName(), "DestDir", fld_ZielVerz->text());
  ini.Save();
}

// --- the list

void TOLExtrasReportsForm::TSeite::Add(const TLayoutFileInfo &file)
{
  // A single file that does not fit is enough to spoil its side, and later files cannot set the
  // flag back.
  VersionOK &= file.IsVersionOK;
  AppIdOK &= file.IsAppIdOK;
}

// Only names found in the source folder get a row. Files that exist in the target alone show up
// just in AnzZielGesamt.
void TOLExtrasReportsForm::FillLayoutListe()
{
  ClearFehler();
  const TWaitCursor waiting;
  const QString quellVerz = fld_QuellVerz->text(), zielVerz = fld_ZielVerz->text();
  const auto filesIn = [this](const QString &folder) {
    const QString mask = rb_Labels->isChecked() ? "*.vnlbl" : "*.vnrpt";
    // QDir takes an empty path for the current directory, so the folder is tested before it is
    // listed.
    return FolderExists(folder) ? QDir(folder).entryList({mask}, QDir::Files) : QStringList();
  };
  TSeite quellSeite, zielSeite;
  AnzZielGesamt = filesIn(zielVerz).size();
  const TGridUpdate update(tvLayouts);
  tvLayouts->ClearRows();
  for (const QString &name : filesIn(quellVerz)) {
    const TLayoutFileInfo quelle = ReadLayoutFileInfo(JoinPath(quellVerz, name)),
                          ziel =
                              FolderExists(zielVerz) ? ReadLayoutFileInfo(JoinPath(zielVerz, name)) : TLayoutFileInfo();
    quellSeite.Add(quelle);
    zielSeite.Add(ziel);
    // The values go by position: the tick, then four columns for the source and four for the
    // target, as BuildGrid added them. Each refill starts with no ticks.
    tvLayouts->AppendRow({false, quelle.Title, quelle.FileName, quelle.Changed, quelle.Layouts, ziel.Title,
                          ziel.FileName, ziel.Changed, ziel.Layouts});
  }
  UpdateLayoutCounts();
  MarkFolders(quellSeite, zielSeite);
}

// A wrong program on either side suppresses the message about the version on the other, as the
// version says little then. The red background appears in both cases.
void TOLExtrasReportsForm::MarkFolders(const TSeite &quelle, const TSeite &ziel)
{
  for (const auto &[field, seite] : {std::pair{fld_QuellVerz, quelle}, {fld_ZielVerz, ziel}}) {
    if (!seite.AppIdOK)
      AddFeldFehler(field, "Falsches Programm.\\\\nDiese Layouts koennen hier nicht bearbeitet werden.");
    else if (!seite.VersionOK && quelle.AppIdOK && ziel.AppIdOK)
      AddFeldFehler(field, "Falsche Layout-Version.\\\\nDiese Layouts koennen hier nicht bearbeitet werden.");
    QPalette colors = field->palette();
    colors.setColor(QPalette::Base, seite.IsOK() ? palette().base().color() : LightRed);
    field->setPalette(colors);
  }
  // The button stays locked until a later fill finds both sides fitting. One foreign file blocks
  // copying altogether, even if it is not ticked.
  btn_Start->setEnabled(quelle.IsOK() && ziel.IsOK());
  if (!btn_Start->isEnabled())
    Beep(TBeep::Warning);
}

void TOLExtrasReportsForm::UpdateLayoutCounts()
{
  // With 12 source files, 5 of them also in a target that holds 9, the captions end in "(12)" and
  // "(5/9)".
  int ticked = 0, inBoth = 0;
  for (int row = 0; row < tvLayouts->RowCount(); ++row) {
    ticked += tvLayouts->Value(row, "DoUpdate").toBool();
    inBoth += !tvLayouts->Value(row, "ZielDatei").toString().isEmpty();
  }
  tvLayouts->SetBandCaption(QuellBand, MLTranslate("Quelle") + QString(" (%1)").arg(tvLayouts->RowCount()));
  tvLayouts->SetBandCaption(ZielBand, MLTranslate("Ziel_Dest") + QString(" (%1/%2)").arg(inBoth).arg(AnzZielGesamt));
  WriteHint(MLTranslate("Ausgewaehlt") + ":  " + QString::number(ticked));
}

// --- commands

void TOLExtrasReportsForm::SelectAll(bool on)
{
  const TGridUpdate update(tvLayouts);
  for (int row = 0; row < tvLayouts->RowCount(); ++row)
    tvLayouts->SetValue(row, "DoUpdate", on);
  UpdateLayoutCounts();
}

void TOLExtrasReportsForm::btn_SwitchVerzClick()
{
  // Without the flag the first setText would fill the list while both fields name the same folder.
  // The list is filled once, after both are set.
  const QScopedValueRollback swapping(Swapping, true);
  const QString quellVerz = fld_QuellVerz->text();
  fld_QuellVerz->setText(fld_ZielVerz->text());
  fld_ZielVerz->setText(quellVerz);
  FillLayoutListe();
}

void TOLExtrasReportsForm::btn_StartClick()
{
  ClearFehler();
  // The checks run in stages, and AbortOnFehler ends each one: an empty field is not also reported
  // as a missing folder, and only existing folders are compared with each other.
  for (TVNTextEdit *field : {fld_QuellVerz, fld_ZielVerz})
    CheckFeldEingabe(field);
  AbortOnFehler();
  for (TVNTextEdit *field : {fld_QuellVerz, fld_ZielVerz})
    if (!FolderExists(field->text()))
      AddFeldFehler(field, "Ordner nicht gefunden");
  AbortOnFehler();
  // In the same folder the copy would replace its own source.
  if (IsSamePath(fld_QuellVerz->text(), fld_ZielVerz->text()))
    AddFeldFehler(fld_ZielVerz, "Die beiden Ordner muessen unterschiedlich sein.");
  AbortOnFehler();

  QStringList missing;
  // The first file error ends the loop, but what was copied before stays. The code goes on after
  // the message, so the list shows the state reached and pictures already found missing are still
  // reported.
  try {
    const TWaitCursor waiting;
    for (int row = 0; row < tvLayouts->RowCount(); ++row)
      if (tvLayouts->Value(row, "DoUpdate").toBool())
        missing += CopyLayoutFile(tvLayouts->Value(row, "QuellDatei").toString(), fld_ZielVerz->text());
  } catch (const EFileError &error) {
    FehlerDlg(this, MLTranslate("Das Layout konnte nicht gespeichert werden:") + '\n' + error.Message);
  }
  FillLayoutListe();
  // Several layouts can use the same missing picture, which should be named once.
  missing.removeDuplicates();
  if (!missing.isEmpty())
    MeldungDlg(this, "Warnung",
               MissingPicturesText(missing) + "\n\n" + MLTranslate("Die Layouts wurden ohne diese Bilder kopiert."));
}
