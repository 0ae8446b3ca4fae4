/*
 * Finds the translated reason for a system error number in a fixed table. Related numbers share a
 * row, and a number without one gives an empty text, which a caller has to expect.
 */
#include "foundation/text/FileErrorText.h"

#include "foundation/text/MLTranslate.h"

#include <QList>
#include <cerrno>

namespace {
struct TReason {
  QList<int> Errors;
  MLText Text;
};
} // namespace

QString FileErrorText(int systemError)
{
  // Built once and kept untranslated; the translation happens only when a row matches.
  static const TReason reasons[] = {
      {{ENOSPC, EDQUOT}, "Der Datentraeger ist voll"},
      {{EACCES, EPERM}, "Unzureichende Zugriffsrechte"},
      {{EROFS}, "Der Datentraeger ist schreibgeschuetzt"},
      {{ENOENT}, "Datei oder Ordner nicht gefunden"},
      {{ELOOP}, "Nur eine Verknuepfung mit einer anderen Datei"},
      {{EBUSY}, "Wird von einem anderen Programm benutzt"},
      {{EBADMSG}, "Beschaedigt oder im falschen Format"},
      {{EFBIG}, "Zu gross"},
      {{ENAMETOOLONG}, "Ordner-/Dateiname zu lang"},
      {{EIO, ENODEV, ENXIO}, "Der Datentraeger ist defekt oder wurde entfernt"},
      {{ESTALE, ETIMEDOUT, EHOSTDOWN, EHOSTUNREACH, ENETUNREACH, ENOTCONN},
       "Die Verbindung zum Netzwerk-Ordner ist unterbrochen"},
  };
  // The first row with the number wins, so a number entered in a second row would have no effect
  // there.
  for (const TReason &reason : reasons)
    if (reason.Errors.contains(systemError))
      return MLTranslate(reason.Text);
  return {};
}
