// The way from a dialog or a panel to the page of the manual that tells of it.
#include <gtest/gtest.h>

#include "base/Files.h"
#include "base/Folders.h"
#include "base/Text.h"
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
    if (name != "index.md") EXPECT_NE(first->find("(" + name + ")"), std::string::npos) << name;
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
  ASSERT_TRUE(program.command(cmd::insertPageAfter));
  ASSERT_TRUE(program.command(cmd::goToPage));
  CDialog known(dialogs::blackAndWhite, &program.frame());
  ASSERT_TRUE(known.Create(dialogs::blackAndWhite, &program.frame()));
  EXPECT_TRUE(known.GetDlgItem(IDHELP));
}
