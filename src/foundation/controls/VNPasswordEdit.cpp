/*
 * The button changes only the echo mode, so showing or hiding the password leaves the text alone
 * and does not emit Changed.
 */
#include "foundation/controls/VNPasswordEdit.h"

#include "foundation/controls/Pictures.h"
#include "foundation/text/MLTranslate.h"

TVNPasswordEdit::TVNPasswordEdit(QWidget *parent)
    : TVNInput<QLineEdit>(parent)
{
  setEchoMode(Password);
  connect(this, &QLineEdit::textChanged, this, &TVNPasswordEdit::Changed);
  QAction *show = addAction(GetPicture("PasswortZeigen"), TrailingPosition);
  show->setToolTip(MLTranslate("Passwort anzeigen"));
  show->setCheckable(true);
  connect(show, &QAction::toggled, this, [this](bool on) { setEchoMode(on ? Normal : Password); });
}
