// Presets: kept under a name, given again, and never beside their folder.
#include <gmock/gmock.h>

#include "base/Files.h"
#include "document/DocumentData.h"
#include "document/Reach.h"
#include "document/TUSR.h"
#include "document/operations/Objects.h"
#include "document/operations/Properties.h"
#include "document/operations/text/TextLog.h"
#include "harness/User.h"
#include "module/docview/SelectionTests.h"
#include "module/frame/CMainFrame.h"
#include "module/frame/CPresetManager.h"
#include "names/commands.h"
#include "names/dialogs/PresetName.h"
#include "names/dialogs/Presets.h"
#include "src/states/Hand.h"
#include "windows/controls/CButton.h"
#include "windows/controls/CComboBox.h"
#include "windows/controls/CListCtrl.h"

namespace {

// The preset type that these tests hand to the manager. The first test also looks for it among
// PresetKind::type, to find the matching row of the panel's combo box.
constexpr int looks = 12;

// The order of the members matters: hand is built on program, and the manager is fetched once the
// program runs.
struct Presets : testing::Test {
  RunningProgram program;
  Hand hand{program};
  CPresetManager& manager = CPresetManager::ofProgram();

  // Drags out a rectangle of 20 by 20 whose near corner is at (x, 0), then returns what is
  // selected, so it relies on a new rectangle being the selection. Callers that go on changing the
  // drawing keep its id, or ask selected() again, instead of holding the reference.
  const document::Node& draw(double x) {
    program.command(cmd::rectangleTool);
    hand.drag(at(x, 0), at(x + 20, 20));
    program.command(cmd::pickTool);
    return selected();
  }
  // Looks the id up in the version of this moment, so a check made after a command sees its
  // result. The id must exist, since what find() returns is dereferenced at once.
  const document::Node& nodeOf(document::NodeId id) {
    return *program.document().version().find(id);
  }
  const document::Node& selected() { return nodeOf(program.document().selection().first()); }
};

}  // namespace

TEST_F(Presets, GiveAnotherObjectTheSavedFillAndOutline) {
  draw(0);
  const colour::Colour red = colour::Colour::rgb(200, 0, 0);
  ASSERT_TRUE(LogLook(program.document(), fills::alike(fills::Fill(red))));
  ASSERT_TRUE(LogLook(program.document(), fills::alike(fills::Outline(9000, red))));
  User user(program.frame());
  // The answer has to be ready before the command is given, because saving asks for the name in a
  // dialog.
  user.inDialog([](CDialog& dialog) {
    dialog.SetDlgItemText(dialogs::PresetName::name, "Warning");
    dialog.SendMessage(WM_COMMAND, IDOK);
  });
  ASSERT_TRUE(program.command(cmd::saveFillAndOutlinePreset));
  program.settle();
  ASSERT_EQ(manager.presets(looks).size(), 1u);

  draw(40);
  // Counted after the drawing is done, so that the difference is ApplyPreset's own. Fill and
  // outline both change, yet one undo step must cover them.
  const std::size_t steps = program.document().GetTransactionMgr()->GetNumUndos();
  ASSERT_TRUE(manager.ApplyPreset(program.document(), looks, "Warning"));
  EXPECT_EQ(*selected().fill, fills::Fill(red));
  EXPECT_EQ(selected().outline->width, 9000);
  EXPECT_EQ(program.document().GetTransactionMgr()->GetNumUndos(), steps + 1);

  // Dragged out of its panel it goes to the object below the pointer, whatever is selected.
  const document::NodeId third = draw(80).id;
  const document::NodeId fourth = draw(120).id;
  // The words fill the very rectangle on which the preset is dropped. The fill is expected on that
  // rectangle all the same.
  const WNodeHandle words = createFramedText(program.document(), {0, 10, 10, 0});
  ASSERT_TRUE(setWords(words, "M8") && LogObjectCreate({program.document(), {words}}));
  ASSERT_TRUE(LogTextPlaceInsidePath(words, program.document().handle(third)));
  ASSERT_TRUE(program.command(cmd::presets));
  program.settle();
  CWnd& panel = *program.frame().dockerWindow(*program.frame().dockerOfCommand(cmd::presets));
  auto& kinds = *panel.GetDlgItem<CComboBox>(dialogs::Presets::kind);
  // The box wants a row and not a type, so the place in manager.kinds() is taken. That holds as
  // long as the box lists the kinds in the same order.
  kinds.SetCurSel(
      int(std::ranges::find(manager.kinds(), looks, &PresetKind::type) - manager.kinds().begin()));
  panel.SendMessage(WM_COMMAND, {dialogs::Presets::kind, CBN_SELCHANGE});
  auto& icons = *panel.GetDlgItem<CListCtrl>(dialogs::Presets::list);
  ASSERT_EQ(icons.GetItemCount(), 1);
  const PixelRect item = icons.GetItemRect(0);
  const PixelPoint grip{(item.left + item.right) / 2, (item.top + item.bottom) / 2};
  const Point middle = rounded(program.document().version().box(nodeOf(third)).centre());
  // The pointer is moved and released through the panel, so the target goes from the drawing to
  // the view's pixels, to the screen, and back into the panel's own pixels.
  const PixelPoint there =
      panel.ScreenToClient(program.view().ClientToScreen(hand.pixelOf(middle)));
  // The selected one is left alone also when presets are given at once.
  panel.GetDlgItem<CButton>(dialogs::Presets::atOnce)->SetCheck(true);
  // The pass with Escape must come first: it expects the third rectangle still without a fill, and
  // the second pass gives it one for good.
  for (const bool isTakenBack : {true, false}) {
    test_input::press(icons, grip);
    // The pointer goes 5, 15 and 25 pixels from the grip before it leaves for the drawing, as a
    // hand would drag.
    for (const int way : {5, 15, 25}) test_input::move(icons, {grip.x, grip.y + way});
    test_input::move(panel, there);
    if (isTakenBack) test_input::key(program.frame(), VK_ESCAPE);
    test_input::release(panel, there);
    program.settle();
    EXPECT_EQ(nodeOf(third).fill == nullptr, isTakenBack);
  }
  EXPECT_EQ(*nodeOf(third).fill, fills::Fill(red));
  EXPECT_FALSE(nodeOf(fourth).fill);
  // The same preset once more, for another object.
  selection::choose(program.document(), {program.document().handle(fourth)});
  // Giving at once is still switched on, so a click on the icon is enough.
  test_input::click(icons, grip);
  program.settle();
  EXPECT_EQ(*nodeOf(fourth).fill, fills::Fill(red));
  ASSERT_TRUE(manager.DeletePreset(looks, "Warning"));
  EXPECT_TRUE(manager.presets(looks).empty());
  EXPECT_FALSE(manager.DeletePreset(looks, "Warning"));
}

TEST_F(Presets, LeaveDimensionsAmongOtherObjectsTheirArrowheads) {
  draw(0);
  ASSERT_TRUE(LogLook(program.document(), fills::alike(fills::Outline(9000))));
  // The preset's contents come straight from the selected rectangle, without the dialog.
  ASSERT_TRUE(manager.SavePreset(looks, "Frame", manager.find(looks)->present(program.document())));
  program.command(cmd::horizontalDimensionTool);
  // The first two clicks are the measured places, 20 apart; the third says where the dimension
  // stands.
  for (const Point place : {at(0, 0), at(20, 0), at(10, -10)}) hand.click(place);
  program.command(cmd::pickTool);
  ASSERT_TRUE(program.command(cmd::selectAll));
  ASSERT_TRUE(manager.ApplyPreset(program.document(), looks, "Frame"));
  const document::Version& version = program.document().version();
  const auto hasArrowheads = [](const document::Node* line) {
    return line->outline && line->outline->width == 9000 && line->outline->endArrow;
  };
  // The rectangle gets the width of 9000 too, but has no arrowhead, so one line may match. A count
  // of 0 would mean that the dimension had lost its arrowhead or never got the width.
  EXPECT_EQ(
      std::ranges::count_if(everythingIn(version, {version.data().activePage}), hasArrowheads), 1);
}

TEST_F(Presets, MayHoldPhotographs) {
  // 40 << 20 makes 41,943,040 characters, which must come back unchanged from the file.
  const PresetFile large{.className = "CFillOutlinePresetInfo",
                         .content = std::string(40 << 20, 'p')};
  ASSERT_TRUE(manager.SavePreset(looks, "Photograph", large));
  const auto read = readPreset(manager.presets(looks).front().file);
  EXPECT_TRUE(read && read->content == large.content);
}

TEST_F(Presets, AreRefusedWhenTheirNameOrTheirFileIsBad) {
  // An empty name, a way out of the folder, either kind of slash and a leading dot are each
  // refused.
  for (const char* name : {"", "../settings", "a/b", "a\\b", "..", ".hidden"})
    EXPECT_FALSE(manager.SavePreset(looks, name, {})) << name;
  // The picture is said to be longer than the file.
  PresetFile cut{.className = "CFillOutlinePresetInfo", .type = looks, .picture = "picture"};
  std::string bytes = toBytes(cut);
  // The whole bytes are read first, so that the refusal below can come from nothing but the three
  // that are cut off.
  ASSERT_TRUE(presetFrom(bytes));
  bytes.resize(bytes.size() - 3);
  EXPECT_FALSE(presetFrom(bytes));
  // Saving doesn't look into the contents: a preset without any is kept, and is refused when it is
  // applied, leaving the object's fill as it was.
  ASSERT_TRUE(manager.SavePreset(looks, "Empty", {.className = "CFillOutlinePresetInfo"}));
  draw(0);
  const fills::FillPtr before = selected().fill;
  EXPECT_FALSE(manager.ApplyPreset(program.document(), looks, "Empty"));
  EXPECT_EQ(selected().fill, before);
}
