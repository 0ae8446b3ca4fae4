#pragma once

#include "shell/main/WKMainForm.h"

// The main window of this product.
class TTolvaMainForm : public TWKMainForm
{
  Q_OBJECT
protected:
  void InitApp() override;
};
