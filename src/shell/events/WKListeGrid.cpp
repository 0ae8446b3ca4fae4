#include "shell/events/WKListeGrid.h"

#include "eventdb/event/ZRWKDaten.h"
#include "foundation/settings/AppCfg.h"
#include "platform/files/Paths.h"
#include "platform/windows/Feedback.h"
#include "shell/events/WKRepair.h"

#include <QDir>

TGridView *TWKListeGrid::BuildView(const QString &name, TDatenArt art)
{
  setMinimumWidth(620);
  TTableDef list = TUrWKDaten::WKListDef();
  list.Indexes = {{"Datum", "WKNzDatum"}};
  WKListDB.BindList(list);
  if (art.IsArchiv()) // the newest is the last
    WKListDB.SetIndexName("Datum");
  WKListDB.Open();
  TGridView *view = AddView(name);
  view->AddColumns({{"WKBez", "Bezeichnung", 250},
                    {"WKNzDatum", "Datum", 85},
                    {"WKNullzeit", "Nullzeit", 70, {}, art.IsArchiv() ? coHidden : coNone},
                    {"WKOrdner", "Ordner", 190}});
  view->SetReadOnly(true);
  view->SetNoDataText(art.IsArchiv() ? "Kein Archiv gefunden" : "Kein Wettkampf gefunden");
  view->SetTable(&WKListDB);
  return view;
}

void TWKListeGrid::ReadList(const QString &root, TDatenArt art, const QString &focusedFolder)
{
  const TWaitCursor waiting;
  TUrWKDaten::ReadWKList(root, art.WKapp(), WKListDB);
  if (art.Kind == TDatenArt::Family && AppCfg->AppId == 0)
    TZRWKDaten::WKListeOhneMT(WKListDB);
  if (MitBeschaedigten)
    for (const QString &name : QDir(root).entryList(QDir::Dirs | QDir::NoDotAndDotDot, QDir::Name))
      if (!WKListDB.Locate("WKOrdner", name) && IsDamagedFolder(JoinPath(root, name))) {
        WKListDB.Append();
        WKListDB.Set("WKBez", MLTranslate("Beschaedigt: zum Reparieren auswaehlen"));
        WKListDB.Set("WKOrdner", name);
        WKListDB.Post();
      }
  if (!WKListDB.Locate("WKOrdner", focusedFolder) && !WKListDB.Locate("WKOrdner", focusedFolder, loCaseInsensitive))
    WKListDB.Last();
}
