// How text sits on a path, kept as a preset and given to other texts.
#include "application/PropertyRecords.h"
#include "document/TextFrames.h"
#include "document/operations/Properties.h"
#include "harness/User.h"
#include "module/frame/CMainFrame.h"
#include "module/frame/CPresetManager.h"
#include "module/selection/SelectionRecords.h"
#include "module/text/TextValues.h"
#include "names/dialogs/PresetName.h"
#include "src/text/Writing.h"

namespace writing {
namespace {

constexpr int presetType = 8;

struct PathPresets : Writing {
  /// Selected with its path.
  WNodeHandle textOn(UINT tool, Point from, Point to) {
    program.frame().SetActiveWindow();
    const WNodeHandle text = writeAt(rounded(RealPoint(from) + RealPoint{0, 80'000}), "Along");
    beginAnew();
    program.command(tool);
    hand.drag(from, to);
    // The drag leaves the new path selected, and the next line replaces that selection. The path's
    // id therefore has to be read here, before text and path are selected together for the
    // command.
    const document::NodeId path = document().selection().ids().front();
    select({text, document().handle(path)});
    EXPECT_TRUE(program.command(cmd::fitTextToPath));
    return text;
  }
  // Looks the text up in the drawing's current version and returns a copy. A fit kept from an
  // earlier call does not follow later changes or an undo, so call it again after each of them.
  FITTEXTDATA fitOf(WNodeHandle text) {
    return document::frameOf(*document().version().find(text.GetStaticID())).fit;
  }
};

TEST_F(PathPresets, GiveAllButThePlaceToAPathOfTheOtherKind) {
  const WNodeHandle first = textOn(cmd::ellipseTool, at(-50, 30), at(-5, 5));
  FITTEXTDATA fit = fitOf(first);
  fit.vertical = FITTEXTDATA::Vertical::above;
  fit.placement = int(FITTEXTDATA::ClosedPlacement::right);
  using Change = WPropFittedText;
  // Of the fit that is passed, the two fields named in changed are the ones meant. The placement
  // is a ClosedPlacement value, which goes with isPathClosed, as an ellipse is a closed path.
  ASSERT_TRUE(ApplyPropFittedText(
      document(),
      {.changed = Change::vertical | Change::placement, .fit = fit, .isPathClosed = true}));
  const fills::Fill red(colour::Colour::rgb(255, 0, 0));
  ASSERT_TRUE(LogLook({document(), {first}}, fills::alike(red)));
  program.settle();
  User user(program.frame());
  // The answers are laid down before the command that opens the dialog, since the command has to
  // find them waiting.
  user.inDialog([](CDialog& dialog) {
    dialog.GetDlgItem(dialogs::PresetName::name)->SetWindowText("Beside");
    test_input::keyInDialog(VK_RETURN);
  });
  ASSERT_TRUE(program.command(cmd::saveTextOnPathPreset));

  CPresetManager& manager = CPresetManager::ofProgram();
  ASSERT_EQ(manager.presets(presetType).size(), 1u);
  // The text comes back selected with its path, and ApplyPreset, which is given no text, works on
  // that selection.
  const WNodeHandle closed = textOn(cmd::ellipseTool, at(5, 30), at(50, 5));
  ASSERT_TRUE(manager.ApplyPreset(document(), presetType, "Beside"));
  EXPECT_EQ(fitOf(closed), fit);
  const auto fillOf = [&](WNodeHandle text) {
    return *document().version().find(text.GetStaticID())->fill;
  };
  EXPECT_EQ(fillOf(closed), fillOf(first));
  ASSERT_TRUE(program.command(undo));
  EXPECT_NE(fitOf(closed), fit);

  const WNodeHandle open = textOn(cmd::freehandTool, at(-50, -30), at(50, -10));
  // Read before the preset is applied. The preset's placement was chosen for a closed path, so the
  // open one has to keep its own while still taking the vertical setting.
  const int placement = fitOf(open).placement;
  ASSERT_TRUE(manager.ApplyPreset(document(), presetType, "Beside"));
  EXPECT_EQ(fitOf(open).vertical, fit.vertical);
  EXPECT_EQ(fitOf(open).placement, placement);

  // With both fills removed first, red on the two texts afterwards can come from nothing but the
  // preset.
  ASSERT_TRUE(LogLook({document(), {closed, open}}, Each<fills::Fill>::gone()));
  select({closed, open});
  ASSERT_TRUE(manager.ApplyPreset(document(), presetType, "Beside"));
  for (const WNodeHandle& text : {closed, open}) EXPECT_EQ(fillOf(text), red);
}

TEST_F(PathPresets, BeginWithTheFirstChoiceForATextBesideACurve) {
  const WNodeHandle text = writeAt(at(0, 40), "Along");
  beginAnew();
  program.command(cmd::ellipseTool);
  hand.drag(at(-50, 30), at(-5, 5));
  select({text, document().handle(document().selection().ids().front())});
  // The text is not on the path yet, just selected with it. Changing the side has to fit it first,
  // and the single undo below takes back both.
  text_values::otherSide().change(true);
  EXPECT_TRUE(isFittedText(text));
  EXPECT_TRUE(fitOf(text).isOnOtherSide);
  ASSERT_TRUE(program.command(undo));
  EXPECT_FALSE(isFittedText(text));
}

}  // namespace
}  // namespace writing
