#include "platform/tables/Collation.h"

#include "platform/tables/Folder.h"

#include <QLocale>
#include <map>
#include <set>

namespace {
struct TLocaleRow {
  int Id;
  QLocale::Language Language;
  const char *Name;
  const char *Letters; // groups "a<b<c": b and c are letters of their own, right after a
};

constexpr TLocaleRow Locales[] = {
    {1029, QLocale::Czech, "Čeština", "c<č h<ch r<ř s<š z<ž"},
    {1030, QLocale::Danish, "Dansk", "z<æ<ø<å"},
    {1031, QLocale::German, "Deutsch", ""},
    {1061, QLocale::Estonian, "Eesti", "s<š<z<ž w<õ<ä<ö<ü"},
    {1033, QLocale::English, "English", ""},
    {3082, QLocale::Spanish, "Español", "n<ñ"},
    {1036, QLocale::French, "Français", ""},
    {1050, QLocale::Croatian, "Hrvatski", "c<č<ć d<dž<đ l<lj n<nj s<š z<ž"},
    {1040, QLocale::Italian, "Italiano", ""},
    {1062, QLocale::Latvian, "Latviešu", "c<č g<ģ k<ķ l<ļ n<ņ s<š z<ž"},
    {1063, QLocale::Lithuanian, "Lietuvių", "c<č i<y s<š z<ž"},
    {1038, QLocale::Hungarian, "Magyar", "c<cs d<dz<dzs g<gy l<ly n<ny o<ö s<sz t<ty u<ü z<zs"},
    {1043, QLocale::Dutch, "Nederlands", ""},
    {1044, QLocale::NorwegianBokmal, "Norsk", "z<æ<ø<å"},
    {1045, QLocale::Polish, "Polski", "a<ą c<ć e<ę l<ł n<ń o<ó s<ś z<ź<ż"},
    {2070, QLocale::Portuguese, "Português", ""},
    {1048, QLocale::Romanian, "Română", "a<ă<â i<î s<ș t<ț"},
    {1051, QLocale::Slovak, "Slovenčina", "a<ä c<č h<ch o<ô s<š z<ž"},
    {1060, QLocale::Slovenian, "Slovenščina", "c<č<ć d<đ s<š z<ž"},
    {1035, QLocale::Finnish, "Suomi", "z<å<ä<ö"},
    {1053, QLocale::Swedish, "Svenska", "z<å<ä<ö"},
};

// Letters that Unicode does not take apart: written as other letters, with an accent to tell them from those.
QStringView SpelledOut(char16_t c)
{
  static const std::map<char16_t, QStringView> letters = {{u'ß', u"ss"}, {u'æ', u"ae"}, {u'œ', u"oe"}, {u'ø', u"o"},
                                                          {u'đ', u"d"},  {u'ð', u"d"},  {u'ł', u"l"},  {u'þ', u"th"},
                                                          {u'ħ', u"h"},  {u'ı', u"i"},  {u'ĳ', u"ij"}};
  const auto found = letters.find(c);
  return found == letters.end() ? QStringView() : found->second;
}

// Key bytes: 1 ends the letters, 2 blank, up to 0x3f signs, digits from 0x40, letters from 0x50 in steps of two with
// the letters of a locale in between, everything else from 0xf0.
constexpr char EndOfLetters = 1, Blank = 2, OtherSign = 0x3f, FirstDigit = 0x40, FirstLetter = 0x50, Other = char(0xf0);
constexpr char NoAccent = 1, Spelled = 2;

class TLocaleCollation : public TCollation
{
public:
  explicit TLocaleCollation(const char *letters)
  {
    for (const QString &group : QString::fromUtf8(letters).split(' ', Qt::SkipEmptyParts)) {
      const QStringList names = group.split('<');
      char order = 0;
      for (const QString &name : names.mid(1)) {
        FLetters[name.toStdU16String()] = {LetterByte(names[0][0].unicode()), ++order};
        FStarts.insert(name[0].unicode());
        FLongest = std::max(FLongest, name.size());
      }
    }
  }

  std::string Key(QStringView text) const override
  {
    std::string letters, accents;
    letters.reserve(text.size() + 1);
    const QString folded = IsPlain(text) ? QString() : text.toString().normalized(QString::NormalizationForm_C);
    if (!folded.isEmpty())
      text = folded;
    for (qsizetype i = 0; i < text.size();)
      i += Append(text.mid(i), letters, accents);
    while (!accents.empty() && accents.back() == NoAccent)
      accents.pop_back();
    return accents.empty() ? letters : letters + EndOfLetters + accents;
  }

private:
  struct TPlace {
    char After, Order;
  };

  static char LetterByte(char16_t letter) { return char(FirstLetter + 2 * (letter - 'a')); }
  static bool IsPlain(QStringView text)
  {
    return std::all_of(text.begin(), text.end(), [](QChar c) { return c.unicode() < 0x80; });
  }

  // Appends the first character of the text; returns how many it was.
  qsizetype Append(QStringView text, std::string &letters, std::string &accents) const
  {
    const char16_t c = QChar::toCaseFolded(char32_t(text[0].unicode()));
    for (qsizetype length = FStarts.contains(c) ? std::min(FLongest, text.size()) : 0; length > 0; --length) {
      const auto own = FLetters.find(text.left(length).toString().toLower().toStdU16String());
      if (own != FLetters.end()) {
        letters += {char(own->second.After + 1), own->second.Order};
        accents += NoAccent;
        return length;
      }
    }
    AppendLetter(c, letters, accents);
    return 1;
  }

  static void AppendLetter(char16_t c, std::string &letters, std::string &accents)
  {
    if (c < 0x80)
      letters += Ascii(char(c));
    else if (c == 0xa0)
      letters += Blank;
    else if (const QStringView spelled = SpelledOut(c); !spelled.isEmpty()) {
      for (QChar letter : spelled)
        letters += LetterByte(letter.unicode());
      accents.append(spelled.size() - 1, NoAccent);
      accents += Spelled;
      return;
    } else if (const QString parts = QChar(c).decomposition();
               !parts.isEmpty() && QChar(c).decompositionTag() == QChar::Canonical) {
      AppendLetter(parts[0].unicode(), letters, accents);
      if (parts.size() > 1) {
        if (accents.back() == NoAccent)
          accents.pop_back();
        accents += char(Spelled + 1 + (parts[1].unicode() & 0x7f));
      }
      return;
    } else {
      letters += QChar(c).isLetterOrNumber() || QChar(c).isSurrogate() ? Other : OtherSign;
      letters += {char(c >> 8), char(c)};
    }
    accents += NoAccent;
  }

  static char Ascii(char c)
  {
    if (c >= 'a' && c <= 'z')
      return LetterByte(c);
    if (c >= '0' && c <= '9')
      return char(FirstDigit + c - '0');
    if (c <= ' ')
      return Blank;
    static const std::string signs = "_-,;:!?./'\"()[]{}@*\\&#%`^+<=>|~$";
    return char(Blank + 1 + std::min(signs.find(c), signs.size()));
  }

  std::map<std::u16string, TPlace> FLetters;
  std::set<char16_t> FStarts;
  qsizetype FLongest = 0;
};
} // namespace

const TCollation *TCollation::Find(int localeId)
{
  static std::map<int, TLocaleCollation> collations;
  const auto found = collations.find(localeId);
  if (found != collations.end())
    return &found->second;
  if (localeId == 0)
    return &collations.emplace(0, "").first->second;
  for (const TLocaleRow &row : Locales)
    if (row.Id == localeId)
      return &collations.emplace(localeId, row.Letters).first->second;
  return nullptr;
}

QList<TTableLocale> TableLocales()
{
  QList<TTableLocale> locales;
  for (const TLocaleRow &row : Locales)
    locales.append({row.Id, QString::fromUtf8(row.Name)});
  return locales;
}

bool IsLocaleAvailable(int id)
{
  return TCollation::Find(id);
}

int SystemTableLocale()
{
  const QLocale::Language language = QLocale::system().language();
  for (const TLocaleRow &row : Locales)
    if (row.Language == language || (row.Language == QLocale::NorwegianBokmal && language == QLocale::NorwegianNynorsk))
      return row.Id;
  return 0;
}

int CompareTexts(const QString &a, const QString &b, int localeId)
{
  const TCollation *collation = TCollation::Find(localeId);
  if (!collation)
    collation = TCollation::Find(0);
  return collation->Key(a).compare(collation->Key(b));
}
