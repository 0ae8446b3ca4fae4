#pragma once
// A window on the archive that the user has chosen, in place of the open event: what was written for events finds the
// archive's tables under the same names.
//
//     class TOLRptArchivClubsForm : public TArchivFenster<TZRRptMldClubsForm>

#include "eventdb/archive/ArchivDaten.h"
#include "platform/windows/Abort.h"

template <class TForm> class TArchivFenster : public TForm
{
public:
  template <class... TArgs> explicit TArchivFenster(QWidget *owner, const TArgs &...args)
      : TForm(owner, args...),
        Archiv(OpenLastArchiv())
  {
    if (!Archiv)
      Abort();
  }

protected:
  TUrWKDaten *Daten() const override { return Archiv.get(); }

  const std::unique_ptr<TArchivDaten> Archiv;
};
