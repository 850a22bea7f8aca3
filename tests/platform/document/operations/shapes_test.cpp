// Operations on the outlines of objects, each undone and redone.
#include <gmock/gmock.h>

#include "document/DataFields.h"
#include "document/Log.h"
#include "document/Recipe.h"
#include "document/TextFrames.h"
#include "document/operations/Arranging.h"
#include "document/operations/Containers.h"
#include "document/operations/Objects.h"
#include "document/operations/shapes/Alignment.h"
#include "document/operations/shapes/Curves.h"
#include "document/operations/shapes/Division.h"
#include "document/operations/shapes/Parting.h"
#include "document/operations/shapes/ShapeQueries.h"
#include "document/operations/shapes/Shaping.h"
#include "fills/Arrowhead.h"
#include "fills/Fill.h"
#include "fills/Lens.h"
#include "fills/Outline.h"
#include "geometry/Nodes.h"
#include "geometry/Subpaths.h"
#include "harness/Unlogged.h"
#include "platform/document/Drawing.h"
#include "platform/geometry/shapes.h"

using document::Node;
using document::NodeId;
using document::PathType;
using testing::ElementsAre;

namespace {

// Runs the shaping, cutting, aligning and distributing operations on a real document and compares
// the results with sizes, counts and places worked out by hand. A test draws its objects with draw
// or drawSquares, which select them and log them as a step, and may then adjust one with change,
// which logs another step. The operation itself mostly runs inside done, which undoes and redoes
// it and compares versions and selections. Because preparation is logged separately, that single
// undo takes back the operation and nothing else. Tests with several cases usually go on in the
// same document, so earlier objects may still be there.
class Shapes : public testing::Test {
 protected:
  /// Selects the new objects; the first one is the hindmost.
  std::vector<NodeId> draw(const std::vector<geometry::Path>& paths) {
    std::vector<Node> nodes;
    for (const geometry::Path& path : paths) {
      Node node;
      node.pathType = PathType::curve;
      node.path = std::make_shared<const geometry::Path>(path);
      nodes.push_back(std::move(node));
    }
    // The ids come back in the order of the paths, and tests rely on it: ids[0] lies behind
    // ids[1], which makes it the target when one shape cuts another.
    const auto ids = drawing::add(document, std::move(nodes));
    select(ids);
    // Logging closes the step here. Left open, the new objects would become part of whatever is
    // logged next, and undoing the tested operation would no longer lead back to the drawing
    // before it.
    EXPECT_TRUE(document::log(document, document::Operation::createObject));
    return ids;
  }
  std::vector<NodeId> drawSquares(std::initializer_list<Point> places, std::int32_t size = 1000) {
    std::vector<geometry::Path> squares;
    for (const Point p : places) {
      // The place is the lower left corner, as y grows upwards on the page. The path has five
      // points, since the first corner is repeated to close it; the point counts in the tests
      // include that one.
      squares.push_back(shapes::rectangle(p.x, p.y, p.x + size, p.y + size));
    }
    return draw(squares);
  }
  void select(const std::vector<NodeId>& ids) {
    document.TreeMgr()->restore(document::Selection(ids));
  }

  /// Changes an object in a step of its own.
  void change(NodeId id, const std::function<void(document::Draft&, NodeId)>& edit) {
    // ASSERT returns from the function it stands in, so this helper has to return void. A failure
    // here ends the helper but not the test that called it.
    ASSERT_TRUE(Unlogged::edit(document, [&](document::Draft& draft) {
      edit(draft, id);
      return Result();
    }));
    ASSERT_TRUE(document::log(document, document::Operation::createObject));
  }

  /// Does something as one step that can be undone and redone without a trace.
  template <class Shaping>
  Result done(Shaping operation) {
    // Version and selection are both taken before the operation, because undo has to bring back
    // both.
    const document::Version before = document.latest();
    const auto selected = document.selection().ids();
    Result result = operation();
    const document::Version after = document.latest();
    if (!result) {
      // A refused operation may not leave half of its work behind. Its result is still handed
      // back, so that a test can look at the reason.
      EXPECT_TRUE(after.isSameAs(before));
      return result;
    }
    // Success without a change counts as an error too: it would put a step into the history that
    // does nothing when undone.
    EXPECT_FALSE(after.isSameAs(before));
    const auto selectedAfter = document.selection().ids();
    EXPECT_TRUE(document.GetTransactionMgr()->Undo());
    EXPECT_TRUE(document.latest().isSameAs(before));
    EXPECT_EQ(document.selection().ids(), selected);
    // The document ends in the redone state, so what a test checks after done has been through
    // undo and redo as well.
    EXPECT_TRUE(document.GetTransactionMgr()->Redo());
    EXPECT_TRUE(document.latest().isSameAs(after));
    EXPECT_EQ(document.selection().ids(), selectedAfter);
    return result;
  }

  // The id must be in the current version, as the result of the search is dereferenced unchecked.
  // Where an object may be gone, ask document.handle or find first.
  const Node& node(NodeId id) const { return *document.version().find(id); }
  const Node& selected() const { return node(document.selection().first()); }
  Rect box(NodeId id) const { return document.version().box(node(id)); }
  std::size_t objectCount() const {
    // Counts the direct children of the active layer, so a group counts as one, whatever it holds.
    return node(document.version().data().activeLayer).children.size();
  }

  ZAdadTransDoc document;
};

using Shaping = IDrawShapingData::Kind;

TEST_F(Shapes, AreShapedByEachOther) {
  struct Case {
    Shaping kind;
    bool keepsTarget;
    bool keepsSources;
    Rect box;
    std::size_t points;
    std::size_t objects;
  };
  // The squares reach from 0 to 1000 and from 500 to 1500. Their union has eight corners, the
  // shared part four and the first without the second six; the closing point makes that 9, 5 and
  // 7. The last column is the result plus the originals that are kept.
  const Case cases[] = {
      {Shaping::weld, false, false, Rect::between({0, 0}, {1500, 1500}), 9, 1},
      {Shaping::weld, true, true, Rect::between({0, 0}, {1500, 1500}), 9, 3},
      {Shaping::intersect, true, true, Rect::between({500, 500}, {1000, 1000}), 5, 3},
      {Shaping::trim, false, true, Rect::between({0, 0}, {1000, 1000}), 7, 2},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(&c - cases);
    // Objects of the earlier cases stay in the document, so the count is taken anew and subtracted
    // below.
    const std::size_t others = objectCount();
    const auto ids = drawSquares({{0, 0}, {500, 500}});
    IDrawShapingData data{
        .kind = c.kind, .keepsTarget = c.keepsTarget, .keepsSources = c.keepsSources};
    ASSERT_TRUE(done([&] { return LogWeld(document, data); }));
    // The operation writes the new object into data, and this must be the one that is selected
    // afterwards.
    EXPECT_EQ(data.result, document.handle(document.selection().first()));
    EXPECT_EQ(box(selected().id), c.box);
    EXPECT_EQ(selected().path->points.size(), c.points);
    EXPECT_EQ(objectCount() - others, c.objects);
    EXPECT_EQ(bool(document.handle(ids[0])), c.keepsTarget);
    EXPECT_EQ(bool(document.handle(ids[1])), c.keepsSources);
  }
}

TEST_F(Shapes, AnArrowBehindAPartHasNoOtherHeadsOnceItIsTrimmed) {
  geometry::Path line;
  // The line runs from -1000 to 2000 and the square covers 0 to 1000 of it, so two pieces remain:
  // -1000 to 0 and 1000 to 2000.
  line.moveTo({-1000, 500});
  line.lineTo({2000, 500});
  auto pen = std::make_shared<fills::Outline>();
  pen->endArrow = std::make_shared<const fills::Arrowhead>();
  for (const Shaping kind : {Shaping::trim, Shaping::trimHidden}) {
    const auto ids = draw({line, shapes::rectangle(0, 0, 1000, 1000)});
    change(ids[0], [&](document::Draft& draft, NodeId id) {
      draft.change(id, [&](Node& node) { node.outline = pen; });
    });
    change(ids[1], [&](document::Draft& draft, NodeId id) {
      draft.change(id, [](Node& node) {
        node.fill = std::make_shared<const fills::Fill>(colour::Colour::white());
      });
    });
    select(ids);
    IDrawShapingData data{.kind = kind, .keepsSources = true};
    ASSERT_TRUE(done([&] { return LogWeld(document, data); }));
    std::vector<double> heads, ends;
    const document::Version& version = document.version();
    // One line has become two pieces, so they are found by what is drawn in a wide area and not by
    // the old id. The square has no outline and drops out.
    for (const Node* each : version.drawn(*version.pages().front(), {-9000, 9000, 9000, -9000}))
      if (each->outline) {
        ends.push_back(version.box(*each).right);
        if (each->outline->endArrow) heads.push_back(ends.back());
      }
    // The right ends of the pieces are 0 and 2000. The arrowhead belongs to the old end of the
    // line at 2000; the end that the cut has made at 0 must not get one.
    EXPECT_THAT(ends, testing::UnorderedElementsAre(0, 2000)) << int(kind);
    EXPECT_THAT(heads, ElementsAre(2000)) << int(kind);
    select({});
    // Clears the page for the second kind, which would otherwise find the pieces and the square of
    // the first among what is drawn.
    for (const Node* each : version.drawn(*version.pages().front(), {-9000, 9000, 9000, -9000}))
      ASSERT_TRUE(LogObjectDelete({document, {document.handle(*each)}}));
  }
}

TEST_F(Shapes, LockedMembersStayAsTheyAreWhenTheirGroupIsCut) {
  // With a size of 1600 the third square reaches from 500 to 2100 and so overlaps both others, the
  // second one between 2000 and 2100. Without its lock that one would be cut too.
  const auto ids = drawSquares({{0, 0}, {2000, 0}, {500, 500}}, 1600);
  const auto group = LogGroup({document, document.handles({ids[0], ids[1]})});
  ASSERT_TRUE(group);
  ASSERT_TRUE(LogObjectLock({document, document.handles({ids[1]})}));
  for (const Shaping kind : {Shaping::trim, Shaping::intersect}) {
    SCOPED_TRACE(int(kind));
    IDrawShapingData data{.kind = kind};
    ASSERT_TRUE(LogWeld({document, {*group, document.handle(ids[2])}}, data));
    // Just one member may be changed, so the result is a plain object and not a group. It comes
    // from the first square and cannot reach beyond 1600.
    EXPECT_EQ(node(data.result.GetStaticID()).treeNodeType, document::TreeNodeType::object);
    EXPECT_LE(box(data.result.GetStaticID()).right, 1600);
    EXPECT_EQ(box(ids[1]), Rect::between({2000, 0}, {3600, 1600}));
    // Brings back the group and the square in front, so that both kinds start from the same
    // drawing.
    ASSERT_TRUE(document.GetTransactionMgr()->Undo());
  }
}

TEST_F(Shapes, TheResultLooksLikeTheTargetHoweverThatIsTurned) {
  const auto ids = drawSquares({{0, 0}, {500, 0}});
  const auto red = std::make_shared<const fills::Fill>(colour::Colour::black());
  change(ids[0], [&](document::Draft& draft, NodeId id) {
    draft.change(id, [&](Node& n) { n.fill = red; });
    // A quarter turn about its own centre leaves the square where it was, so the union still spans
    // 0 to 1500 by 0 to 1000. The turn shows in the transformation alone, which the result has to
    // take over.
    draft.transform(id, Matrix::rotation(90, {500, 500}));
  });
  IDrawShapingData data;
  ASSERT_TRUE(LogWeld(document, data));
  EXPECT_EQ(selected().fill, red);
  EXPECT_NEAR(selected().transformation.rotationDegrees(), 90, 1e-9);
  EXPECT_EQ(box(selected().id), Rect::between({0, 0}, {1500, 1000}));
}

TEST_F(Shapes, APartThatIsDrawnAsAFaceAndLinesKeepsThoseThatAreSeenWhenItIsWelded) {
  geometry::Path edge;
  edge.moveTo({0, 500});
  edge.lineTo({1000, 500});
  const auto ids =
      draw({shapes::rectangle(0, 0, 1000, 1000), edge, shapes::rectangle(600, 0, 1600, 1000)});
  const auto line = std::make_shared<const fills::Outline>(500);
  const auto white = std::make_shared<const fills::Fill>(colour::Colour::white());
  // The three objects are edited in one draft and therefore in one step, although change is given
  // just the id of the line.
  change(ids[1], [&](document::Draft& draft, NodeId id) {
    draft.change(id, [&](Node& n) { n.outline = line; });
    for (const NodeId face : {ids[0], ids[2]}) draft.change(face, [&](Node& n) { n.fill = white; });
  });
  const auto part = LogGroup({document, document.handles({ids[0], ids[1]})});
  ASSERT_TRUE(part);
  IDrawShapingData data;
  ASSERT_TRUE(LogWeld({document, {*part, document.handle(ids[2])}}, data));
  const Node& whole = node(data.result.GetStaticID());
  EXPECT_EQ(whole.outline, line);
  // The line goes from 0 to 1000, but the square in front begins at 600 and hides the rest. Of the
  // line, a stretch of 600 stays in the welded path, beside the closed face.
  EXPECT_EQ(subpathsThatAre(false, *whole.path).pointBox().width(), 600);
}

TEST_F(Shapes, WhatHasNoResultLeavesTheDrawingAlone) {
  drawSquares({{0, 0}, {5000, 5000}});
  IDrawShapingData data{.kind = Shaping::intersect};
  // The squares end at 1000 and begin at 5000, so they share nothing. The caller learns this
  // twice, as a text in the result and as a problem in data.
  EXPECT_EQ(done([&] { return LogWeld(document, data); }).reason(), "The objects don't overlap.");
  EXPECT_EQ(data.problem, IDrawShapingData::Problem::nothingShared);
  // Each of these finds nothing to do: the squares are curves already, consist of one subpath
  // each, have no outline and are closed.
  EXPECT_FALSE(done([&] { return LogConvertToCurves(document).result(); }));
  EXPECT_FALSE(done([&] { return LogBreakApart(document).result(); }));
  EXPECT_FALSE(done([&] { return LogOutlineToObject(document); }));
  // Two corners share a side of 1000, so each can take at most 500 of it; 501 no longer fits.
  EXPECT_FALSE(done([&] { return LogFillet(document, 501); }));
  EXPECT_FALSE(done([&] { return LogCurveClose(document); }));
  select({});
  EXPECT_FALSE(done([&] { return LogCombine(document).result(); }));
}

TEST_F(Shapes, CombinedOnesBreakApartAgain) {
  const auto ids = drawSquares({{0, 0}, {200, 200}, {5000, 0}});
  // The data is put on the middle object, not on the hindmost, so that it has to be carried over
  // to the combined one from any of the parts.
  change(ids[1], [](document::Draft& draft, NodeId id) {
    draft.changeDetails(id, [](document::Details& details) {
      details.data = std::make_shared<const document::ObjectData>(1);
    });
  });
  select(ids);
  ASSERT_TRUE(done([&] { return LogCombine(document).result(); }));
  EXPECT_EQ(objectCount(), 1u);
  EXPECT_EQ(subpathsOf(*selected().path).size(), 3u);
  ASSERT_TRUE(selected().details && selected().details->data) << "it is still that part";

  ASSERT_TRUE(done([&] { return LogBreakApart(document).result(); }));
  const auto pieces = document.selection().ids();
  ASSERT_EQ(pieces.size(), 3u);
  // The pieces come back from back to front in their old places: the second is again the square
  // from 200 to 1200.
  EXPECT_EQ(box(pieces[1]), Rect::between({200, 200}, {1200, 1200}));
  EXPECT_TRUE(document.version().isBehind(node(pieces[0]), node(pieces[1])));
  // The combined object had the data once. If each of the three pieces took a copy, whatever is
  // summed over the drawing would count it three times.
  EXPECT_EQ(std::ranges::count_if(
                pieces, [&](NodeId id) { return node(id).details && node(id).details->data; }),
            1)
      << "their price would be added up";
}

TEST_F(Shapes, WhatLiesOnAPlateIsStillSeenWhenThatGetsAnotherHole) {
  for (const bool isInside : {true, false}) {
    const NodeId plate = drawSquares({{0, 0}}, 10'000).front();
    const NodeId label = drawSquares({{100, 100}}).front();
    // The plate reaches from 0 to 10000. A hole from 5000 to 6000 lies within it, while one from
    // 9500 to 10500 sticks out over its edge.
    const NodeId hole = drawSquares({{isInside ? 5000 : 9500, 5000}}).front();
    select({hole, plate});
    ASSERT_TRUE(done([&] { return LogCombine(document).result(); }));
    // With the hole inside, the result keeps the place of the plate, behind the label. With the
    // hole across the edge it does not stay behind the label.
    EXPECT_EQ(document.version().isBehind(selected(), node(label)), isInside);
  }
}

TEST_F(Shapes, WhatIsToldOfAShapeThatStaysIsToldOnce) {
  const auto ids = drawSquares({{0, 0}, {500, 500}});
  change(ids[0], [](document::Draft& draft, NodeId id) {
    draft.changeDetails(id, [](document::Details& details) {
      details.data = std::make_shared<const document::ObjectData>(1);
    });
  });
  // Both originals are kept, so the first still has its data after each operation, and a new
  // object that also had it would be a second copy.
  IDrawShapingData weld{.kind = Shaping::weld, .keepsTarget = true, .keepsSources = true};
  IDrawShapingData intersect{.kind = Shaping::intersect, .keepsTarget = true, .keepsSources = true};
  const std::function<Result()> ways[] = {
      [&] { return LogWeld(document, weld); }, [&] { return LogWeld(document, intersect); },
      [&] {
        return LogDivideIntoSegments(document, {.count = 3, .gap = 0, .deletesSources = false})
            .result();
      }};
  for (const auto& make : ways) {
    // The selection is set anew each time, as the operation before has selected what it made.
    select(ids);
    ASSERT_TRUE(make());
    EXPECT_TRUE(node(ids[0]).details->data);
    for (const NodeId made : document.selection().ids())
      EXPECT_FALSE(node(made).details && node(made).details->data) << &make - ways;
    // One undo is enough because each of the three ways is a single step; the next one starts
    // again from the two squares.
    ASSERT_TRUE(document.GetTransactionMgr()->Undo());
  }
}

TEST_F(Shapes, AWholeHoldsWhatWasInItsParts) {
  for (const bool isWelded : {false, true}) {
    const auto frames = drawSquares({{0, 0}, {500, 0}});
    for (const NodeId frame : frames) {
      const NodeId photo = drawSquares({{100, 100}}, 300).front();
      ASSERT_TRUE(LogInsetraPlaceInside({document, {document.handle(photo)}},
                                        document.handle(frame), true));
    }
    // Drawing a photo selects it, so the frames have to be selected again before they are joined.
    select(frames);
    IDrawShapingData weld{.kind = Shaping::weld};
    ASSERT_TRUE(
        done([&] { return isWelded ? LogWeld(document, weld) : LogCombine(document).result(); }));
    // Each frame held one photo. Both must end up in the one container that is left, whether the
    // frames were combined or welded.
    EXPECT_EQ(contentsOf(document.version(), selected())->children.size(), 2u) << isWelded;
  }
}

TEST_F(Shapes, ContainersThatCutKeepWhatTheyHold) {
  for (const Shaping kind : {Shaping::trim, Shaping::intersect}) {
    const auto plates = drawSquares({{0, 0}, {500, 0}});
    // The photo goes into the plate in front, which is the one that cuts, and lies from 600 to
    // 900, where the plates overlap. It must still be in the document whatever becomes of that
    // plate.
    const NodeId photo = drawSquares({{600, 100}}, 300).front();
    ASSERT_TRUE(LogInsetraPlaceInside({document, {document.handle(photo)}},
                                      document.handle(plates[1]), true));
    select(plates);
    IDrawShapingData data{.kind = kind};
    ASSERT_TRUE(done([&] { return LogWeld(document, data); }));
    EXPECT_TRUE(document.version().find(photo));
  }
}

TEST_F(Shapes, CornersAreCutByLengthsOnThePage) {
  const auto ids = drawSquares({{0, 0}});
  // The path stays 1000 wide while the object is 10000 wide on the page, so lengths on the page
  // and lengths in the path differ by a factor of ten.
  change(ids[0],
         [&](document::Draft& draft, NodeId id) { draft.transform(id, Matrix::scaling(10, 10)); });
  ASSERT_TRUE(done([&] { return LogChamfer(document, 2000, 1000); }));
  // Each of the four corners becomes two points, which with the closing point makes nine. 2000 on
  // the page are 200 in the path, so the lower side now ends at 1000 - 200 = 800.
  EXPECT_EQ(selected().path->points.size(), 9u);
  EXPECT_EQ(selected().path->points[1], (Point{800, 0}));

  // Only the chosen corner.
  geometry::Path path = shapes::rectangle(0, 0, 1000, 1000);
  setEnabled(path, 2);
  draw({path});
  ASSERT_TRUE(done([&] { return LogFillet(document, 100, true); }));
  // One of the five points gives way to four, which makes eight. Rounding every corner would give
  // more.
  EXPECT_EQ(selected().path->points.size(), 8u);
}

TEST_F(Shapes, OutlineBecomesAnObjectOfItsColour) {
  const auto ids = drawSquares({{0, 0}});
  fills::Outline outline;
  outline.width = 200;
  change(ids[0], [&](document::Draft& draft, NodeId id) {
    draft.change(id, [&](Node& n) { n.outline = std::make_shared<const fills::Outline>(outline); });
    draft.changeDetails(id, [](document::Details& details) {
      // The transparency applies to the outline alone. Once the outline is an object of its own,
      // the same value has to apply to that whole object, so the part goes back to its default.
      details.transparency = std::make_shared<const fills::Transparency>(
          fills::Transparency{.start = 30, .part = fills::Transparency::Part::outline});
    });
  });
  ASSERT_TRUE(done([&] { return LogOutlineToObject(document); }));
  EXPECT_EQ(*selected().details->transparency, (fills::Transparency{.start = 30}));
  EXPECT_EQ(objectCount(), 2u);
  // A width of 200 lies half on each side of the edge, so the new object reaches 100 beyond the
  // square all round. It is a ring and has two subpaths, an outer and an inner one.
  EXPECT_EQ(box(selected().id), Rect::between({-100, -100}, {1100, 1100}));
  EXPECT_EQ(subpathsOf(*selected().path).size(), 2u);
  EXPECT_EQ(*selected().fill, fills::Fill(outline.colour));
  EXPECT_FALSE(node(ids[0]).outline);
}

/// A member of a cloned group has the new object beside it, another clone only its outline.
TEST_F(Shapes, AnOutlineThatBecomesAnObjectStaysInSightInClones) {
  const auto ids = drawSquares({{0, 0}, {2000, 0}, {4000, 0}});
  for (const NodeId id : ids) {
    change(id, [](document::Draft& draft, NodeId each) {
      draft.change(each, [](Node& n) { n.outline = std::make_shared<const fills::Outline>(); });
    });
  }
  const document::Nodes masters = document.handles(ids);
  // The first clone is left out of the conversion below, while the second is converted together
  // with its master.
  const NodeId alone = LogClone({document, {masters[0]}}, {0, 5000})->front().GetStaticID();
  const WNodeHandle alike = LogClone({document, {masters[0]}}, {0, 9000})->front();
  const WNodeHandle group = *LogGroup({document, {masters[1], masters[2]}});
  const NodeId whole = LogClone({document, {group}}, {0, 5000})->front().GetStaticID();
  ASSERT_TRUE(LogOutlineToObject({document, {masters[0], masters[1], masters[2], alike}}));
  // This clone follows a master that has lost its outline. No new object stands beside the clone,
  // so it has to keep the outline itself or it would vanish from sight.
  EXPECT_TRUE(node(alone).outline);
  EXPECT_FALSE(node(alike.GetStaticID()).details->links.own.outline);
  // The cloned group had two members, and each now has its new object beside it, which makes four.
  // None of them may show the old outline as well.
  ASSERT_EQ(node(whole).children.size(), 4u);
  node(whole).children.fromBack([&](NodeId id) { EXPECT_FALSE(node(id).outline); });
}

TEST_F(Shapes, ClonesStayWholeWhenTheirOriginalIsCutInTwo) {
  const NodeId original = drawSquares({{0, 0}}).front();
  const NodeId clone =
      LogClone({document, {document.handle(original)}}, {0, 5000})->front().GetStaticID();
  // Replaces the original by the given parts and measures how wide the clone has become. It can be
  // called again, as the same id is cut each time.
  const auto cut = [&](std::vector<geometry::Path> parts) {
    EXPECT_TRUE(document::part(document, original, parts, document::Selects::nothing));
    return box(clone).width();
  };
  EXPECT_EQ(cut({geometry::rectangle({0, 600, 600, 0})}), 600);
  // The parts are 200 and 400 wide. A clone that followed just one of them would shrink; together
  // they still make 600.
  EXPECT_EQ(cut({geometry::rectangle({0, 600, 200, 0}), geometry::rectangle({200, 600, 600, 0})}),
            600);
}

TEST_F(Shapes, CurvesAreOpenedClosedAndEdited) {
  const auto ids = drawSquares({{0, 0}});
  ASSERT_TRUE(done([&] { return LogCurveOpenClose(document); }));
  EXPECT_TRUE(hasOpenSubpath(*selected().path));
  ASSERT_TRUE(done([&] { return LogCurveClose(document); }));
  // Opening and closing again must give exactly the path from before, with no point added or lost.
  EXPECT_EQ(*selected().path, shapes::rectangle(0, 0, 1000, 1000));

  geometry::Path broken = *selected().path;
  // Now there is one type fewer than there are points. Such a path must be refused, with the
  // object unchanged.
  broken.types.pop_back();
  EXPECT_FALSE(done([&] { return LogCurveEdit(document.handle(ids[0]), broken); }));
  ASSERT_TRUE(done([&] {
    return LogCurveEdit(document.handle(ids[0]), shapes::circle({0, 0}, 500));
  }));
  EXPECT_EQ(box(ids[0]), Rect::between({-500, -500}, {500, 500}));
  // An empty path removes the object. After that its handle is empty, and editing through it
  // fails.
  ASSERT_TRUE(done([&] { return LogCurveEdit(document.handle(ids[0]), {}); }));
  EXPECT_FALSE(document.handle(ids[0]));
  EXPECT_FALSE(LogCurveEdit(document.handle(ids[0]), {}));
}

TEST_F(Shapes, ParametricOnesAndTextsBecomeCurves) {
  const document::Recipe recipe(document::RectangleRecipe{2000, 1000, {}});
  Node rectangle;
  rectangle.pathType = PathType::rectangle;
  rectangle.path = std::make_shared<const geometry::Path>(outlineOf(recipe));
  auto details = std::make_shared<document::Details>();
  details->recipe = std::make_shared<const document::Recipe>(recipe);
  rectangle.details = std::move(details);
  const NodeId id = drawing::add(document, {rectangle}).front();

  // The last letter has a colour of its own.
  const auto red = std::make_shared<const fills::Fill>(colour::Colour::rgb(255, 0, 0));
  const auto black = std::make_shared<const fills::Fill>(colour::Colour::black());
  const auto plain = text::Story::of("oo o");
  // The range from 3 to 4 is the last letter of "oo o", as the space counts as a character.
  const auto story =
      plain->reformat({3, 4}, [&](text::CharacterFormat& format) { format.fill = red; }).story;
  NodeId same = 0, mixed = 0;
  ASSERT_TRUE(Unlogged::edit(document, [&](document::Draft& draft) {
    const auto spot = document::Spot::frontOf(draft.version().data().activeLayer);
    same = addText(draft, plain, {}, {}, spot);
    mixed = addText(draft, story, {}, {}, spot);
    // Letters without a fill of their own take that of the text object, so this makes the first
    // two black and leaves the last one red.
    draft.change(mixed, [&](Node& text) { text.fill = black; });
    return Result();
  }));
  select({id, same, mixed});
  ASSERT_TRUE(document::log(document, document::Operation::createObject));
  // Has to be measured now, because the conversion puts a group in the place of this text.
  const Rect before = box(mixed);

  ASSERT_TRUE(done([&] { return LogConvertToCurves(document).result(); }));
  EXPECT_EQ(node(id).pathType, PathType::curve);
  // A curve can be edited freely, so it may not keep the recipe that would describe it as a
  // rectangle.
  EXPECT_FALSE(node(id).details->recipe);
  EXPECT_EQ(node(same).pathType, PathType::curve);
  // Each of the three letters has an outer and an inner subpath, and the space has none.
  EXPECT_EQ(subpathsOf(*node(same).path).size(), 6u);

  const Node& group = node(document.selection().ids().back());
  EXPECT_EQ(group.treeNodeType, document::TreeNodeType::group);
  // One path has one fill, so a text in two colours becomes a group with a curve for each colour.
  ASSERT_EQ(group.children.size(), 2u);
  EXPECT_EQ(node(group.children.back()).fill, black);
  EXPECT_EQ(node(group.children.front()).fill, red);
  EXPECT_EQ(box(group.id), before);
}

TEST_F(Shapes, CommandsLearnWhatCanBeShaped) {
  const auto ids = drawSquares({{0, 0}, {100, 0}, {200, 0}});
  change(ids[0], [&](document::Draft& draft, NodeId id) {
    draft.change(id, [&](Node& n) { n.pathType = PathType::rectangle; });
  });
  change(ids[1], [&](document::Draft& draft, NodeId id) {
    draft.change(id, [&](Node& n) { n.pathType = PathType::guideline; });
  });
  const auto object = [&](int i) { return document.handle(ids[i]); };
  EXPECT_TRUE(IsNodeValidForWeld(object(0)));
  EXPECT_FALSE(IsNodeValidForWeld(object(1)));
  EXPECT_FALSE(IsNodeValidForWeld({}));
  EXPECT_EQ(IsAnyNonCurvesInNode(object(0)), ENonCurves::convertible);
  EXPECT_EQ(IsAnyNonCurvesInNode(object(1)), ENonCurves::others);
  EXPECT_EQ(IsAnyNonCurvesInNode(object(2)), ENonCurves::none);
  // Selected in a mixed order on purpose: the result follows the stacking, from back to front with
  // true and from front to back with false.
  select({ids[1], ids[2], ids[0]});
  EXPECT_THAT(OrderSelectedNodes(document, true), ElementsAre(object(0), object(1), object(2)));
  EXPECT_THAT(OrderSelectedNodes(document, false), ElementsAre(object(2), object(1), object(0)));
}

using Align = IDrawAlignDistributeData;

TEST_F(Shapes, AreAlignedToTheOneChosenLast) {
  const auto ids = drawSquares({{0, 0}, {3000, 0}, {7000, 0}});
  CTreeMgr& tree = *document.TreeMgr();
  tree.ClearSel();
  for (const int i : {0, 2, 1}) tree.SelectNode(document.handle(ids[i]));
  // The third square was chosen second of three, so it comes next after the first one from
  // whichever end the selection is walked.
  EXPECT_EQ(tree.FirstSelected().GetAux(), document.handle(ids[2]));
  ASSERT_TRUE(LogAlign(document, {.isHorizontal = true, .horizontal = Align::Side::second}));
  // The square at 3000 was chosen last. The others move to it from both sides, and it stays.
  for (const NodeId id : ids) EXPECT_EQ(box(id).left, 3000);
}

TEST_F(Shapes, AreAligned) {
  struct Case {
    Align data;
    std::vector<Point> corners;
  };
  const Rect page = document.version().data().newPage.area();
  const std::int32_t left = page.left, top = page.top;
  // The corners are the lower left ones of two squares drawn at (0, 0) and (3000, 4000).
  // Horizontally, first is the right side and second the left; vertically they are top and bottom.
  // Without a target, the hindmost square stays and the other moves. With the grid, lines lie at
  // 100, 2100 and 4100, so 3000 goes to 2100, which is 900 away and not 1100. With the point at
  // 700, right sides meet there and lefts become -300.
  const Case cases[] = {
      {{.isHorizontal = true, .horizontal = Align::Side::second}, {{0, 0}, {0, 4000}}},
      {{.isHorizontal = true,
        .isVertical = true,
        .horizontal = Align::Side::centre,
        .vertical = Align::Side::first},
       {{0, 0}, {0, 0}}},
      {{.isVertical = true, .horizontal = Align::Side::second, .vertical = Align::Side::second},
       {{0, 0}, {3000, 0}}},
      {{.isHorizontal = true,
        .isVertical = true,
        .horizontal = Align::Side::second,
        .vertical = Align::Side::first,
        .target = Align::Target::page},
       {{left, top - 1000}, {left, top - 1000}}},
      {{.isHorizontal = true,
        .isVertical = true,
        .horizontal = Align::Side::centre,
        .vertical = Align::Side::centre,
        .target = Align::Target::pageCentre},
       {{-500, -500}, {-500, -500}}},
      {{.isHorizontal = true,
        .horizontal = Align::Side::second,
        .point = {100, 0},
        .gridStep = {2000, 2000},
        .target = Align::Target::grid},
       {{100, 0}, {2100, 4000}}},
      {{.isHorizontal = true,
        .horizontal = Align::Side::first,
        .point = {700, 0},
        .target = Align::Target::point},
       {{-300, 0}, {-300, 4000}}},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(&c - cases);
    const auto ids = drawSquares({{0, 0}, {3000, 4000}});
    ASSERT_TRUE(done([&] { return LogAlign(document, c.data); }));
    for (std::size_t i = 0; i < ids.size(); ++i) {
      EXPECT_EQ((Point{box(ids[i]).left, box(ids[i]).bottom}), c.corners[i]) << i;
    }
  }
}

TEST_F(Shapes, AreDistributed) {
  const auto lefts = [&](const std::vector<NodeId>& ids) {
    std::vector<std::int32_t> places;
    for (const NodeId id : ids) places.push_back(box(id).left);
    return places;
  };
  const auto drawBars = [&] {
    // Drawn in another order than they stand on the page, so that the places have to be sorted out
    // by position and not by id.
    return draw({shapes::rectangle(9000, 0, 10000, 100), shapes::rectangle(0, 0, 1000, 100),
                 shapes::rectangle(1500, 0, 4500, 100)});
  };
  auto ids = drawBars();
  ASSERT_TRUE(done([&] { return LogDistribute(document, {.horizontal = Align::Side::gaps}); }));
  // The outer bars stay. From 0 to 10000 the bars take 5000, which leaves two gaps of 2500, so the
  // wide one starts at 1000 + 2500 = 3500.
  EXPECT_THAT(lefts(ids), ElementsAre(9000, 0, 3500));
  ids = drawBars();
  ASSERT_TRUE(done([&] { return LogDistribute(document, {.horizontal = Align::Side::second}); }));
  // Here the left sides are spaced evenly, whatever the widths: 4500 is halfway between 0 and
  // 9000.
  EXPECT_THAT(lefts(ids), ElementsAre(9000, 0, 4500));
  ids = drawBars();
  const Rect page = document.version().data().newPage.area();
  ASSERT_TRUE(done([&] {
    return LogDistribute(document, {.horizontal = Align::Side::centre, .overPage = true});
  }));
  // The outer bars go to the edges of the page and the wide one gets its centre in the middle, at
  // 0, which puts its left side at -1500.
  EXPECT_THAT(lefts(ids), ElementsAre(page.right - 1000, page.left, -1500));

  // Wires between them count for nothing.
  ids = drawBars();
  const NodeId wire = draw({shapes::rectangle(1000, 40, 1500, 60)}).front();
  change(wire, [&](document::Draft& draft, NodeId id) {
    draft.change(id, [](Node& node) { node.pathType = PathType::connector; });
    draft.link(id, {{document::LinkRole::start, ids[1]}, {document::LinkRole::end, ids[2]}});
  });
  select({ids[0], ids[1], ids[2], wire});
  ASSERT_TRUE(done([&] { return LogDistribute(document, {.horizontal = Align::Side::gaps}); }));
  // Same result as without the wire. Counted as a bar, its 500 would leave three gaps of 1500 and
  // push the wide bar to 4500.
  EXPECT_THAT(lefts(ids), ElementsAre(9000, 0, 3500));
}

}  // namespace
