#include "foundation/FileErrorText.h"

#include "foundation/MLTranslate.h"

#include <cerrno>

namespace {
struct TReason {
  int Error;
  MLText Text;
};
} // namespace

QString FileErrorText(int systemError)
{
  static const TReason reasons[] = {
      {ENOSPC, "Der Datentraeger ist voll"},
      {EDQUOT, "Der Datentraeger ist voll"},
      {EACCES, "Unzureichende Zugriffsrechte"},
      {EPERM, "Unzureichende Zugriffsrechte"},
      {EROFS, "Der Datentraeger ist schreibgeschuetzt"},
      {ENOENT, "Datei oder Ordner nicht gefunden"},
      {EBUSY, "Wird von einem anderen Programm benutzt"},
      {EBADMSG, "Beschaedigt oder im falschen Format"},
      {EFBIG, "Zu gross"},
      {EIO, "Der Datentraeger ist defekt oder wurde entfernt"},
  };
  for (const TReason &reason : reasons)
    if (reason.Error == systemError)
      return MLTranslate(reason.Text);
  return {};
}
