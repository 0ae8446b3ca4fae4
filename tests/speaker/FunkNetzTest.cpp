#include "speaker/FunkNetz.h"
#include "simulator/SimStation.h"

namespace {

class FunkNetzTest : public TWKTest
{
protected:
  void SetUp() override
  {
    TWKTest::SetUp();
    const int he = Kat("HE", {{"BahnNr1", Bahn("Lang", {31, 32, 33})}});
    for (const int pNr : {1, 2})
      Neu("SpKat1", {{"KatNr", he}, {"PNr", pNr}, {"CodeNr", 30 + pNr}});
    for (int nr = 1; nr <= 9; ++nr)
      Teiln("Anna Berger" + QString::number(nr), he, {},
            {{"ChipNr1", 8000000 + nr}, {"StartNr", nr}, {"Start1", Zeit("0:00:00")}});
  }

  static QString Stempel(const TBaseReportForm *form)
  {
    return ListText(form, {fidName, fidOpTyp, fidCodeNr, fidStempel, fidChipNr});
  }

  static constexpr QSize Laptop{1366, 700};
  const int Port = FreePort();
};

TEST_F(FunkNetzTest, APunchInTheForestStandsOnBothScreensAndInTheEvent)
{
  TSimStation station;
  station.Unit = {.Code = 31, .Mode = 2, .Protocol = 3};
  const auto client = OpenWindow<TZRSpMonOnlineClientForm>({}, Laptop);
  EXPECT_EQ(client->fld_IstCodeNr->text(), "31");
  SetZiel(client->Sendung, Port, "geheim");
  station.Punch("8000001 31@10:20:00");
  ASSERT_TRUE(RunUntil([&] { return client->fld_Nottransferred->Value() == 1; }));

  const auto server = OpenWindow<TZRSpMonOnlineServerForm>({}, Laptop);
  StartEmpfang(server->Empfang, Port, "geheim");
  ASSERT_TRUE(RunUntil([&] { return client->fld_Nottransferred->Value() == 0; }));
  station.Punch("8000002 31@10:21:00");
  ASSERT_TRUE(RunUntil([&] { return server->fld_SpPunches->Value() == 2; }));
  EXPECT_EQ(Stempel(client), "op_Control 31 10:20:00 8000001\nop_Control 31 10:21:00 8000002");
  EXPECT_EQ(Stempel(server),
            "Anna Berger1 op_Control 1 (31) 10:20:00 8000001\nAnna Berger2 op_Control 1 (31) 10:21:00 8000002");
  TakePicture(*client, "client");
  TakePicture(*server, "server");
}

} // namespace
