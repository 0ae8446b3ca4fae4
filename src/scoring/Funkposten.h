#pragma once
// The radio controls of a stage, and when runners passed them. The tables are the caller's, those of the stage.
//
//     for (const TFunkposten &posten : GetFunkposten(katNr, SpKatDB))
//       zeit = WKZeitSub(GetFunkzeit(teiln.Int("IdNr"), posten, SpPunchDB), start);

#include "eventdb/tables/PostenHelpers.h"
#include "foundation/text/WKZeit.h"
#include "platform/tables/Table.h"

inline constexpr int FunkZiel = 999;  // position and code of the finish
inline constexpr int FunkKopie = -99; // "ChipNr" of a finish that was copied from the official time

struct TFunkposten {
  int PNr = 0; // its place on the course, from 1
  int CodeNr = 0;
  bool Show = true; // on the speaker's board
  QString Text;     // of the organiser

  bool IsZiel() const { return CodeNr == FunkZiel; }
  QString Bezeichnung() const { return GetPostenStr(PNr, CodeNr); }
};

QList<TFunkposten> GetFunkposten(int katNr, TTable &spKat); // of a class, in the order of its course

// Where a course visits a control, from 1; empty = nowhere.
QList<int> GetPositionen(int codeNr, const QList<int> &bahnPosten);
QList<int> GetPositionen(int codeNr, const QList<TFunkposten> &funkposten);

// What a punch of this code is for, as a TOpTyp: a start, clear, check or finish station of the stage, or a control.
int GetOpTypOfCode(int codeNr, int etappe, TTable &spKat);

// When an entry was there by radio, from the zero time; KeineZeit = not yet. A punch of any finish station counts as
// the finish. Who has an official finish time asks for it first.
int GetFunkzeit(int idNr, const TFunkposten &posten, TTable &spPunch);
int GetFunkZielzeit(int idNr, TTable &spPunch, int offiziell = KeineZeit); // a copy counts only while it equals that
