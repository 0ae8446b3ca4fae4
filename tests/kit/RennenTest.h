#pragma once
// A race of three stages in which time alone ranks, each result worked out by hand: the ranking of each stage, the
// total, and what follows from them.
//
//     class MyTest : public TRennen<> {};                // or TRennen<TMainTest>, with the main window
//     for (const TLaeufer &laeufer : OpenRennen())       // makes it the open event
//       EXPECT_EQ(Platz(laeufer.IdNr), laeufer.Gesamt.Platz);
//
// Everybody starts at the zero time of the stage. For the women the second stage is annulled, the veterans each have a
// course of their own, beginners are not ranked, and of a team the last one counts.

#include "kit/ChipTest.h"
#include "platform/tables/Folder.h"

#include <QDir>
#include <array>

template <class TBase = TChipTest> class TRennen : public TBase
{
protected:
  using typename TBase::TWerte;
  static constexpr int Etappen = 3;

  // "40:00 1": time and place. "40:00": a time without a place. "AK 40:00": he does not compete. "Fehlst", "Aufg
  // 50:00": a status. Empty: no result.
  struct TZeitPlatz {
    TZeitPlatz(const char *text = "") // NOLINT: a table of texts
    {
      QStringList worte = QString(text).split(' ', Qt::SkipEmptyParts);
      const QStringList status{"", "N_Ang", "Aufg", "Fehlst", "Disqu"};
      if (!worte.isEmpty() && worte[0] == "AK")
        AKKen = !worte.takeFirst().isEmpty();
      if (!worte.isEmpty() && status.contains(worte[0]))
        NCKen = int(status.indexOf(worte.takeFirst()));
      Zeit = worte.value(0);
      Platz = worte.value(1);
    }
    QString Zeit, Platz;
    int NCKen = ncOK;
    bool AKKen = false;
    bool HatErgebnis() const { return NCKen != ncOK || !Zeit.isEmpty(); }
  };

  struct TLaeufer {
    QString Name, Kat;
    std::array<TZeitPlatz, Etappen> Laeufe;
    TZeitPlatz Gesamt;
    int IdNr = 0;
    QString Vorname() const { return Name.section(' ', 0, 0); }
  };

  QList<TLaeufer> OpenRennen()
  {
    const QString folder = this->EventFolder();
    DeleteOpenWindows();
    WKDaten.reset();
    CloseDataFolder(folder);
    QDir(folder).removeRecursively();
    TTolvaWKDaten().CreateNeuenWK(folder, Etappen);
    WKDaten = OpenWKDaten<TTolvaWKDaten>(folder);
    WKDaten->Bez = "Drei Tage";
    WKDaten->ChipSystem = 1;
    for (int etappe = 1; etappe <= Etappen; ++etappe) {
      WKDaten->EtappeName[etappe] = "Tag " + QString::number(etappe);
      WKDaten->EtappeNzDatum[etappe] = QDate(2026, 5, 1 + etappe);
      WKDaten->EtappeNullZeit[etappe] = 10 * ZeitStunde;
      WKDaten->EtappeChipOptions[etappe].ChipOptionsOK = true;
    }
    WKDaten->WriteWKCfg();
    return EnterRennen();
  }

  // As the family's main window makes it; else points rank where neither of its lists is asked.
  QList<TLaeufer> OpenZeitlauf()
  {
    QList<TLaeufer> laeufer = OpenRennen();
    WKDaten->App = "ZR";
    WKDaten->WriteWKCfg();
    return laeufer;
  }

private:
  QList<TLaeufer> EnterRennen()
  {
    QList<TLaeufer> laeufer = {
        {"Anna Berger", "HE", {"40:00 1", "52:00 4", "30:00 3"}, "2:02:00 2"},
        {"Otto Moser", "HE", {"40:00 1", "50:00 2", "31:00 4"}, "2:01:00 1"},
        {"Eva Huber", "HE", {"42:00 4", "51:00 3", "29:00 2"}, "2:02:00 2"},
        {"Ivan Gast", "HE", {"AK 39:00", "49:00 1", "28:00 1"}, ""},
        {"Lena Kurz", "HE", {"41:00 3", "", "33:00 5"}, ""}, // not entered for the second stage
        {"Jana Fehl", "HE", {"44:00 5", "Fehlst 55:00", "35:00 6"}, ""},
        {"Paul Nie", "HE", {"N_Ang", "N_Ang", "N_Ang"}, "N_Ang"},
        {"Mia Lang", "DE", {"45:00 2", "1:00:00", "35:00 1"}, "1:20:00 1"},
        {"Nora Auf", "DE", {"44:00 1", "Aufg", "37:00 2"}, "1:21:00 2"},
        {"Rosa Pause", "DE", {"50:00 3", "", "40:00 3"}, "1:30:00 3"},
        {"Karl Alt", "H60", {"50:00 2", "51:00 2", "52:00 2"}, "2:33:00 2"},
        {"Max Alt", "H60", {"48:00 1", "49:00 1", "50:00 1"}, "2:27:00 1"},
        {"Tim Duo", "Paare", {"41:00 1", "50:00 2", "30:30 1"}, "2:01:30 2"},
        {"Udo Solo", "Paare", {"42:00 2", "48:00 1", "31:00 2"}, "2:01:00 1"},
        {"Zoe Neu", "Start", {"30:00", "31:00", "32:00"}, "1:33:00"},
        {"Ben Neu", "Start", {"29:00", "Aufg", "33:00"}, ""},
    };
    TWerte lang, kurz;
    for (int etappe = 1; etappe <= Etappen; ++etappe) {
      const QString nr = QString::number(etappe);
      lang += {"BahnNr" + nr, this->Bahn("Lang", {31, 32, 33}, etappe, {{"BahnKm", 6.5}, {"BahnHm", 180}})};
      kurz += {"BahnNr" + nr, this->Bahn("Kurz", {31, 33}, etappe, {{"BahnKm", 3.2}})};
    }
    const TWerte eigene{{"BahnIndividuell1", true}, {"BahnIndividuell2", true}, {"BahnIndividuell3", true}};
    const QMap<QString, int> klassen{{"HE", this->Kat("HE", lang + TWerte{{"KatLang", "Herren Elite"}})},
                                     {"DE", this->Kat("DE", lang + TWerte{{"EtOK2", false}})},
                                     {"H60", this->Kat("H60", eigene)},
                                     {"Paare", this->Kat("Paare", kurz)},
                                     {"Start", this->Kat("Start", kurz + TWerte{{"KatDoResult", false}})}};
    const QList<int> clubs{this->Club("Berg", "OLV", {{"Nat", "AUT"}, {"Region", "Nord"}}),
                           this->Club("Tal", "SC", {{"Nat", "GER"}, {"Region", "Ost"}})};
    for (qsizetype i = 0; i < laeufer.size(); ++i) {
      TLaeufer &l = laeufer[i];
      TWerte werte = WerteOf(l.Laeufe, int(i));
      if (l.Kat == "H60")
        werte += l.Name.startsWith("Karl") ? lang : kurz;
      l.IdNr = this->Teiln(l.Name, klassen[l.Kat], clubs[i % 2], werte);
      for (int etappe = 1; etappe <= Etappen; ++etappe)
        if (const TZeitPlatz &lauf = l.Laeufe[etappe - 1]; !lauf.Zeit.isEmpty())
          this->Auslesen(l.IdNr, StempelOf(this->Zeit(lauf.Zeit), lauf.NCKen == ncFehlstempel), 0, etappe);
    }
    const auto tim = std::ranges::find(laeufer, QString("Tim Duo"), &TLaeufer::Name);
    const int tom =
        this->Teiln("Tom Duo", klassen["Paare"], clubs[0], WerteOf({"40:00", "49:00", "30:30"}, int(laeufer.size())));
    this->Team("Die Zwei", klassen["Paare"], {tim->IdNr, tom});
    return laeufer;
  }

  // The controls lie a quarter of the way apart.
  static QString StempelOf(int zeit, bool ohneZweiten)
  {
    QStringList stempel;
    for (const int k : {1, 2, 3})
      if (k != 2 || !ohneZweiten)
        stempel += QString::number(30 + k) + '@' + TWKZeit(zeit * k / 4, SSMMSS).RptText();
    return stempel.join(' ');
  }

  static TWerte WerteOf(const std::array<TZeitPlatz, Etappen> &laeufe, int index)
  {
    TWerte werte;
    for (int etappe = 1; etappe <= Etappen; ++etappe) {
      const QString nr = QString::number(etappe);
      const TZeitPlatz &lauf = laeufe[etappe - 1];
      const int zeit = lauf.Zeit.isEmpty() ? KeineZeit : TBase::Zeit(lauf.Zeit);
      werte += TWerte{{"Start" + nr, 0},
                      {"Ziel" + nr, zeit},
                      {"Zeit" + nr, zeit},
                      {"NCKen" + nr, lauf.NCKen},
                      {"AKKen" + nr, lauf.AKKen},
                      {"MldKen" + nr, lauf.HatErgebnis()},
                      {"ChipNr" + nr, 2000001 + index}};
    }
    return werte;
  }
};
