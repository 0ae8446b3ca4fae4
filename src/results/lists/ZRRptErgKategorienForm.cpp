#include "results/lists/ZRRptErgKategorienForm.h"

static const TFormVariant Registration[] = {
    FormVariant<TZRRptErgKategorienForm>("TZRRptErgKategorienForm"),
    FormVariant<TZRRptErgKategorienForm, AlleEtappen>("TZRRptErgKategorienMTForm"),
};
