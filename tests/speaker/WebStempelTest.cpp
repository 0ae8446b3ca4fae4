// The three web services, played by servers on loopback: their answers are files named like the request.

#include "simulator/SimStation.h"
#include "speaker/FunkNetz.h"
#include "speaker/windows/ZRSpMonOnlineClientIPForm.h"

#include <QDir>

namespace {

class WebStempelTest : public TWKTest, public TLoopbackServer
{
protected:
  void SetUp() override
  {
    TWKTest::SetUp();
    Neu("SpKat1", {{"KatNr", -1}, {"PNr", int(opFinish)}, {"CodeNr", 20}});
    const QString certificate = MakeCertificate(Folder(), "127.0.0.1");
    qputenv("SSL_CERT_FILE", QFile::encodeName(certificate));
    Https = StartServer({"http", certificate, "0", Folder("Web")});
  }
  void TearDown() override
  {
    qunsetenv("SSL_CERT_FILE");
    TWKTest::TearDown();
  }

  void Answer(const QString &request, const QByteArray &text) const
  {
    const QString file = JoinPath(Folder("Web"), request);
    QDir().mkpath(QFileInfo(file).path());
    WriteFileAtomic(file, text);
  }

  QPointer<TZRSpMonOnlineClientIPForm> Open(int dienst, const QString &host)
  {
    const auto client = OpenWindow<TZRSpMonOnlineClientIPForm>({}, {1366, 700});
    client->fld_IPName->setCurrentIndex(dienst);
    client->fld_AutoInterval->SetWert(10);
    client->Dienste[size_t(dienst)].fld_ServerURL->setText(host);
    if (auto *id = client->Dienste[size_t(dienst)].fld_EventId)
      id->SetValue(77);
    return client;
  }

  static QString Stempel(const TBaseReportForm *form)
  {
    return ListText(form, {fidOpTyp, fidCodeNr, fidStempel, fidChipNr}).replace('\n', '|');
  }

  QString Https;
};

TEST_F(WebStempelTest, WhatIsLateComesTooAndABrokenLineIsToldOnce)
{
  const QString path = "api/rest/v1/public/events/77/punches?afterId=";
  const auto ms = [](int hour, int minute) {
    return QByteArray::number(QDateTime(QDate(2026, 5, 2), QTime(hour, minute), Qt::UTC).toMSecsSinceEpoch());
  };
  Answer(path + "0",
         "id,code,card,time,mode\n5,31,8000001," + ms(10, 20) + ",x\n6,wald,8000001," + ms(10, 21) + ",x\n");
  Answer(path + "6", "id,code,card,time,mode\n7,20,8000002," + ms(10, 5) + ",x\n8,31,8000003," + ms(9, 59) + ",x\n");
  Answer(path + "7", ""); // nothing new; the one before the start does not count
  const auto client = Open(wdSICenter, Https);
  Click(client->btn_StartWeb);
  EXPECT_FALSE(client->btn_StopWeb->isVisible()) << "without a key";
  client->Dienste[wdSICenter].fld_ApiKey->setText("geheim");
  Click(client->btn_StartWeb);
  ASSERT_TRUE(RunUntil([&] { return client->Dienste[wdSICenter].fld_LastId->Value() == 7; })) << LogText(client);
  RunUntil([] { return false; }, 300);
  EXPECT_EQ(Stempel(client), "op_Control 31 10:20:00 8000001|op_Finish 20 10:05:00 8000002");
  EXPECT_EQ(LogText(client).count("wald"), 1);
  TakePicture(*client, "web");
  Click(client->btn_StopWeb);
  const QString ini = ReadTextFile(JoinPath(EventFolder(), "SpClientIP.ini"));
  EXPECT_TRUE(ini.contains("LastId=7")) << ini;
  EXPECT_FALSE(ini.contains("geheim"));
  EXPECT_EQ(ReadWebStempelCfg(wdSICenter, 1).ApiKey, "geheim");
  WriteFileAtomic(JoinPath(EventFolder(), "SpClientIP.ini"), QString(ini).replace(Https, "foreign.example").toUtf8());
  EXPECT_EQ(ReadWebStempelCfg(wdSICenter, 1).URL, "foreign.example");
  EXPECT_EQ(ReadWebStempelCfg(wdSICenter, 1).ApiKey, "") << "typed for another host";
}

TEST_F(WebStempelTest, AnErrorPageIsToldAndAskedAgain)
{
  const QString host = StartServer({"http", "", "0", Folder("Web")});
  const auto client = Open(wdROC, host);
  Click(client->btn_StartWeb);
  ASSERT_TRUE(RunUntil([&] { return LogText(client).contains("404"); }));
  const QString path = "getpunches.php?unitId=77&lastId=0&date=2026-05-02&time=10:00:00";
  Answer(path, "<html>\n<p>Please log in</p>\n</html>");
  ASSERT_TRUE(RunUntil([&] { return LogText(client).contains("Ungueltige Daten empfangen"); }));
  EXPECT_FALSE(LogText(client).contains("log in"));
  Answer(path, "3;31;8000001;2026-05-02 10:05:00\r\n4;31;8000002;2026-05-03 10:05:00\r\n");
  ASSERT_TRUE(RunUntil([&] { return client->Dienste[wdROC].fld_LastId->Value() == 3; }));
  EXPECT_EQ(Stempel(client), "op_Control 31 10:05:00 8000001") << "this day only";
  const QString weiter = QString(path).replace("lastId=0", "lastId=3");
  Answer(weiter, "5;31;8000003;2026-05-02 10:06:00\r\n6;31;8000004;2026-05-02 10:07:0");
  ASSERT_TRUE(RunUntil([&] { return client->Dienste[wdROC].fld_LastId->Value() == 5; })) << "the last line was cut";
}

TEST_F(WebStempelTest, ADeadDeviceHoldsBackNoOtherAndNoIncidentComesTwice)
{
  const auto incident = [](int nummer, int chip, const QByteArray &zeit) {
    return "{\"messageType\":\"TagPassMessage\",\"postCode\":20,\"incidentNumber\":" + QByteArray::number(nummer) +
           ",\"transponderNumber\":" + QByteArray::number(chip) + ",\"serverTimeStamp\":\"2026-05-02T" + zeit +
           "\",\"incidentTimeStamp\":\"" + zeit + ".250\"}";
  };
  const QString path = "v1/incidents/B%2F2?MinDate=2026-05-02%2010%3A";
  Answer(path + "00%3A00", "{\"Incidents\":[" + incident(4, 204711, "10:20:00") + "]}");
  Answer(path + "20%3A00",
         "{\"Incidents\":[" + incident(4, 204711, "10:20:00") + ',' + incident(5, 204712, "10:20:30") + "]}");
  Answer(path + "20%3A30", "{\"Incidents\":[" + incident(5, 204712, "10:20:30") + "]}");
  const auto client = Open(wdEmit, Https);
  client->Dienste[wdEmit].fld_EmitUnits->SetText("A1\nB/2");
  Click(client->btn_StartWeb);
  ASSERT_TRUE(RunUntil([&] { return Stempel(client).contains("204712"); })) << LogText(client);
  RunUntil([] { return false; }, 500);
  EXPECT_EQ(Stempel(client), "op_Finish 20 10:20:00 204711|op_Finish 20 10:20:30 204712");
  EXPECT_TRUE(LogText(client).contains("(A1)"));
}

} // namespace
