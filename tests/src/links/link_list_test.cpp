/*
 * Checks how addresses are read, how the list of links keeps up with a drawing, and how the panel
 * finds out which addresses answer. The fixture draws squares that carry an address and turns the
 * rows of a list into lines of page and name. Lists are updated by calling follow again after
 * changes, so the tests compare what that gives with the expected rows or with a list made anew.
 * The panel is tested against a web server of the test's own, and its checks run while the program
 * settles, so states are read after waiting for them.
 */
#include <gmock/gmock.h>

#include "document/operations/Arranging.h"
#include "document/operations/Layers.h"
#include "document/operations/WebAddresses.h"
#include "harness/WebServer.h"
#include "module/links/LinkList.h"
#include "module/links/WExternalLinkMgr.h"
#include "src/docview/Editing.h"

namespace {

using links::LinkKind;
using links::LinkList;
using testing::ElementsAre;

class Links : public Editing {
 protected:
  WNodeHandle drawLinked(int left, const std::string& address) {
    const WNodeHandle object = draw(square(left, 0));
    // EXPECT and not ASSERT, because the function returns a value.
    EXPECT_TRUE(LogUrlUpdate({drawing(), {object}}, Each<URLINFO>::alike({.address = address})));
    return object;
  }
  std::vector<std::string> shown(const LinkList& list) {
    std::vector<std::string> lines;
    for (const RowId row : list.rows()) {
      lines.push_back(list.cell(row, LinkList::pageColumn).text + ' ' +
                      list.cell(row, LinkList::nameColumn).text);
    }
    return lines;
  }
};

}  // namespace

TEST(LinkAddresses, KeepTheirSchemeAndTheirLetters) {
  // Blanks around the address go, capitals stay. Without a scheme it becomes http, or ftp when the
  // name begins with "ftp.". In "example.org:8080/x" the colon comes before a port, so what
  // precedes it must not be taken for a scheme.
  const std::tuple<const char*, LinkKind, const char*> cases[] = {
      {" https://Example.org/Path?Q=A ", LinkKind::web, "https://Example.org/Path?Q=A"},
      {"example.org/Path", LinkKind::web, "http://example.org/Path"},
      {"example.org:8080/x", LinkKind::web, "http://example.org:8080/x"},
      {"ftp.example.org", LinkKind::ftp, "ftp://ftp.example.org"},
      {"MAILTO:a@example.org", LinkKind::mail, "MAILTO:a@example.org"},
      {"javascript:alert(1)", LinkKind::web, "javascript:alert(1)"}};
  for (const auto& [address, kind, full] : cases) {
    const links::Link link = links::ClassifyAddress(address);
    EXPECT_EQ(link.kind, kind) << address;
    EXPECT_EQ(links::fullAddress(link), full);
  }
  // The name leaves out the scheme and all the slashes after it, even one too many.
  EXPECT_EQ(links::ClassifyAddress("HTTPS:///example.org/a").name, "example.org/a");
  EXPECT_EQ(links::fileOf(links::ClassifyAddress("file:///home/a%20b/Plan.pdf")),
            "/home/a b/Plan.pdf");
}

TEST_F(Links, FollowWhatBecomesOfTheirObjects) {
  LinkList list;
  const WNodeHandle first = drawLinked(0, "b.org");
  list.follow(&drawing());
  drawLinked(20, "A.org");
  drawLinked(40, "b.org");
  list.follow(&drawing());
  // Sorted without regard to capitals, so A.org comes before b.org although it was drawn later.
  // Two objects with the same address keep a row each.
  EXPECT_THAT(shown(list), ElementsAre("1 A.org", "1 b.org", "1 b.org"));

  select({first});
  ASSERT_TRUE(program.command(cmd::deleteSelection));
  list.follow(&drawing());
  EXPECT_THAT(shown(list), ElementsAre("1 A.org", "1 b.org"));
  ASSERT_TRUE(program.command(cmd::undo));
  ASSERT_TRUE(program.command(cmd::insertPageAfter));
  drawLinked(0, "a.org");
  list.follow(&drawing());
  // The page counts before the name: a.org on page 2 stands last.
  EXPECT_THAT(shown(list), ElementsAre("1 A.org", "1 b.org", "1 b.org", "2 a.org"));
  // One that has changed itself in a group that was moved stands there once.
  const WNodeHandle inside = drawLinked(20, "c.org");
  const auto group = LogGroup({drawing(), {inside, draw(square(40, 0))}});
  ASSERT_TRUE(group);
  list.follow(&drawing());
  ASSERT_TRUE(program.command(cmd::newLayer));
  // Both changes happen before the list follows again. The object is then met twice, by itself and
  // as part of the moved group.
  ASSERT_TRUE(LogLayerMoveTo({drawing(), {*group}}, activeLayer()));
  ASSERT_TRUE(LogUrlUpdate({drawing(), {inside}}, Each<URLINFO>::alike({.address = "d.org"})));
  list.follow(&drawing());
  // A list that has seen none of the changes is the measure for the one that was updated step by
  // step.
  LinkList fresh;
  fresh.follow(&drawing());
  EXPECT_EQ(shown(fresh), shown(list));
}

TEST_F(Links, ThePanelTellsGoodAddressesFromDeadOnes) {
  const WebServer server;
  const std::filesystem::path other = program.home() / "other.plx";
  const WNodeHandle elsewhere = drawLinked(0, server.address + "/other");
  // This drawing is saved with /other as its one link and is opened at the end. The object is then
  // deleted, so that the panel starts with the two links drawn next.
  ASSERT_TRUE(program.document().DoSave(other));
  select({elsewhere});
  ASSERT_TRUE(program.command(cmd::deleteSelection));
  drawLinked(0, server.address + "/Good");
  drawLinked(20, server.address + "/gone");
  ASSERT_TRUE(program.frame().showDocker(links::WExternalLinkMgr::id, true));
  auto& panel = *links::WExternalLinkMgr::present();
  const auto states = [&] {
    do program.settle();
    while (panel.isChecking());
    program.settle();
    std::vector<links::LinkState> states;
    for (const RowId row : panel.shown().rows()) states.push_back(panel.shown().find(row)->state);
    return states;
  };
  // A drawing may come from anybody: unasked, no server learns that it was opened.
  using enum links::LinkState;
  EXPECT_THAT(states(), ElementsAre(unchecked, unchecked));
  EXPECT_EQ(server.questions, 0);
  program.app().GetAppPrefs().SetELMEnableUrlChecking(true);
  panel.SendMessage(WM_COMMAND, cmd::refreshLinks);
  // The row of /gone comes before that of /Good, as capitals don't count; by plain character codes
  // it would be the other way round.
  EXPECT_THAT(states(), ElementsAre(broken, valid));

  // One that never answers is waited for until the user has enough of it.
  const WNodeHandle third = drawLinked(40, server.address + "/silent");
  program.settle();
  panel.SendMessage(WM_COMMAND, cmd::refreshLinks);
  // Escape ends the check, and the link that got no answer stays unchecked rather than broken.
  test_input::key(program.view(), VK_ESCAPE);
  EXPECT_EQ(states().back(), unchecked);

  // What is found out about an address counts for that one alone.
  panel.SendMessage(WM_COMMAND, cmd::refreshLinks);
  // The address changes while the old one is still being asked for. Whatever comes of /silent must
  // not be entered for /lost.
  ASSERT_TRUE(LogUrlUpdate({drawing(), {third}},
                           Each<URLINFO>::alike({.address = server.address + "/lost"})));
  // Only the old address keeps its server busy then.
  const auto areAllAnswered = [&panel] {
    return std::ranges::all_of(panel.shown().rows(), [&](RowId row) {
      const links::LinkState state = panel.shown().find(row)->state;
      return state == broken || state == valid;
    });
  };
  // states() can't be used yet: it waits until the panel has finished, and /silent keeps it busy.
  // The limit of 1000 rounds lets the test fail instead of hanging.
  for (int i = 0; i < 1000 && !areAllAnswered(); ++i) program.settle();
  test_input::key(program.view(), VK_ESCAPE);
  EXPECT_THAT(states(), ElementsAre(broken, valid, broken));

  ASSERT_TRUE(program.app().docTemplates().front()->OpenDocumentFile(other));
  // Checking is still switched on, so the link of the opened drawing is asked for without a
  // command.
  EXPECT_THAT(states(), ElementsAre(broken));
}
