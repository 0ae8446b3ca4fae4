#pragma once

#include "shell/WKMainForm.h"

// The main window of this product.
class TTolvaMainForm : public TWKMainForm
{
  Q_OBJECT
protected:
  void InitApp() override;
};
