#pragma once

class TAuswahlPanel;

void AddSuche(TAuswahlPanel &auswahl); // a box in its menu that finds a row by the sorted column
