#pragma once
// An import as its window runs it:
//
//     const auto list = Import("TZRRptImportKategorienForm", 7020001, file, {{"Action", "3"}});
//     EXPECT_EQ(ListText(list, {fidMeldung}), "Kategoriennummer fehlt");

#include "foundation/exchange/ImportHandler.h"
#include "foundation/messages/Wartebox.h"
#include "foundation/settings/FormIni.h"
#include "kit/DemoTest.h"
#include "kit/ListKit.h"
#include "platform/files/IniFile.h"

class TImportTest : public TDemoTest
{
protected:
  using TDemoTest::TDemoTest;
  enum { Ja = 6, Nein };

  QString Datei(const QString &name, const QByteArray &inhalt) const
  {
    const QString datei = JoinPath(Folder("Import"), name);
    WriteFileAtomic(datei, inhalt);
    return datei;
  }

  QPointer<TBaseReportForm> Import(const QString &className, int reportId, const QString &datei,
                                   const QList<std::pair<QString, QString>> &wahl = {},
                                   const QString &frage = "Wissen Sie genau")
  {
    const QString iniName = GetReportIniName(QString::number(reportId).rightJustified(9, '0'));
    TImportHandler handler(iniName);
    handler.ImportTyp = datei.endsWith(".xml") ? TExportTyp::XML : TExportTyp::CSV;
    handler.CSVFilename = handler.XMLFilename = datei;
    handler.WriteToIni();
    TIniFile ini(iniName);
    for (const auto &[key, wert] : wahl)
      ini.WriteString("Import", key, wert);
    ini.Save();
    Script.Expect(frage, Ja);
    return OpenList(className, reportId);
  }

  // All values of all tables that imports write: "Kat 1 KatKurz=H19".
  QSet<QString> Inhalt()
  {
    QSet<QString> werte;
    for (const QString name :
         {"Kat", "KatTyp", "Club", "Adress", "Teiln", "Team", "Chip1", "Bahnen1", "PosBes1", "PosReserv1"}) {
      TTable table = WKDaten->CreateWKTable(name);
      OpenDBTable(table);
      for (table.First(); !table.Eof(); table.Next())
        for (int i = 0; i < table.FieldCount(); ++i)
          if (!table.IsNull(i))
            werte += name + " " + table.Str(0) + " " + table.Def().Fields[i].Name + "=" + table.Str(i);
    }
    return werte;
  }
  // What was otherwise then, or is new; empty when all is as it was.
  QString Unterschied(const QSet<QString> &vorher)
  {
    const QSet<QString> jetzt = Inhalt();
    QStringList anders;
    for (const QString &wert : vorher - jetzt)
      anders += "- " + wert;
    for (const QString &wert : QSet(jetzt) - vorher)
      anders += "+ " + wert;
    anders.sort();
    return anders.mid(0, 12).join('\n');
  }

  // As soon as an import shows its progress, for as long as this lives.
  static std::unique_ptr<QTimer> PressCancel()
  {
    auto timer = std::make_unique<QTimer>();
    QObject::connect(timer.get(), &QTimer::timeout, [] {
      for (QWidget *box : QApplication::topLevelWidgets())
        if (auto *button = qobject_cast<TWartebox *>(box) ? box->findChild<QAbstractButton *>("btn_Cancel") : nullptr)
          button->click();
    });
    timer->start(0);
    return timer;
  }

  QString Export(const QString &className, int reportId)
  {
    const auto list = OpenList(className, reportId);
    const QString datei = WriteOutput(list, TOutput::CSV, Folder("Export" + QString::number(++FExporte)));
    EXPECT_TRUE(CloseWindow(list));
    return datei;
  }

private:
  int FExporte = 0;
};
