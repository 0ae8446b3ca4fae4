#pragma once
// The run of every import: the file is read whole, then one batch deletes what it replaces and stores its records. It
// lasts only when it comes to its end; after an error, or when the user cancels, everything is as before.

class TImport;
class TWartebox;

bool RunImport(TImport &import, TWartebox &box); // writes the whole protocol; false when nothing was changed
