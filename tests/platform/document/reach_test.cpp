// Whom what keeps off, and what holds for all that goes through a drawing, wherever objects lie.
#include "document/Reach.h"

#include <gmock/gmock.h>

#include <unordered_set>

#include "document/Measure.h"
#include "document/TransactionTable.h"
#include "document/Within.h"
#include "harness/Seeds.h"
#include "platform/document/Drawing.h"
#include "platform/document/RandomSteps.h"

using document::Bar;
using document::Bars;
using document::Node;
using document::NodeId;
using document::Spot;

namespace {

using Put = std::function<WNodeHandle(ZAdadTransDoc& document, WNodeHandle object)>;

WNodeHandle another(ZAdadTransDoc& document) {
  return document.handle(drawing::add(document, {drawing::curve({})}).front());
}

WNodeHandle onLayer(ZAdadTransDoc&, WNodeHandle object) {
  return object;
}
WNodeHandle locked(ZAdadTransDoc& document, WNodeHandle object) {
  EXPECT_TRUE(LogObjectLock({document, {object}}));
  return object;
}
WNodeHandle inGroup(ZAdadTransDoc& document, WNodeHandle object) {
  EXPECT_TRUE(LogGroup({document, {object, another(document)}}));
  return object;
}
WNodeHandle inLockedGroup(ZAdadTransDoc& document, WNodeHandle object) {
  EXPECT_TRUE(LogObjectLock({document, {inGroup(document, object).GetAbove()}}));
  return object;
}
WNodeHandle inContainer(ZAdadTransDoc& document, WNodeHandle object) {
  EXPECT_TRUE(LogInsetraPlaceInside({document, {object}}, another(document), false));
  return object;
}
WNodeHandle inRollover(ZAdadTransDoc& document, WNodeHandle object) {
  EXPECT_TRUE(LogROCreate({document, {object}}));
  return object;
}
/// The copy that the page shows.
WNodeHandle inSymbol(ZAdadTransDoc& document, WNodeHandle object) {
  const auto symbol = LogSymbolCreate({document, {object}}, "");
  EXPECT_TRUE(symbol);
  NodeId shown = document::noNode;
  for (const Node* node : document.version().drawn(
           *document.version().find(document.version().data().activePage), symbol->GetObjectBBox()))
    shown = node->id;
  return document.handle(shown);
}
WNodeHandle onSharedLayer(ZAdadTransDoc& document, WNodeHandle object) {
  EXPECT_TRUE(LogLayerOnAllPages(document, object.GetAbove(), true));
  return object;
}
WNodeHandle onHiddenLayer(ZAdadTransDoc& document, WNodeHandle object) {
  EXPECT_TRUE(LogLayerVisible(document, object.GetAbove(), false));
  return object;
}
WNodeHandle onLockedLayer(ZAdadTransDoc& document, WNodeHandle object) {
  EXPECT_TRUE(LogLayerEditable(document, object.GetAbove(), false));
  return object;
}
WNodeHandle onAnotherPage(ZAdadTransDoc& document, WNodeHandle object) {
  EXPECT_TRUE(LogPageCreate(document, {}));
  return object;
}
WNodeHandle inAnotherFrame(ZAdadTransDoc& document, WNodeHandle object) {
  EXPECT_TRUE(LogObjectTimeLine({document, {object}}, {5, 9}));
  return object;
}
WNodeHandle seenFaintly(ZAdadTransDoc& document, WNodeHandle object) {
  document.SetShownFrames({.active = 4, .behind = 2});
  return inAnotherFrame(document, object);
}
WNodeHandle besideAnOpenContainer(ZAdadTransDoc& document, WNodeHandle object) {
  const WNodeHandle inside = inContainer(document, another(document));
  EXPECT_TRUE(LogInsetraStartEdit(document, inside.GetAbove().GetAbove()));
  return object;
}

struct Place {
  const char* name;
  Put put;
  const char* freeTo;
};

/// An object on the layer of a new drawing, put somewhere.
WNodeHandle placed(ZAdadTransDoc& document, const Place& place, Node node = drawing::curve({})) {
  return place.put(document, document.handle(drawing::add(document, {std::move(node)}).front()));
}

const Place places[] = {
    {"on a layer", onLayer, "see choose click select change move"},
    {"locked", locked, "see choose click"},
    {"in a group", inGroup, "see choose click select change move"},
    {"in a locked group", inLockedGroup, "see choose click"},
    {"in a container", inContainer, "see choose click select change move"},
    {"in a rollover", inRollover, "see choose click select change move"},
    {"in a symbol", inSymbol, "see choose click"},
    {"on a layer of all pages", onSharedLayer, "see choose click select change move"},
    {"on a hidden layer", onHiddenLayer, "change move"},
    {"on a locked layer", onLockedLayer, "see change move"},
    {"on another page", onAnotherPage, "change move"},
    {"in another frame", inAnotherFrame, "change move"},
    {"in a frame beside this one", seenFaintly, "choose click select change move"},
    {"beside an open container", besideAnOpenContainer, "see change move"},
};

}  // namespace

TEST(Reach, DependsOnWhereAnObjectLies) {
  constexpr std::pair<const char*, Bars> wishes[] = {
      {"see", document::toSee},       {"choose", document::toChoose}, {"click", document::toClick},
      {"select", document::toSelect}, {"change", document::toChange}, {"move", document::toMove}};
  for (const Place& place : places) {
    ZAdadTransDoc document;
    const WNodeHandle object = placed(document, place);
    std::string freeTo;
    for (const auto& [name, to] : wishes) {
      if (isFree(document.version(), *document.version().find(object.GetStaticID()), to))
        freeTo += (freeTo.empty() ? "" : " ") + std::string(name);
    }
    EXPECT_EQ(freeTo, place.freeTo) << place.name;
  }
}

TEST(Reach, ColourStylesChangeObjectsWhereverTheyLie) {
  const auto red = colour::Colour::rgb(255, 0, 0), blue = colour::Colour::rgb(0, 0, 255);
  for (const Place& place : places) {
    ZAdadTransDoc document;
    styles::ColourStyles styles;
    const auto steel = styles.add({.name = "Steel", .colour = red, .shades = {}});
    const auto update = [&] {
      return LogColorStylesUpdate(document, {std::make_shared<styles::ColourStyles>(styles)});
    };
    ASSERT_TRUE(update());
    auto fill = std::make_shared<fills::Fill>(red);
    fill->setStyleOf(0, steel);
    Node node = drawing::curve({});
    node.fill = fill;
    const WNodeHandle object = placed(document, place, std::move(node));
    styles.recolour(steel, blue, *colour::Conversion::plain());
    ASSERT_TRUE(update());
    const Node& shown = *document.version().find(object.GetStaticID());
    EXPECT_EQ(*shown.fill->colours().front(), blue) << place.name;
  }
}

TEST(Reach, ACloneOfATextGoesOnFollowingItWhenItsStyleChanges) {
  ZAdadTransDoc document;
  NodeId text = document::noNode;
  ASSERT_TRUE(document.edit([&](document::Draft& draft) {
    text = addText(draft, text::Story::of("old words"), {}, {},
                   Spot::frontOf(placeOfNewObjects(draft.version())));
    return Result();
  }));
  const auto clones = LogClone({document, {document.handle(text)}}, {0, 100'000});
  ASSERT_TRUE(clones);
  TXT_Attributes attributes;
  attributes.character.fill = std::make_shared<fills::Fill>(colour::Colour::rgb(255, 0, 0));
  attributes.set.add(text::Field::fill);
  const std::string style =
      document.version().data().styles->defaultOf(styles::Kind::artisticText)->GetName();
  ASSERT_TRUE(LogStyleUpdate(document, style, attributes));
  ASSERT_TRUE(document.edit([&](document::Draft& draft) {
    setStory(draft, text, text::Story::of("new words"));
    return Result();
  }));
  EXPECT_EQ(document.version().find(clones->front().GetStaticID())->details->story->text(),
            "new words");
}

namespace {

/// Whether the operation changes what it is given, and nothing else.
bool isAboutObjects(const document::TransactionType& type) {
  return type.scope == document::onObjects || type.scope == document::onPlaces;
}

bool hasAnotherLook(const document::Change& change) {
  return change.before && change.after &&
         (change.before->fill != change.after->fill ||
          change.before->outline != change.after->outline);
}

class ReachWalk : public testing::TestWithParam<int> {};

}  // namespace

TEST_P(ReachWalk, WhatIsSelectedIsSeenAndWhatIsLockedKeepsItsLook) {
  RandomSteps walk(GetParam());
  ZAdadTransDoc& document = walk.document;
  const document::TransactionType* last = nullptr;
  const Subscription listening = document.stepDone.listen(
      [&](const document::StepNews& step) { last = &step.transactions.back()->type(); });
  for (int i = 0; i < 1500; ++i) {
    walk.prepare();
    const document::Version before = document.latest();
    if (!walk.next()) continue;
    const document::Version& version = document.version();
    if (!last) continue;
    const document::TransactionType& type = *last;
    for (const NodeId id : document.selection().ids())
      ASSERT_TRUE(isFree(version, *version.find(id), document::toStay)) << i << type.name;
    for (const document::Change& change : diff(before, version)) {
      if (!isAboutObjects(type) || !hasAnotherLook(change)) continue;
      const Bars bars = barsOf(before, *change.before);
      const bool isOfOthers = bars.hasAny({Bar::part, Bar::copy, Bar::noPage}) ||
                              (change.before->details && !change.before->details->links.isEmpty());
      ASSERT_TRUE(isOfOthers || !bars.has(Bar::locked)) << i << type.name;
    }
    constexpr int stepsToAll = 10;
    if (i % stepsToAll != 0) continue;
    constexpr std::int32_t far = 2'000'000'000;
    std::unordered_set<NodeId> painted;
    for (const Node* node :
         version.drawn(*version.find(version.data().activePage), {-far, far, far, -far}))
      painted.insert(node->id);
    document::forEachInDrawing(version, [&](const Node& node) {
      if (!isPlaced(node)) return;
      ASSERT_EQ(painted.contains(node.id), isFree(version, node, document::toSee)) << i;
    });
  }
}

INSTANTIATE_TEST_SUITE_P(Seeds, ReachWalk, seeds(10));
