#pragma once
// Registers one window class under a name for each set of arguments that its constructor gets after the owner:
//
//     const TFormVariant Variants[] = {FormVariant<TOLWKKopierenForm, Score>("TTolvaWKKopierenForm"), ...};

#include "platform/windows/Forms.h"

struct TFormVariant {
  TFormVariant(const char *className, TFormFactory factory) { RegisterForm(className, factory); }
};

template <class TForm, auto... Arguments> TFormVariant FormVariant(const char *className)
{
  return {className,
          [](QWidget *owner, const QVariant &) -> QWidget * { return CreateForm<TForm>(owner, Arguments...); }};
}
