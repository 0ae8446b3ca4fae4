#pragma once
// What the clubs of a list get by e-mail. It is a copy: the list may be closed, or write other files under the same
// names, before the mails go out.

#include <QByteArray>
#include <QList>
#include <QString>

class TLayoutFile;
class TVNReportWriter;

struct TClubPost {
  int ClubNr = 0;
  QString FileName; // empty: the output has no file of this club
  QByteArray Content;
};

// One for each club that has a group in the report, in its order. The files are those that the layout wrote last.
QList<TClubPost> CollectClubPost(const TVNReportWriter &report, const TLayoutFile &output);

// A PDF file as it is; any other in a ZIP archive that is written beside it. Throws EFileError.
TClubPost PackForMail(const TClubPost &post);
