// The dialogs of events and archives under the names by which the menus open them.

#include "shell/events/OLWKAuswLoeForms.h"
#include "shell/events/OLWKKopierenForm.h"
#include "shell/events/OLWKNeuBearbeitenForms.h"
#include "shell/events/OLWKSichernForm.h"
#include "shell/events/OLWKWiederherstellenForm.h"
#include "shell/events/ZRQMMigrateForm.h"

namespace {
using enum TDatenArt::TKind;

const TFormVariant Variants[] = {
    FormVariant<TOLWKAuswaehlenForm, Family>("TZRWKAuswaehlenForm"),
    FormVariant<TOLWKAuswaehlenForm, Score>("TTolvaWKAuswaehlenForm"),
    FormVariant<TOLWKLoeschenForm, Family>("TZRWKLoeschenForm"),
    FormVariant<TOLWKLoeschenForm, Score>("TTolvaWKLoeschenForm"),
    FormVariant<TZRWKForm, Family, wkNeu>("TZRWKNeuForm"),
    FormVariant<TZRWKForm, Family, wkBearbeiten>("TZRWKBearbeitenForm"),
    FormVariant<TZRWKMTForm, Family, wkNeu>("TZRWKNeuMTForm"),
    FormVariant<TZRWKMTForm, Family, wkBearbeiten>("TZRWKBearbeitenMTForm"),
    FormVariant<TTolvaWKForm, Score, wkNeu>("TTolvaWKNeuForm"),
    FormVariant<TTolvaWKForm, Score, wkBearbeiten>("TTolvaWKBearbeitenForm"),
    FormVariant<TOLWKKopierenForm, Family>("TZRWKKopierenForm"),
    FormVariant<TOLWKKopierenForm, Score>("TTolvaWKKopierenForm"),
    FormVariant<TZRQMMigrateForm, Family>("TZRQMMigrateForm"),
    FormVariant<TZRQMMigrateForm, Score>("TTolvaQMMigrateForm"),
    FormVariant<TOLWKWiederherstellenForm, Family>("TZRWKWiederherstellenForm"),
    FormVariant<TOLWKWiederherstellenForm, Score>("TTolvaWKWiederherstellenForm"),
    FormVariant<TOLWKAuswaehlenForm, Archiv>("TOLArchivAuswaehlenForm"),
    FormVariant<TOLWKLoeschenForm, Archiv>("TOLArchivLoeschenForm"),
    FormVariant<TOLWKSichernForm, Archiv>("TOLArchivSichernForm"),
    FormVariant<TOLWKWiederherstellenForm, Archiv>("TOLArchivWiederherstellenForm"),
};
} // namespace
