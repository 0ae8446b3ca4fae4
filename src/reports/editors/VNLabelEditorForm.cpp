/*
 * Edits the layout of a label. LoadLayout copies fields, graphics and default font into Items, the
 * commands change them there, and SaveLayout writes them back to Layout(). Until then Layout()
 * still holds the old fields, which is why the test page asks for saving first. The printer
 * settings are edited in Layout() itself, and TakeLabelSize carries the resulting label size over
 * to Items.
 */
#include "reports/editors/VNLabelEditorForm.h"

#include "reports/labels/VNLabelPrintDlgForm.h"
#include "reports/labels/VNLabelPrintout.h"

static const TFormRegistration<TVNLabelEditorForm> Registration;

// Applies one change to every selected item and marks the layout as changed afterwards, even if
// the values were the same before.
template <class TChange> void TVNLabelEditorForm::ChangeSelected(const TChange &change)
{
  for (TLabelItem *item : Items.Selected)
    change(*item);
  SetGeaendert();
}

void TVNLabelEditorForm::BuildMenus(TBuild &page)
{
  setWindowTitle("Etiketten-Layout Editor");
  HelpContext = 10190;
  TBuild menu = page.Panel<TVNMenuBar>("mnBearbeiten");
  BuildLayoutItems(menu);
  menu.Item(VN(miLayoutDef), "Einstellungen", "Layout-Einstellungen aendern", "",
            &TVNLabelEditorForm::miLayoutDefClick);
  menu.Item("miSelectDefaultFont", "Vorgabe-Font", "Vorgabe-Font fuer das Etikett einstellen", "",
            &TVNLabelEditorForm::miSelectDefaultFontClick);
  menu.Item("miDrucker", "Drucken", "Eine Testseite drucken", "", &TVNLabelEditorForm::miDruckerClick);
  BuildClose(menu);

  TBuild fields = page.Panel<TVNMenuBar>("mnFelder");
  fields.Item("miInsert", "Neu", "Feld einfuegen", "", &TVNLabelEditorForm::miInsertClick);
  if (Layout().AllowEmitLabel)
    fields.Item("miInsertEmitLabel", "Emit", "Emit Backup-Label einfuegen", "", [this] { InsertGrafik(true); });
  BuildItemCommands(fields, {MLText("Felder duplizieren"), MLText("Felder loeschen"), MLText("Felder ausrichten")});
  fields.Item(VN(miRecall), "Zurueckholen", "Felder auf das Etikett zurueckholen", "",
              &TVNLabelEditorForm::miRecallClick);
  BuildZoom(fields);
}

void TVNLabelEditorForm::BuildArea()
{
  TItemEditorForm::BuildArea();
  TBuild popup = BuildPopup(smLabelField, "smLabelField");
  TBuild field = popup.Panel("gb_Feld", "Feldname");
  field.Add(VN(fld_DefListe), "", "Feldname", &TVNLabelEditorForm::fld_DefListeChange);
  field.Item(VN(miText), "Text", "Text im Textfeld setzen", "", &TVNLabelEditorForm::miTextClick);
  field.Item(VN(miFont), "Font", "Font fuer dieses Feld setzen", "", &TVNLabelEditorForm::miFontClick);
  // Without a font of its own a field follows the default font, also when that is changed later.
  field.Item("miSetDefaultFont", "Vorgabe-Font", "Font fuer dieses Feld auf die Vorgabe zuruecksetzen", "",
             [this] { ChangeSelected([](TLabelItem &item) { item.Font.reset(); }); });
  // Only flips the switch beside it, whose handler makes the change, so both ways lead through the
  // same code.
  field.Item("miXAll", "Gesamte Breite", "Feld auf Etikettenbreite setzen", "", [this] { miswXAll->SwitchState(); });
  field.Beside(VN(miswXAll), "", "Feld auf Etikettenbreite setzen",
               [this] { Change([this] { Items.SetXAllToSelectedFields(miswXAll->isChecked()); }); });
  BuildFormatItems(popup,
                   [this](TTextFormat format) { ChangeSelected([&](TLabelItem &item) { item.Format = format; }); });
}

void TVNLabelEditorForm::TranslateTexts()
{
  if (parentWidget())
    setWindowTitle(windowTitle() + " - " + parentWidget()->windowTitle());
  // Sorted by the translated names, so the list can only be filled once the language is known.
  QList<std::pair<QString, int>> names;
  for (const TLabelFeldDef &def : Layout().DefListe)
    names.append({MLTranslate(def.Name), def.FeldId});
  std::sort(names.begin(), names.end(),
            [](const auto &a, const auto &b) { return QString::localeAwareCompare(a.first, b.first) < 0; });
  // The first entry added becomes the current one, which must not count as a choice of the user.
  const QSignalBlocker filling(fld_DefListe);
  for (const auto &[name, feldId] : names)
    fld_DefListe->addItem(name, feldId);
}

// --- the layout

void TVNLabelEditorForm::TakeLabelSize()
{
  TVNLabelLayout &layout = Layout();
  layout.CalcLabelSize();
  // Each direction has its own factor of units per millimetre: 800 units at 8 per millimetre make
  // 100 mm. Neither side gets smaller than LeastWidth, so there is always an area to work on.
  Items.SizeMM = QSizeF(layout.LabelBreite / layout.HorzFaktor, layout.LabelHoehe / layout.VertFaktor)
                     .expandedTo({TLabelItems::LeastWidth, TLabelItems::LeastWidth});
  LabelFieldsEditor->Refresh();
}

void TVNLabelEditorForm::LoadLayout()
{
  Items.DefaultFont = Layout().DefaultFont;
  Items.Load(Layout().FeldListe, Layout().GrafikListe);
  TakeLabelSize();
}

void TVNLabelEditorForm::SaveLayout()
{
  TVNLabelLayout &layout = Layout();
  layout.FeldListe = Items.FeldListe();
  layout.GrafikListe = Items.GrafikListe();
  layout.DefaultFont = Items.DefaultFont;
  // If the printer settings cannot be saved, the layout settings are not tried. Abort keeps the
  // caller from going on as if all were saved; Layout() has the new fields by then.
  if (!layout.SavePrinterSettings() || !layout.SaveLAyoutSettings())
    Abort();
}

void TVNLabelEditorForm::miLayoutDefClick()
{
  if (!EditPrinter(*CreateDlg<TVNLabelPrintDlgForm>(this, Layout()), miLayoutDef))
    return;
  // The new size comes first, so that CheckLayout judges the fields by it.
  TakeLabelSize();
  CheckLayout();
}

void TVNLabelEditorForm::miSelectDefaultFontClick()
{
  // Belongs to the layout and not to the selection, so ChangeSelected is not used; fields with
  // their own font keep it.
  if (const auto font = AskForFont(Items.DefaultFont))
    Change([&] { Items.DefaultFont = *font; });
}

// A whole sheet of the saved layout, with the name of each field in its place.
void TVNLabelEditorForm::miDruckerClick()
{
  if (!AskForSaving())
    return;
  // Keyed by field, so one that stands on the label twice needs one text. Fixed fields are left
  // out, as they bring their own.
  QMap<int, QString> texts;
  for (const TLabelFeld &feld : Layout().FeldListe)
    if (!feld.IsFixed())
      texts[feld.FeldId] = feld.GetDescription();
  TVNLabelPrintout printout(MLText("Etikett - Testausdruck"), Layout());
  // One label for each place on the sheet: 3 columns and 8 rows make 24.
  for (int i = 0; i < Layout().AnzSpalten * Layout().AnzReihen; ++i) {
    printout.WriteNewLabel();
    for (auto text = texts.cbegin(); text != texts.cend(); ++text)
      printout.WriteFeld(*text, text.key());
  }
  printout.testModus = true;
  printout.Print();
}

// --- the fields

void TVNLabelEditorForm::miInsertClick()
{
  // Placed in the visible part, so that the new field can be seen when the label is scrolled.
  Items.InsertNewField(LayoutScroller->FirstVisibleMM());
  LabelFieldsEditor->setFocus();
  SetGeaendert();
}

void TVNLabelEditorForm::miRecallClick()
{
  const int count = Items.RecallFields();
  // Recalling nothing is no change, but must not clear the mark of earlier ones either.
  SetGeaendert(Geaendert() || count > 0);
  MeldungDlg(this, miRecall->toolTip(),
             count > 0 ? MLTranslate("Anzahl zurueckgeholte Felder") + ": " + QString::number(count)
                       : MLTranslate("Es befinden sich keine Felder ausserhalb des Etiketts."));
}

void TVNLabelEditorForm::ShowFieldMenu()
{
  // Needs a leading item, so it may only be called with a selection. Graphics get the menu of the
  // base class.
  const TLabelItem &item = *Items.Lead;
  if (item.IsGrafik)
    return TItemEditorForm::ShowFieldMenu();
  // The controls are only set to what the item has; without the blockers this would run their
  // handlers and change the selected fields.
  const QSignalBlocker noField(fld_DefListe), noWidth(miswXAll);
  fld_DefListe->setCurrentIndex(fld_DefListe->findData(item.FeldId));
  miswXAll->setChecked(item.IsGanz());
  EnableFieldMenu();
  ShowPopup(smLabelField, LabelFieldsEditor->mapToGlobal(LabelFieldsEditor->RectOf(item).bottomLeft() + QPoint(10, 4)));
}

// Lines have neither format nor font, and only free text can be edited. The leading item decides
// for the whole selection.
void TVNLabelEditorForm::EnableFieldMenu()
{
  const TLabelItem &item = *Items.Lead;
  ShowFormat(item.Format, !item.IsLinie());
  miFont->setEnabled(!item.IsLinie());
  miText->setEnabled(item.FeldId == fidText);
}

void TVNLabelEditorForm::fld_DefListeChange()
{
  const QList<TLabelFeldDef> &defs = Layout().DefListe;
  const int feldId = fld_DefListe->currentData().toInt();
  const auto def = std::find_if(defs.begin(), defs.end(), [&](const auto &entry) { return entry.FeldId == feldId; });
  // With no current entry, or a number that is not in the layout's list, the fields stay as they
  // are.
  if (def == defs.end() || !Items.Lead)
    return;
  ChangeSelected([&](TLabelItem &item) {
    item.FeldId = feldId;
    item.Feldname = def->Name;
  });
  // The new field may be free text or no longer be it, which switches the text command on or off.
  EnableFieldMenu();
}

void TVNLabelEditorForm::miTextClick()
{
  // The first selected field supplies the text to start with; the answer goes to all selected ones
  // and turns each of them into free text, whatever it showed before.
  const TLabelItem &first = *Items.Selected.first();
  if (const auto text = AskForText(first.GetFixedText(), first.GetDescription()))
    ChangeSelected([&](TLabelItem &item) {
      item.FixedText = *text;
      item.FeldId = fidText;
    });
}

void TVNLabelEditorForm::miFontClick()
{
  // FontOf lets the dialog start with the font in use, even if that is the default. The chosen one
  // then becomes the own font of each selected field, which no longer follows the default.
  if (const auto font = AskForFont(Items.FontOf(*Items.Selected.first())))
    ChangeSelected([&](TLabelItem &item) { item.Font = font; });
}
