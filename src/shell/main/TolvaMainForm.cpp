#include "shell/main/TolvaMainForm.h"

#include "foundation/report/VNReportWriter.h"
#include "foundation/settings/AppCfg.h"
#include "foundation/settings/CfgCipher.h"
#include "foundation/settings/SystemHelpers.h"

void TTolvaMainForm::InitApp()
{
  BackgroundColor = QColor(242, 255, 242);
  AktWKApp = "Tolva";
  BannerText = GetAppNameVersion();
  CipherCfgFolders = true;
  FAppCfg = std::make_unique<TTolvaAppCfg>();
}
