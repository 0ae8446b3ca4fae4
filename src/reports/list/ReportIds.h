#pragma once

// From the report id of a list to those of its layouts.
inline constexpr int TeamIdOffset = 100;  // of its variant for teams
inline constexpr int ZeitIdOffset = 1000; // of a result by time; the list by points has the id itself
