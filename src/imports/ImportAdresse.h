#pragma once
// Addresses of clubs and runners.

#include "eventdb/export/OLExport.h"
#include "imports/Import.h"

// Writes what the file says into the address of this number, or into a new one, and counts it. Answers the number, or
// as it was for an address that says nothing.
QVariant SpeichereAdresse(TWKCursor &adressen, const QVariant &idNr, const TOLAdressExport &adresse,
                          TImportZahlen &zahlen);
// Those of a club, whose record is in edit. XML has no gap between them where the club has one.
void SpeichereClubAdressen(TWKCursor &clubs, TWKCursor &adressen, const TOLClubExport &club, bool istXML,
                           TImportZahlen &zahlen);
