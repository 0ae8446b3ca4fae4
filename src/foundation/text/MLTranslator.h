#pragma once
// The translator behind MLTranslate. The main window owns the one instance:
//
//     FTranslator = std::make_unique<TMLTranslator>(this, GetMLTranslatorIniName());
//     FTranslator->SaveOwnerNative();
//     FTranslator->SetLanguage(settings.Language);
//
// The language file has one line per text: the native text and its translations, each followed by "¦". Its first line
// names the languages; language 1 is the native one. A line without "¦" is a comment. Users replace single
// translations in an ini file of their own, the overrides.

#include <QHash>
#include <QPointer>
#include <QString>
#include <QStringList>

class QWidget;
class TIniFile;

QString GetMLFileName();
QString GetMLField(int number, const QString &line); // the text before the number-th "¦"

class TMLTranslator
{
public:
  explicit TMLTranslator(QWidget *owner, const QString &cfgFileName = {}, const QString &fileName = GetMLFileName());
  ~TMLTranslator();
  Q_DISABLE_COPY(TMLTranslator)
  static const TMLTranslator *Current(); // null before the main window has made it

  void SetCfgFileName(const QString &cfgFileName); // of the overrides; holds from the next SetLanguage on

  QStringList LanguageList; // language 1 first
  bool AllowMLTranslatorCfg;

  int Language() const { return FMLLanguage; }
  // Changes the texts of the owner at once; other windows are translated when they are next created.
  void SetLanguage(int language);
  QString MissingFile() const { return FMissingFile; } // the language file, when SetLanguage could not read it

  // Letter case and surrounding blanks do not matter. A text without a translation stays native.
  QString TranslateText(const QString &text) const;
  void TranslateForm(QObject *form) const;

  void SaveOwnerNative();
  void RestoreOwnerNative();
  QString FindOwnerNative(const QObject *component, const QString &property) const;

private:
  void ReadLanguageList();
  void LoadTextTable();

  const QPointer<QWidget> FOwner;
  QString FCfgFileName;
  const QString FMLTransFileName;
  QHash<QString, QString> FMLTextTable; // upper-case native text to translation
  int FMLLanguage = 1;
  QString FMissingFile;
};

// The overrides of one user. A failure to read or write them is no more than a missing override.
class TMLTranslatorCfg
{
public:
  explicit TMLTranslatorCfg(const QString &cfgFileName);
  ~TMLTranslatorCfg();
  QString Translate(const QString &native) const;
  void SaveTranslation(const QString &native, const QString &translation); // an empty one is forgotten

private:
  std::unique_ptr<TIniFile> FIni;
};
