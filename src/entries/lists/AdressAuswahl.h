#pragma once

#include "reports/list/Auswahl.h"

class TAuswahlPanel;

// A selection of runners also shows where they live, and offers to choose those who have an address.
void AddAdressen(TAuswahl &auswahl);
void AddNurAdressen(TAuswahlPanel &panel);
