#pragma once
// The three places for addresses that a club has, counted from 1.

#include "foundation/text/MLTranslate.h"
#include "platform/tables/Table.h"

inline constexpr int ClubAdressen = 3;

inline MLText ClubAdresseCaption(int slot)
{
  return slot == 1 ? "Club_Address1" : slot == 2 ? "Club_Address2" : "Club_Address3";
}

inline QString ClubAdresseName(int slot)
{
  return MLTranslate(ClubAdresseCaption(slot));
}

inline int ClubAdressNr(const TTable &club, int slot) // 0 for none
{
  return club.Int("AdressIdNr" + QString::number(slot));
}
