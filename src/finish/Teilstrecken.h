#pragma once
// Voided legs by their controls: a leg whose time does not count. Each of these stores all of its change or throws
// EDatabaseError.

// The legs from and to the control, on all courses that have it; those that it had before go.
void ErzeugeTeilstrecken(int codeNr, int etappe);
void LoescheTeilstrecken(int codeNr, int etappe);
