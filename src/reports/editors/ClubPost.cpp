/*
 * Collects one post for each club of a report with the content of its file, and packs a post for
 * mailing. The link between club and file is the IdNr that the output stored with each file.
 */
#include "reports/editors/ClubPost.h"

#include "foundation/report/VNReportWriter.h"
#include "platform/files/Paths.h"
#include "platform/files/Zip.h"

#include <QFileInfo>
#include <algorithm>

QList<TClubPost> CollectClubPost(const TVNReportWriter &report, const TLayoutFile &output)
{
  QList<TClubPost> clubs;
  for (const TReportZeile &line : report.ZeilenListe) {
    // A club with several headers counts once, at its first.
    if (line.zTyp != ztHeader || line.IdNr <= 0 || std::ranges::count(clubs, line.IdNr, &TClubPost::ClubNr) > 0)
      continue;
    TClubPost post{line.IdNr};
    const auto file = std::ranges::find(output.UploadFiles, post.ClubNr, &TUploadFile::IdNr);
    // Without a file the club stays in the list, with an empty name.
    if (file != output.UploadFiles.end() && QFileInfo::exists(file->FileName)) {
      post.FileName = file->FileName;
      post.Content = ReadFileBytes(file->FileName);
    }
    clubs += post;
  }
  return clubs;
}

TClubPost PackForMail(const TClubPost &post)
{
  if (post.FileName.endsWith(".pdf", Qt::CaseInsensitive))
    return post;
  const QFileInfo file(post.FileName);
  const QString archive = JoinPath(file.path(), file.completeBaseName() + ".zip");
  TZipFile zip(archive, TZipFile::Create);
  zip.AddBytes(post.Content, file.fileName());
  // The archive must be finished before it is read back.
  zip.Finish();
  return {post.ClubNr, archive, ReadFileBytes(archive)};
}
