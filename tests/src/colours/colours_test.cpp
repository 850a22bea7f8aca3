// The panel that mixes colours.
#include "framework/WMultiPageDialog.h"
#include "module/arrange/Panels.h"
#include "module/frame/DockerEvents.h"
#include "names/dialogs/Colour.h"
#include "names/dialogs/ColourMixer.h"
#include "src/docview/Editing.h"
#include "windows/controls/CButton.h"

using testing::Each;

TEST_F(Editing, AColourShowsWhileItIsMixedAndIsOneStep) {
  const document::Nodes objects{draw(square(0, 0)), draw(square(20, 0))};
  ASSERT_TRUE(program.command(cmd::colourPanel));
  select(objects);
  program.settle();
  auto& panel = dynamic_cast<WMultiPageDialog&>(*program.frame().dockerWindow(dockerIds::colour));
  CWnd* const field = panel.activePage()->GetDlgItem(dialogs::ColourMixer::field);
  const auto fills = [&] {
    std::vector<fills::FillPtr> all;
    for (const WNodeHandle& each : objects) all.push_back(node(each).fill);
    return all;
  };
  const std::size_t steps = history().GetNumUndos();
  const auto isFilled = testing::Truly(
      [](const fills::FillPtr& fill) { return fill && fill->kind() == fills::FillKind::uniform; });
  test_input::press(*field, {40, 20});
  test_input::move(*field, {90, 30});
  EXPECT_THAT(fills(), Each(isFilled));
  test_input::release(*field, {90, 30});
  program.settle();
  EXPECT_THAT(fills(), Each(isFilled));
  EXPECT_EQ(history().GetNumUndos(), steps + 1);

  panel.GetDlgItem<CButton>(dialogs::Colour::none)->Click();
  EXPECT_THAT(fills(), Each(testing::Not(isFilled)));

  // With nothing selected one can mix in peace.
  select({});
  program.settle();
  test_input::click(*field, {60, 40});
  EXPECT_EQ(history().GetNumUndos(), steps + 2);
}

TEST_F(Editing, PanelsStayQuietWhenTheirDrawingIsClosedUnderThem) {
  const GUID panels[] = {dockerIds::colour, dockerIds::undoHistory, arrange::alignPanel,
                         arrange::cornersPanel};
  draw(square(0, 0));
  for (const GUID& each : panels) {
    ASSERT_TRUE(program.frame().showDocker(each, true));
    program.settle();
  }
  auto& panel = dynamic_cast<WMultiPageDialog&>(*program.frame().dockerWindow(dockerIds::colour));
  CWnd& field = *panel.activePage()->GetDlgItem(dialogs::ColourMixer::field);
  program.frame().showDocker(dockerIds::colour, true);
  program.settle();
  test_input::press(field, {40, 20});
  test_input::move(field, {90, 30});
  drawing().OnCloseDocument();
  program.settle();
  test_input::release(field, {90, 30});
  for (const GUID& each : panels) {
    program.frame().showDocker(each, true);
    program.settle();
    program.frame().dockerWindow(each)->SendMessage(WM_COMMAND, IDOK);
  }
  ASSERT_TRUE(program.command(cmd::newDrawing));
  program.settle();
  EXPECT_TRUE(boxes().empty());
}
