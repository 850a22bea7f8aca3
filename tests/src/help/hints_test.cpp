// What helps beside the work: hints, help on objects, pages of the web.
#include <fstream>

#include "base/Files.h"
#include "base/Folders.h"
#include "framework/Commands.h"
#include "harness/User.h"
#include "module/frame/CMainFrame.h"
#include "module/help/CObjectHelpDlg.h"
#include "module/help/HintsPanel.h"
#include "module/selection/ObjectTopics.h"
#include "names/commands.h"
#include "names/dialogs/Hints.h"
#include "src/states/Hand.h"
#include "windows/controls/CHypertext.h"

// The hint is read after each change of tool, and once more after the selected rectangle became
// curves, when it must speak of nodes and not repeat the words of the pick tool.
TEST(Hints, FollowTheToolAndTheSelection) {
  RunningProgram program;
  Hand hand(program);
  ASSERT_TRUE(program.command(cmd::hints));
  program.settle();
  auto* const panel = program.frame().dockerWindow(hintsPanel);
  ASSERT_TRUE(panel);
  // Settles first, so that the panel has caught up with the last command before its text is read.
  const auto shown = [&] {
    program.settle();
    return panel->GetDlgItem<CHypertext>(dialogs::Hints::hint)->GetText();
  };
  EXPECT_THAT(shown(), testing::StartsWith("Select and move"));
  ASSERT_TRUE(program.command(cmd::textTool));
  EXPECT_THAT(shown(), testing::StartsWith("Write text"));
  ASSERT_TRUE(program.command(cmd::rectangleTool));
  hand.drag(at(10, 10), at(50, 30));
  ASSERT_TRUE(program.command(cmd::pickTool));
  ASSERT_TRUE(program.command(cmd::convertToCurves));
  EXPECT_THAT(shown(), testing::StartsWith("Nodes"));
}

TEST(ObjectHelp, NamesWhatObjectsShare) {
  RunningProgram program;
  Hand hand(program);
  const auto topics = [&] {
    const WVGDoc& document = program.document();
    return topicsOf(document.version(), document.selection().ids());
  };
  // With nothing selected the first topic is 11001, the same as for a mixed selection further
  // down. The second changes from 11041 to 11042 once something is selected.
  EXPECT_EQ(topics(), (std::array{11001, 11041, 11051, 11022}));
  ASSERT_TRUE(program.command(cmd::rectangleTool));
  hand.drag(at(10, 10), at(50, 30));
  EXPECT_EQ(topics(), (std::array{11003, 11042, 11051, 11022}));
  ASSERT_TRUE(program.command(cmd::ellipseTool));
  hand.drag(at(60, 10), at(90, 30));
  // The ellipse just drawn is still the only selected object, so the rectangle keeps its outline.
  ASSERT_TRUE(program.command(cmd::noOutline));
  ASSERT_TRUE(program.command(cmd::pickTool));
  ASSERT_TRUE(program.command(cmd::selectAll));
  // A rectangle and an ellipse, one of them without an outline.
  EXPECT_EQ(topics(), (std::array{11001, 11042, 11051, 11022}));
  ASSERT_TRUE(program.command(cmd::groupObjects));
  EXPECT_EQ(topics().front(), 11002);
}

TEST(WebPages, AreOfferedWhenTheSettingsNameThem) {
  // Both programs run on this one folder: the first finds no links and leaves a file, the second
  // reads it when it starts.
  const auto home = TemporaryFile::createFolder();
  {
    RunningProgram program({}, home->path());
    EXPECT_FALSE(framework::Commands::all().find(cmd::productWebsite));
    // The stream is a temporary, so the file is written and closed at the end of this statement.
    // Each line is a caption, a tab and an address.
    std::ofstream(folders::userData() / "WebLinks.txt")
        << "Drawing rules\thttps://example.com/rules\nA program\tfile:///bin/true\nnonsense\n";
  }
  RunningProgram program({}, home->path());
  const framework::Command* const rules = framework::Commands::all().find(cmd::firstWebLink);
  ASSERT_TRUE(rules);
  EXPECT_EQ(rules->caption, "Drawing rules");
  // Neither the `file:` address nor the line without a tab may become a command, so there is no
  // second link.
  EXPECT_FALSE(framework::Commands::all().find(cmd::firstWebLink + 1));
}
