// The lists about cards, each for races and for score events.
#include "finish/lists/RptZielChipsEmit99Form.h"
#include "finish/lists/RptZielChipsForm.h"
#include "finish/lists/RptZielChipsPruefStempelForm.h"
#include "finish/lists/ZielChipsKorrekturForm.h"

// Ties each form name to a class and, where one class serves both kinds of event, to the art it is
// built with. Swapping the arts of a pair would give races the evaluation with points and score
// events the one with times. TZRRptZielChipsCodeKontrolleForm needs no art, as its constructor
// sets OhnePunkte itself.
static const TFormVariant ZielChipsListen[] = {
    FormVariant<TRptZielChipsForm, OhnePunkte>("TZRRptZielChipsForm"),
    FormVariant<TRptZielChipsForm, MitPunkten>("TTolvaRptZielChipsForm"),
    FormVariant<TZRRptZielChipsFehlstempelForm>("TZRRptZielChipsFehlstempelForm"),
    FormVariant<TRptZielChipsPruefStempelForm, OhnePunkte>("TZRRptZielChipsPruefStempelForm"),
    FormVariant<TRptZielChipsPruefStempelForm, MitPunkten>("TTolvaRptZielChipsPruefStempelForm"),
    FormVariant<TZRRptZielChipsCodeKontrolleForm>("TZRRptZielChipsCodeKontrolleForm"),
    FormVariant<TRptZielChipsPostenWertenForm, OhnePunkte>("TZRRptZielChipsPostenWertenForm"),
    FormVariant<TRptZielChipsPostenWertenForm, MitPunkten>("TTolvaRptZielChipsPostenWertenForm"),
    FormVariant<TRptZielChipsEmit99Form, OhnePunkte>("TZRRptZielChipsEmit99Form"),
    FormVariant<TRptZielChipsEmit99Form, MitPunkten>("TTolvaRptZielChipsEmit99Form"),
};
