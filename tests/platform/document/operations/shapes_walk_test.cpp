// Operations on outlines in a random order: undone to the beginning and redone to the end, the
// document must be at every step what it was there before. Connectors, texts and clones follow the
// objects, and go on with what these become.
#include <gtest/gtest.h>

#include <random>

#include "document/Clones.h"
#include "document/Log.h"
#include "document/TextFrames.h"
#include "document/TextShapes.h"
#include "document/operations/Objects.h"
#include "document/operations/shapes/Alignment.h"
#include "document/operations/shapes/Curves.h"
#include "document/operations/shapes/Shaping.h"
#include "fills/Outline.h"
#include "geometry/Nodes.h"
#include "harness/Reopening.h"
#include "harness/Seeds.h"
#include "harness/Unlogged.h"
#include "platform/document/Drawing.h"
#include "platform/document/Dump.h"
#include "platform/document/LooseEnds.h"
#include "platform/geometry/shapes.h"

using drawing::dump;

namespace {

// Takes a document through a long row of random operations and checks that history leads back and
// forth through exactly the same states. In each round the test selects some objects and calls
// step, which creates an object, ties a follower to one or runs an operation on the selection.
// Dumps from before and after each successful step are kept and compared while everything is
// undone and then redone. All choices come from one seeded generator, so a seed gives the same
// walk again as long as numbers are drawn in the same order.
class Walk {
 public:
  explicit Walk(int seed) : random_(unsigned(seed)) {
    // Far above the 500 steps of a walk, since the test undoes down to the first one and none may
    // drop out of the history.
    document.GetTransactionMgr()->SetNumUndosAllowed(100'000);
  }

  ZAdadTransDoc document;

  // Gives 0 up to below - 1. The argument must be positive, as zero would divide by zero.
  int number(int below) { return int(random_() % unsigned(below)); }

  void select() {
    std::vector<document::NodeId> objects, chosen;
    const document::Version& version = document.version();
    version.forEachChild(*version.find(version.data().activeLayer),
                         [&](const document::Node& node) { objects.push_back(node.id); });
    // Picks one to four times from the direct children of the active layer. The same object can be
    // picked twice, and in an empty layer nothing is chosen, so operations also meet an empty
    // selection.
    for (int i = 1 + number(4); i > 0 && !objects.empty(); --i) {
      chosen.push_back(objects[std::size_t(number(int(objects.size())))]);
    }
    document.TreeMgr()->restore(document::Selection(chosen));
  }

  Result create() {
    std::vector<document::NodeId> made;
    const Result result = Unlogged::edit(document, [&](document::Draft& draft) {
      const auto spot = document::Spot::frontOf(draft.version().data().activeLayer);
      const Point at{number(20) * 1000, number(20) * 1000};
      document::Node node = drawing::curve(at, 5000);
      if (number(2)) {
        node.path = std::make_shared<geometry::Path>(shapes::rectangle(0, 0, 4000, 4000));
        node.pathType = document::PathType::rectangle;
      }
      node.outline = std::make_shared<fills::Outline>();
      if (number(4) == 0) node.transformation = then(Matrix::rotation(30), node.transformation);
      // One time in six a text is added instead, and the curve prepared above is dropped.
      made = {number(6) ? draft.add(std::move(node), spot)
                        : addText(draft, text::Story::of("ab"), {}, Matrix::translation(at.x, at.y),
                                  spot)};
      return Result();
    });
    document.TreeMgr()->restore(document::Selection(made));
    // The object was added without a step of its own, so it is logged here; a failed edit is not
    // logged.
    return result ? document::log(document, document::Operation::createObject) : result;
  }

  /// Something that is tied to a selected object.
  Result follow() {
    const WNodeHandle object = document.TreeMgr()->FirstSelected();
    if (!object) return Result::failure("nothing selected");
    // The point runs from -2 to 3, so negative values are tried as well.
    const int kind = number(3), point = number(6) - 2;
    const document::NodeId id = object.GetStaticID();
    document::NodeId made = document::noNode;
    const Result result = Unlogged::edit(document, [&](document::Draft& draft) {
      const document::Node& node = *draft.find(id);
      // In front, within the parent of the object: the follower becomes its sibling even when that
      // is not directly on the layer.
      const auto spot = document::Spot::frontOf(node.parent);
      if (kind == 0 && canBeCloned(draft.version(), node)) {
        made = addClone(draft, id, spot);
      } else if (kind == 1 && node.path) {
        made = addText(draft, text::Story::of("along"), {}, {}, spot);
        runAlong(draft, made, id, {});
      } else {
        // Also reached when the object cannot be cloned or has no path for a text to run along, so
        // a follower is made in any case.
        document::Node line = drawing::curve({});
        line.pathType = document::PathType::connector;
        made = draft.add(std::move(line), spot);
        draft.link(made, {{document::LinkRole::start, id, point}});
      }
      return Result();
    });
    return result ? LogObjectCreate({document, {document.handle(made)}}) : result;
  }

  /// Whether the last step has made others of all that it has taken away.
  bool hasLeftSomething = false;

  Result step() {
    using Shaping = IDrawShapingData;
    using Align = IDrawAlignDistributeData;
    const auto side = [&] { return Align::Side(number(5)); };
    // Above 60 nodes just the kinds 3 to 5 are drawn, which shape, combine or delete. This keeps
    // the document small, and with it the dumps that are made at every step.
    const int kind = document.version().nodeCount() > 60 ? 3 + number(3) : number(18);
    // Deleting leaves nothing in place of the objects, and editing nodes can end in an empty path,
    // which removes the object. Shaping is decided below, once its kind is known.
    hasLeftSomething = kind != 3 && kind != 5 && kind != 17;
    switch (kind) {
      case 0:
      case 1:
      case 2:
        return create();
      case 3: {
        Shaping data{.kind = Shaping::Kind(number(3)),
                     .keepsTarget = number(4) == 0,
                     .keepsSources = number(4) == 0};
        // A weld puts a whole in the place of its parts, while trimming or intersecting can take a
        // shape away without one.
        hasLeftSomething = data.kind == Shaping::Kind::weld;
        return LogWeld(document, data);
      }
      case 4:
        return LogCombine(document).result();
      case 5:
        return document::log(document, document::Operation::deleteObjects);
      case 6:
        return LogBreakApart(document).result();
      case 7:
        return LogConvertToCurves(document).result();
      case 8:
        return LogOutlineToObject(document);
      case 9:
        return LogFillet(document, 100 + number(2000));
      case 10:
        return LogScallop(document, 100 + number(2000));
      case 11: {
        // Drawn before the call because C++ does not fix the order in which arguments are
        // evaluated. With both draws in the call, a seed could give different walks with different
        // compilers.
        const int width = 100 + number(2000);
        return LogChamfer(document, width, 100 + number(2000));
      }
      case 12:
        return LogAlign(document, {.isHorizontal = number(2) == 0,
                                   .isVertical = number(2) == 0,
                                   .horizontal = side(),
                                   .vertical = side(),
                                   .gridStep = {700, 900},
                                   .target = Align::Target(number(5))});
      case 13:
        return LogDistribute(
            document, {.horizontal = side(), .vertical = side(), .overPage = number(2) == 0});
      case 14:
        return number(2) ? LogCurveClose(document) : LogCurveOpenClose(document);
      case 15:
      case 16:
        return follow();
      // Kind 17, the last that can be drawn: changes the nodes of the first selected object.
      default: {
        const WNodeHandle object = document.TreeMgr()->FirstSelected();
        if (!object) return Result::failure("nothing selected");
        const document::Node& node = *document.version().find(object.GetStaticID());
        if (!node.path) return Result::failure("no path");
        // A copy, since the path of a node is shared and constant; the changed one is handed over
        // as a whole.
        geometry::Path path = *node.path;
        setEnabled(path, std::size_t(number(int(path.points.size()))));
        // Deletes the chosen node two times out of three and otherwise breaks the path there.
        number(3) ? deleteNodes(path) : breakNodes(path);
        return LogCurveEdit(object, path);
      }
    }
  }

 private:
  std::mt19937 random_;
};

class ShapesWalk : public testing::TestWithParam<int> {};

TEST_P(ShapesWalk, EveryStepComesBackAsItWas) {
  Walk walk(GetParam());
  CTransactionMgr& history = *walk.document.GetTransactionMgr();
  std::vector<std::string> before, after;
  Reopening reopening;
  for (int i = 0; i < 500; ++i) {
    walk.select();
    // Kept beyond the step, because the check for loose ends compares the document with what it
    // was before.
    const document::Version version = walk.document.latest();
    const std::string now = dump(version);
    if (!walk.step()) {
      // A refused step must leave no trace. It is not recorded either, so that the entries of
      // before and after match the steps in the history one to one.
      ASSERT_TRUE(dump(walk.document.version()) == now) << "refused at " << i;
      continue;
    }
    expectNoLooseEnds(version, walk.document.version(), walk.hasLeftSomething);
    EXPECT_EQ(reopening.fault(walk.document.snapshot()), "") << history.GetUndoName();
    // The two checks above do not stop the test themselves. Stopping here names the first step
    // that went wrong, before later ones build on it.
    ASSERT_FALSE(testing::Test::HasFailure()) << "at " << i;
    before.push_back(now);
    after.push_back(dump(walk.document.version()));
  }
  // Guards against a walk in which most steps are refused, which would pass without having tested
  // much.
  ASSERT_GT(after.size(), 200u);
  // The index is unsigned, so it is compared before it is lowered; a test for i >= 0 would never
  // end.
  for (std::size_t i = after.size(); i-- > 0;) {
    ASSERT_TRUE(history.Undo());
    ASSERT_TRUE(dump(walk.document.version()) == before[i]) << "undone at " << i;
  }
  for (std::size_t i = 0; i < after.size(); ++i) {
    ASSERT_TRUE(history.Redo());
    // Redo has to arrive at the state from right after the step, which shows that undoing has not
    // altered what the history holds.
    ASSERT_TRUE(dump(walk.document.version()) == after[i]) << "redone at " << i;
  }
}

INSTANTIATE_TEST_SUITE_P(Seeds, ShapesWalk, seeds(6));

}  // namespace
