#include "shell/TolvaMainForm.h"

#include "foundation/AppCfg.h"
#include "foundation/CfgCipher.h"
#include "foundation/SystemHelpers.h"
#include "foundation/report/VNReportWriter.h"

void TTolvaMainForm::InitApp()
{
  BackgroundColor = QColor(242, 255, 242);
  AktWKApp = "Tolva";
  BannerText = GetAppNameVersion();
  CipherCfgFolders = true;
  FAppCfg = std::make_unique<TTolvaAppCfg>();
}
