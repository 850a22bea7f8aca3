// Presets: kept under a name, given again, and never beside their folder.
#include <gmock/gmock.h>

#include "base/Files.h"
#include "document/DocumentData.h"
#include "document/operations/Properties.h"
#include "harness/User.h"
#include "module/frame/CMainFrame.h"
#include "module/frame/CPresetManager.h"
#include "names/commands.h"
#include "names/dialogs/PresetName.h"
#include "src/states/Hand.h"

namespace {

constexpr int looks = 12;

struct Presets : testing::Test {
  RunningProgram program;
  Hand hand{program};
  CPresetManager& manager = CPresetManager::ofProgram();

  const document::Node& draw(double x) {
    program.command(cmd::rectangleTool);
    hand.drag(at(x, 0), at(x + 20, 20));
    program.command(cmd::pickTool);
    return selected();
  }
  const document::Node& selected() {
    return *program.document().version().find(program.document().selection().first());
  }
};

}  // namespace

TEST_F(Presets, GiveAnotherObjectTheSavedFillAndOutline) {
  draw(0);
  const colour::Colour red = colour::Colour::rgb(200, 0, 0);
  ASSERT_TRUE(LogLook(program.document(), fills::alike(fills::Fill(red))));
  ASSERT_TRUE(LogLook(program.document(), fills::alike(fills::Outline(9000, red))));
  User user(program.frame());
  user.inDialog([](CDialog& dialog) {
    dialog.SetDlgItemText(dialogs::PresetName::name, "Warning");
    dialog.SendMessage(WM_COMMAND, IDOK);
  });
  ASSERT_TRUE(program.command(cmd::saveFillAndOutlinePreset));
  program.settle();
  ASSERT_EQ(manager.presets(looks).size(), 1u);

  draw(40);
  const std::size_t steps = program.document().GetTransactionMgr()->GetNumUndos();
  ASSERT_TRUE(manager.ApplyPreset(program.document(), looks, "Warning"));
  EXPECT_EQ(*selected().fill, fills::Fill(red));
  EXPECT_EQ(selected().outline->width, 9000);
  EXPECT_EQ(program.document().GetTransactionMgr()->GetNumUndos(), steps + 1);
  ASSERT_TRUE(manager.DeletePreset(looks, "Warning"));
  EXPECT_TRUE(manager.presets(looks).empty());
  EXPECT_FALSE(manager.DeletePreset(looks, "Warning"));
}

TEST_F(Presets, AreRefusedWhenTheirNameOrTheirFileIsBad) {
  for (const char* name : {"", "../settings", "a/b", "a\\b", "..", ".hidden"})
    EXPECT_FALSE(manager.SavePreset(looks, name, {})) << name;
  // The picture is said to be longer than the file.
  PresetFile cut{.className = "CFillOutlinePresetInfo", .type = looks, .picture = "picture"};
  std::string bytes = toBytes(cut);
  ASSERT_TRUE(presetFrom(bytes));
  bytes.resize(bytes.size() - 3);
  EXPECT_FALSE(presetFrom(bytes));
  ASSERT_TRUE(manager.SavePreset(looks, "Empty", {.className = "CFillOutlinePresetInfo"}));
  draw(0);
  const fills::FillPtr before = selected().fill;
  EXPECT_FALSE(manager.ApplyPreset(program.document(), looks, "Empty"));
  EXPECT_EQ(selected().fill, before);
}
