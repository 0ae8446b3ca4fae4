#include "Showcase.h"

#include "foundation/controls/Pictures.h"

void TShowcase::BuildControls()
{
  setWindowTitle("Meldungen");
  TBuild page(this);
  page.Tight();
  BuildMenu(page);
  TBuild middle = page.Row().Tight();
  BuildSettings(middle);
  BuildWork(middle);
  BuildStatusLine(page);
}

void TShowcase::BuildMenu(TBuild &page)
{
  TBuild menu = page.Panel(VN(mnWorkMenue));
  menu.Item(VN(miRefresh), "Aktualisieren", "Tabelle aktualisieren", "F5", &TShowcase::miRefreshClick);
  menu.Item(VN(miInsert), "Neu", "Neueingabe", "key_Ins");
  menu.Item(VN(miDelete), "LoeschenDel", "Satz loeschen", "key_Ctrl+key_Del");
  menu.Item(VN(miPost), "Speichern", "Eingabe pruefen und speichern", "key_Enter", &TShowcase::miPostClick);
  miPost->setEnabled(false);
  menu.Separator();
  TBuild layout = menu.SubMenu(VN(miLayout), VN(smLayout), "Layout", "Tabellen-Layout\\\\nOptimieren, Zuruecksetzen");
  TBuild table = layout.Panel("gb_Layout", "Tabellen-Layout");
  table.Item("miOptimize", "Optimieren", "Spaltenbreiten optimieren", "", [this] { Log << "Optimize"; });
  table.Item("miRestore", "Zuruecksetzen", "Tabellen-Layout zuruecksetzen");
  table.Add(VN(fld_GroupBy), "Gruppieren");
  fld_GroupBy->addItems({"Verein", "Kategorie"});
  TBuild view = layout.Panel("gb_View", "Ansicht");
  view.Add(VN(fld_ShowStatus), "Statuszeile");
  view.Add(VN(fld_Suchen), "Suchen");
  menu.Item(VN(miDetails), "Details", "Weitere Details des Teilnehmers");
  miDetails->setCheckable(true);
  miDetails->setChecked(true);
}

void TShowcase::BuildSettings(TBuild &middle)
{
  TBuild left = middle.Panel(VN(spLeft), "Einstellungen").Panel(VN(tbLeft));
  tbLeft->SetVertical(true);
  TBuild settings = left.Panel(VN(gb_Settings), "Bericht");
  gb_Settings->SetShowOpenButton(true);
  settings.Add(VN(rb_XML), "XML IOF-Standard");
  settings.Add(VN(rb_CSV), "Spalten mit Trennzeichen (CSV)");
  rb_CSV->setChecked(true);
  settings.Add(VN(fld_Aktiv), "Statuszeile", "", &TShowcase::fld_AktivClick);
  settings.Add(VN(fld_Fest), "Slider links");
  fld_Fest->setChecked(true);
  fld_Fest->setEnabled(false);
  settings.Add(VN(fld_Auto), "Details");
  settings.Add(VN(fld_Zoom), "Formate");
  settings.Add(VN(fld_Farbe), "Farbe");
  fld_Farbe->SetColorValue(QColor(0, 128, 192));
  TBuild more = left.Panel(VN(gb_More), "Ansicht");
  gb_More->SetShowOpenButton(true);
  more.Add<TVNLabel>("lbl_Text", "Teilnehmer");
  gb_More->SetIsOpen(false);
}

void TShowcase::BuildWork(TBuild &middle)
{
  TBuild frame = middle.Panel(VN(WorkPanel)).Tight();
  TBuild work = frame.Panel<TVNPanel>("");
  work.Add(VN(WorkTabs));
  for (const char *text : {"Teilnehmer", "Vereine", "Kategorien"})
    WorkTabs->addTab(MLTranslate(text));
  TBuild club = work.Panel(VN(gb_Club), "Verein");
  club.Add(VN(fld_Ort), "Name", "Name des Vereins");
  club.Add(VN(fld_PLZ), "PLZ");
  club.Beside(VN(fld_AdrOrt));
  club.Add(VN(btn_Neu), "Neuer Verein", "Einen neuen Verein anlegen");
  TBuild pages = work.Panel(VN(pcPages));
  BuildPage(pages.Panel<TVNPage>("tsAdresse", "Adresse"));
  pages.Panel<TVNPage>("tsMannschaft", "Mannschaft").Add<TVNLabel>("lbl_Mannschaft", "Mannschaft");
  TBuild buttons = work.Row();
  buttons.Stretch();
  buttons.Add(VN(btn_OK), "OK");
  buttons.Add(VN(btn_Cancel), "Abbrechen");
  TBuild bottom = frame.Panel(VN(spBottom), "Auswahl");
  spBottom->SetPlacement(TVNSlidePanel::Bottom);
  spBottom->SetOpenedSize(80);
  bottom.Add<TVNLabel>("lbl_Auswahl", "Keine Auswahltabelle vorhanden");
}

void TShowcase::BuildPage(TBuild page)
{
  page.Add<TVNHeaderPanel>("hpAuswahl", "Auswahl");
  TBuild parts = page.Row();
  TBuild left = parts.Column();
  left.Add<TVNFormIcon>("FormIcon");
  setWindowIcon(GetPicture("miMld"));
  left.Add<TVNImage>("img_Logo")->SetPicture(GetPicture("msg_Meldung"), {32, 32});
  left.Add<TVNTextPanel>("tpText", "Bereit");
  auto *splitter = parts.Add<TVNSplitter>("spTeile");
  sbListe = new TVNScrollbox(splitter);
  TBuild list(sbListe);
  for (const char *text : {"Name", "Verein", "Vereine", "Kategorien", "Adresse", "Meldungen", "Teilnehmer"})
    list.Add<TVNLabel>(text, text);
  TBuild windows(new TVNWorkPanel(splitter));
  windows.Add(VN(fiMeldungen), "Meldungen");
  windows.Add(VN(fiFavorit), "Kategorien");
  fiMeldungen->btnForm->SetHighlightLink(true);
  fiFavorit->SwitchToFav();
  fiFavorit->ShowOpenIndicator(true);
}

void TShowcase::BuildStatusLine(TBuild &page)
{
  TBuild status = page.Panel(VN(WorkStatusLine));
  status.Add(VN(stf_Led));
  status.Add(VN(stf_Hint), "Bereit");
  status.Separator();
  status.Add(VN(stf_Progress));
  stf_Progress->setValue(40);
  stf_Progress->SetStatusText("Lese Karte 1234567");
  status.Separator();
  status.Add(VN(stf_Pfad), "/home/user/Dokumente/Wettkaempfe/2026/Herbstlauf im langen Tal/WKCfg.Dat");
  stf_Pfad->SetEllipsis(ekPath);
}
