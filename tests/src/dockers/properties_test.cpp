// The panel of the properties: it shows what can be said of the selection, and changes it.
#include <gmock/gmock.h>

#include "application/text/OnscreenText.h"
#include "base/Strings.h"
#include "document/Paper.h"
#include "document/operations/Pages.h"
#include "document/operations/TimeLines.h"
#include "framework/WSectionPanel.h"
#include "module/dockers/CurveEnds.h"
#include "module/dockers/WebPage.h"
#include "module/frame/CMainFrame.h"
#include "module/frame/DockerEvents.h"
#include "module/frame/PropertyPages.h"
#include "names/commands.h"
#include "names/dialogs/ObjectProperties.h"
#include "names/dialogs/WebPage.h"
#include "names/texts/dockers.h"
#include "names/texts/status.h"
#include "src/selection/Showcase.h"
#include "windows/controls/CEdit.h"
#include "windows/controls/WCtrlContainerList.h"

namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::Not;

class Properties : public testing::Test {
 protected:
  Properties() {
    hand.snapToMillimetres();
    program.command(cmd::rectangleTool);
    hand.drag(at(0, 0), at(10, 10));
    program.command(cmd::ellipseTool);
    hand.drag(at(20, 0), at(30, 10));
    program.command(cmd::pickTool);
    EXPECT_TRUE(program.frame().showDocker(dockerIds::properties, true));
    hand.key(VK_ESCAPE);
  }
  WSectionPanel& panel() {
    return dynamic_cast<WSectionPanel&>(*program.frame().dockerWindow(dockerIds::properties));
  }
  void letChangesWait() {
    panel().CheckDlgButton(dialogs::ObjectProperties::atOnce, false);
    panel().SendMessage(WM_COMMAND, dialogs::ObjectProperties::atOnce);
  }
  void apply() { panel().SendMessage(WM_COMMAND, dialogs::ObjectProperties::apply); }
  template <class Field>
  Field waitingField(UINT command, std::size_t place = 0) {
    const framework::Field& field = program.frame().fieldsOf(command)[place];
    return std::get<Field>(panel().waiting().letWait(field));
  }
  /// Beside outline and fill.
  std::vector<int> ownSections() {
    std::vector<int> own;
    for (const int each : panel().sections()) {
      if (each >= propertiesOf::shape && each < propertiesOf::object) own.push_back(each);
    }
    return own;
  }

  RunningProgram program;
  Hand hand{program};
};

}  // namespace

TEST_F(Properties, EndsOfCurvesThatAnotherFrameShowsStayWhereTheyAre) {
  WVGDoc& document = program.document();
  ASSERT_TRUE(program.command(cmd::selectAllObjects));
  ASSERT_TRUE(program.command(cmd::convertToCurves));
  const document::Nodes curves = document.TreeMgr()->selectedNodes();
  ASSERT_EQ(curves.size(), 2u);
  ASSERT_TRUE(LogObjectTimeLine(curves[1], {5, 9}));
  ASSERT_EQ(document.selection().size(), 2u);
  const Rect seen = curves[0].GetObjectBBox(), unseen = curves[1].GetObjectBBox();
  std::get<framework::NumberField>(firstNodeOfCurves()[0]).change(-50 * unitsPerMillimetre);
  EXPECT_NE(curves[0].GetObjectBBox(), seen);
  EXPECT_EQ(curves[1].GetObjectBBox(), unseen);
}

TEST_F(Properties, HaveASectionForEachThingThatCanBeSaidOfTheSelection) {
  EXPECT_THAT(panel().sections(),
              ElementsAre(propertiesOf::outline, propertiesOf::fill, propertiesOf::webPage));

  hand.click(at(0, 5));
  EXPECT_THAT(panel().sections(), Contains(propertiesOf::geometry));
  const std::vector<int> ofRectangle = ownSections();
  EXPECT_EQ(ofRectangle.size(), 1u);
  hand.key(VK_ESCAPE);
  hand.click(at(20, 5));
  EXPECT_EQ(ownSections().size(), 1u);
  EXPECT_NE(ownSections(), ofRectangle);
  ASSERT_TRUE(program.command(cmd::selectAllObjects));
  program.settle();
  EXPECT_TRUE(ownSections().empty());
  EXPECT_THAT(panel().sections(), Contains(propertiesOf::fill));

  // What is locked cannot be changed.
  ASSERT_TRUE(program.command(cmd::lock));
  program.settle();
  EXPECT_THAT(panel().sections(), Not(Contains(propertiesOf::fill)));
}

TEST_F(Properties, OpenAtTheSectionThatACommandMeans) {
  ASSERT_TRUE(program.frame().showDocker(dockerIds::properties, false));
  hand.click(at(0, 5));
  ASSERT_TRUE(program.command(cmd::shapeProperties));
  program.settle();
  EXPECT_TRUE(program.frame().isDockerVisible(dockerIds::properties));
  const auto show = [this](PropertiesCode code) {
    return panel().SendMessage(WM_SHOWPROPERTIES, int(code)) != 0;
  };
  EXPECT_TRUE(show(PropertiesCode::shape));
  hand.key(VK_ESCAPE);
  EXPECT_FALSE(show(PropertiesCode::shape));
  EXPECT_TRUE(show(PropertiesCode::fill));
}

namespace {

struct EveryKind : Showcase {
  EveryKind() {
    program.frame().MoveWindow({0, 0, 1280, 800});
    program.frame().showDocker(dockerIds::properties, true);
  }
  WSectionPanel& panel() {
    return dynamic_cast<WSectionPanel&>(*program.frame().dockerWindow(dockerIds::properties));
  }
  /// A field that a section has beside those of bars.
  static framework::NumberField field(TextId caption, std::size_t row, std::size_t place) {
    for (const PropertyPage* page : GetPropertyPages()) {
      if (page->caption.id != caption.id) continue;
      return std::get<framework::NumberField>(page->rows.at(row).fields().at(place));
    }
    ADD_FAILURE() << "no such section";
    return {};
  }
};

}  // namespace

TEST_F(EveryKind, HasASectionOfItsOwnThatFitsTheColumn) {
  const std::pair<WNodeHandle, TextId> kinds[] = {
      {rectangle(), texts::barRectangle},
      {ellipse(), texts::barEllipse},
      {curve(), texts::barCurve},
      {freeText(), texts::barText},
      {framedText(), texts::frameOfText},
      {bitmap(), texts::barBitmap},
      {guideline(), texts::barGuideline},
      {dimensionOf(rectangle()), texts::barDimension},
      {containerWith(ellipse()), texts::containerTitle}};
  for (const auto& [object, caption] : kinds) {
    SCOPED_TRACE(loadString(caption));
    select({object});
    program.settle();
    const auto pages = GetPropertyPages();
    EXPECT_TRUE(std::ranges::any_of(
        pages, [&](const PropertyPage* page) { return page->caption.id == caption.id; }));
    EXPECT_EQ(panel().sections().size(), pages.size());
    EXPECT_LE(panel().page(propertiesOf::measures)->GetWindowRect().right,
              panel().GetWindowRect().right);
  }
  EXPECT_LE(panel().GetParent()->GetClientRect().width(), 272);
  select({});
  program.settle();
  EXPECT_LE(panel().page(propertiesOf::webPage)->GetWindowRect().right,
            panel().GetWindowRect().right);
}

TEST_F(EveryKind, AnEndOfSeveralCurvesMovesAlongOneAxisAlone) {
  const WNodeHandle curves[] = {add(drawing::curve({0, 0})), add(drawing::curve({5 * mm, 7 * mm}))};
  ASSERT_TRUE(LogObjectCreate({doc(), {curves[0], curves[1]}}));
  const auto beginOf = [&](const WNodeHandle& curve) {
    const document::Node& node = *doc().version().find(curve.GetStaticID());
    return node.transformation.map(node.path->points.front());
  };
  const Point before[] = {beginOf(curves[0]), beginOf(curves[1])};
  select({curves[0], curves[1]});
  framework::NumberField across = field(texts::barCurve, 0, 0);
  EXPECT_FALSE(across.value());
  const double zero = zeroOf(doc().version()).x;
  across.change(30 * mm);
  EXPECT_EQ(across.value(), 30 * mm);
  for (int i = 0; i < 2; ++i) EXPECT_EQ(beginOf(curves[i]), Point(30 * mm + zero, before[i].y));
  ASSERT_TRUE(program.command(cmd::undo));
  for (int i = 0; i < 2; ++i) EXPECT_EQ(beginOf(curves[i]), before[i]);
}

TEST_F(EveryKind, WhatIsTypedForAWebPageStaysWithThatPage) {
  const WNodeHandle first = doc().handle(doc().version().data().activePage);
  select({});
  program.settle();
  WDrawDockPPage& page = *panel().page(propertiesOf::webPage);
  using enum dialogs::WebPage::Control;
  page.SetDlgItemText(title, "Gears: all of them");
  ASSERT_TRUE(program.command(cmd::insertPageAfter));
  ASSERT_NE(doc().version().data().activePage, first.GetStaticID());
  page.SendMessage(WM_COMMAND, {int(title), EN_KILLFOCUS});
  program.settle();
  const WebPage web = webPageOf(doc(), first);
  EXPECT_EQ(web.title, "Gears: all of them");
  EXPECT_EQ(web.fileName, "Gears- all of them.htm");
  // The panel shows the page on which the user is now.
  EXPECT_EQ(page.GetDlgItemText(title), "");
}

TEST_F(EveryKind, TheEntriesOfAWebPageAreTypedOneAfterTheOther) {
  select({});
  program.settle();
  WDrawDockPPage& page = *panel().page(propertiesOf::webPage);
  auto& table = *page.GetDlgItem<WCtrlContainerList>(dialogs::WebPage::entries);
  table.SetFocus();
  table.SetCurrentSelection(0, table.GetRowCount() - 1);
  for (const char* const cell : {"robots", "noindex"}) {
    test_input::type(table, cell);
    test_input::key(table, VK_TAB);
    program.settle();
  }
  const WebPage web = webPageOf(doc(), doc().handle(doc().version().data().activePage));
  EXPECT_THAT(web.entries, Contains(std::pair<std::string, std::string>("robots", "noindex")));
}

TEST(WebPages, AreFilesThatEverySystemCanKeep) {
  const std::pair<const char*, const char*> names[] = {{"Assembly", "Assembly.htm"},
                                                       {"Rev. 2", "Rev. 2.htm"},
                                                       {"a.HTML", "a.HTML"},
                                                       {"index.php", "index.php"},
                                                       {"../../etc", "etc.htm"},
                                                       {"C:\\x", "C--x.htm"},
                                                       {"nul", "_nul.htm"},
                                                       {"COM1.old", "_COM1.old.htm"},
                                                       {" .. ", ""},
                                                       {"", ""}};
  for (const auto& [typed, file] : names) EXPECT_EQ(webFileName(typed), file);
}

TEST_F(Properties, StayAtTheSectionWhereTheUserIs) {
  program.frame().MoveWindow({0, 0, 1280, 500});
  program.settle();
  ASSERT_TRUE(program.command(cmd::selectAllObjects));
  program.settle();
  const auto topOf = [](const CWnd& window) { return window.GetWindowRect().top; };
  const auto top = [&] { return topOf(*panel().page(propertiesOf::measures)); };
  const CWnd& apply = *panel().GetDlgItem(dialogs::ObjectProperties::apply);
  const int before = top(), button = topOf(apply);
  ASSERT_TRUE(panel().ShowSection(panel().sections().back()));
  const int moved = top();
  ASSERT_LT(moved, before);
  EXPECT_EQ(topOf(apply), button) << "that is always at hand";
  hand.key(VK_ESCAPE);
  ASSERT_TRUE(program.command(cmd::selectAllObjects));
  program.settle();
  // New sections find their height in their next turn.
  program.settle();
  EXPECT_EQ(top(), moved);
}

TEST_F(Properties, WaitUntilTheyAreAppliedWhereTheUserWantsThat) {
  hand.click(at(0, 5));
  const auto widthOf = [this] { return program.document().GetSelectionInfo().facts().box.width(); };
  const std::int64_t before = widthOf();
  const auto field = waitingField<framework::NumberField>(cmd::objectSize);
  letChangesWait();
  field.change(50'0000);
  EXPECT_EQ(field.value(), 50'0000);
  EXPECT_EQ(widthOf(), before);
  // Another step for the same object takes nothing of it away.
  ASSERT_TRUE(
      LogLook(program.document(), fills::alike(fills::Fill(colour::Colour::rgb(200, 0, 0)))));
  program.settle();
  EXPECT_EQ(field.value(), 50'0000);
  const std::size_t steps = hand.steps();
  apply();
  EXPECT_EQ(widthOf(), 50'0000);
  EXPECT_EQ(hand.steps(), steps + 1);

  // Several changes of a copy make one copy.
  ASSERT_TRUE(program.command(cmd::transformCopy));
  const std::size_t objects = hand.objects().size();
  field.change(70'0000);
  waitingField<framework::NumberField>(cmd::objectPosition, 0).change(90'0000);
  waitingField<framework::NumberField>(cmd::objectPosition, 1).change(80'0000);
  apply();
  EXPECT_EQ(hand.objects().size(), objects + 1);
  EXPECT_EQ(widthOf(), 70'0000);
}

TEST_F(Properties, WhatWaitsIsForWhatTheUserHadBeforeHim) {
  letChangesWait();
  program.command(cmd::textTool);
  hand.click(at(0, 40));
  test_input::type(program.view(), "nut bolt");
  OnscreenText& text = *OnscreenText::current();
  const auto mark = [&](text::Range letters) {
    text.change([&](TEXT& stream) { return stream.Select(letters), true; });
    program.settle();
  };
  mark({0, 3});
  const auto size = waitingField<framework::ChoiceField>(cmd::fontSize);
  const auto sizeAt = [&](int place) {
    return text.stream().story()->attributes({place, place + 1}).character.types[0].size;
  };
  const std::int32_t before = sizeAt(0);
  ASSERT_TRUE(size.type("50"));
  mark({4, 8});
  apply();
  EXPECT_EQ(sizeAt(5), before);
  ASSERT_TRUE(size.type("50"));
  apply();
  EXPECT_EQ(sizeAt(0), before);
  EXPECT_GT(sizeAt(5), before);

  program.command(cmd::pickTool);
  ASSERT_TRUE(LogPageCreate(program.document(), {.goesThere = false}));
  const std::function<void()> ways[] = {[&] { hand.click(at(0, 5)); },
                                        [&] { program.command(cmd::nextPage); }};
  for (const auto& go : ways) {
    program.document().TreeMgr()->ClearSel();
    program.settle();
    ASSERT_TRUE(size.type("60"));
    EXPECT_FALSE(panel().waiting().isEmpty());
    go();
    program.settle();
    EXPECT_TRUE(panel().waiting().isEmpty());
  }
}
