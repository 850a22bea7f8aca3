// What the user writes at the lines of dimensions and callouts.
#include <gmock/gmock.h>

#include "document/DocumentData.h"
#include "document/TextFrames.h"
#include "document/preferences/WPrefsDoc.h"
#include "harness/User.h"
#include "module/app/WVGApp.h"
#include "module/frame/CMainFrame.h"
#include "names/commands.h"
#include "names/dialogs/Callout.h"
#include "names/dialogs/Dimension.h"
#include "src/states/Hand.h"
#include "text/Layout.h"
#include "tools/base/Pointing.h"
#include "tools/dimension/Dimension.h"
#include "windows/controls/CButton.h"

using document::Node;
using document::NodeId;

namespace {

// Checks the words that dimensions and callouts show when a user writes over them, clears them or
// puts signs around them. The fixture draws a rectangle 60 mm wide; draw() runs a tool through its
// clicks and returns the id of what is then selected. write() replaces the text of such an object
// with the text tool and selects the object again, so that the settings and the bar act on it.
// Objects are passed on by id and looked up in the version of the moment.
constexpr int mm = unitsPerMillimetre;

class WrittenFigures : public testing::Test {
 protected:
  WrittenFigures() {
    hand.snapToMillimetres();
    EXPECT_TRUE(program.command(cmd::rectangleTool));
    hand.drag(at(-60, -20), at(0, 20));
  }
  const document::Version& version() { return program.document().version(); }

  NodeId draw(UINT tool, const std::vector<Point>& places) {
    EXPECT_TRUE(program.command(tool));
    for (const Point place : places) hand.click(place);
    return program.document().selection().first();
  }
  // The first two places are the upper corners of the rectangle, which makes the figure 60; the
  // third sets the line at height 40.
  NodeId measureWidth() {
    return draw(cmd::horizontalDimensionTool, {at(-60, 20), at(0, 20), at(-30, 40)});
  }
  std::string figure(NodeId dimension) {
    return tools::wordsOf(version(), *version().find(dimension));
  }
  const Node& textOf(NodeId dimension) {
    return *version().find(tools::textObjectOf(version(), dimension));
  }
  /// In place of what stands there, or nothing.
  void write(NodeId dimension, const char* words) {
    // The click has to land on the centre of the text, not on a grid point beside it.
    program.document().GetDocPrefs()->SetSnapToGrid(false);
    ASSERT_TRUE(program.command(cmd::textTool));
    hand.click(rounded(version().box(textOf(dimension)).centre()));
    hand.key('A', {.control = true});
    hand.key(VK_DELETE);
    test_input::type(program.view(), words);
    // Leaving the text tool ends the editing before the words are compared.
    ASSERT_TRUE(program.command(cmd::pickTool));
    ASSERT_EQ(figure(dimension), words);
    tools::selectOnly(program.document(), {dimension});
    program.settle();
  }

  RunningProgram program;
  Hand hand{program};
};

}  // namespace

TEST_F(WrittenFigures, OneThatWasDeletedComesBackInTheSettings) {
  program.app().GetAppPrefs().SetCalloutBalloon(true);
  const NodeId callout = draw(cmd::calloutTool, {at(0, 0), at(40, 40), at(40, 40)});
  User user(program.frame());
  for (const NodeId each : {measureWidth(), callout}) {
    write(each, "");
    // Registered before the command, because the dialog opens and closes while the command runs.
    user.inDialog([&](CDialog& dialog) {
      if (each == callout) {
        dialog.SetDlgItemText(dialogs::Callout::wordsBox, "Pump");
      } else {
        dialog.CheckDlgButton(dialogs::Dimension::follows, true);
      }
      test_input::keyInDialog(VK_RETURN);
    });
    ASSERT_TRUE(program.command(cmd::dimensionSettings));
    EXPECT_EQ(figure(each), each == callout ? "Pump" : "60");
  }
}

TEST_F(WrittenFigures, SignsOnTheBarStandAroundThem) {
  const NodeId dimension = measureWidth();
  const auto fields = program.frame().fieldsOf(cmd::dimensionAffixes);
  const auto prefix = std::get<framework::ChoiceField>(fields[0]);
  const auto suffix = std::get<framework::ChoiceField>(fields[1]);
  (void)prefix.type("R");
  ASSERT_EQ(figure(dimension), "R60");
  // Writing over the whole text takes the R along, so the field is empty. In the rows below new
  // signs replace those of the row before: R after ⌀120 H7 gives R120 H7.
  write(dimension, "120");
  EXPECT_EQ(prefix.shown().text, "");
  for (const auto& [before, behind, all] : {std::tuple("⌀", "", "⌀120"),
                                            {"⌀", " H7", "⌀120 H7"},
                                            {"R", " H7", "R120 H7"},
                                            {"", "", "120"}}) {
    (void)prefix.type(before);
    (void)suffix.type(behind);
    EXPECT_EQ(figure(dimension), all);
  }
}

TEST_F(WrittenFigures, TheyStayClearOfTheLineBelowThem) {
  const NodeId dimension = measureWidth();
  for (const char* const words : {"60", "60 typ."}) {
    write(dimension, words);
    const Node& text = textOf(dimension);
    const Rect letters = text.transformation.mapBox(text.details->layout->inkBox(0));
    EXPECT_GT(letters.bottom, 40.1 * mm) << words;
  }
}

TEST_F(WrittenFigures, ACalloutLeadsToTheFirstOfItsLinesOnEitherSide) {
  program.app().GetAppPrefs().SetCalloutBalloon(false);
  (void)draw(cmd::calloutTool, {at(0, 0), at(20, 40), at(30, 40)});
  test_input::type(program.view(), "Pump\rfor cooling water of the mill");
  ASSERT_TRUE(program.command(cmd::pickTool));
  const NodeId callout = program.document().selection().first();
  // The second line is longer than the first, so the ends of the first line tell it from the whole
  // block. Text to the right starts near 30; pulled over to -10, it ends there.
  const auto first = [&] {
    const Node& text = textOf(callout);
    const text::Line line = text.details->layout->lines(0).front();
    return std::pair(text.transformation.map(line.start).x / mm,
                     text.transformation.map(line.end).x / mm);
  };
  EXPECT_NEAR(first().first, 30, 2);
  ASSERT_TRUE(program.command(cmd::nodeTool));
  hand.drag(at(30, 40), at(-10, 40));
  EXPECT_NEAR(first().second, -10, 2);
}
