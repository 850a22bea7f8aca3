// Symbols: what one instance becomes, all become.
#include <gmock/gmock.h>

#include "document/Clones.h"
#include "document/Insertion.h"
#include "document/PageTree.h"
#include "document/StyledLook.h"
#include "document/TUSR.h"
#include "document/operations/Arranging.h"
#include "document/operations/ColourStyles.h"
#include "document/operations/Containers.h"
#include "document/operations/ObjectData.h"
#include "document/operations/Objects.h"
#include "document/operations/Properties.h"
#include "document/operations/Styles.h"
#include "document/operations/Symbols.h"
#include "document/operations/Transforms.h"
#include "document/operations/shapes/Shaping.h"
#include "document/snapping/ObjectPoints.h"
#include "fills/Lens.h"
#include "harness/Unlogged.h"
#include "platform/document/Drawing.h"
#include "platform/document/Dump.h"

using document::Node;
using document::NodeId;

namespace {

// Starts each test with a symbol of two curves that is shown twice: first took the place of the
// curves, second lies apart from it. Tests change one of them, or the definition, and look at the
// parts of the others.
class Symbols : public testing::Test {
 protected:
  Symbols() {
    // Two curves side by side, 30,000 wide together; their middle lies at (15,000, 5,000).
    const auto curves =
        drawing::add(document, {drawing::curve({0, 0}), drawing::curve({20'000, 0})});
    first = *LogSymbolCreate({document, document.handles(curves)}, "Screw");
    definition = SymbolHelper::GetSymbolDefinitionFromSymbolInstance(first);
    second = *LogSymbolPlace(document, definition, {500'000, 0});
  }

  const document::Version& version() { return document.version(); }
  const Node& node(WNodeHandle handle) { return *version().find(handle.GetStaticID()); }
  /// Of an instance, from back to front.
  std::vector<const Node*> parts(WNodeHandle instance) {
    // An instance keeps its parts in a group of its own. The walk starts at the back, so in the
    // fixture's symbol front() is the left curve and back() the right one. The pointers are those
    // of the current version; to go on after a change, take ids or handles from them.
    std::vector<const Node*> parts;
    version().forEachChild(*groupInside(version(), node(instance)),
                           [&](const Node& part) { parts.push_back(&part); });
    return parts;
  }

  ZAdadTransDoc document;
  WNodeHandle first, second, definition;
};

}  // namespace

// The move is the step that Undo takes back. The curve goes in through correct(), straight into
// the definition, and has to outlast that: second shows 2 + 1 = 3 parts before and after. Making
// the parts anew must not add a page either.
TEST_F(Symbols, UndoMakesTheirPartsAnewWithoutHarmToTheDrawing) {
  ASSERT_TRUE(LogDistortMove({document, {first}}, {1'000, 0}));
  ASSERT_TRUE(document.GetTransactionMgr()->correct([this](document::Draft& draft) {
    draft.add(drawing::curve({40'000, 0}), document::Spot::frontOf(definition.GetStaticID()));
  }));
  EXPECT_EQ(parts(second).size(), 3u);
  ASSERT_TRUE(document.GetTransactionMgr()->Undo());
  EXPECT_EQ(parts(second).size(), 3u);
  EXPECT_EQ(version().pages().size(), 1u);
}

// Second is stretched from 30,000 to 60,000, so a change in first has to pass through its
// transformation: the right curve, moved by 1,000 there, moves by 2,000 here. The left edge stays,
// as the left curve is not touched.
TEST_F(Symbols, ChangesInOneInstanceReachAllOthersWhereverTheyLie) {
  ASSERT_TRUE(LogDistortStretch({document, {second}}, 2, 2, document::centreOfBox));
  const Rect before = second.GetObjectBBox();
  EXPECT_EQ(before.width(), 60'000);

  ASSERT_TRUE(LogInsetraStartEdit(document, first));
  const WNodeHandle part = document.handle(*parts(first).back());
  ASSERT_TRUE(LogDistortMove({document, {part}}, {1'000, 0}));
  ASSERT_TRUE(LogLook({document, {part}}, fills::alike(fills::Fill(colour::Colour::black()))));
  EXPECT_EQ(second.GetObjectBBox().right, before.right + 2'000);
  EXPECT_EQ(second.GetObjectBBox().left, before.left);
  EXPECT_TRUE(parts(second).back()->fill);
  EXPECT_FALSE(parts(second).front()->fill);

  // What is drawn while the symbol is open belongs to it.
  const auto drawn = Unlogged::edit(document, [&](document::Draft& draft) {
    draft.add(drawing::curve({0, 50'000}),
              document::Spot::frontOf(document::placeInUse(version())));
    return Result();
  });
  ASSERT_TRUE(drawn);
  EXPECT_EQ(parts(second).size(), 3u);
  ASSERT_TRUE(LogInsetraStopEdit(document));

  ASSERT_TRUE(document.GetTransactionMgr()->Undo());
  ASSERT_TRUE(document.GetTransactionMgr()->Undo());
  ASSERT_TRUE(document.GetTransactionMgr()->Undo());
  EXPECT_EQ(second.GetObjectBBox(), before);
}

// Ties a line to a corner in second and then changes the symbol through first only. After each
// step the link must find the part that corresponds to its own, whatever has become of order,
// nesting and path.
TEST_F(Symbols, WhatIsTiedToAPartStaysThereWhenOthersComeAndGo) {
  using document::LinkRole;
  constexpr int corner = 3;
  const NodeId line = drawing::add(document, {drawing::curve({0, 90'000})}).front();
  ASSERT_TRUE(Unlogged::edit(document, [&](document::Draft& draft) {
    draft.link(line, {{LinkRole::start, parts(second).back()->id, corner}});
    return Result();
  }));
  // A lost part or point gives (0, 0), far from any place in second, so a broken tie fails the
  // comparison instead of reading a missing node.
  const auto end = [&] {
    const document::Link tie = version().find(line)->details->links.to.front();
    const Node* const part = version().find(tie.node);
    const auto place = part ? objectPoint(version(), *part, tie.point) : std::nullopt;
    return place ? rounded(*place) : Point();
  };
  const Point before = end();

  ASSERT_TRUE(LogInsetraStartEdit(document, first));
  // Held from here on because the order changes: own[1] corresponds to the tied part, also when
  // own[0] has come to the front. Going by the position among the parts would then lead the tie to
  // the wrong one.
  const std::vector<WNodeHandle> own{document.handle(*parts(first)[0]),
                                     document.handle(*parts(first)[1])};
  ASSERT_TRUE(LogArrangeToFront({document, {own[0]}}));
  EXPECT_EQ(end(), before);
  const auto group = LogGroup({document, own});
  ASSERT_TRUE(group);
  EXPECT_EQ(end(), before);
  ASSERT_TRUE(LogUngroup({document, {*group}}));
  EXPECT_EQ(end(), before);
  // Combining leaves one object for two parts, and the tie has to find its corner in that. It is
  // undone because the next steps need own[1] as a part by itself.
  ASSERT_TRUE(LogCombine({document, own}));
  EXPECT_EQ(end(), before);
  ASSERT_TRUE(document.GetTransactionMgr()->Undo());

  const auto change = [&](const std::function<void(document::Draft&)>& step) {
    ASSERT_TRUE(Unlogged::edit(document, [&](document::Draft& draft) {
      step(draft);
      return Result();
    }));
  };
  // It gets one more node before that corner.
  change([&](document::Draft& draft) {
    // The path now starts one node earlier, so the points after it have higher numbers. With its
    // old number the tie would end at another point.
    draft.change(own[1].GetStaticID(), [](Node& node) {
      geometry::Path path;
      path.moveTo({0, 5'000});
      path.lineTo({0, 0});
      path.curveTo({0, 10'000}, {10'000, 10'000}, {10'000, 0});
      path.close();
      node.path = std::make_shared<const geometry::Path>(std::move(path));
    });
  });
  EXPECT_EQ(end(), before);
  ASSERT_TRUE(LogObjectDelete({document, {own[0]}}));
  EXPECT_EQ(end(), before);
  // Both are moved, the new one to where the other one was.
  change([&](document::Draft& draft) {
    draft.add(drawing::curve({}), document::Spot::frontOf(document::placeInUse(version())));
  });
  std::vector<NodeId> all;
  for (const Node* part : parts(first)) all.push_back(part->id);
  // Afterwards the new curve lies where own[1] was, at the old end of the line, and a search by
  // place would stop there. The right end has gone along with own[1], by the full 20,000 because
  // second is not stretched here.
  ASSERT_TRUE(LogDistortMove({document, document.handles(all)}, {20'000, 0}));
  EXPECT_EQ(end(), (Point{before.x + 20'000, before.y}));
}

// The definition and the other instance take over the part as edited, but not its followers: the
// line is tied to the part in first alone, and a copied entry would claim a tie that the line does
// not have.
TEST_F(Symbols, WhatIsTiedToAnEditedPartHoldsOnThatAlone) {
  const NodeId line = drawing::add(document, {drawing::curve({0, 90'000})}).front();
  const WNodeHandle part = document.handle(*parts(first).back());
  ASSERT_TRUE(Unlogged::edit(document, [&](document::Draft& draft) {
    draft.link(line, {{document::LinkRole::start, part.GetStaticID()}});
    return Result();
  }));
  ASSERT_TRUE(LogInsetraStartEdit(document, first));
  ASSERT_TRUE(LogDistortMove({document, {part}}, {1'000, 0}));
  ASSERT_TRUE(LogInsetraStopEdit(document));
  for (const WNodeHandle& other : {definition, second}) {
    const Node& group = other == second ? *groupInside(version(), node(other)) : node(other);
    // children runs from front to back, the other way round from parts(), so its front()
    // corresponds to the part that was moved.
    const Node& like = *version().find(group.children.front());
    EXPECT_TRUE(!like.details || like.details->links.followers.empty());
  }
}

// One clone is of an instance itself, the other of a group in which an instance lies. Both have to
// follow changes to the instance as an object, such as stretching and moving, and changes to the
// contents of the symbol.
TEST_F(Symbols, ClonesOfInstancesShowItTooAndLieAsTheirOriginals) {
  const WNodeHandle beside = document.handle(drawing::add(document, {drawing::curve({})}).front());
  const auto group = LogGroup({document, {second, beside}});
  const WNodeHandle clone = LogClone({document, {first}}, {0, 300'000})->front();
  const WNodeHandle whole = LogClone({document, {*group}}, {0, 300'000})->front();
  ASSERT_TRUE(LogDistortStretch({document, {first}}, 2, 1, document::centreOfBox));
  // The other member of the group lies at 0 and second far to the right, so this makes the group
  // narrower by 50,000, and its clone has to become so too.
  ASSERT_TRUE(LogDistortMove({document, {second}}, {-50'000, 0}));
  EXPECT_EQ(clone.GetObjectBBox().width(), 60'000);
  EXPECT_EQ(whole.GetObjectBBox().width(), group->GetObjectBBox().width());

  ASSERT_TRUE(LogInsetraStartEdit(document, first));
  const auto drawn = Unlogged::edit(document, [&](document::Draft& draft) {
    draft.add(drawing::curve({0, 50'000}),
              document::Spot::frontOf(document::placeInUse(version())));
    return Result();
  });
  ASSERT_TRUE(drawn);
  ASSERT_TRUE(LogInsetraStopEdit(document));
  EXPECT_EQ(parts(clone).size(), 3u);
  EXPECT_EQ(whole.GetObjectBBox().height(), group->GetObjectBBox().height());
}

// The view point is held as a place on the page, here the middle of the first curve. It has to
// move along with the instance, or a copy would go on showing the spot under another one.
TEST_F(Symbols, LensesShowTheSamePartOfTheirSymbolWhereverItLies) {
  document::Node lens = drawing::curve({50'000, 0});
  auto details = std::make_shared<document::Details>();
  details->lens = std::make_shared<const fills::Lens>(
      fills::Lens{.kind = fills::LensKind::magnify, .viewPoint = Point{5'000, 5'000}});
  lens.details = std::move(details);
  const auto objects = drawing::add(document, {drawing::curve({}), lens});
  const WNodeHandle symbol = *LogSymbolCreate({document, document.handles(objects)}, "Detail");
  const WNodeHandle other = *LogSymbolPlace(
      document, SymbolHelper::GetSymbolDefinitionFromSymbolInstance(symbol), {600'000, 0});
  const auto expectShown = [&](const WNodeHandle& instance) {
    const Point middle = rounded(version().box(*parts(instance).front()).centre());
    const auto seen = parts(instance).back()->details->lens->viewPoint;
    ASSERT_TRUE(seen);
    EXPECT_NEAR(seen->x, middle.x, 2);
  };
  expectShown(symbol);
  expectShown(other);
  ASSERT_TRUE(LogDistortMove({document, {other}}, {70'000, 0}));
  expectShown(other);

  // Who moves the lens alone moves it over another place.
  ASSERT_TRUE(LogInsetraStartEdit(document, other));
  // Only the lens moves, by 20,000 in y. The curve that it shows stays, so the view point must
  // stay on it, in the other instance too.
  ASSERT_TRUE(LogDistortMove({document, {document.handle(*parts(other).back())}}, {0, 20'000}));
  ASSERT_TRUE(LogInsetraStopEdit(document));
  expectShown(other);
  expectShown(symbol);
}

// The front member of the clone is turned into a symbol, then the original of just that member is
// moved. When the clone follows, it must not take that member for a missing one: with a new copy
// it would have 3 children instead of 2.
TEST_F(Symbols, AMemberOfACloneThatBecameASymbolDoesNotComeAgain) {
  const auto curves = drawing::add(document, {drawing::curve({}), drawing::curve({20'000, 0})});
  const WNodeHandle group = *LogGroup({document, document.handles(curves)});
  const WNodeHandle clone = LogClone({document, {group}}, {0, 300'000})->front();
  ASSERT_TRUE(LogSymbolCreate({document, {document.handle(node(clone).children.front())}}, ""));
  ASSERT_TRUE(LogDistortMove({document, {document.handle(curves.back())}}, {0, 50'000}));
  EXPECT_EQ(node(clone).children.size(), 2u);
}

/// What follows its original there would change the symbol in which that lies, and so itself.
TEST_F(Symbols, AClonePartsFromAnOriginalThatIsShownBesideIt) {
  const WNodeHandle original =
      document.handle(drawing::add(document, {drawing::curve({})}).front());
  const WNodeHandle clone = LogClone({document, {original}}, {0, 300'000})->front();
  const WNodeHandle inner = *LogSymbolCreate({document, {clone}}, "Clone");
  ASSERT_TRUE(LogDistortStretch({document, {original}}, 2, 2, document::centreOfBox));
  EXPECT_EQ(inner.GetObjectBBox().width(), 20'000);

  // Now the original and the instance with its clone come into one symbol. New nodes take new ids,
  // so a clone that kept following would drive lastId up; fewer than 30 more shows that it came to
  // an end.
  const NodeId last = document.snapshot().lastId;
  const auto outer = LogSymbolCreate({document, {original, inner}}, "Both");
  ASSERT_TRUE(outer);
  constexpr NodeId few = 30;
  EXPECT_LT(document.snapshot().lastId, last + few);
}

// The original and the symbol with its clone turn by 30 in one step. The clone could get that
// twice, from the original and from the symbol, and end at 60. The later turn of the original
// alone must still reach it: 30 + 20 = 50.
TEST_F(Symbols, AClonedPartTurnsOnceWhenTheSymbolDoesTogetherWithTheOriginal) {
  for (const bool isAlone : {true, false}) {
    const NodeId original = drawing::add(document, {drawing::curve({})}).front();
    std::vector shown = *LogClone({document, document.handles({original})}, {0, 300'000});
    if (!isAlone)
      shown.push_back(document.handles(drawing::add(document, {drawing::curve({0, 320'000})}))[0]);
    const WNodeHandle symbol = *LogSymbolCreate({document, shown}, "Wheel");
    const WNodeHandle other = *LogSymbolPlace(
        document, SymbolHelper::GetSymbolDefinitionFromSymbolInstance(symbol), {600'000, 0});
    ASSERT_TRUE(LogDistortRotate({document, {document.handle(original), symbol}}, toAngle(30), {}));
    for (const Node* const part : parts(symbol))
      EXPECT_NEAR(part->transformation.rotationDegrees(), 30, 1e-6) << isAlone;
    EXPECT_EQ(parts(other).front()->transformation.rotationDegrees(), 0);
    ASSERT_TRUE(LogDistortRotate({document, {document.handle(original)}}, toAngle(20), {}));
    EXPECT_NEAR(parts(symbol).front()->transformation.rotationDegrees(), 50, 1e-6) << isAlone;
  }
}

TEST_F(Symbols, ClonesStayWhenTheSymbolOfAGroupIsTakenApart) {
  const auto curves = drawing::add(document, {drawing::curve({}), drawing::curve({20'000, 0})});
  const WNodeHandle group = *LogGroup({document, document.handles(curves)});
  const WNodeHandle symbol = *LogSymbolCreate({document, {group}}, "Pair");
  const WNodeHandle clone = LogClone({document, {symbol}}, {0, 300'000})->front();
  ASSERT_TRUE(LogSymbolRevert({document, {symbol}}));
  // The symbol was made of a group, so the clone has three levels: the group inside the instance,
  // in it the one part, and in that the two curves. Taking the original instance apart has to
  // leave them all.
  EXPECT_EQ(node(clone).children.size(), 1u);
  ASSERT_EQ(parts(clone).size(), 1u);
  EXPECT_EQ(parts(clone).front()->children.size(), 2u);
}

// The first round brings the definition into the other drawing, the second finds it there. In
// both, the pasted clone must be tied to the instance pasted with it.
TEST_F(Symbols, ClonesStayTiedWhereTheirSymbolIsKnownAlready) {
  const WNodeHandle clone = LogClone({document, {first}}, {0, 300'000})->front();
  ZAdadTransDoc other;
  for (int i = 0; i < 2; ++i) {
    std::vector<NodeId> pasted;
    ASSERT_TRUE(Unlogged::edit(other, [&](document::Draft& draft) {
      auto objects = insertObjects(draft, version(), {first.GetStaticID(), clone.GetStaticID()});
      if (objects) pasted = *objects;
      return objects.result();
    }));
    EXPECT_EQ(masterOf(*other.version().find(pasted.back())), pasted.front()) << i;
  }
}

/// Its definition does so, wherever the symbol lies.
TEST_F(Symbols, WhatACopiedSymbolShowsFollowsTheSameOriginal) {
  const WNodeHandle original =
      document.handle(drawing::add(document, {drawing::curve({})}).front());
  const WNodeHandle clone = LogClone({document, {original}}, {0, 300'000})->front();
  const WNodeHandle symbol = *LogSymbolCreate({document, {clone}}, "Clone");
  // The original is copied in the same step, which could draw the clone in the copied symbol over
  // to that copy. It has to stay with the first original.
  const auto copies = LogObjectDuplicate({document, {original, symbol}}, {0, 900'000});
  ASSERT_TRUE(copies);
  for (const WNodeHandle& copy : *copies) {
    const bool isSymbol = node(copy).treeNodeType == document::TreeNodeType::symbolInstance;
    if (isSymbol) EXPECT_EQ(masterOf(*parts(copy).front()), original.GetStaticID());
  }
}

TEST_F(Symbols, ASymbolOfOnePartSaysWhatThatSaid) {
  const WNodeHandle part = document.handle(drawing::add(document, {drawing::curve({})}).front());
  ASSERT_TRUE(LogObjectDataModifyData({document, {part}}, "Part number", "M8"));
  const auto numberOf = [&](WNodeHandle object) {
    const auto value = dataOf(node(object), "Part number");
    return value ? value->text : std::string();
  };
  const auto made = LogSymbolCreate({document, {part}}, "Bolt");
  ASSERT_TRUE(made);
  const auto another = LogSymbolPlace(
      document, SymbolHelper::GetSymbolDefinitionFromSymbolInstance(*made), {900'000, 0});
  ASSERT_TRUE(another);
  EXPECT_EQ(numberOf(*made), "M8");
  EXPECT_EQ(numberOf(*another), "M8");
  ASSERT_TRUE(LogObjectDataModifyData({document, {*another}}, "Part number", "M10"));
  EXPECT_EQ(numberOf(*made), "M8");

  // One that became a part only where it stands hands that on, too.
  ASSERT_TRUE(LogObjectDataModifyData({document, {first}}, "Part number", "P1"));
  const auto third = LogSymbolPlace(document, definition, {900'000, 0});
  ASSERT_TRUE(third);
  EXPECT_EQ(numberOf(*third), "P1");
  const auto objects = LogSymbolRevert({document, {*third}});
  ASSERT_TRUE(objects && objects->size() > 1);
  EXPECT_EQ(std::ranges::count(*objects, "P1", numberOf), 1);

  // Taken before the symbol is reverted, because afterwards there is no instance to ask. The part
  // stays in the drawing and gets M10, which was set on the instance only.
  const WNodeHandle copy = document.handle(*parts(*another).front());
  ASSERT_TRUE(LogSymbolRevert({document, {*another}}));
  EXPECT_EQ(numberOf(copy), "M10");
}

TEST_F(Symbols, PartsOfClosedSymbolsAreNotChangedAlone) {
  // The results of LogLook are dropped below, as it may refuse or do nothing; what counts is that
  // the dump is the same. Comparing within EXPECT_TRUE keeps two whole dumps out of the message on
  // failure.
  const std::string before = drawing::dump(document);
  const WNodeHandle part = document.handle(*parts(second).front());
  EXPECT_FALSE(LogDistortMove({document, {part}}, {1'000, 0}));
  (void)LogLook({document, {second}}, fills::alike(fills::Fill(colour::Colour::black())));
  (void)LogLook({document, {second}}, fills::alike(fills::Outline(5000)));
  EXPECT_TRUE(drawing::dump(document) == before);
  EXPECT_TRUE(liesInSymbol(part));
  EXPECT_FALSE(LogObjectLock({document, {part}}));
}

TEST_F(Symbols, ClosedOnesTakeNothingIn) {
  const WNodeHandle loose =
      document.handles(drawing::add(document, {drawing::curve({900'000, 0})})).front();
  const WNodeHandle part = document.handle(*parts(second).front());
  EXPECT_FALSE(LogInsetraPlaceInside({document, {loose}}, part, false));
  EXPECT_FALSE(LogInsetraStartEdit(document, part));
  // Sent behind or before a part of a closed symbol, the object lands beside the instance as a
  // whole, so both give the same GetAbove() and second keeps its 2 parts.
  ASSERT_TRUE(LogArrangeAfterObject({document, {loose}}, part));
  EXPECT_EQ(loose.GetAbove(), second.GetAbove());
  EXPECT_EQ(parts(second).size(), 2u);
}

// Placing the symbol within itself is refused, but pasting an instance works: it turns into a
// group, one more part beside the two. Second then shows 3 parts as well.
TEST_F(Symbols, ASymbolNeverShowsItself) {
  ASSERT_TRUE(LogInsetraStartEdit(document, first));
  EXPECT_FALSE(LogSymbolPlace(document, definition, {}));
  // Pasted into itself it comes as ordinary objects.
  ASSERT_TRUE(Unlogged::edit(document, [&](document::Draft& draft) {
    return document::insertObjects(draft, version(), {second.GetStaticID()}).result();
  }));
  EXPECT_EQ(parts(first).size(), 3u);
  EXPECT_EQ(parts(first).back()->treeNodeType, document::TreeNodeType::group);
  EXPECT_EQ(parts(second).size(), 3u);
}

TEST_F(Symbols, InstancesOutliveTheirDefinitionAsGroups) {
  ASSERT_TRUE(LogDistortMatrix({document, {second}}, Matrix::rotation(30)));
  const Rect box = second.GetObjectBBox();
  // Its transparency lies as the instance did.
  const Matrix place = node(second).transformation;
  ASSERT_TRUE(LogSymbolDelete({document, {definition}}));
  EXPECT_EQ(second.GetTreeNodeType(), document::TreeNodeType::group);
  EXPECT_EQ(node(second).transformation, place);
  EXPECT_EQ(second.GetObjectBBox(), box);
  // As a group it has its parts as direct children; the level in between, which parts() goes
  // through, is gone.
  EXPECT_EQ(node(second).children.size(), 2u);
}

TEST_F(Symbols, OtherDrawingsTakeTheDefinitionOnce) {
  ZAdadTransDoc other;
  const auto paste = [&] {
    NodeId pasted = document::noNode;
    EXPECT_TRUE(Unlogged::edit(other, [&](document::Draft& draft) {
      pasted = insertObjects(draft, version(), {second.GetStaticID()})->front();
      return Result();
    }));
    return other.handle(pasted);
  };
  const WNodeHandle one = paste(), two = paste();
  EXPECT_EQ(SymbolHelper::GetDefinitions(other).size(), 1u);
  ASSERT_TRUE(LogInsetraStartEdit(other, one));
  const Node& group = *groupInside(other.version(), *other.version().find(one.GetStaticID()));
  // This is the right curve: moved by 1,000, it widens the symbol from 30,000 to 31,000. Both
  // pasted instances show it, as they share one definition, while second in the first drawing
  // keeps its width.
  ASSERT_TRUE(LogDistortMove({other, {other.handle(group.children.front())}}, {1'000, 0}));
  EXPECT_EQ(two.GetObjectBBox().width(), 31'000);
  EXPECT_EQ(second.GetObjectBBox().width(), 30'000);
}

TEST_F(Symbols, TheirColourStylesAreThoseOfTheDrawingIntoWhichTheyCome) {
  const auto red = colour::Colour::rgb(255, 0, 0), blue = colour::Colour::rgb(0, 0, 255);
  styles::ColourStyles styles;
  const auto steel = styles.add({.name = "Steel", .colour = red, .shades = {}});
  ASSERT_TRUE(LogColorStylesUpdate(document, {std::make_shared<styles::ColourStyles>(styles)}));
  fills::Fill fill(red);
  fill.setStyleOf(0, steel);
  ASSERT_TRUE(LogInsetraStartEdit(document, first));
  ASSERT_TRUE(LogLook({document, {document.handle(*parts(first).back())}}, fills::alike(fill)));
  ASSERT_TRUE(LogInsetraStopEdit(document));

  ZAdadTransDoc other;
  // The first drawing was given a copy of the styles, so this leaves its steel red. The two
  // drawings then know the same style id with different colours.
  ASSERT_TRUE(styles.recolour(steel, blue, *colour::Conversion::plain()));
  ASSERT_TRUE(LogColorStylesUpdate(other, {std::make_shared<styles::ColourStyles>(styles)}));
  NodeId pasted = document::noNode;
  ASSERT_TRUE(Unlogged::edit(other, [&](document::Draft& draft) {
    pasted = insertObjects(draft, version(), {second.GetStaticID()})->front();
    return Result();
  }));
  const auto colour = [&] {
    const Node& group = *groupInside(other.version(), *other.version().find(pasted));
    return *other.version().find(group.children.front())->fill->colours().front();
  };
  // The style of the receiving drawing wins over the red that the fill brought along, and opening
  // the symbol must not bring the red back.
  EXPECT_EQ(colour(), blue);
  ASSERT_TRUE(LogInsetraStartEdit(other, other.handle(pasted)));
  EXPECT_EQ(colour(), blue);
}

TEST_F(Symbols, ShadesComeAlongToAStyleThatIsKnownThere) {
  const auto red = colour::Colour::rgb(255, 0, 0), pale = colour::Colour::rgb(255, 128, 128);
  styles::ColourStyles styles;
  const auto steel = styles.add({.name = "Steel", .colour = red, .shades = {}});
  ZAdadTransDoc other;
  // Handed over before the shade is added, so the other drawing knows steel without it. The fill
  // later arrives with a shade whose parent is already there under the same id.
  ASSERT_TRUE(LogColorStylesUpdate(other, {std::make_shared<styles::ColourStyles>(styles)}));
  const auto shade = styles.add({.name = "Pale", .colour = pale, .shades = {}}, steel);
  ASSERT_TRUE(LogColorStylesUpdate(document, {std::make_shared<styles::ColourStyles>(styles)}));
  fills::Fill fill(pale);
  fill.setStyleOf(0, shade);
  const WNodeHandle part = document.handle(drawing::add(document, {drawing::curve({})}).front());
  ASSERT_TRUE(LogLook({document, {part}}, fills::alike(fill)));
  NodeId pasted = document::noNode;
  ASSERT_TRUE(Unlogged::edit(other, [&](document::Draft& draft) {
    pasted = insertObjects(draft, version(), {part.GetStaticID()})->front();
    return Result();
  }));
  const styles::ColourStyles& there = *other.version().data().colourStyles;
  ASSERT_TRUE(there.find(shade));
  EXPECT_EQ(there.parentOf(shade)->id, steel);
  EXPECT_EQ(other.version().find(pasted)->fill->styleOf(0), shade);
}

TEST_F(Symbols, TextOfADefinitionTakesStylesAlthoughItLiesOnNoLayer) {
  const WNodeHandle text = createFramedText(document, {0, 900'000, 600'000, 0});
  const WNodeHandle label = *LogSymbolCreate({document, {text}}, "Label");
  const WNodeHandle shown = SymbolHelper::GetSymbolDefinitionFromSymbolInstance(label);
  const WNodeHandle inside = document.handle(node(shown).children.front());
  ASSERT_EQ(inside.GetPathType(), document::PathType::paragraphText);
  ASSERT_TRUE(LogStyleNew(document, styles::Kind::paragraphText, "Caption", {}));
  ASSERT_TRUE(LogStyleApply({document, {inside}}, "Caption"));
  EXPECT_EQ(styleOf(version(), node(inside))->GetName(), "Caption");

  ZAdadTransDoc other;
  // Only the definition is brought over, without an instance on a page. The style that the text in
  // it uses has to come along all the same.
  ASSERT_TRUE(Unlogged::edit(other, [&](document::Draft& draft) {
    bringSymbols(draft, version(), {shown.GetStaticID()});
    return Result();
  }));
  EXPECT_TRUE(other.version().data().styles->GetStyle("Caption"));
}
