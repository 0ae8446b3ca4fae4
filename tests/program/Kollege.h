#pragma once
// Somebody at another computer who gives every setting of the event another value while a window is open here:
//
//     const auto fremd = Kollege.AendereAlles();      // and a card is read here, which reads the settings
//     form->close();
//     EXPECT_EQ(Kollege.Einstellungen(), fremd);         // nothing was taken back
//     Kollege.NimmZurueck();

#include "kit/WKTest.h"
#include "platform/tables/Folder.h"

#include <iostream>

class TKollege
{
public:
  TKollege() = default;
  ~TKollege()
  {
    if (!FProzess)
      return;
    FProzess->closeWriteChannel();
    FProzess->waitForFinished(-1);
  }
  Q_DISABLE_COPY(TKollege)

  std::string AendereAlles()
  {
    Tue("change");
    WKDaten->ReadWKCfg();
    return Einstellungen();
  }
  void NimmZurueck()
  {
    Tue("restore");
    WKDaten->ReadWKCfg();
  }
  static std::string Einstellungen() // of which a failure shows the lines that differ
  {
    QStringList werte;
    TTable wkCfg(WKDaten->aktWKVerz, "WKCfg");
    wkCfg.Open();
    for (const TFieldDef &feld : wkCfg.Def().Fields)
      werte += feld.Name + "=" + wkCfg.Str(feld.Name);
    return werte.join("\n").toStdString();
  }

private:
  // What the event is, what each computer has for itself, and that somebody has confirmed the settings of the stage.
  static inline const QStringList Bleibt{"WKApp", "WKDBVersion", "WKIstEtappenAnz", "WKaktEtappe", "WKChipOptionsOK1"};

  static QVariant Anders(const TTable &wkCfg, const TFieldDef &feld)
  {
    switch (feld.Type) {
    case TFieldType::Text:
      return wkCfg.Str(feld.Name).left(5) + "+";
    case TFieldType::Boolean:
      return !wkCfg.Bool(feld.Name);
    case TFieldType::Float:
    case TFieldType::Currency:
      return wkCfg.Float(feld.Name) + 1;
    case TFieldType::Date:
    case TFieldType::DateTime:
      return QDate(2026, 8, 8).startOfDay();
    default:
      const int zahl = wkCfg.Int(feld.Name);
      return zahl >= ZeitMarken ? ZeitStunde : zahl > 1000 ? zahl + ZeitMinute : zahl == 1 ? 2 : 1;
    }
  }
  static int Arbeite(const QStringList &)
  {
    TDefaults vorher;
    for (std::string folder, was; std::getline(std::cin, was) && std::getline(std::cin, folder);) {
      TTable wkCfg(QString::fromStdString(folder), "WKCfg");
      wkCfg.Open();
      TDefaults neu = std::exchange(vorher, {});
      if (was == "change")
        for (const TFieldDef &feld : wkCfg.Def().Fields)
          if (!Bleibt.contains(feld.Name)) {
            vorher.emplaceBack(feld.Name, wkCfg.Value(feld.Name));
            neu.emplaceBack(feld.Name, Anders(wkCfg, feld));
          }
      wkCfg.Edit();
      for (const auto &[feld, wert] : neu)
        wkCfg.Set(feld, wert);
      wkCfg.Post();
      wkCfg.Close();
      CloseDataFolder({});
      std::cout << "done" << std::endl;
    }
    return 0;
  }
  static inline const TProcessStep Schritt{"Kollege", Arbeite};

  void Tue(const QString &was)
  {
    if (!FProzess)
      FProzess = TProcessStep::Start("Kollege", {});
    FProzess->write((was + "\n" + WKDaten->aktWKVerz + "\n").toUtf8());
    ASSERT_TRUE(FProzess->waitForReadyRead(-1));
    FProzess->readAll();
  }

  std::unique_ptr<QProcess> FProzess;
};
