// The way from a dialog or a panel to the page of the manual that tells of it.
#include <gtest/gtest.h>

#include <set>

#include "base/Files.h"
#include "base/Folders.h"
#include "base/Text.h"
#include "framework/Commands.h"
#include "framework/Workspace.h"
#include "framework/native/TestBars.h"
#include "harness/User.h"
#include "module/app/HelpTopics.h"
#include "module/frame/CMainFrame.h"
#include "module/frame/DockerEvents.h"
#include "names/commands.h"
#include "names/dialogs/BlackAndWhite.h"
#include "names/dialogs/ExactTransformation.h"
#include "src/states/Hand.h"

TEST(Help, EveryTopicLeadsToAHeadingOfTheManual) {
  const auto table = readFile(folders::program() / "help.tsv", 1 << 20);
  ASSERT_TRUE(table);
  const std::vector<std::string> lines = split(*table, '\n');
  for (std::size_t i = 1; i < lines.size(); ++i) {
    const std::vector<std::string> fields = split(lines[i], '\t');
    if (fields.size() < 3) continue;
    // Other topics have numbers, or begin with "kind" and "state".
    if (std::isupper(fields[0].front()))
      EXPECT_TRUE(exists(folders::program() / "dialogs" / (fields[0] + ".ui"))) << fields[0];
    const auto page = readFile(folders::program() / "manual" / (fields[1] + ".md"), 1 << 20);
    ASSERT_TRUE(page) << fields[1];
    EXPECT_NE(("\n" + *page).find("# " + fields[2] + "\n"), std::string::npos) << lines[i];
  }
}

TEST(Help, TheFirstPageNamesAllOthers) {
  const auto manual = folders::program() / "manual";
  const auto first = readFile(manual / "index.md", 1 << 20);
  ASSERT_TRUE(first);
  for (const auto& page : std::filesystem::directory_iterator(manual)) {
    const std::string name = page.path().filename();
    if (name.ends_with(".md") && name != "index.md")
      EXPECT_NE(first->find("(" + name + ")"), std::string::npos) << name;
  }
}

TEST(Help, IsOfferedWhereTheManualTellsOfSomething) {
  RunningProgram program;
  ASSERT_TRUE(program.frame().showDocker(dockerIds::transformations, true));
  program.settle();
  EXPECT_EQ(helpTopicAtFocus(), 0);
  auto& panel = *program.frame().dockerWindow(dockerIds::transformations);
  panel.GetDlgItem(dialogs::ExactTransformation::across)->SetFocus();
  EXPECT_EQ(helpTopicAtFocus(), dialogs::exactTransformation);
  EXPECT_EQ(manualOn(helpTopicAtFocus())->heading, "Exact changes");
  EXPECT_TRUE(program.command(cmd::help));

  User user(program.frame());
  user.inDialog([](CDialog& dialog) {
    EXPECT_FALSE(dialog.GetDlgItem(IDHELP));
    dialog.SendMessage(WM_COMMAND, IDCANCEL);
  });
  ASSERT_TRUE(program.command(cmd::about));
  CDialog known(dialogs::blackAndWhite, &program.frame());
  ASSERT_TRUE(known.Create(dialogs::blackAndWhite, &program.frame()));
  EXPECT_TRUE(known.GetDlgItem(IDHELP));
}

TEST(Help, TellsOfEveryDialogAndEveryTool) {
  // Those that only tell something, or ask one question.
  const std::set<std::string> plain{"About", "Busy"};
  std::set<std::string> known;
  for (const std::string& line : split(*readFile(folders::program() / "help.tsv", 1 << 20), '\n'))
    known.insert(line.substr(0, line.find('\t')));
  for (const auto& file : std::filesystem::directory_iterator(folders::program() / "dialogs")) {
    const std::string name = file.path().stem();
    if (!plain.contains(name)) EXPECT_TRUE(known.contains(name)) << name;
  }
  const auto workspace =
      framework::Workspace::read(*readFile(folders::program() / "workspace.txt", 1 << 20));
  ASSERT_TRUE(workspace);
  for (const framework::Item& group : workspace->toolbox) {
    const auto expectTold = [](UINT command) {
      const framework::Command* const known = framework::Commands::all().find(command);
      if (known && known->kind == framework::Command::Kind::choice)
        EXPECT_TRUE(manualOn(int(command))) << known->caption;
    };
    if (group.items.empty()) expectTold(group.command);
    for (const framework::Item& tool : group.items) expectTold(tool.command);
  }
}

TEST(Help, FollowsTheWork) {
  RunningProgram program;
  Hand hand(program);
  const auto heading = [] { return manualOnWork().heading; };
  EXPECT_EQ(heading(), "Select and move");
  ASSERT_TRUE(program.command(cmd::rectangleTool));
  EXPECT_EQ(heading(), "Rectangles, ellipses and polygons");
  hand.drag(at(10, 10), at(50, 30));
  ASSERT_TRUE(program.command(cmd::pickTool));
  ASSERT_TRUE(program.command(cmd::convertToCurves));
  EXPECT_EQ(heading(), "Nodes");
  hand.click(at(30, 10));
  EXPECT_EQ(heading(), "Turn and skew");
  ASSERT_TRUE(program.command(cmd::selectAllNodes));
  EXPECT_EQ(heading(), "Chosen nodes");
  ASSERT_TRUE(program.command(cmd::pageSorter));
  EXPECT_EQ(heading(), "The page sorter");
}

TEST(Help, WhatsThisTellsOfACommandInsteadOfStartingIt) {
  RunningProgram program;
  program.frame().MoveWindow({0, 0, 1280, 800});
  test_input::BarUser user(program.frame(), [&program] { program.settle(); });
  const auto items = user.items();
  const auto button = std::ranges::find_if(items, [](const test_input::ShownItem& item) {
    return item.command == cmd::newDrawing && !item.bar.empty();
  });
  ASSERT_NE(button, items.end());
  const auto clickAndCount = [&] {
    user.use(*button, test_input::BarUser::Means::mouse);
    return program.app().GetOpenDocumentCount();
  };
  ASSERT_TRUE(program.command(cmd::whatsThis));
  EXPECT_EQ(clickAndCount(), 1);
  EXPECT_EQ(clickAndCount(), 2);
}
