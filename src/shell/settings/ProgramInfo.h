#pragma once

#include <QString>

class QWidget;

// Names the version, so it is raised for each release: a start with another date than the last one adds the demo events
// that are missing.
inline constexpr char ProgramDate[] = "26.12.2026";
inline constexpr char NoticeText[] = "© Brenvold 2026";

// The addresses are settings of the main ini file, empty unless the installation has them: "MakerURL", "MakerEMail" and
// "UpdateHost" in the section "Web". A message tells of an empty one, and aborts.
QString GetMakerAddress(QWidget *owner, const QString &key);
void OpenMakerWebSite(QWidget *owner);
void WriteMailToMaker(QWidget *owner);
