// The panel of the properties: it shows what can be said of the selection, and changes it.
#include <gmock/gmock.h>

#include "framework/WSectionPanel.h"
#include "module/frame/CMainFrame.h"
#include "module/frame/DockerEvents.h"
#include "module/frame/PropertyPages.h"
#include "names/commands.h"
#include "src/states/Hand.h"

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

TEST_F(Properties, HaveASectionForEachThingThatCanBeSaidOfTheSelection) {
  EXPECT_THAT(panel().sections(), ElementsAre(propertiesOf::outline, propertiesOf::fill));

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

TEST_F(Properties, FitTheirColumnWithoutScrollingSideways) {
  program.frame().MoveWindow({0, 0, 1280, 800});
  program.settle();
  ASSERT_TRUE(program.command(cmd::selectAllObjects));
  program.settle();
  for (const bool isSelected : {true, false}) {
    EXPECT_LE(panel().GetWindowRect().width(), 272);
    EXPECT_LE(panel().GetWindowRect().width(), panel().GetParent()->GetClientRect().width());
    if (isSelected) hand.click(at(0, 5));
  }
}
