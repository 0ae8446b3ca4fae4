#include "entries/windows/TolvaMldForms.h"

#include "entries/WKCursor.h"
#include "eventdb/event/TolvaWKDaten.h"

static const TFormRegistration<TTolvaMldTeilnehmerForm, TTolvaMldDirektForm> Registration;

namespace {

class TGebDatumEditor : public TGridDateEditor
{
public:
  TGridInput TextToValue(const QString &text) const override
  {
    const TGridInput input = TGridDateEditor::TextToValue(text);
    return input.Valid ? input : TGridInput{false, {}, MLTranslate("Datum fehlerhaft")};
  }
};

} // namespace

TGridColumns MitGebDatum(TGridColumns spalten)
{
  const auto find = [&](const QString &name) { return std::ranges::find(spalten, name, &TGridColumnDef::Name); };
  for (const char *name : {"ChipNrBck1", "BahnNr1"})
    find(name)->Options |= coHidden | coNotOffered;
  const TGridColumnDef gebDatum{"GebDatum", "Geburtsdatum", 85, [] { return std::make_unique<TGebDatumEditor>(); },
                                find("IdNr")->Options & coNoSort};
  spalten.insert(find("ChipNrBck1") + 1, gebDatum);
  return spalten;
}

bool IsGebDatumNoetig()
{
  return WKDaten->IsRogaineWK();
}

void WarnOfTeamKat(QWidget *owner, const TTable &teiln)
{
  TWKCursor mitglieder("Teiln"), kat("Kat");
  mitglieder.SetFiltered(true);
  const QString grund = WKDaten->CheckTeamKatRegeln(teiln, mitglieder, kat, WKDaten->EtappeNzDatum[1]);
  if (!grund.isEmpty())
    MeldungDlg(owner, MLTranslate("Warnung") + ": " + MLTranslate("Mannschaft"),
               MLTranslate("Die Kategorie scheint nicht korrekt zu sein:") + "\r\n" + grund);
}
