/*
 * Sends real requests to a loopback server whose path decides how it answers: with an echo, an
 * error status, a redirect, a broken answer or silence. Get builds a complete call, and each case
 * changes only the fields it is about. DoRequest takes that call by reference and returns a result
 * code; it also leaves a message in Text and may change DownFilename, so the cases check the code,
 * the call and the answer file together. The last cases cover cancelling, both from another thread
 * and from a window.
 */
#include "TransferTest.h"

#include "foundation/controls/Panels.h"
#include "shell/transfer/VNHttp.h"

#include <future>

class HttpTest : public TTransferTest
{
protected:
  THttpCall Get(const QString &path) const
  {
    return {.UserAgent = "Tester",
            .Servername = "Dienst",
            .UseHttps = false,
            .Host = Host,
            .Path = path,
            .User = "anna",
            .Key = "k3y",
            .DownFilename = Answer};
  }

  // Both are set after the base classes are built, which StartServer and Folder rely on, so each
  // case has a server of its own.
  const QString Host = StartServer({"http"}), Answer = JoinPath(Folder("Local"), "answer.xml");
};

TEST_F(HttpTest, EachKindHasItsHeadersAndBody)
{
  const struct {
    int Kind;
    bool DoGet;
    QStringList Sent;
  } cases[] = {
      {hkStandard, true, {"GET", "User-Agent: Tester", "Host: " + Host, "Username: anna", "Password: k3y"}},
      {hkOris, false, {"POST", "Password: k3y", "\n\n<xml/>"}},
      {hkSICenterPunches, true, {"apikey: k3y", "Accept: text/csv"}},
      {hkSICenter, false, {"Authorization: Bearer k3y", "Type: application/xml;charset=UTF-8", "iofxml30", "<xml/>"}},
      {hkOlEvents, false, {"Authorization: Bearer k3y", "<xml/>"}},
      {hkOResults, true, {"Accept: text/csv"}},
      {hkOResults,
       false,
       {"Accept: text/xml", "multipart", "\"apiKey\"\r\n\r\nk3y", "\"file\"; filename=\"up.xml\"", "<xml/>"}},
      {hkOResultsPunches, true, {"Password: k3y"}},
      {hkOResultsPunches, false, {"Type: application/json;charset=UTF-8", "\n\n[\"Müller\"]"}},
  };
  for (const auto &[kind, doGet, sent] : cases) {
    THttpCall call = Get("/echo");
    call.Kind = kind;
    call.DoGet = doGet;
    call.UseWarteBox = true;
    // Text works both ways: it is the body where a kind sends punches by POST, and comes back as
    // the message, empty on success. The other posting kinds send the file.
    call.Text = "[\"Müller\"]";
    call.UpFilename = LocalFile("up.xml", "<xml/>");
    ASSERT_EQ(DoRequest(nullptr, call), hrOK) << call.Text;
    EXPECT_EQ(call.Text, "");
    const QString echo = QString::fromUtf8(ReadFileBytes(Answer));
    for (const QString &part : sent)
      EXPECT_TRUE(echo.contains(part)) << kind << ": " << part << " in " << echo;
    // The key may appear only under the header that its kind uses; a kind with a Bearer header
    // must not send it as Password as well.
    EXPECT_EQ(echo.contains("Password"), sent.contains("Password: k3y")) << kind;
  }
}

TEST_F(HttpTest, OnlyACompleteGoodAnswerReplacesTheFile)
{
  // Puts the unpacked answer of 7000 bytes into the file. The failures below use the same file
  // name, and none of them may touch it.
  THttpCall packed = Get("/gzip");
  EXPECT_EQ(DoRequest(nullptr, packed), hrOK);
  // A refused HTTP status comes back as its negative, 500 as -500, so it cannot be mistaken for
  // one of the hr codes.
  const std::pair<QString, int> cases[] = {
      {"/status/500", -500}, {"/empty", hrEmpty}, {"/cut", hrFailed}, {"/moved", -302}}; // the key stays with its host
  for (const auto &[path, result] : cases) {
    THttpCall call = Get(path);
    EXPECT_EQ(DoRequest(nullptr, call), result) << path;
  }
  EXPECT_EQ(ReadFileBytes(Answer), QByteArray("runner;").repeated(1000));

  THttpCall moved = Get("/moved");
  // With the real key the redirect ended as -302; a blank one is no secret, so here it is
  // followed.
  moved.Key = " "; // some services want the header even without a key
  EXPECT_EQ(DoRequest(nullptr, moved), hrOK);
  EXPECT_TRUE(ReadFileBytes(Answer).contains("\nPassword: \n"));
}

TEST_F(HttpTest, AnErrorStatusLeavesItsPageAndIsExplained)
{
  TVNProgressbar bar;
  THttpCall call = Get("/status/422");
  call.Kind = hkEventor;
  call.Progressbar = &bar;
  EXPECT_EQ(DoRequest(nullptr, call), -422);
  EXPECT_EQ(call.Text, "no such class");
  // The page goes into a file of its own beside the answer, and DownFilename is changed to point
  // to it.
  EXPECT_EQ(FolderNameOf(call.DownFilename), "answer.Error.html");
  EXPECT_EQ(ReadFileBytes(call.DownFilename), "page");
  EXPECT_TRUE(bar.StatusText().endsWith(" Dienst: 422: HTTP Nicht verarbeitbare Entitaet")) << bar.StatusText();
  Script.Expect("404: HTTP Abfrage unbekannt");
  EXPECT_FALSE(RunGuarded([] { CheckHttpResult(nullptr, -404, "", ""); }));
}

TEST_F(HttpTest, WhatCannotBeSentOrSaved)
{
  const auto fails = [this](int result, const QString &text, const std::function<void(THttpCall &)> &change) {
    THttpCall call = Get("/echo");
    change(call);
    EXPECT_EQ(DoRequest(nullptr, call), result) << text;
    EXPECT_TRUE(call.Text.contains(text)) << call.Text;
  };
  fails(hrNotSent, "/no/file", [](THttpCall &call) { call.DoGet = false, call.UpFilename = "/no/file"; });
  fails(hrNotSent, "Ordner nicht gefunden: /no", [](THttpCall &call) { call.DownFilename = "/no/file"; });
  // A folder already has the name of the answer file, so the answer arrives but cannot be saved.
  fails(hrNotSaved, "Taken", [this](THttpCall &call) { call.DownFilename = WithoutSlash(Folder("Taken")); });
  // Sent as it is, this key would end its header and add a second one, "Admin: 1".
  fails(hrNoSetup, "line break", [](THttpCall &call) { call.Key = "k\r\nAdmin: 1"; });
  fails(hrNoSetup, "keine Adresse", [](THttpCall &call) { call.Host.clear(); });
  // The certificate is made out to another name and nobody vouches for it, so the connection must
  // fail.
  fails(hrFailed, "certificate", [this](THttpCall &call) {
    call.Host = StartServer({"http", NewCertificate()});
    call.UseHttps = true;
  });
}

TEST_F(HttpTest, ASlowConnectionTakesNoTimeFromTheAnswer)
{
  const QString certificate = MakeCertificate(Folder("Server"), "127.0.0.1");
  // OpenSSL reads its trusted certificates from the file named here. The check below is no ASSERT,
  // so that a failure still reaches the line that unsets the variable for later cases.
  qputenv("SSL_CERT_FILE", certificate.toUtf8());
  THttpCall call = Get("/echo");
  call.UseHttps = true;
  call.Host = StartServer({"http", certificate, "1.3"});
  call.DoGet = false;
  call.UpFilename = LocalFile("up.xml", "<xml/>");
  EXPECT_EQ(DoRequest(nullptr, call), hrOK) << call.Text;
  qunsetenv("SSL_CERT_FILE");
}

TEST_F(HttpTest, ARequestInTheBackgroundWaitsLikeOthersUntilItIsCancelled)
{
  THttpCall call = Get("/silent");
  call.DoGet = false;
  std::atomic<bool> isCancelled = false;
  auto result = std::async(std::launch::async, [&] { return SendSilently(call, isCancelled); });
  EXPECT_EQ(result.wait_for(std::chrono::milliseconds(1500)), std::future_status::timeout);
  // Has to be set whatever the check before said: the destructor of a future from std::async waits
  // for its thread, which would otherwise go on waiting for the silent server.
  isCancelled = true;
  EXPECT_EQ(result.wait_for(std::chrono::seconds(30)), std::future_status::ready);
  EXPECT_EQ(result.get(), hrFailed);
}

TEST_F(HttpTest, TheWaitBoxCancelsAndAWindowClosesOnlyAfterItsRequest)
{
  THttpCall call = Get("/silent");
  call.UseWarteBox = true;
  OnNextDialog([](QWidget &box) { Click(Control<QWidget>(box, "btn_Cancel")); });
  EXPECT_EQ(DoRequest(nullptr, call), hrFailed);
  EXPECT_EQ(call.Text, "Die Abfrage wurde abgebrochen.");

  QWidget window;
  window.show();
  call.UseWarteBox = false;
  // Runs inside the event loop of DoRequest. The close is refused but cancels the request; the
  // window is still visible when the call returns and closes later from the event loop.
  QTimer::singleShot(0, &window, [&] { EXPECT_FALSE(window.close()); });
  EXPECT_EQ(DoRequest(&window, call), hrFailed);
  EXPECT_TRUE(window.isVisible());
  EXPECT_TRUE(QTest::qWaitFor([&] { return !window.isVisible(); }, 60'000));
}
