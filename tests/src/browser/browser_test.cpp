// Pages of the web beside the drawing.
#include "base/Files.h"
#include "harness/User.h"
#include "harness/WebServer.h"
#include "module/browser/CWebBrowser.h"
#include "module/browser/WebText.h"
#include "module/frame/CMainFrame.h"
#include "names/commands.h"
#include "names/dialogs/WebBrowser.h"
#include "src/states/Hand.h"
#include "windows/controls/CHypertext.h"

namespace {

using namespace dialogs;

struct Browser : testing::Test {
  Browser() {
    EXPECT_TRUE(program.command(cmd::webBrowser));
    program.settle();
    panel = dynamic_cast<CWebBrowser*>(program.frame().dockerWindow(webBrowserPanel));
  }

  std::string textAt(const std::string& address) {
    panel->Navigate(address);
    while (panel->GetDlgItem(WebBrowser::stop)->IsWindowEnabled()) program.settle();
    return panel->GetDlgItem<CHypertext>(WebBrowser::page)->GetText();
  }

  const WebServer server;
  RunningProgram program;
  CWebBrowser* panel = nullptr;
};

}  // namespace

TEST_F(Browser, ShowsPagesAndFindsTheWayBack) {
  ASSERT_TRUE(panel);
  const std::string screws = textAt(server.address + "/text");
  EXPECT_THAT(screws, testing::HasSubstr("Größe M8"));
  EXPECT_THAT(screws, testing::Not(testing::HasSubstr("alert")));
  const std::filesystem::path sheets = program.home() / "screws.pdf";
  ASSERT_TRUE(panel->GetDlgItem<CHypertext>(WebBrowser::page)->GetWriter()(sheets, 210, 297));
  EXPECT_TRUE(readFile(sheets, 1 << 20)->starts_with("%PDF"));
  textAt(server.address + "/moved");
  EXPECT_EQ(panel->GetLocation(), server.address + "/Good");
  panel->SendMessage(WM_COMMAND, WebBrowser::back);
  while (panel->GetDlgItem(WebBrowser::stop)->IsWindowEnabled()) program.settle();
  EXPECT_EQ(panel->GetLocation(), server.address + "/text");
}

TEST_F(Browser, ReachesNothingButTheWeb) {
  EXPECT_THAT(textAt("file:///etc/passwd"), testing::HasSubstr("is no address"));
  EXPECT_THAT(textAt("http://127.0.0.1:1/"), testing::HasSubstr("did not answer"));
  std::string nested;
  for (int i = 0; i < 10'000; ++i) nested += "<table><tr><td>";
  EXPECT_FALSE(shownText({.type = "text/html", .content = nested}));
  EXPECT_FALSE(shownText({.type = "application/x-executable"}));
}

TEST(WebText, CompletesAddresses) {
  const std::pair<const char*, const char*> cases[] = {
      {"example.com", "https://example.com"},
      {" http://example.com/a ", "http://example.com/a"},
      {"localhost:8080/x", "https://localhost:8080/x"},
      {"javascript:alert(1)", ""},
      {"two words", ""},
      {"", ""},
  };
  for (const auto& [typed, address] : cases) EXPECT_EQ(addressOf(typed), address) << typed;
  EXPECT_EQ(charsetOf("text/html; charset=\"UTF-8\"; x=y"), "UTF-8");
}
