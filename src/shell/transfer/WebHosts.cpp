#include "shell/transfer/WebHosts.h"

#include "foundation/settings/AppCfg.h"
#include "platform/files/IniFile.h"

#include <QRegularExpression>

// The others are not published: test systems ("...TestHost"), and OlEventsHost, OResultsHost and EmitHost.
static const std::pair<QString, QString> WebHosts[] = {
    {"EventorIOFHost", "eventor.orienteering.org"},          {"EventorSverigeHost", "eventor.orientering.se"},
    {"EventorAustraliaHost", "eventor.orienteering.asn.au"}, {"OrisHost", "oris.orientacnisporty.cz"},
    {"SICenterHost", "center-origin.sportident.com"},        {"RocHost", "roc.olresultat.se"},
};

QString GetWebHost(const QString &key)
{
  QString known;
  for (const auto &[name, host] : WebHosts)
    if (KnowsWebHosts && name == key)
      known = host;
  static const QRegularExpression rest("^https?://|/+$"); // of an address that was copied from a browser
  return TIniFile(AppCfg->GetIniDateiName()).ReadString("Web", key, known).trimmed().remove(rest);
}
