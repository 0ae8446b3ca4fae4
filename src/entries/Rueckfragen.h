#pragma once
// How the check of a record reaches whoever entered it. Whatever refuses the record ends with the silent abort.

#include "foundation/messages/MessageDlg.h"

// When something was changed for one member of a team.
inline const MLText FrageFuersTeam = "Gilt das fuer die ganze Mannschaft?\\\\n"
                                     "Mit Nein laeuft sie ohne ihn weiter, und er verlaesst sie.";

class IRueckfragen
{
public:
  virtual ~IRueckfragen() = default;
  virtual bool IsSichtbar(const QString &field) const = 0; // what he does not see, he is not asked about
  virtual void MarkFeld(const QString &field, const MLText &text) = 0;
  virtual void StopWennMarkiert() = 0;
  virtual void StopMitFehler(const MLText &text) = 0;
  virtual void StopBeiFeld(const QString &field) = 0;
  // True for Yes or OK; Cancel beside a No refuses the record. Without a caption it is that of the window.
  virtual bool Frage(TVNMsgDlgTyp kind, const MLText &caption, const MLText &text) = 0;
};
