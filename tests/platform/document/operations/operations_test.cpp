// What the operations on objects, layers, pages and styles do to a drawing.
#include <gmock/gmock.h>

#include "colour/Conversion.h"
#include "document/Clones.h"
#include "document/DocumentData.h"
#include "document/Insertion.h"
#include "document/Log.h"
#include "document/OneStep.h"
#include "document/PageTree.h"
#include "document/Recipe.h"
#include "document/Step.h"
#include "document/StyledLook.h"
#include "document/TUSR.h"
#include "document/TextFrames.h"
#include "document/Trial.h"
#include "document/operations/Arranging.h"
#include "document/operations/ColourStyles.h"
#include "document/operations/Containers.h"
#include "document/operations/Guidelines.h"
#include "document/operations/Layers.h"
#include "document/operations/Meshes.h"
#include "document/operations/Objects.h"
#include "document/operations/Pages.h"
#include "document/operations/Properties.h"
#include "document/operations/Rollovers.h"
#include "document/operations/Styles.h"
#include "document/operations/Symbols.h"
#include "document/operations/Transforms.h"
#include "document/operations/shapes/Boundary.h"
#include "document/operations/shapes/Shaping.h"
#include "document/operations/text/TextLog.h"
#include "fills/Arrowhead.h"
#include "fills/Placement.h"
#include "fills/Relaying.h"
#include "geometry/Shapes.h"
#include "harness/Unlogged.h"
#include "platform/document/Drawing.h"

using colour::Colour;
using document::Node;
using document::NodeId;
using testing::ElementsAre;

namespace {

// Works on one page with five curves of equal size, 10'000 wide and 20'000 apart, so that
// neighbours do not touch. Tests name them by their index in `ids` and compare the stacking as a
// string of digits.
class Operations : public testing::Test {
 protected:
  ZAdadTransDoc document;
  /// Beside each other, the first one hindmost. Not selected.
  std::vector<NodeId> ids = draw({{0, 0}, {20'000, 0}, {40'000, 0}, {60'000, 0}, {80'000, 0}});

  // Runs after the members are initialised, so the five curves are already drawn when the history
  // is set up. Tests count on finding nothing to undo at their start.
  void SetUp() override { document.GetTransactionMgr()->Init(); }

  // The ids come back in the order of `places`, with later ones lying farther in front.
  std::vector<NodeId> draw(const std::vector<Point>& places) {
    std::vector<Node> nodes;
    for (const Point at : places) nodes.push_back(drawing::curve(at));
    return drawing::add(document, std::move(nodes));
  }
  // Looks into the version of the moment, so the result reflects the last edit or undo. The id
  // must exist there, since the look-up is dereferenced unchecked.
  const Node& node(NodeId id) const { return *document.version().find(id); }
  Rect box(NodeId id) const { return document.version().box(node(id)); }
  // Names objects explicitly, without touching the selection, and hands them over in the order of
  // `indices`. An empty list gives a subject without objects.
  document::Subject these(std::vector<int> indices) {
    std::vector<NodeId> chosen;
    for (const int i : indices) chosen.push_back(ids[i]);
    return {document, document.handles(chosen)};
  }
  WNodeHandle handle(int index) { return document.handle(ids[index]); }
  /// The children from back to front, as indices of `ids`; 9 for others.
  std::string order(NodeId parent) const {
    std::string order;
    node(parent).children.fromBack([&](NodeId id) {
      const auto found = std::ranges::find(ids, id);
      // With the third and first curve as children, from back to front, this yields "20". Whatever
      // is not in `ids`, such as a new group or a copy, becomes 9, so two strangers cannot be told
      // apart.
      order += found == ids.end() ? '9' : char('0' + (found - ids.begin()));
    });
    return order;
  }
  NodeId layer() const { return document.version().data().activeLayer; }
  const Node& layerNamed(std::string_view name) const {
    // Searches the active page only, and the layer must exist there.
    return *document::layerNamed(document.version(), node(document.version().data().activePage),
                                 name);
  }
};

TEST_F(Operations, ObjectsKeepTheirInnerOrderWhenTheyAreArranged) {
  struct Case {
    std::function<Result(const document::Subject&)> arrange;
    const char* expected;
  };
  // From 01234, with 1 and 3 chosen: to the front leaves 024 and then 13; one step forward lets 1
  // pass 2 and 3 pass 4, giving 02143; reversing swaps the two places and gives 03214. Before an
  // object means in front of it, after means behind it.
  const Case cases[] = {
      {LogArrangeToFront, "02413"},
      {LogArrangeToBack, "13024"},
      {LogArrangeForwardOne, "02143"},
      {LogArrangeBackOne, "10324"},
      {LogArrangeReverse, "03214"},
      {[&](auto& s) { return LogArrangeBeforeObject(s, handle(4)); }, "02413"},
      {[&](auto& s) { return LogArrangeAfterObject(s, handle(0)); }, "13024"},
  };
  for (const Case& each : cases) {
    // The order in which they were chosen does not count.
    ASSERT_TRUE(each.arrange(these({3, 1})));
    EXPECT_EQ(order(layer()), each.expected);
    // Brings back 01234, from which the expected strings of all cases are reckoned.
    ASSERT_TRUE(document.GetTransactionMgr()->Undo());
  }
  // An object cannot be put in front of itself.
  EXPECT_FALSE(LogArrangeBeforeObject(these({1}), handle(1)));
}

TEST_F(Operations, RaisingAndLoweringPassesWhatIsSeen) {
  ASSERT_TRUE(Unlogged::edit(document, [&](document::Draft& draft) {
    for (const int hidden : {2, 3})
      draft.change(ids[hidden], [](Node& node) { node.flags.isVisibleItself = false; });
    return Result();
  }));
  // A step passes hidden objects together with the next visible one: 1 skips 2 and 3 and goes past
  // 4. Counted by places alone it would end between 2 and 3, and the user would see no change.
  ASSERT_TRUE(LogArrangeForwardOne(these({1})));
  EXPECT_EQ(order(layer()), "02341");
  // Likewise 4 passes the hidden 3 and 2 and then 0, which gives 40231.
  ASSERT_TRUE(LogArrangeBackOne(these({4})));
  EXPECT_EQ(order(layer()), "40231");
}

TEST_F(Operations, WhatIsLockedTakesNothingIn) {
  // Who names a member of a group puts objects into that.
  const auto group = LogGroup(these({0, 1}));
  ASSERT_TRUE(group);
  ASSERT_TRUE(LogArrangeBeforeObject(these({2}), handle(0)));
  // Object 2 has left the layer and lies between 0 and 1 as a member of the group.
  EXPECT_EQ(order(group->GetStaticID()), "021");
  ASSERT_TRUE(LogROCreate(these({3})));
  // The object lies three levels below its rollover, so climbing takes three steps.
  const WNodeHandle rollover = handle(3).GetAbove().GetAbove().GetAbove();
  ASSERT_TRUE(LogObjectLock({document, {*group, rollover}}));
  // The lock sits on the group, not on the member that is named as the neighbour. It must still
  // keep newcomers out, or the locked group would change.
  EXPECT_FALSE(LogArrangeBeforeObject(these({4}), handle(0)));
  EXPECT_FALSE(LogArrangeAfterObject(these({4}), handle(2)));
  EXPECT_FALSE(LogROContents(these({4}), rollover, document::MouseState::over));
  // None of the three refused attempts may have moved the object.
  EXPECT_EQ(handle(4).GetAbove(), document.handle(layer()));
  // Naming the locked group itself is fine: the object then goes beside it on the layer, and the
  // group stays unchanged.
  EXPECT_TRUE(LogArrangeAfterObject(these({4}), *group));
}

TEST_F(Operations, LockedGuidelinesStay) {
  NodeId line = document::noNode;
  ASSERT_TRUE(Unlogged::edit(document, [&](document::Draft& draft) {
    line = addGuideline(draft, {.through = {10, 10}});
    return Result();
  }));
  const WNodeHandle guideline = document.handle(line);
  // The same change succeeds before the lock, so the refusal below can only come from the lock.
  EXPECT_TRUE(LogGuidelineModify(document, guideline, {.through = {20, 20}}));
  ASSERT_TRUE(LogObjectLock({document, {guideline}}));
  EXPECT_FALSE(LogGuidelineModify(document, guideline, {.through = {30, 30}}));
}

TEST_F(Operations, AGroupLiesWhereItsFrontmostMemberLayAndComesApartThere) {
  const auto group = LogGroup(these({3, 0}));
  ASSERT_TRUE(group);
  // The group, shown as 9, takes the place of 3, its frontmost member, between 2 and 4. The gap
  // that 0 leaves is closed.
  EXPECT_EQ(order(layer()), "1294");
  // The members keep their stacking, although they were named as 3 and 0.
  EXPECT_EQ(order(group->GetStaticID()), "03");
  EXPECT_EQ(group->GetObjectBBox(), [&] {
    Rect all = box(ids[0]);
    all.include(box(ids[3]));
    return all;
  }());
  // One object alone makes no group.
  EXPECT_FALSE(LogGroup(these({1})));

  const auto outer = LogGroup({document, {*group, handle(1)}});
  ASSERT_TRUE(outer);
  ASSERT_TRUE(LogUngroupAll({document, {*outer}}));
  // The outer group lay between 2 and 4 and held 1 and then the inner group of 0 and 3. Taken
  // apart at all levels, its members stay at that place: 2, then 1, 0, 3, then 4.
  EXPECT_EQ(order(layer()), "21034");
  EXPECT_FALSE(LogUngroup(these({1})));
}

TEST_F(Operations, MembersStayAsClearAsTheirGroupWas) {
  const auto inner = LogGroup(these({0, 1}));
  ASSERT_TRUE(inner);
  const auto outer = LogGroup({document, {*inner, handle(2)}});
  ASSERT_TRUE(outer);
  ASSERT_TRUE(Unlogged::edit(document, [&](document::Draft& draft) {
    // Clear to 50 percent is the outer group, to 20 percent its innermost member 0. The inner
    // group between them has no transparency of its own.
    for (const auto& [id, percent] : {std::pair(outer->GetStaticID(), 50.0), {ids[0], 20.0}}) {
      draft.changeDetails(id, [&](document::Details& details) {
        details.transparency =
            std::make_shared<const fills::Transparency>(fills::Transparency{.start = percent});
      });
    }
    return Result();
  }));
  // The same goes for a clone of what it lies in.
  const auto all = LogGroup({document, {*outer, handle(3)}});
  // A clone of the whole is made before anything is taken apart, so it has to follow along.
  ASSERT_TRUE(all && LogClone({document, {*all}}));
  ASSERT_TRUE(LogUngroupAll({document, {*outer}}));
  // What shows through adds up by multiplying what remains: 1 − 0.5 × 0.8 = 0.6, so object 0 ends
  // at 60 percent. Objects 1 and 2 had none of their own and simply take the 50.
  for (const auto& [index, percent] : {std::pair(0, 60.0), {1, 50.0}, {2, 50.0}}) {
    const Node& member = node(ids[std::size_t(index)]);
    for (const Node& each : {member, node(clonesOf(document.version(), member).front())}) {
      ASSERT_TRUE(each.details && each.details->transparency) << index;
      EXPECT_DOUBLE_EQ(each.details->transparency->start, percent) << index;
    }
  }
}

TEST_F(Operations, PiecesFadeWhereTheirWholeDid) {
  using Pieces = Outcome<document::Nodes>;
  // The list of the loop is built before its first pass, so group, combined curve and text all
  // exist from then on. They therefore need curves of their own: 0 and 1 for the group, 2 and 3
  // for this one.
  const auto combined = [&] { return LogCombine(these({2, 3}))->front(); };
  const auto word = [&] { return createArtisticText(document, {}, "Bolt"); };
  for (const auto& [whole, takeApart] :
       std::initializer_list<std::pair<WNodeHandle, Pieces (*)(const document::Subject&)>>{
           {*LogGroup(these({0, 1})), &LogUngroup},
           {combined(), &LogBreakApart},
           {word(), &LogTextBreakApart}}) {
    const Rect box = whole.GetObjectBBox();
    fills::Fill levels;
    // The levels run straight across the box of the whole, from the middle of its left side to the
    // middle of its right.
    levels.content = fills::Fountain{.span = fills::FountainSpan{{0, 0.5}, {1, 0.5}}};
    ASSERT_TRUE(Unlogged::edit(document, [&, id = whole.GetStaticID()](document::Draft& draft) {
      draft.changeDetails(id, [&](document::Details& details) {
        details.transparency = std::make_shared<const fills::Transparency>(
            fills::Transparency{.levels = std::make_shared<const fills::Fill>(levels)});
      });
      return Result();
    }));
    const Pieces pieces = takeApart({document, {whole}});
    ASSERT_TRUE(pieces);
    EXPECT_GT(pieces->size(), 1u);
    for (const WNodeHandle& handle : *pieces) {
      const Node& piece = node(handle.GetStaticID());
      ASSERT_TRUE(piece.details && piece.details->transparency);
      // Lays out the levels of the piece within the piece's own box and transformation. They only
      // match the whole if its span was converted when it came apart; copied unchanged, the
      // gradient would start anew in each piece.
      const fills::LaidFountain laid(*piece.details->transparency->levels->as<fills::Fountain>(),
                                     {fillBoxOf(piece), piece.transformation});
      // The group of 0 and 1 is 30'000 wide, so the levels must be 0.2 at 6'000 and 0.7 at 21'000.
      // The second point lies outside piece 0, which ends at 10'000, yet its gradient must reach
      // on to the same value there.
      for (const double part : {0.2, 0.7})
        EXPECT_NEAR(laid.at({box.left + part * double(box.width()), 0}), part, 0.01);
    }
  }
}

TEST_F(Operations, WhatIsMadeOfAClearGroupSymbolOrContainerIsAsClear) {
  // Changes the drawing without a step in the history, which the number of undos further down
  // depends on.
  const auto makeClear = [&](const WNodeHandle& whole) {
    return Unlogged::edit(document, [&](document::Draft& draft) {
      draft.changeDetails(whole.GetStaticID(), [](document::Details& details) {
        details.transparency =
            std::make_shared<const fills::Transparency>(fills::Transparency{.start = 40});
      });
      return Result();
    });
  };
  const auto expectClear = [&](const document::Nodes& made) {
    for (const WNodeHandle& each : made) {
      const auto& details = document.version().find(each.GetStaticID())->details;
      ASSERT_TRUE(details && details->transparency);
      EXPECT_EQ(details->transparency->start, 40);
    }
  };
  const auto symbol = LogSymbolCreate(these({0, 1}), "Screw");
  ASSERT_TRUE(symbol && makeClear(*symbol));
  const auto objects = LogSymbolRevert({document, {*symbol}});
  ASSERT_TRUE(objects);
  expectClear(*objects);

  // Shapes made from a clear group and a solid object take over the transparency of the group.
  for (const auto kind : {IDrawShapingData::Kind::weld, IDrawShapingData::Kind::trim}) {
    const auto group = LogGroup(these({2, 3}));
    ASSERT_TRUE(group && makeClear(*group));
    // Brings 4 from 80'000 to 45'000, where it overlaps object 2, which reaches from 40'000 to
    // 50'000. Otherwise there would be nothing to trim.
    ASSERT_TRUE(LogDistortMove(these({4}), {-35'000, 5'000}));
    IDrawShapingData data{.kind = kind};
    ASSERT_TRUE(LogWeld({document, {*group, handle(4)}}, data));
    expectClear(data.results);
    // Takes back the shaping, the move and the group, so that the second kind finds the curves as
    // the first one did.
    for (int i = 0; i < 3; ++i) ASSERT_TRUE(document.GetTransactionMgr()->Undo());
  }

  ASSERT_TRUE(LogInsetraPlaceInside(these({3}), handle(2), true) && makeClear(handle(2)));
  ASSERT_TRUE(LogInsetraExtract(document, handle(2)));
  // The container was made clear after it was filled. Once its contents are outside, they have to
  // carry the 40 percent themselves to look the same.
  expectClear({handle(2), handle(3)});
}

TEST_F(Operations, ALargeGroupComesApartWithoutMovingItsNeighbours) {
  std::vector<WNodeHandle> parts = {handle(1)};
  // Each round copies all that is there so far and so doubles it: after seven rounds 2 to the 7th,
  // or 128 objects.
  for (int i = 0; i < 7; ++i) {
    const auto copies = LogObjectDuplicate({document, parts});
    ASSERT_TRUE(copies);
    parts.insert(parts.end(), copies->begin(), copies->end());
  }
  const auto group = LogGroup({document, parts});
  ASSERT_TRUE(group);
  // Kept from before the ungrouping, as the group node is gone afterwards.
  const document::Children before = node(group->GetStaticID()).children;
  const auto place = node(ids[0]).place;
  // All 128 members have to fit between the neighbours of the group at once.
  ASSERT_TRUE(LogUngroup({document, {*group}}));
  // Who has to make room for hundreds of thousands does it thousands of times.
  EXPECT_EQ(node(ids[0]).place, place);
  // Compares the stacking within the former group with that of the same objects on the layer,
  // leaving out whatever else lies there.
  std::vector<NodeId> inGroup, now;
  before.fromBack([&](NodeId id) { inGroup.push_back(id); });
  node(layer()).children.fromBack([&](NodeId id) {
    if (std::ranges::find(inGroup, id) != inGroup.end()) now.push_back(id);
  });
  EXPECT_EQ(now, inGroup);
}

TEST_F(Operations, CopiesLieInFrontInTheirOrderAndBecomeTheSelection) {
  // Selects 2 before 1, against their stacking, to tell the two orders apart that are checked
  // below.
  document.TreeMgr()->restore(document::Selection({ids[2], ids[1]}));
  const auto copies = LogObjectDuplicate(document, {500, 700});
  ASSERT_TRUE(copies);
  EXPECT_EQ(document.handles(document.selection().ids()), *copies);
  // The copies are returned in the order of the selection, so the first one belongs to object 2.
  EXPECT_EQ((*copies)[0].GetObjectBBox().left, box(ids[2]).left + 500);
  // The stacking follows the originals instead: the copy of 1 stays behind the copy of 2, although
  // it was selected last.
  EXPECT_TRUE(document.version().isBehind(node((*copies)[1].GetStaticID()),
                                          node((*copies)[0].GetStaticID())));
  // Named objects leave the selection alone.
  ASSERT_TRUE(LogObjectDuplicate(these({0})));
  EXPECT_EQ(document.handles(document.selection().ids()), *copies);
}

TEST_F(Operations, ObjectsAreTransformedAboutOnePointOfTheirCommonBox) {
  // The common box reaches from 0 to 30'000 and its left side stays fixed. Doubling the width
  // takes object 1 from 20'000 to 40'000. Stretched about its own box it would have stayed at
  // 20'000.
  ASSERT_TRUE(LogDistortStretch(these({0, 1}), 2, 1, 4));
  EXPECT_EQ(box(ids[0]).left, 0);
  EXPECT_EQ(box(ids[1]).left, 40'000);
  EXPECT_EQ(box(ids[1]).width(), 20'000);
  ASSERT_TRUE(document.GetTransactionMgr()->Undo());

  // The last argument leaves the original in place and turns a copy. A quarter turn about the
  // origin takes the left side at x = 20'000 to a lower side at y = 20'000.
  ASSERT_TRUE(LogDistortRotate(these({1}), 90 * angleUnitsPerDegree, {0, 0}, true));
  EXPECT_EQ(box(ids[1]).left, 20'000);
  const Node& copy = node(node(layer()).children.front());
  EXPECT_EQ(document.version().box(copy).bottom, 20'000);
  ASSERT_TRUE(LogDistortResetTransfo({document, {document.handle(copy)}}));
  EXPECT_TRUE(node(copy.id).transformation.isTranslation());

  // Groups and what containers hold were turned as a whole, and come back so.
  ASSERT_TRUE(LogInsetraPlaceInside(these({4}), handle(3), false));
  const auto group = LogGroup(these({2, 3}));
  ASSERT_TRUE(group);
  const document::Subject whole(document, {*group});
  const std::vector<Rect> upright = {box(ids[2]), box(ids[3]), box(ids[4])};
  ASSERT_TRUE(LogDistortRotate(whole, 30 * angleUnitsPerDegree, {0, 0}));
  ASSERT_TRUE(LogDistortResetTransfo(whole));
  // Resetting turns the group upright about some point of its own, so the objects may end
  // elsewhere than they began. All three must have moved by the same distance, though, or they
  // would have shifted against each other. The tolerance of 2 units leaves room for rounding.
  const Point moved{box(ids[2]).left - upright[0].left, box(ids[2]).top - upright[0].top};
  for (const int i : {0, 1, 2}) {
    EXPECT_TRUE(node(ids[2 + i]).transformation.isTranslation()) << i;
    EXPECT_NEAR(box(ids[2 + i]).left - upright[i].left, moved.x, 2) << i;
    EXPECT_NEAR(box(ids[2 + i]).top - upright[i].top, moved.y, 2) << i;
  }

  // Such factors would flatten the object or leave it without usable coordinates, and neither
  // could be turned back.
  for (const double factor : {0.0, std::nan(""), std::numeric_limits<double>::infinity()}) {
    EXPECT_FALSE(LogDistortStretch(these({0}), factor, 1)) << factor;
  }
  // Its rows 1 2 and 2 4 are multiples of each other, so 1 × 4 − 2 × 2 = 0: all points would fall
  // onto one line.
  EXPECT_FALSE(LogDistortMatrix(these({0}), {1, 2, 0, 2, 4, 0}));
}

TEST_F(Operations, LockedObjectsStayAsTheyAreUntilTheyAreUnlocked) {
  ASSERT_TRUE(LogObjectLock(these({0})));
  // With nothing but locked objects named, the operation fails.
  EXPECT_FALSE(LogObjectDelete(these({0})));
  // With an unlocked one among them it succeeds and passes over the locked one.
  ASSERT_TRUE(LogObjectDelete(these({0, 1})));
  EXPECT_TRUE(handle(0));
  EXPECT_FALSE(handle(1));
  const auto steps = document.GetTransactionMgr()->GetNumUndos();
  const auto change = [](document::Draft& draft, NodeId id) { draft.shift(id, 1, 1); };
  using document::Operation;
  // A change that reaches no object, be it that all are locked or that none is named, has to
  // report failure and leave no empty step in the history.
  EXPECT_FALSE(changeEach(these({0}), Operation::replaceObject, change));
  EXPECT_FALSE(changeEach(these({}), Operation::replaceObject, change));
  EXPECT_EQ(document.GetTransactionMgr()->GetNumUndos(), steps);
  ASSERT_TRUE(LogObjectUnlock(these({0})));
  EXPECT_TRUE(LogObjectDelete(these({0})));
}

TEST_F(Operations, OnlyTheNamedPartsOfAnOutlineChange) {
  fills::Outline thick(40'000, Colour::rgb(255, 0, 0));
  ASSERT_TRUE(LogLook(these({0}), fills::alike(thick)));
  // The flag restricts the change to the colour. The width of 7 in the same outline is ignored,
  // and 40'000 stays.
  ASSERT_TRUE(LogLook(
      these({0}), fills::alike(fills::Outline(7, Colour::rgb(0, 0, 255)), WOutlineFlags::colour)));
  EXPECT_EQ(node(ids[0]).outline->width, 40'000);
  EXPECT_EQ(node(ids[0]).outline->colour, Colour::rgb(0, 0, 255));

  // A preset may name a colour style that is another colour by now.
  thick.colourStyle = 99;
  // No colour style 99 exists in this drawing, so the link is dropped and the colour itself
  // remains.
  ASSERT_TRUE(LogLook(these({0}), fills::alike(thick)));
  EXPECT_EQ(node(ids[0]).outline->colourStyle, 0u);

  ASSERT_TRUE(LogLook(these({0}), fills::alike(fills::Fill(Colour::rgb(1, 2, 3)))));
  ASSERT_TRUE(LogCopyStyle(these({1}), handle(0), IDrawCopyStyleData::fill));
  EXPECT_EQ(*node(ids[1]).fill, *node(ids[0]).fill);
  // Only the fill was asked for, so the target must not receive the outline of the source as well.
  EXPECT_EQ(node(ids[1]).outline, nullptr);

  // A pen is copied as it is seen, also from an object that has grown with it.
  fills::Outline growing(1000);
  growing.scalesWithObject = true;
  ASSERT_TRUE(LogLook(these({0}), fills::alike(growing)));
  ASSERT_TRUE(LogDistortStretch(these({0}), 3, 3));
  ASSERT_TRUE(LogCopyStyle(these({1}), handle(0), IDrawCopyStyleData::pen));
  // The pen of 1000 was enlarged threefold with its object and is seen as 3000. The target has not
  // grown, so the width itself must be 3000 there.
  EXPECT_EQ(node(ids[1]).outline->width, 3000);
}

TEST_F(Operations, AGradientIsCopiedAsItRunsOnThePage) {
  const fills::Fill gradient = fills::defaultFill(fills::FillKind::fountain);
  ASSERT_TRUE(LogLook(these({0}), fills::alike(gradient)));
  ASSERT_TRUE(LogDistortRotate(these({0}), 30 * angleUnitsPerDegree, {}));
  ASSERT_TRUE(LogCopyStyle(these({1}), handle(0), IDrawCopyStyleData::fill));
  // The source keeps its gradient as it was and has been turned as an object. The target is
  // upright, so the 30 degrees have to go into the angle of its fill.
  EXPECT_EQ(node(ids[1]).fill->as<fills::Fountain>()->angle, 30 * angleUnitsPerDegree);
}

TEST_F(Operations, AMasterLayerShowsItsObjectsOnEveryPage) {
  ASSERT_TRUE(LogPageCreate(document, {}));
  const Node& second = node(document.version().data().activePage);
  const auto shown = [&] {
    // Counts what would be painted on the second page within a field that covers all five curves.
    // They reach from 0 to 90'000.
    return document.version().drawn(node(second.id), {-1000, 100'000, 200'000, -1000}).size();
  };
  // The curves still belong to the first page.
  EXPECT_EQ(shown(), 0u);
  const WNodeHandle first = document.handle(node(ids[0]).parent);
  ASSERT_TRUE(LogLayerOnAllPages(document, first, true));
  EXPECT_EQ(shown(), ids.size());
  ASSERT_TRUE(LogLayerVisible(document, document.handle(layerNamed("Layer 1")), false, true));
  EXPECT_EQ(shown(), 0u);
  ASSERT_TRUE(LogLayerOnAllPages(document, first, false));
  // Named by its node on the first page, the layer takes the objects back to exactly there.
  EXPECT_EQ(node(ids[0]).parent, first.GetStaticID());

  // The master page's own node stands for the layer as the user sees it.
  ASSERT_TRUE(LogLayerOnAllPages(document, first, true));
  // While the layer is shared, its objects hang below a node of the master page, which is fetched
  // here by way of one of them.
  const WNodeHandle shared = document.handle(node(ids[0]).parent);
  ASSERT_TRUE(document.SetActiveLayer(shared));
  // Activating the shared layer must not lead the user away from the page being worked on, and the
  // master page itself cannot be made the active one.
  EXPECT_EQ(document.version().data().activePage, second.id);
  EXPECT_FALSE(document.SetActivePage(shared.GetAbove()));
  ASSERT_TRUE(LogLayerOnAllPages(document, shared, false));
  // Named by the node of the master page, the layer has no page of origin to return to. The
  // objects go to the active layer on the page in use instead.
  EXPECT_EQ(node(ids[0]).parent, layer());
}

TEST_F(Operations, LayersOfEveryDrawingAndTheLastOneStay) {
  EXPECT_FALSE(LogLayerDelete(document, {document.handle(layerNamed("Guides"))}));
  // This is the only layer for drawing, so deleting it would leave no place for new objects.
  EXPECT_FALSE(LogLayerDelete(document, {document.handle(layer())}));
  const NodeId old = layer();
  IDrawLayerCreateData another;
  another.name = "Layer 1";
  const auto made = LogLayerCreate(document, another);
  ASSERT_TRUE(made);
  // The wanted name is taken, so a number is appended to the whole of it.
  EXPECT_EQ(made->GetName(), "Layer 1 2");
  EXPECT_EQ(layer(), made->GetStaticID());
  // Now that a second one exists, the old layer may go, and it takes its objects along.
  ASSERT_TRUE(LogLayerDelete(document, {document.handle(old)}));
  EXPECT_FALSE(handle(0));
}

TEST_F(Operations, PagesComeGoAndKeepWhatLiesBesideThemOnTheDesktop) {
  IDrawPageCreateData data;
  // Together with the page that is there from the start this makes three.
  data.count = 2;
  const auto made = LogPageCreate(document, data);
  ASSERT_TRUE(made);
  const NodeId first = document.version().pages()[0]->id;
  EXPECT_EQ(document.version().data().activePage, (*made)[0].GetStaticID());
  // Done with objects that all lie on the paper, this must not change anything.
  ASSERT_TRUE(LogPageCleanupDesktop(document, document.handle(first)));

  // Wherever one looks at the moment, an object stays until it is moved itself.
  const auto layerOf = [&](int index) {
    return document.version().layerOf(node(ids[index]))->name();
  };
  // Far beyond the paper. As there are several pages, the object no longer belongs to one of them.
  ASSERT_TRUE(LogDistortMove(these({0}), {0, 9'000'000}));
  EXPECT_EQ(layerOf(0), "Desktop");
  // Tidying up from the view of another page must neither claim the object on the desktop nor take
  // object 1 away from the first page.
  for (const WNodeHandle page : {(*made)[1], document.handle(first)}) {
    const NodeId parent = node(ids[0]).parent;
    ASSERT_TRUE(LogPageCleanupDesktop(document, page));
    EXPECT_EQ(node(ids[0]).parent, parent);
    EXPECT_EQ(document.version().pageOf(node(ids[1]))->id, first);
  }
  ASSERT_TRUE(LogDistortMove(these({0}), {0, -9'000'000}));
  EXPECT_EQ(layerOf(0), "Layer 1");

  // Removes pages 2 and 3. One of them was active, so the first page has to become so.
  ASSERT_TRUE(LogPageDelete(document, 2, 2));
  EXPECT_EQ(document.version().data().activePage, first);
  // The last remaining page cannot be deleted.
  EXPECT_FALSE(LogPageDelete(document, 1));
  for (const int count : {-1, 0, 999}) {
    data.count = count;
    EXPECT_FALSE(LogPageCreate(document, data)) << count;
  }
}

TEST_F(Operations, WhatComesBackFromTheDesktopLiesOnItsFormerLayer) {
  const auto notes = LogLayerCreate(document, {.name = "Notes"});
  ASSERT_TRUE(notes);
  // Drawn beside the paper while Notes is the active layer, which it therefore belongs to.
  const NodeId note = draw({{0, 9'000'000}}).front();
  const auto moved = [&](std::int32_t distance) {
    EXPECT_TRUE(LogDistortMove({document, {document.handle(note)}}, {0, distance}));
    return document.version().layerOf(node(note))->name();
  };
  EXPECT_EQ(moved(100), "Notes") << "on the only page";
  ASSERT_TRUE(LogPageCreate(document, {}));
  // The desktop only matters once there are several pages. Adding a second one moves what lies
  // beside the paper there, in the same step, so that undo and redo take it to and fro.
  EXPECT_EQ(document.version().layerOf(node(note))->name(), "Desktop");
  ASSERT_TRUE(document.GetTransactionMgr()->Undo());
  EXPECT_EQ(document.version().layerOf(node(note))->name(), "Notes");
  ASSERT_TRUE(document.GetTransactionMgr()->Redo());

  const WNodeHandle first = document.handle(*document.version().pages()[0]);
  ASSERT_TRUE(LogPageCleanupDesktop(document, first));
  // Makes another layer the active one, so that a return to Notes can only come from remembering
  // it.
  ASSERT_TRUE(document.SetActiveLayer(document.handle(layerNamed("Layer 1"))));
  EXPECT_EQ(moved(-9'000'000), "Notes");
  ASSERT_TRUE(LogLayerEditable(document, *notes, false));
  // An object does not leave a locked layer, even when it is moved off the paper.
  EXPECT_EQ(moved(9'000'000), "Notes") << "while it is locked";
  ASSERT_TRUE(LogLayerEditable(document, *notes, true));
  // Once the layer is unlocked, the next move, however short, sends the object to the desktop
  // where it has long been lying.
  EXPECT_EQ(moved(1), "Desktop");
  // Renamed while the object is away. It still finds its layer, so that is not remembered by name.
  ASSERT_TRUE(LogLayerRename(document, *notes, "Remarks"));
  EXPECT_EQ(moved(-9'000'000), "Remarks");
  EXPECT_EQ(moved(9'000'000), "Desktop");
  ASSERT_TRUE(LogLayerVisible(document, *notes, false));
  // On a hidden layer the returning object would vanish before the user's eyes, so it goes to the
  // active layer instead.
  EXPECT_EQ(moved(-9'000'000), "Layer 1") << "while it is hidden";
}

TEST_F(Operations, WhatComesBackToItsPageLiesWhereItDid) {
  // A second page is needed, or objects beside the paper would stay on their layer. The view stays
  // on the first page, so that `layer()` is its layer.
  ASSERT_TRUE(LogPageCreate(document, {.goesThere = false}));
  const NodeId home = layer();
  const auto moveThereAndBack = [&](Point way) {
    ASSERT_TRUE(LogDistortMove(these({1, 2}), way));
    ASSERT_EQ(order(home), "034");
    // Copied while its original is away, to show that the memory of a former place is not handed
    // on to copies.
    const auto copy = LogObjectDuplicate(these({1}), {});
    // Brings both back at once, named in the reverse order, which must not influence their places.
    ASSERT_TRUE(LogDistortMove(these({2, 1}), {-way.x, -way.y}));
    EXPECT_EQ(order(home), "01234");
    // The copy comes to the page for the first time and therefore lies in front, shown as 9.
    ASSERT_TRUE(LogDistortMove({document, *copy}, {-way.x, -way.y}));
    EXPECT_EQ(order(home), "012349") << "the copy has never been there";
    ASSERT_TRUE(LogObjectDelete({document, *copy}));
    // Sends three objects away in separate steps and fetches them in the same order. When 4
    // returns, 1 and 2 are still missing; each place must come out right whatever neighbours are
    // there at the time.
    for (const Point there : {way, Point{-way.x, -way.y}})
      for (const int each : {4, 2, 1}) ASSERT_TRUE(LogDistortMove(these({each}), there));
    EXPECT_EQ(order(home), "01234") << "one by one";
  };
  moveThereAndBack({0, 9'000'000});
  for (const int each : {2, 1}) ASSERT_TRUE(LogDistortMove(these({each}), {0, 9'000'000}));
  ASSERT_TRUE(LogObjectDelete(these({2})));
  ASSERT_TRUE(LogDistortMove(these({1}), {0, -9'000'000}));
  // Object 2, next to which 1 used to lie, has been deleted on the desktop. The place of 1 must
  // then be found from those farther away, between 0 and 3.
  EXPECT_EQ(order(home), "0134") << "without the next one";
  // Two moves, the deletion and the return make four steps; after them all five lie at home again.
  for (int i = 0; i < 4; ++i) ASSERT_TRUE(document.GetTransactionMgr()->Undo());
  // Puts the two pages side by side. A move by one page width then ends on the other page rather
  // than on the desktop, and the same rules are tried there.
  document.GetDocPrefs()->SetFacingPages(true);
  document.GetDocPrefs()->SetLeftPageFirst(true);
  moveThereAndBack({document.version().pages()[0]->details->page->width, 0});
}

TEST_F(Operations, WhatIsMadeOfObjectsOfOnePageStaysOnIt) {
  ASSERT_TRUE(LogPageCreate(document, {.goesThere = false}));
  const NodeId home = layer();
  const auto everywhere = LogLayerCreate(document, {.name = "Shared"});
  ASSERT_TRUE(everywhere);
  const WNodeHandle shared = document.handle(draw({{0, 50'000}}).front());
  ASSERT_TRUE(LogLayerOnAllPages(document, *everywhere, true));
  // Makes sure that the object really has left the first page, since the test would prove nothing
  // otherwise.
  ASSERT_EQ(document.version().pageOf(node(shared.GetStaticID()))->id, document::masterPage);
  // One object of the page and one that is shown on all pages.
  const document::Subject both(document, {handle(1), shared});
  // Brings the three operations to one signature; combining returns a list, of which the first
  // entry is taken.
  const std::function<Outcome<WNodeHandle>()> makings[] = {
      [&] { return LogGroup(both); },
      [&]() -> Outcome<WNodeHandle> {
        const auto made = LogCombine(both);
        return made ? Outcome(made->front()) : made.result();
      },
      [&] {
        return LogBoundary(both, {5000, 53'000});
      }};
  for (const auto& make : makings) {
    const auto made = make();
    ASSERT_TRUE(made) << made.reason();
    // If the result went to the master page, content of a single page would suddenly appear on all
    // of them.
    EXPECT_EQ(node(made->GetStaticID()).parent, home);
    ASSERT_TRUE(document.GetTransactionMgr()->Undo());
  }
}

TEST_F(Operations, WhatGoesToTheDesktopFromSeveralLayersLiesThereAsItDid) {
  ASSERT_TRUE(LogPageCreate(document, {.goesThere = false}));
  // These two lie on the first layer, and the later one on Notes in front of it.
  const std::vector<NodeId> behind = draw({{0, 100}, {0, 200}});
  ASSERT_TRUE(LogLayerCreate(document, {.name = "Notes"}));
  const NodeId front = draw({{0, 300}}).front();
  document::Nodes objects;
  // Named with the frontmost first, so that the order of naming differs from the one seen.
  for (const NodeId id : {front, behind[0], behind[1]}) objects.push_back(document.handle(id));
  ASSERT_TRUE(LogDistortMove({document, objects}, {0, 9'000'000}));
  std::vector<NodeId> there;
  document.version().forEachChild(*document.version().find(node(front).parent),
                                  [&](const document::Node& each) { there.push_back(each.id); });
  // On the desktop they all share one layer, so the order of their former layers has to live on in
  // the order of the objects.
  EXPECT_EQ(there, (std::vector{behind[0], behind[1], front}));
}

TEST_F(Operations, WhatIsTiedTogetherLiesOnThePaperOrBesideItTogether) {
  using document::LinkRole;
  ASSERT_TRUE(LogPageCreate(document, {.goesThere = false}));
  const NodeId machine = ids[1], gap = ids[2], height = ids[3];
  ASSERT_TRUE(Unlogged::edit(document, [&](document::Draft& draft) {
    // Ties 0, 1 and 2 together through one object, and 3 to 1 through another. All four thus hang
    // together, though 3 and 0 only by way of others.
    draft.link(gap, {{LinkRole::start, ids[0]}, {LinkRole::end, machine}});
    draft.link(height, {{LinkRole::start, machine}});
    return Result();
  }));
  const auto haveMoved = [&](const std::vector<int>& moved, const std::string& expected) {
    ASSERT_TRUE(LogDistortMove(these(moved), {0, 9'000'000}));
    for (const int each : {0, 1, 2, 3})
      EXPECT_EQ(document.version().layerOf(node(ids[each]))->name(), expected) << each;
  };
  // Three of the four are far off the paper, but 0 still lies on it and keeps the others on its
  // layer.
  haveMoved({1, 2, 3}, "Layer 1");
  // With 0 gone as well, none of them touches the paper, and all change over in the same step.
  haveMoved({0}, "Desktop");
}

TEST_F(Operations, WhatTouchesComesToThePaperTogether) {
  const Rect paper = document.version().pages()[0]->details->page->area();
  // Both lie just above the paper, 1000 and 5000 from its edge, and overlap each other.
  const std::vector<NodeId> parts = draw({{0, paper.top + 1000}, {0, paper.top + 5000}});
  const auto layers = [&] {
    std::vector<std::string> names;
    for (const NodeId part : parts) names.push_back(document.version().layerOf(node(part))->name());
    return names;
  };
  ASSERT_TRUE(LogPageCreate(document, {.goesThere = false}));
  EXPECT_THAT(layers(), ElementsAre("Desktop", "Desktop"));
  const std::function<Result()> changes[] = {
      [&] {
        // Takes the lower object 1000 into the paper. The other one stays 5000 above the edge and
        // comes along only because it touches the first.
        return LogDistortMove({document, {document.handle(parts[0])}}, {0, -2000});
      },
      [&] { return LogPageSize(document, paper.width(), paper.height() + 4000); }};
  for (const auto& change : changes) {
    ASSERT_TRUE(change());
    EXPECT_THAT(layers(), ElementsAre("Layer 1", "Layer 1"));
    EXPECT_TRUE(document.version().isBehind(node(parts[0]), node(parts[1])));
    ASSERT_TRUE(document.GetTransactionMgr()->Undo());
  }
}

TEST_F(Operations, WhatWasDrawnLaterComesBackInFront) {
  ASSERT_TRUE(LogPageCreate(document, {.goesThere = false}));
  const NodeId home = layer();
  const Point way{0, 9'000'000};
  ASSERT_TRUE(LogDistortMove(these({4}), way));
  const WNodeHandle later = document.handle(draw({{80'000, 0}}).front());
  ASSERT_TRUE(LogDistortMove({document, {later}}, way));
  // Object 4 returns to its old place. The newer one was drawn while 4 was away, but must still
  // come to lie in front of it.
  ASSERT_TRUE(LogDistortMove({document, {handle(4), later}}, {-way.x, -way.y}));
  EXPECT_EQ(order(home), "012349");
}

TEST_F(Operations, WhatTheUserSetsStaysWhenThePageSetupIsUndone) {
  IDrawPageSetupData setup;
  setup.width = 4'200'000;
  setup.height = 2'970'000;
  setup.hasFacingPages = true;
  setup.layout = 7;
  EXPECT_FALSE(LogPageSetup(document, setup)) << "there is no such layout";
  // The setup is refused as a whole: the valid parts of it must not have been applied before the
  // layout was found wanting.
  EXPECT_FALSE(document.GetDocPrefs()->GetFacingPages());
  setup.layout = 1;
  ASSERT_TRUE(LogPageSetup(document, setup));
  // Changed after the step, and by the user rather than by the setup. Undoing the setup has to
  // restore its own values without putting back all preferences of that time.
  document.GetDocPrefs()->SetGridVisible(true);
  EXPECT_EQ(document.version().pages()[0]->details->page->width, 4'200'000);

  ASSERT_TRUE(document.GetTransactionMgr()->Undo());
  EXPECT_FALSE(document.GetDocPrefs()->GetFacingPages());
  EXPECT_EQ(document.GetDocPrefs()->GetPaperWidth(), 2'970'000);
  EXPECT_TRUE(document.GetDocPrefs()->GetGridVisible());
  // The preferences kept with the drawing must agree with those handed out to the user interface.
  EXPECT_TRUE(document.latest().preferences().GetGridVisible());
  EXPECT_FALSE(document.GetDocPrefs()->SetHPixelResolution(0));
}

TEST_F(Operations, TheLayersOfGridAndGuidesAreShownAsThePreferencesSay) {
  WPrefsDoc& preferences = *document.GetDocPrefs();
  // Only there to have a step that can be undone, made before the switches are touched.
  ASSERT_TRUE(LogDistortMove(these({0}), {100, 0}));
  preferences.SetGridVisible(true);
  preferences.SetGuideVisible(false);
  // Setting the preference changes the flag of the layer at once, without a step.
  EXPECT_TRUE(layerNamed("Grid").flags.isVisibleItself);
  EXPECT_FALSE(layerNamed("Guides").flags.isVisibleItself);

  // The user's switch is no part of a step, and lasts through undo.
  ASSERT_TRUE(document.GetTransactionMgr()->Undo());
  // The undone state dates from before the grid was switched on, so the present preference has to
  // be laid over it. Redo needs the same.
  EXPECT_TRUE(layerNamed("Grid").flags.isVisibleItself);
  ASSERT_TRUE(document.GetTransactionMgr()->Redo());
  EXPECT_TRUE(layerNamed("Grid").flags.isVisibleItself);
  EXPECT_FALSE(layerNamed("Guides").flags.isVisibleItself);

  // Said of the layer it is a step.
  ASSERT_TRUE(LogLayerVisible(document, document.handle(layerNamed("Guides")), true));
  // It works in the other direction, too: hiding or showing the layer sets the preference, and
  // undo takes back both.
  EXPECT_TRUE(preferences.GetGuideVisible());
  ASSERT_TRUE(document.GetTransactionMgr()->Undo());
  EXPECT_FALSE(preferences.GetGuideVisible());
  EXPECT_FALSE(layerNamed("Guides").flags.isVisibleItself);
}

TEST_F(Operations, ObjectsFollowTheirStyleExceptInWhatIsTheirOwn) {
  // Builds a look in which only the fill counts. What is not marked in `set` is not part of the
  // style.
  const auto filled = [](int red) {
    TXT_Attributes attributes;
    attributes.character.fill = std::make_shared<fills::Fill>(Colour::rgb(red, 0, 0));
    attributes.set.add(text::Field::fill);
    return attributes;
  };
  ASSERT_TRUE(LogStyleNew(document, styles::Kind::graphic, "Part", filled(10)));
  ASSERT_TRUE(LogStyleApply(these({0, 1}), "Part"));
  // Gives object 1 a fill of its own, which from now on takes precedence over the style.
  ASSERT_TRUE(LogLook(these({1}), fills::alike(fills::Fill(Colour::rgb(0, 0, 99)))));
  ASSERT_TRUE(LogStyleRename(document, "Part", "Shaft"));
  ASSERT_TRUE(LogStyleUpdate(document, "Shaft", filled(20)));
  // Object 0 follows the update to 20 although the style was renamed in between. Object 1 keeps
  // its blue.
  EXPECT_EQ(*node(ids[0]).fill, fills::Fill(Colour::rgb(20, 0, 0)));
  EXPECT_EQ(*node(ids[1]).fill, fills::Fill(Colour::rgb(0, 0, 99)));

  // Gives up what is the object's own, so that the style shows again.
  ASSERT_TRUE(LogStyleRevertTo(these({1})));
  EXPECT_EQ(*node(ids[1]).fill, *node(ids[0]).fill);
  // Where it takes the name of another one, it takes that one's objects, too.
  ASSERT_TRUE(LogStyleNew(document, styles::Kind::graphic, "Bolt", filled(30)));
  // A name in use is refused unless the last argument allows taking it over.
  EXPECT_FALSE(LogStyleRename(document, "Bolt", "Shaft"));
  ASSERT_TRUE(LogStyleRename(document, "Bolt", "Shaft", true));
  EXPECT_EQ(*node(ids[0]).fill, fills::Fill(Colour::rgb(30, 0, 0)));
  ASSERT_TRUE(LogStyleDelete(document, "Shaft"));
  // Deleting a style leaves the look of its objects, who fall back to the default style and carry
  // the difference themselves.
  EXPECT_EQ(*node(ids[0]).fill, fills::Fill(Colour::rgb(30, 0, 0)));
  EXPECT_TRUE(styleOf(document.version(), node(ids[0]))->IsDefault());
}

TEST_F(Operations, AGroupTakenApartWithinAnotherStaysInItsClones) {
  const WNodeHandle inner = *LogGroup(these({0, 1}));
  const WNodeHandle outer = *LogGroup({document, {inner, handle(2)}});
  const WNodeHandle clone = LogClone({document, {outer}}, {0, 300'000})->front();
  const Rect before = clone.GetObjectBBox();
  ASSERT_TRUE(LogUngroup({document, {inner}}));
  EXPECT_EQ(clone.GetObjectBBox(), before);
  // The clone had two children, a clone of the inner group and one of object 2. It now holds
  // clones of 0, 1 and 2 directly, like its original.
  EXPECT_EQ(node(clone.GetStaticID()).children.size(), 3u);
  // Shows that the clones are still connected: moving one member makes the original taller, and
  // the clone has to grow alike.
  ASSERT_TRUE(LogDistortMove(these({0}), {0, -50'000}));
  EXPECT_EQ(clone.GetObjectBBox().height(), outer.GetObjectBBox().height());
}

TEST_F(Operations, AGroupThatHeldOnlyAnotherIsTakenApartInItsClonesToo) {
  const WNodeHandle inner = *LogGroup(these({0, 1}));
  const WNodeHandle around = *LogGroup({document, {inner, handle(2)}});
  const WNodeHandle outer = *LogGroup({document, {around, handle(3)}});
  const WNodeHandle clone = LogClone({document, {outer}}, {0, 300'000})->front();
  // Leaves `around` with a single member, the inner group, so taking it apart puts just one object
  // in its place.
  ASSERT_TRUE(LogObjectDelete(these({2})));
  ASSERT_TRUE(LogUngroup({document, {around}}));
  const Node& member = node(node(clone.GetStaticID()).children.back());
  // The hindmost child of the clone must now follow the inner group itself. If it were still
  // matched with the vanished group, or taken apart one level too far, its master or its two
  // members would not be right.
  EXPECT_EQ(masterOf(member), inner.GetStaticID());
  EXPECT_EQ(member.children.size(), 2u);
}

TEST_F(Operations, WhatIsPutIntoAnotherObjectLiesInItsClonesToo) {
  const WNodeHandle group = *LogGroup(these({0, 1, 2}));
  const WNodeHandle clone = LogClone({document, {group}}, {0, 300'000})->front();
  ASSERT_TRUE(LogInsetraPlaceInside(these({1}), handle(0), true));
  const Node& container = node(node(clone.GetStaticID()).children.back());
  const Node* const contents = groupInside(document.version(), container);
  ASSERT_TRUE(contents);
  // All curves are equally large and the contents were centred, so both boxes coincide.
  EXPECT_EQ(box(contents->children.front()), box(container.id));

  // Not without end.
  ASSERT_TRUE(LogInsetraPlaceInside({document, {clone}}, handle(2), false));
}

TEST_F(Operations, ClonesFollowTheStyleOfTheirOriginal) {
  const WNodeHandle clone = LogClone(these({0}), {0, 300'000})->front();
  TXT_Attributes look;
  look.set = {text::Field::fill};
  // A fill without colour, which the style sets on purpose. It differs from having no say about
  // the fill.
  look.character.fill = std::make_shared<const fills::Fill>();
  ASSERT_TRUE(LogStyleNew(document, styles::Kind::graphic, "Part", look));
  ASSERT_TRUE(LogStyleApply(these({0}), "Part"));
  look.character.fill = std::make_shared<const fills::Fill>(Colour::black());
  const WStyleList& all = *document.version().data().styles;
  // The default style now fills black. The clone must not take that on merely because the style
  // was applied to its original and not to itself.
  ASSERT_TRUE(LogStyleUpdate(document, all.defaultOf(styles::Kind::graphic)->GetName(), look));
  const fills::FillPtr& fill = node(clone.GetStaticID()).fill;
  EXPECT_TRUE(!fill || fill->isNone()) << "as its original, which has left the default style";
}

TEST_F(Operations, AStyleKeepsTheLinesOfEnlargedObjectsAsTheyAreSeen) {
  // Measures the line as it appears on the page, with the enlargement of the object counted in.
  const auto widthOf = [&](int i) {
    return fills::widthOnPage(node(ids[i]).outline, node(ids[i]).transformation);
  };
  fills::Outline pen(1000);
  pen.scalesWithObject = true;
  ASSERT_TRUE(LogLook(these({0, 1}), fills::alike(pen)));
  ASSERT_TRUE(LogDistortMatrix(these({0}), Matrix::scaling(3, 3)));
  // Taken from the object that was enlarged threefold, the style has to hold the 3000 that is
  // seen, not the stored 1000.
  ASSERT_TRUE(LogStyleNew(document, styles::Kind::graphic, "Edge", styleFrom(node(ids[0]))));
  ASSERT_TRUE(LogStyleApply(these({0, 1}), "Edge"));
  EXPECT_EQ(widthOf(0), 3000);
  EXPECT_EQ(widthOf(1), 3000);

  // One that is enlarged later stays so in proportion.
  ASSERT_TRUE(LogDistortMatrix(these({1}), Matrix::scaling(2, 2)));
  TXT_Attributes look = styleFrom(node(ids[0]));
  pen.width = 1500;
  look.character.outline = std::make_shared<const fills::Outline>(pen);
  ASSERT_TRUE(LogStyleUpdate(document, "Edge", look));
  EXPECT_EQ(widthOf(0), 1500);
  // The style now says 1500. Object 1 was doubled after the style was applied, so it shows 2 ×
  // 1500 = 3000, while object 0 shows the plain 1500.
  EXPECT_EQ(widthOf(1), 3000);
}

TEST_F(Operations, EnlargedTextsFollowTheLengthsOfTheirStyle) {
  const auto styled = [](std::int32_t indent) {
    TXT_Attributes look;
    look.paragraph.indents.left = indent;
    look.set = {text::Field::leftIndent};
    return look;
  };
  const auto kind = styles::Kind::paragraphText;
  ASSERT_TRUE(LogStyleNew(document, kind, "Step", styled(10'000)));
  const WNodeHandle before = createFramedText(document, {0, 900'000, 600'000, 0});
  const WNodeHandle after = createFramedText(document, {0, 900'000, 600'000, 0});
  ASSERT_TRUE(LogStyleApply({document, {before}}, "Step"));
  // Enlarges both texts, one of which follows the style already while the other takes it on
  // afterwards.
  ASSERT_TRUE(LogDistortMatrix({document, {before, after}}, Matrix::scaling(2, 2)));
  ASSERT_TRUE(LogStyleApply({document, {after}}, "Step"));

  ASSERT_TRUE(LogStyleUpdate(document, "Step", styled(15'000)));
  const auto seen = [&](WNodeHandle text) {
    return styleFrom(node(text.GetStaticID())).paragraph.indents.left;
  };
  // One that was enlarged with its words stays so in proportion.
  EXPECT_EQ(seen(before), 30'000);
  EXPECT_EQ(seen(after), 15'000);
}

TEST_F(Operations, PastedObjectsFollowTheirStyleWhereTextsHaveItsName) {
  ASSERT_TRUE(LogStyleNew(document, styles::Kind::graphic, "Part", {}));
  ASSERT_TRUE(LogStyleApply(these({0}), "Part"));
  ZAdadTransDoc other;
  ASSERT_TRUE(LogStyleNew(other, styles::Kind::paragraphText, "Part", {}));
  // The second paste has to recognise the style that the first one brought, and use it again
  // rather than add a "Part (2)".
  for (int paste = 0; paste < 2; ++paste) {
    NodeId pasted = document::noNode;
    ASSERT_TRUE(Unlogged::edit(other, [&](document::Draft& draft) {
      pasted = insertObjects(draft, document.version(), {ids[0]})->front();
      return Result();
    }));
    // The name is taken by a style for another kind of object, so the pasted one gets a number.
    EXPECT_EQ(styleOf(other.version(), *other.version().find(pasted))->GetName(), "Part (1)");
  }
}

TEST_F(Operations, PastedObjectsBringTheStylesThatTheyFollow) {
  // Of each sort the source holds one style that is used and one that is not: Steel and Brass,
  // Part and Sketch.
  styles::ColourStyles colours;
  const auto steel = colours.add({.name = "Steel", .colour = Colour::rgb(1, 1, 1), .shades = {}});
  colours.add({.name = "Brass", .colour = Colour::rgb(9, 9, 1), .shades = {}});
  ASSERT_TRUE(LogColorStylesUpdate(document, {std::make_shared<styles::ColourStyles>(colours)}));
  for (const char* name : {"Part", "Sketch"})
    ASSERT_TRUE(LogStyleNew(document, styles::Kind::graphic, name, {}));
  fills::Fill fill(Colour::rgb(1, 1, 1));
  fill.setStyleOf(0, steel);
  ASSERT_TRUE(LogLook(these({0}), fills::alike(fill)));
  ASSERT_TRUE(LogStyleApply(these({1}), "Part"));
  ASSERT_TRUE(LogStyleNew(document, styles::Kind::paragraphText, "Body", {}));
  const WNodeHandle first = createFramedText(document, {0, 50'000, 300'000, 0});
  const WNodeHandle next = createFramedText(document, {0, 900'000, 300'000, 0});
  ASSERT_TRUE(setWords(first, "Oil it\nLift it") && LogTextLinkFrames(first, next));
  ASSERT_TRUE(LogStyleApply({document, {first, next}}, "Body"));
  ZAdadTransDoc other;
  ASSERT_TRUE(Unlogged::edit(other, [&](document::Draft& draft) {
    // The second frame is inserted without the first, in which its words begin. Their paragraph
    // style has to come along all the same.
    return insertObjects(draft, document.version(), {ids[0], ids[1], next.GetStaticID()}).result();
  }));
  const document::DocumentData& data = other.version().data();
  EXPECT_TRUE(data.styles->GetStyle("Part"));
  EXPECT_TRUE(data.styles->GetStyle("Body")) << "that of words which go on from another frame";
  EXPECT_FALSE(data.styles->GetStyle("Sketch"));
  ASSERT_EQ(data.colourStyles->all().size(), 1u);
  EXPECT_EQ(data.colourStyles->all().front().name, "Steel");
}

TEST_F(Operations, AStyleSparesArrowheadsOfDimensionsAndTheWordsBetweenLines) {
  const auto arrow = fills::Arrowhead::fromShape(*drawing::curve({}).path);
  // Remembers the curve, because `ids[0]` is redirected to the dimension below so that
  // `these({0})` names the whole of it.
  const NodeId line = ids[0];
  NodeId text = document::noNode;
  // Puts together a minimal dimension by hand: a group with the matching types and recipe, a line
  // with an arrowhead, and a text, both in front within the group.
  ASSERT_TRUE(Unlogged::edit(document, [&](document::Draft& draft) {
    Node group;
    group.treeNodeType = document::TreeNodeType::linkGroup;
    group.pathType = document::PathType::dimension;
    auto details = std::make_shared<document::Details>();
    details->recipe = std::make_shared<const document::Recipe>(document::DimensionRecipe());
    group.details = details;
    const NodeId dimension = draft.add(std::move(group), document::Spot::frontOf(layer()));
    fills::Outline pen;
    pen.endArrow = arrow;
    draft.change(ids[0],
                 [&](Node& node) { node.outline = std::make_shared<const fills::Outline>(pen); });
    draft.move(line, document::Spot::frontOf(dimension));
    text = addText(draft, text::Story::of("12"), {}, {}, document::Spot::frontOf(dimension));
    ids[0] = dimension;
    return Result();
  }));
  TXT_Attributes look;
  // An outline without arrowheads. Applied as a whole it would remove the one on the line.
  look.character.outline = std::make_shared<fills::Outline>(777);
  look.set.add(text::Field::outline);
  ASSERT_TRUE(LogStyleNew(document, styles::Kind::graphic, "Fine", look));
  ASSERT_TRUE(LogStyleApply(these({0}), "Fine"));
  EXPECT_EQ(node(line).outline->width, 777);
  EXPECT_EQ(node(line).outline->endArrow, arrow);
  // The outline is meant for the lines of the dimension; its figures would become blurred if they
  // were outlined as well.
  const auto letters = lookOf(node(text)).character.outline;
  EXPECT_TRUE(!letters || letters->isNone());
}

TEST_F(Operations, LinesTakeNoMoreRoomThanTheirArrowheads) {
  constexpr int mm = unitsPerMillimetre;
  fills::Arrowhead arrow{.tip = 4 * mm, .lineEnd = 4 * mm};
  // Four millimetres long and one to either side of the line.
  arrow.path = geometry::rectangle({0, mm, 4 * mm, -mm});
  // Those of fine lines are larger than these.
  for (const int width : {mm / 2, mm / 100}) {
    fills::Outline pen(width, Colour::black());
    pen.endArrow = std::make_shared<const fills::Arrowhead>(arrow);
    geometry::Path path;
    path.moveTo({0, 0});
    path.lineTo({10 * mm, 0});
    Node line;
    line.pathType = document::PathType::curve;
    line.path = std::make_shared<const geometry::Path>(std::move(path));
    line.outline = std::make_shared<const fills::Outline>(pen);
    const Node& added = node(drawing::add(document, {line}).front());
    // The head reaches as far to each side as the line is wide, but at least a quarter of a
    // millimetre: the line of half a millimetre gives a half, the one of a hundredth gives a
    // quarter.
    const int breadth = std::max(width, mm / 4);
    // Lengthwise only half the line width is added at either end, since the tip of the arrow lies
    // on the end of the line and not beyond it.
    EXPECT_EQ(document.version().paintedBox(added),
              (Rect{-width / 2, breadth, 10 * mm + width / 2, -breadth}));
  }
}

TEST_F(Operations, FillsFollowTheirColourStyle) {
  styles::ColourStyles styles = *document.version().data().colourStyles;
  const auto steel = styles.add({.name = "Steel", .colour = Colour::rgb(1, 1, 1), .shades = {}});
  fills::Fill fill(Colour::rgb(1, 1, 1));
  // Links the colour at position 0 to Steel. The fill holds the same colour itself, which is what
  // has to change below.
  fill.setStyleOf(0, steel);
  ASSERT_TRUE(LogColorStylesUpdate(document, {std::make_shared<styles::ColourStyles>(styles)}));
  ASSERT_TRUE(LogLook(these({0}), fills::alike(fill)));
  ASSERT_TRUE(styles.recolour(steel, Colour::rgb(9, 9, 9), *colour::Conversion::plain()));
  // Replaces the whole set of colour styles, and the fills that refer to a changed one are
  // recoloured in the same step. That is why a single undo restores style and fill.
  ASSERT_TRUE(LogColorStylesUpdate(document, {std::make_shared<styles::ColourStyles>(styles)}));
  EXPECT_EQ(node(ids[0]).fill->as<fills::Uniform>()->colour, Colour::rgb(9, 9, 9));
  ASSERT_TRUE(document.GetTransactionMgr()->Undo());
  EXPECT_EQ(node(ids[0]).fill->as<fills::Uniform>()->colour, Colour::rgb(1, 1, 1));
}

TEST_F(Operations, PastedStylesFollowTheColourStylesOfTheDrawing) {
  const auto stylesOf = [](const ZAdadTransDoc& of) { return *of.version().data().colourStyles; };
  styles::ColourStyles before = stylesOf(document);
  const auto steel = before.add({.name = "Steel", .colour = Colour::rgb(1, 1, 1), .shades = {}});
  ASSERT_TRUE(LogColorStylesUpdate(document, {std::make_shared<styles::ColourStyles>(before)}));
  auto fill = std::make_shared<fills::Fill>(Colour::rgb(1, 1, 1));
  fill->setStyleOf(0, steel);
  TXT_SetAttributes look;
  look.character.fill = fill;
  look.set.add(text::Field::fill);
  ASSERT_TRUE(LogStyleNew(document, styles::Kind::graphic, "Part", look));
  ASSERT_TRUE(LogStyleApply(these({0}), "Part"));

  ZAdadTransDoc other;
  ASSERT_TRUE(before.recolour(steel, Colour::rgb(9, 9, 9), *colour::Conversion::plain()));
  // The other drawing has the same Steel, but in another colour by now.
  ASSERT_TRUE(LogColorStylesUpdate(other, {std::make_shared<styles::ColourStyles>(before)}));
  ASSERT_TRUE(Unlogged::edit(other, [&](document::Draft& draft) {
    return insertObjects(draft, document.version(), {ids[0]}).result();
  }));
  const auto style = other.version().data().styles->GetStyle("Part");
  ASSERT_TRUE(style);
  const fills::FillPtr kept = style->parts().own.character.fill;
  // The style was copied with the old colour in its fill. As it refers to Steel, it must take the
  // colour that Steel has where it is pasted.
  EXPECT_EQ(kept->as<fills::Uniform>()->colour, Colour::rgb(9, 9, 9));
}

TEST_F(Operations, ContainersTakeObjectsAndGiveThemBack) {
  ASSERT_TRUE(LogInsetraPlaceInside(these({1, 2}), handle(0), true));
  const Rect before = box(ids[0]);
  // Compares addresses: the container found must be the very node in the current version.
  EXPECT_EQ(containerOf(document.version(), node(ids[1])), &node(ids[0]));
  EXPECT_EQ(document.version().box(*contentsOf(document.version(), node(ids[0]))).centre(),
            before.centre());
  ASSERT_TRUE(LogDistortMove(these({0}), {5'000, 0}));
  EXPECT_EQ(box(ids[0]).left, before.left + 5'000);
  // Object 1 lies inside 0, so this would make each the container of the other.
  EXPECT_FALSE(LogInsetraPlaceInside(these({0}), handle(1), false));

  // A lock keeps the container as it is.
  ASSERT_TRUE(LogObjectLock(these({0})));
  // Neither putting in nor taking out is allowed, as both would change the locked object.
  EXPECT_FALSE(LogInsetraPlaceInside(these({3}), handle(0), true));
  EXPECT_FALSE(LogInsetraExtract(document, handle(0)));
  ASSERT_TRUE(LogObjectUnlock(these({0})));

  ASSERT_TRUE(LogInsetraExtract(document, handle(0)));
  // The contents come back directly in front of their container, which here happens to be the
  // original order.
  EXPECT_EQ(order(layer()), "01234");
  EXPECT_FALSE(LogInsetraExtract(document, handle(0)));
}

TEST_F(Operations, NothingCanLieBesideTheGroupThatHoldsWhatAContainerContains) {
  ASSERT_TRUE(LogInsetraPlaceInside(these({1}), handle(0), true));
  NodeId contents = 0;
  // The container has a single child, the group that holds its contents, so the last value
  // assigned is the one wanted.
  node(ids[0]).children.fromBack([&](NodeId id) { contents = id; });
  const std::string before = order(layer());
  // Naming that group as neighbour would put a second child into the container, where only one has
  // a place.
  EXPECT_FALSE(LogArrangeBeforeObject(these({2}), document.handle(contents)));
  EXPECT_EQ(order(layer()), before);
  EXPECT_EQ(node(ids[0]).children.size(), 1u);
}

TEST_F(Operations, AGroupHoldsObjectsInEachOfItsEmptyShapes) {
  const auto group = LogGroup(these({0, 1}));
  ASSERT_TRUE(group);
  const Rect before = box(ids[2]);
  EXPECT_FALSE(LogInsetraPlaceInside(these({0, 1}), *group, false)) << "inside themselves";
  // Without centring, the object stays where it is on the page. It is wanted in two shapes, so
  // each gets contents of its own with the same box.
  ASSERT_TRUE(LogInsetraPlaceInside(these({2}), *group, false));
  for (const int shape : {0, 1}) {
    const Node* const contents = contentsOf(document.version(), node(ids[shape]));
    ASSERT_TRUE(contents);
    EXPECT_EQ(document.version().box(*contents), before);
  }
  // Both shapes hold something by now, so no empty one is left to take another object.
  EXPECT_FALSE(LogInsetraPlaceInside(these({3}), *group, false)) << "all are full";
}

TEST_F(Operations, NewObjectsGoIntoTheContainerThatIsEdited) {
  EXPECT_FALSE(LogInsetraStartEdit(document, handle(0))) << "it is none yet";
  ASSERT_TRUE(LogInsetraPlaceInside(these({2}), handle(0), false));
  ASSERT_TRUE(LogInsetraStartEdit(document, handle(0)));
  // The outermost container counts as depth 0, whereas −1, as at the end of this test, means that
  // none is being edited.
  EXPECT_EQ(depthInContainers(document), 0);
  EXPECT_EQ(containerOf(document.version(), node(placeInUse(document.version()))), &node(ids[0]));
  // Another object cannot be entered while this one is open, as it does not hold anything.
  EXPECT_FALSE(LogInsetraStartEdit(document, handle(1)));
  ASSERT_TRUE(LogObjectDelete(these({2})));
  ASSERT_TRUE(LogInsetraStopEdit(document));
  // Once its last object was deleted and editing ended, the container is an ordinary object again.
  EXPECT_EQ(contentsOf(document.version(), node(ids[0])), nullptr);
  EXPECT_FALSE(LogInsetraStopEdit(document));

  ASSERT_TRUE(LogInsetraPlaceInside(these({3}), handle(0), false));
  ASSERT_TRUE(LogInsetraStartEdit(document, handle(0)));
  ASSERT_TRUE(LogObjectDelete(these({0})));
  // Deleting the container that is open has to end the editing, or new objects would go to a place
  // that no longer exists.
  EXPECT_EQ(depthInContainers(document), -1);
}

TEST_F(Operations, RepeatWorksOnWhatIsSelectedThen) {
  document.TreeMgr()->restore(document::Selection({ids[0]}));
  ASSERT_TRUE(LogDistortMove(document, {300, 0}));
  document.TreeMgr()->restore(document::Selection({ids[1]}));
  // Repeats the move by 300 on the present selection: object 1 goes from 20'000 to 20'300, and
  // object 0 is not moved again.
  ASSERT_TRUE(document.GetTransactionMgr()->Repeat());
  EXPECT_EQ(box(ids[0]).left, 300);
  EXPECT_EQ(box(ids[1]).left, 20'300);
  CTransactionMgr& history = *document.GetTransactionMgr();
  EXPECT_EQ(history.GetRepeatName(), "Move");

  // Neither what was only tried out is repeated, nor what belonged to something else.
  {
    // Whatever happens while this object lives is only an attempt. It must not replace the move as
    // the step to repeat.
    const document::Trial trial(document);
    ASSERT_TRUE(LogArrangeToBack(document));
  }
  EXPECT_EQ(history.GetRepeatName(), "Move");
  using enum document::Operation;
  for (const document::Operation meant : {duplicate, toFront}) {
    // Makes one step out of copying and bringing to the front. Without a name given beforehand it
    // is called after its first operation; named in advance it keeps that name, though copying
    // comes first.
    ASSERT_TRUE(document::allOrNothing(document, [&] {
      if (meant != duplicate) history.NameStep(meant);
      const Result copied = LogObjectDuplicate(document).result();
      return copied ? LogArrangeToFront(document) : copied;
    }));
    EXPECT_EQ(history.CanRepeatTransaction(), meant);
    EXPECT_EQ(history.GetRepeatName(), history.GetUndoName());
  }
}

TEST_F(Operations, MeshesAreNeverPulledFartherThanFilesKeep) {
  // Fetches the mesh anew at every call, since an edit gives the object another fill.
  const auto mesh = [&] { return node(ids[0]).fill->as<fills::Mesh>(); };
  ASSERT_TRUE(LogMeshFill(these({0}), Each<fills::Mesh>::alike(fills::Mesh(1, 1))));
  ASSERT_TRUE(mesh());
  // A copy by value, as the pointer belongs to the fill before the change.
  const fills::Mesh before = *mesh();
  const auto pull = [](fills::Mesh& own) { own.nodes[0].ways[0].x = 5000; };
  ASSERT_TRUE(LogMeshFill(these({0}), Each<fills::Mesh>(pull)));
  // The pull goes beyond the limit. The operation reports success, yet the mesh stays as it was.
  EXPECT_EQ(*mesh(), before);
}

TEST_F(Operations, ThoseOfLaterVersionsSaySo) {
  const Result result = document::log(document, document::Operation::extrude);
  EXPECT_EQ(result.reason(), "This version of the program cannot do that yet: Extrude.");
  // The refusal leaves the history empty, so there is nothing to undo.
  EXPECT_EQ(document.GetTransactionMgr()->CanUndoTransaction(), std::nullopt);
}

}  // namespace
