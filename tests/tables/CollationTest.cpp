#include "kit/TestKit.h"
#include "platform/tables/Folder.h"

TEST(Collation, OrderOfTexts)
{
  const std::pair<int, const char *> cases[] = {
      {0, " a;-a;10;2;a;Ab;äb;abc;muller;Müller;Muller2;Øen;ze;Ж"},
      {0, "MEIER;Meyer;Šimek;Simeks;straße;strasze"},
      {1053, "Zorn;Åberg;Ärlig;Öberg"},                          // Swedish
      {1030, "Zorn;Æble;Østergård;Århus"},                       // Danish
      {1029, "Cyril;Čapek;Dvořák;Hus;Chalupa;Ivan;Zeman;Žižka"}, // Czech
      {1061, "Saar;Šveits;Zorro;Tamm;Õun;Ära"},                  // Estonian
  };
  for (const auto &[locale, texts] : cases) {
    const QStringList list = QString(texts).split(';');
    for (int i = 1; i < list.size(); ++i) {
      EXPECT_LT(CompareTexts(list[i - 1], list[i], locale), 0) << qPrintable(list[i - 1] + " < " + list[i]);
      EXPECT_GT(CompareTexts(list[i], list[i - 1], locale), 0);
    }
  }
  for (const auto &[a, b] : {std::pair("MÜLLER", "müller"), {"Čapek", "čAPEK"}, {"ÆØÅ", "æøå"}, {"É", "e\u0301"}})
    EXPECT_EQ(CompareTexts(a, b), 0) << a;
  EXPECT_TRUE(IsLocaleAvailable(0));
  EXPECT_FALSE(IsLocaleAvailable(4711));
  for (const TTableLocale &locale : TableLocales())
    EXPECT_TRUE(IsLocaleAvailable(locale.Id)) << locale.Id;
}
