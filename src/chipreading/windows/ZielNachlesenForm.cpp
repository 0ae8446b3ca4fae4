#include "chipreading/windows/ZielNachlesenForm.h"

#include "eventdb/event/OLLookups.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "foundation/text/LocaleFormats.h"

void TZielNachlesenForm::DoAfterVisible()
{
  NeuLaden();
}

// --- the cards to pick from

TAuswahl TZielNachlesenForm::Datensaetze()
{
  using enum TFieldType;
  TAuswahl auswahl;
  auswahl.Key = "Nr";
  auswahl.MemDef = {"Karten",
                    {{"Nr", Int32},
                     {"LeseZeit", Text},
                     {"ChipNr", Int32},
                     {"Stempel", Int32},
                     {"Ziel", Text},
                     {"StartNr", Int32},
                     {"Name", Text},
                     {"Vorname", Text},
                     {"KatKurz", Text},
                     {"OrtAbk", Text}},
                    {{"", "Nr", true}}};
  auswahl.Columns = {{"Nr", "Nr", 50, {}, coNone, 1}, {"LeseZeit", "Eingelesen", 150}, {"ChipNr", "Chipnr", 80},
                     {"Stempel", "Stempels", 70},     {"Ziel", "Ziel", 100},           {"StartNr", "Startnr", 65},
                     {"Name", "Nachname", 120},       {"Vorname", "Vorname", 100},     {"KatKurz", "Kategorie", 80},
                     {"OrtAbk", "Verein", 150}};
  auswahl.NameCols = {{"Name", "Vorname"}};
  auswahl.NoDataText = "Keine Chips";
  auswahl.Fill = [this](TTable &list, TAuswahlDaten &daten) { FillAuswahl(list, daten); };
  return auswahl;
}

// The day tells the cards of an earlier event in a station that keeps no time of reading.
static QString ZielText(const TControlCard &card)
{
  if (!card.SI() || card.SI()->ZielStempel.CodeZeit >= ZeitTag)
    return {};
  const TStempelRec &ziel = card.SI()->ZielStempel;
  const bool hasTag = card.SI()->SCVersion >= 6 && ziel.CodeTag >= 0;
  const QString tag = hasTag ? LocaleFormats().Words.dayName((ziel.CodeTag + 6) % 7 + 1, QLocale::ShortFormat) : "";
  return (tag + ' ' + QTime::fromMSecsSinceStartOfDay(ziel.CodeZeit * 10).toString("HH:mm:ss")).trimmed();
}

void TZielNachlesenForm::FillAuswahl(TTable &list, TAuswahlDaten &daten)
{
  if (!Creating && !IsBusy()) // a run takes the cards that the user saw
    FKarten = LadeKarten();
  TTable &teiln = daten.Table("Teiln");
  for (int nr = 0; const TKarte &karte : std::as_const(FKarten)) {
    list.Append();
    list.Set("Nr", ++nr);
    list.Set("LeseZeit", karte.LeseZeit.toString("yyyy-MM-dd HH:mm:ss"));
    list.Set("ChipNr", karte.ChipNr());
    list.Set("Stempel", karte.Satz(FormEtappe).Stempel.size());
    list.Set("Ziel", ZielText(karte.Card));
    if (teiln.Locate(Feld::ChipNr[FormEtappe], karte.ChipNr()) ||
        teiln.Locate(Feld::ChipNrBck[FormEtappe], karte.ChipNr())) {
      for (const char *field : {"StartNr", "Name", "Vorname"})
        list.Set(field, teiln.Value(field));
      list.Set("KatKurz", GetKatKurzStr(teiln.Value("KatNr"), daten.Table("Kat")));
      list.Set("OrtAbk", GetClubStr(teiln.Value("ClubNr"), daten.Table("Club"), false));
    }
    list.Post();
  }
}

void TZielNachlesenForm::NeuLaden()
{
  FKarten.clear();
  spAuswahl->Refresh();
  const QList<bool> vorher = SindVorWettkampf(FKarten, FormEtappe);
  spAuswahl->SelectWhere([&](const TGridRecord &record) {
    const int i = record.Int("Nr") - 1;
    return !vorher[i] && IsVorgewaehlt(FKarten[i]);
  });
}

// --- a run

void TZielNachlesenForm::DoBeforeLoad()
{
  AnzInserts = AnzGef = AnzReserve = 0;
  Leser->Vorbereiten();
  TNachlesen::DoBeforeLoad();
}

void TZielNachlesenForm::Nachlesen(QList<int> nummern)
{
  QList<TKarte> karten;
  for (const int nr : std::as_const(nummern))
    karten += FKarten[nr - 1];
  while (!karten.isEmpty()) {
    for (const TLesung &lesung : Leser->Nachlesen(karten)) {
      ++(lesung.Ablage == TLesung::Reserve ? AnzReserve : lesung.IsNeu ? AnzInserts : AnzGef);
      WriteLesung(lesung);
    }
    ShowFortschritt(nummern.size() - karten.size());
  }
}

TZielNachlesenForm::TSummen TZielNachlesenForm::Summen() const
{
  return {{"Eingefuegt", AnzInserts},
          {"Gefunden", AnzGef},
          {"Als Reserve gespeichert, bitte in Chips auswerten zuordnen", AnzReserve}};
}
