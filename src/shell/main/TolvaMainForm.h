#pragma once

#include "shell/main/ZRMainForm.h"

// The main window of this product.
class TTolvaMainForm : public TZRMainForm
{
  Q_OBJECT
protected:
  void InitApp() override;
  bool IsProduct() const override { return true; }
  void InitCommands() override;
};
