/*
 * Finds the icon for a control or message by its name. GetPicture looks in its cache first, then
 * takes the first line of the table whose pattern fits, and LoadPicture fetches the file named
 * there from the program's own pictures or else from the icon theme. The result is kept under the
 * name asked for, even when nothing was found. MissingPictures goes through the same table without
 * the cache and reports the files that cannot be found.
 */
#include "foundation/controls/Pictures.h"

#include "platform/files/Paths.h"

#include <QFile>
#include <QHash>

namespace {
// Below it lie the kind of picture, the size and the file, the order in which LoadPicture builds
// the path. Where this folder does not exist, only the program's own pictures are found.
constexpr char ThemeFolder[] = "/usr/share/icons/breeze";

// Name is the pattern that Fits compares with the name asked for. File has neither folder nor
// ending; LoadPicture adds both, so a line does not tell whether its picture is an own one or one
// of the theme.
struct TPicture {
  const char *Name, *File;
};

// The first line that fits a name holds; "*" stands for anything. A file name is one of the icon theme, or one of
// data/pictures.
constexpr TPicture Pictures[] = {
    {"Programm", "posten"},

    // marks and messages
    {"msg_Fehler", "dialog-error"},
    {"msg_Warnung", "dialog-warning"},
    {"msg_Meldung", "dialog-information"},
    {"msg_Frage", "dialog-question"},
    {"FensterZu", "schliessen"},
    {"FensterOffen", "window"},
    {"Favorit", "non-starred-symbolic"},
    {"KeinFavorit", "starred-symbolic"},
    {"Ordner", "folder"},
    {"EigenerOrdner", "go-home"},
    {"Datei", "text-x-generic"},
    {"Aufklappen", "aufklappen"},
    {"JahrZurueck", "arrow-left-double"},
    {"MonatZurueck", "arrow-left"},
    {"MonatVor", "arrow-right"},
    {"JahrVor", "arrow-right-double"},
    {"PasswortZeigen", "password-show-on"},

    // dialogs
    {"btn_Dokumente", "folder-documents"},
    {"btn_EinstellungsOrdner", "folder"},
    {"btn_Laufwerk", "drive-removable-media-usb-pendrive"},
    {"btn_OK*", "dialog-ok-apply"},
    {"btn_Yes", "dialog-ok-apply"},
    {"btn_No", "dialog-cancel"},
    {"btn_Cancel*", "dialog-cancel"},
    {"btn_Close*", "schliessen"},
    {"btn_*Close", "schliessen"},
    {"miClose*", "schliessen"},

    // layout editors
    {"midtLeft", "format-justify-left"},
    {"midtCenter", "format-justify-center"},
    {"midtRight", "format-justify-right"},
    {"miAFLeft", "align-horizontal-left"},
    {"miAFRight", "align-horizontal-right"},
    {"miAFBottom", "align-vertical-bottom"},
    {"miAFWIdth", "zoom-fit-width"},
    {"miAdjustFields", "align-horizontal-left"},
    {"miXAll", "zoom-fit-width"},
    {"miSetStandardText", "edit-reset"},
    {"miSetDefaultFont", "edit-reset"},
    {"miSetOrgPictureSize", "zoom-original"},
    {"miChoosePicture", "document-open"},
    {"miInsertEmitLabel", "karte"},
    {"btnColumns", "view-file-columns"},

    // what every data window and list has
    {"miRefresh*", "view-refresh"},
    {"btn_Refresh*", "view-refresh"},
    {"miInsert", "list-add"},
    {"miInsertGrafik", "insert-image"},
    {"miInsert*", "list-add"},
    {"miPost", "document-save"},
    {"btn_Post", "document-save"},
    {"btn_Save*", "document-save"},
    {"miCancel", "edit-undo"},
    {"miRecall", "edit-undo"},
    {"btn_Undo", "edit-undo"},
    {"*Suchen", "edit-find"},
    {"miExit", "application-exit"},
    {"miAnsicht", "view-visible"},
    {"miView", "view-visible"},
    {"miFormate", "view-list-text"},
    {"*Grid*Columns", "view-file-columns"},
    {"miCloneColumns", "edit-copy"},
    {"miOptimize*", "zoom-fit-width"},
    {"miAdjust*", "zoom-fit-width"},
    {"miSeiten*reite*", "zoom-fit-width"},
    {"*Restore*", "edit-reset"},
    {"*Reset*", "edit-reset"},
    {"miGroupBy", "view-group"},
    {"miZoomIn", "zoom-in"},
    {"miZoomOut", "zoom-out"},
    {"*Font", "format-text-bold"},
    {"miText", "draw-text"},
    {"mi*Grafik", "insert-image"},
    {"mi*Picture*", "insert-image"},

    // outputs
    {"miSendEMails*", "mail-send"},
    {"mi*Pdf", "application-pdf"},
    {"miDrucker", "document-print"},
    {"btn_Drucker*", "document-print"},
    {"miErgDruckService", "document-print"},
    {"miPublish", "globe"},
    {"miAdd*Layout", "list-add"},
    {"miDelete*Layout", "edit-delete"},
    {"mi*Layout*", "document-properties"},
    {"miLabel", "tag"},
    {"miSchnellwertung", "tag"},
    {"miZuordnen", "system-switch-user"},

    // what is done with something
    {"*Upload*", "cloud-upload"},
    {"*Download*", "cloud-download"},
    {"*Senden", "document-send"},
    {"miTransfer", "document-send"},
    {"*Import*", "document-import"},
    {"*Export*", "document-export"},
    {"*Kopieren", "edit-copy"},
    {"*Duplicate*", "edit-copy"},
    {"*Duplizieren", "edit-copy"},
    {"btn_InsertTime", "edit-copy"},
    {"*Loeschen", "edit-delete"},
    {"*Delete*", "edit-delete"},
    {"*Clear*", "edit-clear-all"},
    {"miQuittung*", "document-print"},
    {"*Leer", "edit-clear-all"},
    {"*Reparieren", "tools"},
    {"btn_AutoBackup", "tools-wizard"},
    {"btn_Switch", "network-connect"},
    {"btn_SwitchVerz", "exchange-positions"},
    {"*Wiederherstellen", "document-revert"},
    {"miHilfeDemos", "document-revert"},
    {"*Sichern", "document-save-all"},
    {"*Auswaehlen", "document-open"},
    {"miOpenArchiv", "document-open"},
    {"miArchivBearbeiten", "document-edit"},
    {"miWKBearbeiten", "configure"},
    {"*NeuVerz", "folder-new"},
    {"*RenameVerz", "edit-rename"},
    {"*Neu", "document-new"},
    {"miZielReportsPruefen", "edit-find"},
    {"*Pruefen", "document-sign"},
    {"*Check*", "document-sign"},
    {"miCodeKontrolle", "document-sign"},
    {"*Anpassen", "chronometer"},
    {"*Verschieben*", "transform-move"},
    {"miMove*", "transform-move"},
    {"*AssignVomArchiv", "document-import"},
    {"miAutoAssign", "tools-wizard"},
    {"btn_AutoAssignOK", "dialog-ok-apply"},
    {"miBahnInsertAlle", "posten"},
    {"*Trennen*", "split"},
    {"*Verteilen", "split"},
    {"miAutoStBlock", "split"},
    {"*Update*", "folder-sync"},
    {"btn_Start*", "media-playback-start"},
    {"btn_*Restart", "view-refresh"},
    {"btn_*Start", "media-playback-start"},
    {"btn_Stop*", "media-playback-stop"},
    {"btn_*Stop", "media-playback-stop"},
    {"btn_DisConnect*", "network-disconnect"},
    {"btn_Connect*", "network-connect"},
    {"btn_First*", "go-first"},
    {"btn_Prev*", "go-previous"},
    {"btn_Next*", "go-next"},
    {"btn_Last*", "go-last"},
    {"btn_*Up", "go-up"},
    {"btn_*Down", "go-down"},
    {"btn_SelectNone", "edit-select-none"},
    {"btn_SelectAll*", "edit-select-all"},
    {"btn_Alles", "edit-select-all"},

    // program and help
    {"miCfgLanguage", "preferences-desktop-locale"},
    {"miCfgMLOverride", "edit-rename"},
    {"miCfgSettingsPath", "folder"},
    {"miCfgStdFormat", "view-list-text"},
    {"btn_CSCfg", "karte"},
    {"*Cfg*", "configure"},
    {"miHilfeInfo", "help-about"},
    {"miHilfeWWW", "globe"},
    {"URLWeb", "globe"},
    {"URLEMail", "mail-send"},
    {"miHilfe*", "help-contents"},
    {"miExtrasReports", "document-properties"},
    {"miExtras*", "tools"},
    {"miWeb", "globe"},

    // what it is about
    {"miErgLiveShow", "media-playback-start"},
    {"miErgLiveAdd", "list-add"},
    {"miErgLiveClose", "schliessen"},
    {"miErgAnullieren", "edit-none"},
    {"*Statistik", "office-chart-bar"},
    {"*Uebersicht", "view-statistics"},
    {"*Startgeld*", "view-financial-account"},
    {"*Preise", "games-highscores"},
    {"*Funkposten*", "network-wireless"},
    {"*Fp", "network-wireless"},
    {"*Split", "chronometer-lap"},
    {"*Sieger", "games-highscores"},
    {"*Presse", "view-pim-news"},
    {"*Monitor*", "monitor"},
    {"*Mon*", "monitor"},
    {"*Display", "monitor"},
    {"miSp*", "audio-input-microphone"},
    {"mi*Speaker*", "audio-input-microphone"},
    {"miCSRestart", "media-playback-start"},
    {"hd_CSDevice", "station"},
    {"*Chip*", "karte"},
    {"*Station*", "station"},
    {"*BackupCS", "station"},
    {"*Stempel*", "karte"},
    {"*Punch*", "karte"},
    {"*LogDatei*", "document-open-recent"},
    {"*PosReserv", "posten"},
    {"*Posten*", "posten"},
    {"*Posbes*", "posten"},
    {"*Regel*", "view-task"},
    {"*Zeitnahme*", "chronometer"},
    {"*Zeiten*", "chronometer"},
    {"*Uhr", "clock"},
    {"miRptErg*", "games-highscores"},
    {"miErg", "games-highscores"},
    {"miStl*", "view-time-schedule"},
    {"miRptStl*", "view-time-schedule"},
    {"miZiel", "flag"},
    {"miZiel*", "chronometer"},
    {"*Adr*", "view-pim-contacts"},
    {"*Club*", "group"},
    {"*Kat*", "view-list-tree"},
    {"*Bahn*", "bahn"},
    {"*Teil*", "user"},
    {"miMldDetails", "documentinfo"},
    {"miJumpDoublette", "edit-copy"},
    {"miNoAssignVomArchiv", "edit-delete"},
    {"miMldElite", "star-shape"},
    {"miMldDirekt", "list-add-user"},
    {"miMld*", "user"},
    {"miArchiv*", "document-open-recent"},
    {"miWK", "posten"},
    {"*Report*", "office-report"},
    {"miRpt*", "office-report"},
};

QString OwnPicture(const QString &name)
{
  // For "posten" this is pictures/posten.svg in the program's data folder. The file need not
  // exist; LoadPicture checks that.
  return JoinPath(ProgramDataFolder(), "pictures", name + ".svg");
}

// All sizes in which the theme has the picture, so that it is sharp in each.
QIcon LoadPicture(const QString &name)
{
  QIcon icon;
  // An own picture wins over one of the same name in the theme and is the icon's only file, so a
  // new file in data/pictures can replace a theme picture without a change to the table.
  if (const QString own = OwnPicture(name); QFile::exists(own)) {
    icon.addFile(own);
    return icon;
  }
  // The sizes are the outer loop, so each size is looked up by itself and may come from another
  // group. A name that is nowhere costs 42 looks at the disk, six sizes by seven groups, which is
  // one reason why GetPicture keeps its results.
  for (const char *size : {"16", "22", "32", "48", "64", "symbolic"})
    for (const char *group : {"actions", "status", "devices", "places", "mimetypes", "apps", "preferences"}) {
      // For "list-add" the first try is /usr/share/icons/breeze/actions/16/list-add.svg.
      const QString file = QString("%1/%2/%3/%4.svg").arg(ThemeFolder, group, size, name);
      if (QFile::exists(file)) {
        icon.addFile(file);
        // Ends only the search through the groups: the first group that has the picture gives it
        // for this size, and the next size follows.
        break;
      }
    }
  // Still a null icon if no file was added; MissingPictures relies on that.
  return icon;
}

// The pattern may hold any number of "*".
bool Fits(QStringView name, const char *pattern)
{
  // With the pattern used up, the name must be used up too: "miInsert" fits only that very name,
  // not "miInsertGrafik".
  if (!*pattern)
    return name.isEmpty();
  // A plain character must match exactly, upper and lower case included; then the rest of the name
  // is compared with the rest of the pattern.
  if (*pattern != '*')
    return !name.isEmpty() && name.front() == QLatin1Char(*pattern) && Fits(name.mid(1), pattern + 1);
  // The star may swallow any number of characters, so each possible rest of the name is tried. For
  // "miSuchen" and "*Suchen" the rest at i = 2 fits. i = 0 lets the star stand for nothing. The
  // last step, with an empty rest, is needed for a star at the end: "btn_OK*" fits "btn_OK" and
  // "btn_OKAll" only through it.
  for (qsizetype i = 0; i <= name.size(); i++)
    if (Fits(name.mid(i), pattern + 1))
      return true;
  return false;
}
} // namespace

// Gives a null icon when no line fits or the file is missing; TVNImage then paints as a plain
// label. The cache has no lock, so the calls belong in one thread.
QIcon GetPicture(const QString &name)
{
  // Lives as long as the program and is never emptied: a picture file that is added or changed
  // later is not looked for again under a name already asked for.
  static QHash<QString, QIcon> known;
  if (const auto found = known.constFind(name); found != known.cend())
    return *found;
  // The order of the table decides, so a special name must stand above a wider pattern that also
  // fits it. "MonatVor" gets its arrow because its line comes before "*Mon*", which would give it
  // a monitor; "miInsertGrafik" likewise stands above "miInsert*". A new line with a star can take
  // names away from the lines below it.
  const auto *picture =
      std::find_if(std::begin(Pictures), std::end(Pictures), [&](const TPicture &p) { return Fits(name, p.Name); });
  const QIcon icon = picture == std::end(Pictures) ? QIcon() : LoadPicture(picture->File);
  // Null icons are kept as well, so a name without a picture does not search the table and the
  // disk each time. The key is the name and not the file: two names with the same picture each
  // load it once.
  known.insert(name, icon);
  return icon;
}

QStringList MissingPictures()
{
  QStringList missing;
  // Reads the disk anew for each line, past the cache of GetPicture. A file that several lines
  // name is reported once for each of them: if "tools" were missing it would appear twice, for
  // "*Reparieren" and for "miExtras*". An empty list means that each line of the table has its
  // picture.
  for (const TPicture &picture : Pictures)
    if (LoadPicture(picture.File).isNull())
      missing << picture.File;
  return missing;
}
