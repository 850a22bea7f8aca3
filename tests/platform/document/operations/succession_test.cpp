// What is tied to an object goes on with what becomes of that.
#include <gtest/gtest.h>

#include "document/Clones.h"
#include "document/Step.h"
#include "document/Succession.h"
#include "document/TextFrames.h"
#include "document/TextShapes.h"
#include "document/operations/Arranging.h"
#include "document/operations/Objects.h"
#include "document/operations/shapes/Division.h"
#include "document/operations/shapes/PagePaths.h"
#include "document/operations/shapes/Shaping.h"
#include "document/snapping/ObjectPoints.h"
#include "harness/Unlogged.h"
#include "platform/document/Drawing.h"
#include "platform/geometry/shapes.h"

using document::Draft;
using document::LinkRole;
using document::Node;
using document::NodeId;
using document::noNode;
using document::Spot;

namespace {

// Gives each test a new drawing. Tests keep ids and handles rather than nodes and look a node up
// again after a change, since node() reads the version current at the call.
class SuccessionTest : public testing::Test {
 protected:
  ZAdadTransDoc document;

  const Node& node(NodeId id) const { return *document.version().find(id); }

  WNodeHandle add(geometry::Path path) {
    Node node;
    node.pathType = document::PathType::curve;
    node.path = std::make_shared<const geometry::Path>(std::move(path));
    return document.handle(drawing::add(document, {std::move(node)}).front());
  }
  // For changes that return nothing: the comma runs the change, then hands on an empty Result,
  // which counts as success. When ASSERT_TRUE fails here it leaves only this function; the calling
  // test goes on.
  template <class Edit>
  void edit(Edit change) {
    ASSERT_TRUE(Unlogged::edit(document, [&](Draft& draft) { return change(draft), Result(); }));
  }
};

}  // namespace

// Ties a connector, a text and a clone to one object, which each case uses up in another way. One
// Undo per case has to bring back the object with its ties, as the next case starts from the same
// handles and ids.
TEST_F(SuccessionTest, TiesGoOnWithWhatLiesInTheirPlace) {
  // Two squares, and a connector at the far corner of the second one.
  geometry::Path squares = shapes::rectangle(0, 0, 10'000, 10'000);
  // Both squares are one path, so taking it apart leaves several pieces, and not all of them have
  // the corner.
  squares.append(shapes::rectangle(50'000, 0, 60'000, 10'000));
  const WNodeHandle object = add(squares),
                    other = add(shapes::rectangle(0, 20'000, 90'000, 30'000));
  const Point corner{60'000, 10'000};
  const int point = int(std::ranges::find(squares.points, corner) - squares.points.begin());
  NodeId line = noNode, text = noNode, clone = noNode;
  edit([&](Draft& draft) {
    const Spot front = Spot::frontOf(draft.version().data().activeLayer);
    Node connector = drawing::curve({});
    connector.pathType = document::PathType::connector;
    line = draft.add(std::move(connector), front);
    draft.link(line, {{LinkRole::start, object.GetStaticID(), point}});
    text = addText(draft, text::Story::of("along"), {}, {}, front);
    runAlong(draft, text, object.GetStaticID(), {});
    clone = addClone(draft, object.GetStaticID(), front);
    draft.shift(clone, 0, 500'000);
  });
  ASSERT_TRUE(LogObjectCreate({document, {object, other}}));

  const document::Subject alone(document, {object});
  struct Case {
    const char* name;
    std::function<Result()> change;
    bool hasClone;
    bool hasText = true;
  };
  // A clone needs one object that stands for the whole, so it goes free when the object falls into
  // pieces, while the text still finds a shape. In combining, the order counts: with the object
  // first both stay tied, with it second both let go. The connector has to find an heir in every
  // case.
  const Case cases[] = {
      {"combine",
       [&] {
         return LogCombine({document, {object, other}}).result();
       },
       true},
      {"combine with another",
       [&] {
         return LogCombine({document, {other, object}}).result();
       },
       false, false},
      {"weld",
       [&] {
         IDrawShapingData data;
         return LogWeld({document, {object, other}}, data);
       },
       true},
      {"break apart", [&] { return LogBreakApart(alone).result(); }, false},
      {"divide",
       [&] {
         return LogDivideIntoSegments(alone, {.count = 2, .gap = 1000, .combines = false}).result();
       },
       false},
      {"replace", [&] { return LogObjectsReplace(alone, other).result(); }, true},
      {"replace by itself", [&] { return LogObjectReplaceBy(alone, other); }, true},
  };
  for (const Case& each : cases) {
    SCOPED_TRACE(each.name);
    const Rect before = document.version().box(node(clone));
    const Result changed = each.change();
    ASSERT_TRUE(changed) << changed.reason();
    // The object must be gone even where its outline lives on; otherwise the ties could simply
    // have stayed on it.
    EXPECT_FALSE(object.NodeInUse());
    const document::Link tie = node(line).details->links.to.front();
    const Node* const heir = document.version().find(tie.node);
    ASSERT_TRUE(heir);
    // The heir's points are in its own coordinates and have to be mapped before they compare with
    // the corner on the page. With a point below 0 there is nothing to compare.
    if (heir->path && tie.point >= 0) {
      EXPECT_EQ(heir->transformation.map(heir->path->points[std::size_t(tie.point)]), corner);
    }
    // The shape is looked up in the version, so an id left over from an object that is gone counts
    // as no shape.
    EXPECT_EQ(document.version().find(shapeOf(node(text))) != nullptr, each.hasText);
    const Node* const master = document.version().find(masterOf(node(clone)));
    EXPECT_EQ(master != nullptr, each.hasClone);
    if (master) {
      // The object started at 0 in x and y, so the left and bottom of before are just the clone's
      // shift, 0 and 500,000. Without that shift the clone must lie exactly where its new original
      // does.
      const Rect now = document.version().box(node(clone)), its = document.version().box(*master);
      EXPECT_EQ(now.width(), its.width());
      EXPECT_EQ(now.left - before.left, its.left);
      EXPECT_EQ(now.bottom - before.bottom, its.bottom);
    }
    ASSERT_TRUE(document.GetTransactionMgr()->Undo());
  }
}

// The connector is tied to the clone, but it is the original that gets a new path. The link's
// point number 2 may then mean another place, so the test compares where the end lies and not the
// number.
TEST_F(SuccessionTest, TiesToACloneStayOnTheirCornerWhenTheOriginalGetsMore) {
  const WNodeHandle object = add(shapes::rectangle(0, 0, 10'000, 10'000));
  NodeId line = noNode;
  edit([&](Draft& draft) {
    const Spot front = Spot::frontOf(draft.version().data().activeLayer);
    const NodeId clone = addClone(draft, object.GetStaticID(), front);
    draft.shift(clone, 0, 500'000);
    Node connector = drawing::curve({});
    connector.pathType = document::PathType::connector;
    line = draft.add(std::move(connector), front);
    draft.link(line, {{LinkRole::start, clone, 2}});
  });
  const auto end = [&] {
    const document::Link tie = node(line).details->links.to.front();
    return rounded(*objectPoint(document.version(), node(tie.node), tie.point));
  };
  const Point before = end();
  edit([&](Draft& draft) { setPath(draft, object.GetStaticID(), shapes::cutSquare(10'000)); });
  EXPECT_EQ(end(), before);
}

TEST_F(SuccessionTest, TextsAlongAnOutlineStayWhereTheyAre) {
  const WNodeHandle left = add(shapes::circle({0, 0}, 500'000)),
                    right = add(shapes::circle({700'000, 0}, 500'000)),
                    corner = add(shapes::rectangle(-600'000, -600'000, 0, 0));
  std::vector<NodeId> texts;
  edit([&](Draft& draft) {
    for (const WNodeHandle& shape : {left, right}) {
      texts.push_back(addText(draft, text::Story::of("Valve"), {}, {},
                              Spot::frontOf(draft.version().data().activeLayer)));
      runAlong(draft, texts.back(), shape.GetStaticID(), {});
    }
  });
  ASSERT_TRUE(LogObjectCreate({document, {left, right, corner}}));
  IDrawShapingData weld, trim{.kind = IDrawShapingData::Kind::trim};
  // The place behind the shape is asked for while the shape is still there, and the picture is
  // added first because giveWay needs the id of the heir.
  const auto becomePicture = [](Draft& draft, NodeId shape) {
    Node picture = drawing::curve({-500'000, -500'000}, 1'000'000);
    picture.pathType = document::PathType::bitmap;
    const Spot behind = Spot::directlyBehind(*draft.find(shape));
    giveWay(draft, shape, draft.add(std::move(picture), behind), document::Succession::replaced);
  };
  // The picture has to stay last: the check of shapeOf expects a shape after each change but the
  // final one, since a picture leaves the text no outline to run along.
  const std::function<Result()> changes[] = {
      [&] {
        return LogWeld({document, {left, right}}, weld);
      },
      [&] {
        return LogWeld({document, {right, left}}, weld);
      },
      [&] {
        return LogCombine({document, {left, right}}).result();
      },
      [&] {
        return LogWeld({document, {left, corner}}, trim);
      },
      [&] {
        return changeEach({document, {left}}, document::Operation::replaceObject, becomePicture);
      },
  };
  const Rect first = document.version().box(node(texts[0])),
             second = document.version().box(node(texts[1]));
  for (const auto& change : changes) {
    SCOPED_TRACE(&change - changes);
    ASSERT_TRUE(change());
    const Rect now = document.version().box(node(texts[0])),
               other = document.version().box(node(texts[1]));
    // Containing each other when grown by 500 means that no side has moved by more than 500. One
    // direction alone would let a box pass that has shrunk.
    EXPECT_TRUE(first.grown(500).contains(now) && now.grown(500).contains(first));
    EXPECT_TRUE(second.grown(500).contains(other) && other.grown(500).contains(second));
    EXPECT_EQ(shapeOf(node(texts[0])) != noNode, &change != std::end(changes) - 1);
    ASSERT_TRUE(document.GetTransactionMgr()->Undo());
  }
}

// The shapes overlap between 400,000 and 500,000 and weld into one that is 900,000 wide. If both
// texts took that whole as their frame, they would lie over each other, so each has to keep the
// box of its former shape.
TEST_F(SuccessionTest, TextsInSeveralShapesAreNotWrittenOverEachOtherInTheWhole) {
  const WNodeHandle left = add(shapes::rectangle(0, 0, 500'000, 500'000)),
                    right = add(shapes::rectangle(400'000, 0, 900'000, 500'000));
  std::vector<NodeId> texts;
  edit([&](Draft& draft) {
    for (const WNodeHandle& shape : {left, right}) {
      texts.push_back(addText(draft, text::Story::of("Valve"), {.kind = text::Frame::Kind::box}, {},
                              Spot::frontOf(draft.version().data().activeLayer)));
      fillShape(draft, texts.back(), shape.GetStaticID());
    }
  });
  IDrawShapingData weld;
  ASSERT_TRUE(LogWeld({document, {left, right}}, weld));
  EXPECT_EQ(document.version().box(node(texts[0])), Rect::between({0, 0}, {500'000, 500'000}));
  EXPECT_EQ(document.version().box(node(texts[1])),
            Rect::between({400'000, 0}, {900'000, 500'000}));
}

// Cut into four segments, the rectangle leaves nothing that encloses an area for the text to fill.
// The text is let go, but with the box it had.
TEST_F(SuccessionTest, WordsStayWhereTheyAreWhenTheirShapeComesApartIntoStrokes) {
  const WNodeHandle shape = add(shapes::rectangle(0, 0, 500'000, 500'000));
  NodeId text = noNode;
  edit([&](Draft& draft) {
    text = addText(draft, text::Story::of("Valve"), {.kind = text::Frame::Kind::box}, {},
                   Spot::frontOf(draft.version().data().activeLayer));
    fillShape(draft, text, shape.GetStaticID());
  });
  const Rect before = document.version().box(node(text));
  ASSERT_TRUE(LogDivideIntoSegments({document, {shape}}, {.count = 4}));
  EXPECT_EQ(document.version().box(node(text)), before);
  EXPECT_EQ(shapeOf(node(text)), noNode);
}

TEST_F(SuccessionTest, WhatIsTiedToAGroupHoldsOnToItsMembers) {
  const WNodeHandle left = add(shapes::rectangle(0, 0, 10'000, 10'000)),
                    right = add(shapes::rectangle(50'000, 0, 60'000, 10'000));
  const auto group = LogGroup({document, {left, right}});
  ASSERT_TRUE(group);
  NodeId line = noNode;
  edit([&](Draft& draft) {
    // The link names no point and so holds on to the group as a whole. The connector is placed at
    // x = 55,000, within the right square (50,000 to 60,000) and 45,000 beyond the left one, so
    // the right one is to take over the tie.
    Node connector = drawing::curve({55'000, 10'000});
    connector.pathType = document::PathType::connector;
    line = draft.add(std::move(connector), Spot::frontOf(draft.version().data().activeLayer));
    draft.link(line, {{LinkRole::start, group->GetStaticID()}});
  });
  ASSERT_TRUE(LogUngroup({document, {*group}}));
  EXPECT_EQ(node(line).details->links.to.front().node, right.GetStaticID());
}
