#include "shell/settings/MLSelectForm.h"

#include "foundation/controls/VNListbox.h"
#include "foundation/text/MLTranslator.h"

static const TFormRegistration<TMLSelectForm> Registration;

namespace {
constexpr int FirstLanguage = 2; // before it is the language of the code, which is none for users
}

void TMLSelectForm::BuildControls(TBuild &page)
{
  setWindowTitle("Waehlen Sie Ihre Sprache");
  HelpContext = 10270;
  AllowResize = true;
  page.Add(VN(fld_Language));
  Connect(fld_Language, &QListWidget::itemActivated, this, [this] { btn_OKClick(); }); // double click or Enter
}

void TMLSelectForm::DoInit()
{
  const TMLTranslator *translator = TMLTranslator::Current();
  fld_Language->addItems(translator->LanguageList.mid(FirstLanguage - 1));
  fld_Language->setCurrentRow(translator->Language() - FirstLanguage);
}

void TMLSelectForm::DoOK()
{
  Language = fld_Language->currentRow() + FirstLanguage;
}
