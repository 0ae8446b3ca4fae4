#pragma once
// How the check of a record reaches whoever entered it. Whatever refuses the record ends with the silent abort.

#include "foundation/messages/MessageDlg.h"

class IRueckfragen
{
public:
  virtual ~IRueckfragen() = default;
  virtual bool IsSichtbar(const QString &field) const = 0; // what he does not see, he is not asked about
  virtual void MarkFeld(const QString &field, const MLText &text) = 0;
  virtual void StopWennMarkiert() = 0;
  virtual void StopMitFehler(const MLText &text) = 0;
  virtual void StopBeiFeld(const QString &field) = 0;
  // True for Yes or OK. Without a caption it is that of the window.
  virtual bool Frage(TVNMsgDlgTyp kind, const MLText &caption, const MLText &text) = 0;
};
