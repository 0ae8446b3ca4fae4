#include "foundation/text/MLTranslator.h"

#include "foundation/text/MLTranslate.h"
#include "platform/files/FileError.h"
#include "platform/files/IniFile.h"
#include "platform/files/Paths.h"
#include "platform/files/TextFile.h"

#include <QApplication>
#include <QCoreApplication>
#include <QLibraryInfo>
#include <QMetaProperty>
#include <QTranslator>
#include <QWidget>

namespace {
QList<TMLTranslator *> Translators; // the newest is the current one

constexpr QChar Separator(u'¦');
constexpr int English = 3;
constexpr char Overrides[] = "Overrides";

QString ConvertLineBreaks(const QString &text)
{
  return QString(text).replace("\\\\n", "\r\n");
}

// Texts that are no wording. What the user edits is told by the property itself.
bool IsTranslatableProp(const QMetaProperty &property)
{
  static const char *const Excluded[] = {"NAME",     "FIELD", "LOOKUP",    "VERSION",  "PASSWORD", "STYLESHEET",
                                         "FILEPATH", "MASK",  "PLAINTEXT", "MARKDOWN", "HTML",     "FORMAT",
                                         "ICONTEXT", "GROUP", "ACTION",    "SHORTCUT", "PREFIX",   "SUFFIX"};
  if (property.typeId() != QMetaType::QString || !property.isWritable() || property.isUser())
    return false;
  const QByteArray name = QByteArray(property.name()).toUpper();
  return std::none_of(std::begin(Excluded), std::end(Excluded), [&](const char *part) { return name.contains(part); });
}

// Windows that belong to a window translate themselves; its menus are part of it.
bool IsOtherWindow(const QObject *object)
{
  const auto *widget = qobject_cast<const QWidget *>(object);
  return widget && (widget->windowType() == Qt::Window || widget->windowType() == Qt::Dialog);
}

// What Qt itself says: the menu of an edit, the choice of a file, the print dialog. English needs no file.
void LoadQtTexts(int language)
{
  constexpr int English = 3;
  static auto *const texts = new QTranslator(qApp);
  QCoreApplication::removeTranslator(texts);
  if (language != English && texts->load("qtbase_de", QLibraryInfo::path(QLibraryInfo::TranslationsPath)))
    QCoreApplication::installTranslator(texts);
}

using TPropertyStep = std::function<void(QObject *, const QMetaProperty &)>;

void ForEachText(QObject *component, const TPropertyStep &step)
{
  const QString name = component->objectName();
  if (!name.isEmpty() && !name.startsWith("qt_"))
    for (int i = 0; i < component->metaObject()->propertyCount(); i++)
      if (const QMetaProperty property = component->metaObject()->property(i); IsTranslatableProp(property))
        step(component, property);
  const QObjectList children = component->children(); // a new text may make a control rebuild its parts
  for (QObject *child : children)
    if (!IsOtherWindow(child))
      ForEachText(child, step);
}

// The native text of a property stays with its component.
QByteArray NativeKey(const QString &property)
{
  return "native_" + property.toUpper().toUtf8();
}
} // namespace

QString GetMLFileName()
{
  return JoinPath(ProgramDataFolder(), "Tolvaro.MLF");
}

QString GetMLField(int number, const QString &line)
{
  return line.count(Separator) < number ? QString() : line.section(Separator, number - 1, number - 1);
}

TMLTranslator::TMLTranslator(QWidget *owner, const QString &cfgFileName, const QString &fileName)
    : FOwner(owner),
      FMLTransFileName(fileName)
{
  SetCfgFileName(cfgFileName);
  ReadLanguageList();
  Translators += this;
}

TMLTranslator::~TMLTranslator()
{
  Translators.removeOne(this);
}

void TMLTranslator::SetCfgFileName(const QString &cfgFileName)
{
  FCfgFileName = cfgFileName;
  AllowMLTranslatorCfg = !cfgFileName.isEmpty();
}

const TMLTranslator *TMLTranslator::Current()
{
  return Translators.isEmpty() ? nullptr : Translators.last();
}

void TMLTranslator::ReadLanguageList()
{
  QString header;
  try {
    header = ReadLines(FMLTransFileName).value(0);
  } catch (const EFileError &) { // told when a language is chosen
  }
  LanguageList = header.split(Separator);
  LanguageList.removeLast();
  if (LanguageList.size() >= 2 && LanguageList.size() <= 16)
    return;
  LanguageList = QStringList{"Native", "Deutsch", "English"};
  FMLLanguage = English;
}

void TMLTranslator::SetLanguage(int language)
{
  FMLLanguage = language;
  LoadQtTexts(language);
  if (FOwner)
    FOwner->setUpdatesEnabled(false);
  RestoreOwnerNative();
  FMissingFile.clear();
  try {
    LoadTextTable();
  } catch (const EFileError &error) {
    FMissingFile = error.FileName;
  }
  if (FOwner) {
    TranslateForm(FOwner);
    FOwner->setUpdatesEnabled(true);
  }
}

void TMLTranslator::LoadTextTable()
{
  FMLTextTable.clear();
  if (FMLLanguage == 1)
    return;
  const QStringList lines = ReadLines(FMLTransFileName);
  const TMLTranslatorCfg cfg(AllowMLTranslatorCfg ? FCfgFileName : QString());
  for (const QString &line : lines.mid(1)) {
    const QString native = GetMLField(1, line).trimmed(), key = native.toUpper();
    QString translation = cfg.Translate(native);
    if (translation.isEmpty())
      translation = GetMLField(FMLLanguage, line).trimmed();
    if (!key.isEmpty() && !translation.isEmpty() && !FMLTextTable.contains(key))
      FMLTextTable.insert(key, ConvertLineBreaks(translation));
  }
}

QString TMLTranslator::TranslateText(const QString &text) const
{
  const QString native = text.trimmed();
  const auto found = FMLTextTable.constFind(native.toUpper());
  return found != FMLTextTable.cend() ? *found : ConvertLineBreaks(native);
}

void TMLTranslator::TranslateForm(QObject *form) const
{
  ForEachText(form, [this](QObject *component, const QMetaProperty &property) {
    const QString text = property.read(component).toString();
    if (!text.isEmpty() && text != "-")
      property.write(component, TranslateText(QString(text).remove('\t')));
  });
}

void TMLTranslator::SaveOwnerNative()
{
  if (FOwner)
    ForEachText(FOwner, [](QObject *component, const QMetaProperty &property) {
      const QString text = property.read(component).toString();
      if (!text.isEmpty() && text != "-")
        component->setProperty(NativeKey(property.name()).constData(), text);
    });
}

void TMLTranslator::RestoreOwnerNative()
{
  if (FOwner)
    ForEachText(FOwner, [this](QObject *component, const QMetaProperty &property) {
      const QString text = FindOwnerNative(component, property.name());
      if (!text.isEmpty())
        property.write(component, text);
    });
}

QString TMLTranslator::FindOwnerNative(const QObject *component, const QString &property) const
{
  return component->property(NativeKey(property).constData()).toString();
}

TMLTranslatorCfg::TMLTranslatorCfg(const QString &cfgFileName)
{
  if (!cfgFileName.isEmpty())
    FIni = std::make_unique<TIniFile>(cfgFileName);
}

TMLTranslatorCfg::~TMLTranslatorCfg() = default;

QString TMLTranslatorCfg::Translate(const QString &native) const
{
  return FIni && !native.isEmpty() ? FIni->ReadString(Overrides, native) : QString();
}

void TMLTranslatorCfg::SaveTranslation(const QString &native, const QString &translation)
{
  if (!FIni || native.isEmpty())
    return;
  if (translation.isEmpty())
    FIni->DeleteKey(Overrides, native);
  else
    FIni->WriteString(Overrides, native, translation);
  try {
    FIni->Save();
  } catch (const EFileError &) {
  }
}
