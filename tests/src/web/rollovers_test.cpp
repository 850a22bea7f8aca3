#include "module/web/Rollovers.h"
#include "document/operations/Containers.h"
#include "module/web/Publication.h"
#include "src/docview/Editing.h"

using document::MouseState;
using document::Node;

class Rollovers : public Editing {
 protected:
  const Node& rollover() { return node(drawing().TreeMgr()->FirstSelected()); }
  std::size_t objectsIn(const Node& rollover, MouseState state) {
    const Node* const group = document::stateOf(version(), rollover, state);
    return group ? group->children.size() : 0;
  }
};

TEST_F(Rollovers, ObjectsThatAreDrawnGoIntoTheStateThatIsEdited) {
  draw(square(0, 0));
  ASSERT_TRUE(program.command(cmd::createRollover));
  const document::NodeId id = rollover().id;
  EXPECT_EQ(boxes().size(), 2u) << "the frame and what is normally seen";
  ASSERT_TRUE(program.command(cmd::editRollover));
  web::RegroupRolloverState(drawing(), MouseState::over);
  draw(square(20, 0));
  ASSERT_TRUE(program.command(cmd::clearRolloverState));
  draw(square(40, 0));
  draw(square(60, 0));
  ASSERT_TRUE(program.command(cmd::finishEditingRollover));

  const Node& finished = *version().find(id);
  EXPECT_EQ(document::shownStateOf(finished), MouseState::normal);
  EXPECT_EQ(objectsIn(finished, MouseState::normal), 1u);
  EXPECT_EQ(objectsIn(finished, MouseState::over), 2u);
  EXPECT_TRUE(version().box(finished).contains(square(60, 0))) << "the frame has grown";

  select({drawing().handle(id)});
  ASSERT_TRUE(program.command(cmd::breakRolloverApart));
  EXPECT_EQ(version().find(id), nullptr);
  EXPECT_EQ(boxes().size(), 4u);
}

TEST_F(Rollovers, OneThatIsEmptiedGoes) {
  draw(square(0, 0));
  ASSERT_TRUE(program.command(cmd::createRollover));
  const document::NodeId id = rollover().id;
  ASSERT_TRUE(program.command(cmd::editRollover));
  for (const MouseState state : document::mouseStates) {
    web::RegroupRolloverState(drawing(), state);
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    ASSERT_TRUE(program.command(cmd::deleteSelection));
  }
  ASSERT_TRUE(program.command(cmd::finishEditingRollover));
  EXPECT_EQ(version().find(id), nullptr);
}
