#include "foundation/controls/Pictures.h"

#include "platform/files/Paths.h"

#include <QDir>

namespace {
constexpr char ThemeFolder[] = "/usr/share/icons/breeze";

struct TPicture {
  const char *Name, *File;
};
// The first line that fits the name holds; "*" stands for anything.
constexpr TPicture Pictures[] = {
    {"btn_OK", "dialog-ok-apply"},   {"btn_Yes", "dialog-ok-apply"}, {"btn_No", "dialog-cancel"},
    {"btn_Cancel", "dialog-cancel"}, {"miRefresh", "view-refresh"},  {"miInsert", "list-add"},
    {"miDelete", "edit-delete"},     {"miPost", "document-save"},    {"miCancel", "edit-undo"},
    {"miHilfe", "help-contents"},
};
} // namespace

QIcon GetPicture(const QString &name)
{
  static QHash<QString, QIcon> known;
  if (const auto found = known.constFind(name); found != known.cend())
    return *found;
  QIcon icon;
  for (const TPicture &picture : Pictures)
    if (QDir::match(picture.Name, name)) {
      for (const char *size : {"16", "22", "32"}) {
        const QString file = QString("%1/actions/%2/%3.svg").arg(ThemeFolder, size, picture.File);
        if (QFile::exists(file))
          icon.addFile(file);
      }
      break;
    }
  known.insert(name, icon);
  return icon;
}
