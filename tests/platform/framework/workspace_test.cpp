/*
 * Checks the text form of workspaces and the table of commands that they refer to. Text is read
 * into nested items and keys, written back and compared. Loading from a file adds two cases: a
 * damaged file gives way to the factory's workspace, and an older one is merged with what the
 * program now delivers. The last tests read command tables and look for keys that are used twice.
 */
#include "framework/Workspace.h"

#include <gtest/gtest.h>

#include <fstream>
#include <set>

#include "base/Files.h"
#include "base/Folders.h"
#include "framework/Commands.h"
#include "framework/WorkspaceFile.h"
#include "names/commands.h"

namespace {

using framework::Command;
using framework::Commands;
using framework::Item;
using framework::Workspace;

// Two spaces of indentation make one level, so New lies in File and the range 57616-57631 in
// Recent files. A line of dashes is a gap, and "none" stands for a command without a key.
constexpr auto small = R"(
# Words behind a number are for the reader.
MENUS
File
  32854  New
  ---
  Recent files
    57616-57631  The last drawings
TOOLBOX
32895  Node tools
  39901  Edit nodes
KEYS
Ctrl+Alt+K  33583  Combine
none  32854  New
)";

// Goes depth first and visits an item before those inside it. Items with command 0, such as
// headings, are passed over, but their contents are still visited.
void eachCommand(const std::vector<Item>& items, const std::function<void(const Item&)>& visit) {
  for (const Item& item : items) {
    if (item.command != 0) visit(item);
    eachCommand(item.items, visit);
  }
}

}  // namespace

TEST(Workspace, IsReadAndWritten) {
  const auto read = Workspace::read(small);
  ASSERT_TRUE(read) << read.reason();
  ASSERT_EQ(read->menus.size(), 1u);
  const Item& file = read->menus[0];
  ASSERT_EQ(file.items.size(), 3u);
  EXPECT_EQ(file.items[0].command, cmd::newDrawing);
  EXPECT_TRUE(file.items[1].isGap());
  EXPECT_EQ(file.items[2].name, "Recent files");
  EXPECT_EQ(file.items[2].items[0].last, cmd::lastRecentDrawing);
  EXPECT_EQ(read->toolbox[0].items[0].command, cmd::nodeTool);
  // "none" is kept as an empty string rather than left out, so a command whose key was removed
  // differs from one that isn't mentioned.
  EXPECT_EQ(read->keys,
            (std::map<UINT, std::string>{{cmd::newDrawing, ""}, {cmd::combine, "Ctrl+Alt+K"}}));

  const auto again = Workspace::read(read->write());
  ASSERT_TRUE(again) << again.reason();
  EXPECT_TRUE(*again == *read);
}

TEST(Workspace, NamesTheLineThatIsWrong) {
  // Among these are an item outside any section, one indented two levels at once, a single space
  // of indentation, an item below a gap, a broken UTF-8 sequence, an empty text and an unknown
  // key.
  for (const char* text : {"File\n  32854", "MENUS\nFile\n      32854", "MENUS\nFile\n 32854",
                           "MENUS\nFile\n  ---\n    32854", "MENUS\nF\xC3\x28le", "",
                           "MENUS\nFile\nKEYS\nCtrl+Foo 5", "TOOLBOX\n1"}) {
    EXPECT_FALSE(Workspace::read(text)) << text;
  }
}

TEST(Workspace, OfTheFactoryShowsCommandsByTheirNames) {
  const Workspace factory = framework::factoryWorkspace();
  EXPECT_TRUE(*Workspace::read(factory.write()) == factory);
  const auto text = readFile(folders::program() / "workspace.txt", 1 << 20);
  ASSERT_TRUE(text);
  for (const auto* items :
       {&factory.menus, &factory.toolbars, &factory.toolbox, &factory.propertyBars,
        &factory.contextMenus, &factory.statusBar, &factory.panels}) {
    eachCommand(*items, [&](const Item& item) {
      // A range such as the recent files has no single command whose caption could be compared.
      if (item.last > 0) return;
      const Command* command = Commands::all().find(item.command);
      ASSERT_TRUE(command) << item.command;
      // The line break at the end makes the whole caption match, not just its beginning.
      EXPECT_NE(text->find(std::to_string(item.command) + "  " + command->caption + "\n"),
                std::string::npos)
          << command->caption;
    });
  }
}

TEST(Workspace, DamagedOneIsKeptAsideAndTheFactorysComesBack) {
  const auto folder = TemporaryFile::createFolder();
  ASSERT_TRUE(folder);
  const auto path = folder->path() / "workspace.txt";
  std::ofstream(path) << small;
  EXPECT_EQ(framework::loadWorkspace(path).menus.size(), 1u);

  // The length 3 is needed because the replacement begins with a zero byte, where a plain C string
  // would end.
  const std::string damaged = std::string(small).replace(20, 30, "\0\xFF\0", 3);
  std::ofstream(path) << damaged << "\n      too deep";
  EXPECT_TRUE(framework::loadWorkspace(path) == framework::factoryWorkspace());
  EXPECT_FALSE(exists(path));
  EXPECT_TRUE(exists(folder->path() / "workspace.txt.damaged"));
}

TEST(Workspace, OfAnEarlierVersionGetsWhatIsNewInTheProgram) {
  const auto folder = TemporaryFile::createFolder();
  const auto path = folder->path() / "workspace.txt";
  const Workspace now = framework::factoryWorkspace();
  // Three states meet here: what was delivered earlier, what the user made of it, and what the
  // program delivers now. The second entry of the first menu and the last property bar are missing
  // from the earlier state, so they count as new and must appear. The about entry is only in the
  // earlier state and must go.
  Workspace earlier = now, expected = now;
  std::vector<Item>& file = earlier.menus[0].items;
  file.erase(file.begin() + 1);
  earlier.propertyBars.pop_back();
  earlier.menus[1].items.push_back({cmd::about, 0, "", {}, {}});  // no longer there

  Workspace own = earlier;
  // The user's own changes go into both, so they have to survive the merge: an entry removed,
  // another added, a property bar shortened and a key given to a different command.
  for (Workspace* const each : {&own, &expected}) {
    std::vector<Item>& items = each->menus[0].items;
    items.erase(std::ranges::find(items, now.menus[0].items.back()));
    items.push_back({cmd::combine, 0, "", {}, {}});
    each->propertyBars.front().items.pop_back();
    each->keys[cmd::about] = Commands::all().find(cmd::duplicate)->keys;
  }
  ASSERT_TRUE(framework::keepWorkspace(path, own));
  // The delivered state lies beside the user's file. Comparing with it tells an entry the user
  // removed from one that is new.
  std::ofstream(path.string() + ".delivered") << earlier.write();
  // A key that the user has given isn't taken by a new command.
  expected.keys[cmd::duplicate] = "";
  EXPECT_EQ(framework::loadWorkspace(path).write(), expected.write());
}

TEST(Commands, TableIsChecked) {
  const std::string head = "id\tname\tkind\tcaption\tkeys\ticon\ttip\n";
  const auto good = Commands::read(head + "5\tsave\tdo\tSave\tCtrl+Shift+S\tsave\tSaves it\n");
  ASSERT_TRUE(good) << good.reason();
  const auto keys = good->accelerators();
  ASSERT_EQ(keys.size(), 1u);
  EXPECT_EQ(keys[0], (Accelerator{'S', true, true, false, 5, false}));
  // In turn: an id that isn't a number, an unknown kind, an unknown key, too few columns, and one
  // id for two commands.
  for (const char* row :
       {"x\tsave\tdo\tSave\t\t\t", "5\tsave\tmake\tSave\t\t\t", "5\tsave\tdo\tSave\tCtrl+Foo\t\t",
        "5\tsave\tdo", "5\ta\tdo\tA\t\t\t\n5\tb\tdo\tB\t\t\t"}) {
    EXPECT_FALSE(Commands::read(head + row)) << row;
  }
}

TEST(Commands, NoKeyStartsTwo) {
  std::set<std::tuple<int, bool, bool, bool>> taken;
  for (const Accelerator& each : Commands::all().accelerators()) {
    EXPECT_TRUE(taken.emplace(each.key, each.control, each.shift, each.alt).second)
        << Commands::all().find(each.command)->caption;
  }
  // Guards against passing with an empty or nearly empty table.
  EXPECT_GT(taken.size(), 80u);
}
