// Whom what keeps off, and what holds for all that goes through a drawing, wherever objects lie.
#include "document/Reach.h"

#include <gmock/gmock.h>

#include <unordered_set>

#include "document/Measure.h"
#include "document/TransactionTable.h"
#include "document/Within.h"
#include "harness/Laws.h"
#include "harness/Seeds.h"
#include "harness/Unlogged.h"
#include "platform/document/Drawing.h"
#include "platform/document/RandomSteps.h"
#include "styles/WStyleList.h"

using document::Bar;
using document::Bars;
using document::Node;
using document::NodeId;
using document::Spot;

namespace {

using Put = std::function<WNodeHandle(ZAdadTransDoc& document, WNodeHandle object)>;

// Adds a second plain curve, which the helpers below use as a group's other member, as a
// container, or as something to put in one.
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
  // inGroup() returns the object itself, so GetAbove() is what reaches the group. The lock goes on
  // that group, and the object is barred through what lies above it.
  EXPECT_TRUE(LogObjectLock({document, {inGroup(document, object).GetAbove()}}));
  return object;
}
WNodeHandle inContainer(ZAdadTransDoc& document, WNodeHandle object) {
  // The fresh object from another() becomes the container and the given one goes inside, so the
  // returned handle names the contents.
  EXPECT_TRUE(LogInsetraPlaceInside({document, {object}}, another(document), false));
  return object;
}
WNodeHandle inRollover(ZAdadTransDoc& document, WNodeHandle object) {
  EXPECT_TRUE(LogROCreate({document, {object}}));
  return object;
}
/// The copy that the page shows.
WNodeHandle inSymbol(ZAdadTransDoc& document, WNodeHandle object) {
  // The handle to test is not the one passed in. The loop goes through what the active page draws
  // within the symbol's box and keeps the last node. If nothing were drawn there, noNode would
  // remain.
  const auto symbol = LogSymbolCreate({document, {object}}, "");
  EXPECT_TRUE(symbol);
  NodeId shown = document::noNode;
  for (const Node* node : document.version().drawn(
           *document.version().find(document.version().data().activePage), symbol->GetObjectBBox()))
    shown = node->id;
  return document.handle(shown);
}
WNodeHandle onSharedLayer(ZAdadTransDoc& document, WNodeHandle object) {
  // The object lies directly on its layer here, so GetAbove() is the layer. The two helpers after
  // this one depend on the same.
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
  // The object does not move. The new page comes to the front, and that leaves the object on
  // another page.
  EXPECT_TRUE(LogPageCreate(document, {}));
  return object;
}
WNodeHandle inAnotherFrame(ZAdadTransDoc&, WNodeHandle object) {
  EXPECT_TRUE(LogObjectTimeLine(object, {5, 9}));
  return object;
}
WNodeHandle seenFaintly(ZAdadTransDoc& document, WNodeHandle object) {
  // Frame 4 is active while the object gets the time line {5, 9}, so it lies just beside the frame
  // being worked on. The table expects that it can be chosen and changed there but does not count
  // as seen.
  document.SetShownFrames({.active = 4, .behind = 2});
  return inAnotherFrame(document, object);
}
WNodeHandle besideAnOpenContainer(ZAdadTransDoc& document, WNodeHandle object) {
  // Another object is put in a container, and that container is opened for editing. The contents
  // lie two levels below it, hence GetAbove() twice. The tested object stays outside.
  const WNodeHandle inside = inContainer(document, another(document));
  EXPECT_TRUE(LogInsetraStartEdit(document, inside.GetAbove().GetAbove()));
  return object;
}

// One row of the table. The words in freeTo are compared as one string, so they must stand in the
// order of the wishes in the test: see, choose, click, select, change, move. A word left out means
// that something keeps the object off.
struct Place {
  const char* name;
  Put put;
  const char* freeTo;
};

/// An object on the layer of a new drawing, put somewhere.
WNodeHandle placed(ZAdadTransDoc& document, const Place& place, Node node = drawing::curve({})) {
  // Callers must go on with the handle that put() returns, since for a symbol it is another object
  // than the one added here.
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
    // A new drawing for each row keeps locks, added pages and open containers of one place from
    // reaching the next.
    ZAdadTransDoc document;
    const WNodeHandle object = placed(document, place);
    std::string freeTo;
    for (const auto& [name, to] : wishes) {
      // Each wish is asked by itself, and those that are free are joined with single spaces. For
      // the locked layer, choose, click and select fall out, which leaves "see change move".
      if (isFree(document.version(), *document.version().find(object.GetStaticID()), to))
        freeTo += (freeTo.empty() ? "" : " ") + std::string(name);
    }
    EXPECT_EQ(freeTo, place.freeTo) << place.name;
  }
}

/// Whatever goes through all of a drawing does the same to each object.
TEST(Reaching, DependsNowhereOnThePlace) {
  using colour::Colour;
  // Builds a drawing whose one object carries a colour style, a graphic style and two data fields,
  // changes all of these through operations on the whole drawing, and sums up what the object has
  // become. The same text for every row shows that no place was passed over.
  const auto told = [](const Place& place) {
    ZAdadTransDoc document;
    styles::ColourStyles colours;
    const auto steel =
        colours.add({.name = "Steel", .colour = Colour::rgb(255, 0, 0), .shades = {}});
    // Hands the document a copy, so recolouring the local styles further down reaches the drawing
    // no sooner than the second call.
    const auto update = [&] {
      return LogColorStylesUpdate(document, {std::make_shared<styles::ColourStyles>(colours)});
    };
    EXPECT_TRUE(update());
    EXPECT_TRUE(LogStyleNew(document, styles::Kind::graphic, "Part", {}));
    // The fill begins with the same red as its style. Blue at the end can therefore come from
    // nothing but the update of that style.
    auto fill = std::make_shared<fills::Fill>(Colour::rgb(255, 0, 0));
    fill->setStyleOf(0, steel);
    Node node = drawing::curve({});
    node.fill = fill;
    auto details = std::make_shared<document::Details>();
    details->style = "Part";
    details->data = std::make_shared<const document::ObjectData>(
        document::ObjectData{{"Material", {.text = "C45"}}, {"Price", {.text = "4.50"}}});
    node.details = details;
    const WNodeHandle object = placed(document, place, std::move(node));

    colours.recolour(steel, Colour::rgb(0, 0, 255), *colour::Conversion::plain());
    EXPECT_TRUE(update());
    EXPECT_TRUE(LogStyleRename(document, "Part", "Bolt"));
    EXPECT_TRUE(LogObjectDataFieldRename(document, "Grade", "Material"));
    EXPECT_TRUE(LogObjectDataFieldDelete(document, "Price"));

    const document::Version& version = document.version();
    // Looked up by its id after all operations are done, so this is the object as they left it.
    const Node& now = *version.find(object.GetStaticID());
    std::string all = *now.fill->colours().front() == Colour::rgb(0, 0, 255) ? "blue" : "red";
    all += " " + now.details->style;
    for (const document::Datum& each : *now.details->data) all += " " + each.field;
    // Equal pointers have to lie side by side before unique() can drop them, hence the sort. If
    // the size stays the same, everything() gave no node twice.
    std::vector<const Node*> found = everything(version);
    const std::size_t count = found.size();
    std::ranges::sort(found);
    found.erase(std::ranges::unique(found).begin(), found.end());
    EXPECT_EQ(found.size(), count) << "each once";
    return all;
  };
  // Red has turned blue, Part has become Bolt, Material has become Grade, and Price is gone.
  for (const Place& place : places) EXPECT_EQ(told(place), "blue Bolt Grade") << place.name;
}

// The same node is asked about twice: in the document's own version, where its page is not in
// front, and in one made by atPage() for that page. The name and expected words of the place are
// empty because nothing reads them here.
TEST(Reach, AnotherPageIsSeenAsIfItWereInFront) {
  ZAdadTransDoc document;
  const WNodeHandle object = placed(document, {"", onAnotherPage, ""});
  const document::Version& version = document.version();
  const Node& node = *version.find(object.GetStaticID());
  ASSERT_FALSE(isFree(version, node, document::toSee));
  const document::Version there = version.atPage(*version.pageOf(node));
  EXPECT_TRUE(isFree(there, node, document::toSee | document::toClick));
  EXPECT_TRUE(hasActiveLayer(there, there.data()));
}

// The order matters: the text is cloned, then its style changes, and then its words do. If the
// style update cut the clone's tie to the text, the clone would still say "old words" at the end.
TEST(Reach, ACloneOfATextGoesOnFollowingItWhenItsStyleChanges) {
  ZAdadTransDoc document;
  NodeId text = document::noNode;
  ASSERT_TRUE(Unlogged::edit(document, [&](document::Draft& draft) {
    text = addText(draft, text::Story::of("old words"), {}, {},
                   Spot::frontOf(placeInUse(draft.version())));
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
  ASSERT_TRUE(Unlogged::edit(document, [&](document::Draft& draft) {
    setStory(draft, text, text::Story::of("new words"));
    return Result();
  }));
  EXPECT_EQ(document.version().find(clones->front().GetStaticID())->details->story->text(),
            "new words");
}

namespace {

class ReachWalk : public testing::TestWithParam<int> {};

}  // namespace

// Takes random steps from a seed and asks the laws after each one that succeeds. At every tenth
// number it also compares two independent answers, what drawn() yields for the active page and
// what isFree() says about seeing, for all placed objects.
TEST_P(ReachWalk, WhatIsSelectedIsSeenAndWhatIsLockedKeepsItsLook) {
  RandomSteps walk(GetParam());
  ZAdadTransDoc& document = walk.document;
  KnownBreakers known{};
  Laws laws(document, known);
  for (int i = 0; i < 1500 && !HasFailure(); ++i) {
    walk.prepare();
    // A step that could not be taken is left out entirely, and with it the full comparison if its
    // number was a multiple of ten.
    if (!walk.next()) continue;
    laws.ask(std::to_string(i));
    constexpr int stepsToAll = 10;
    if (i % stepsToAll != 0) continue;
    const document::Version& version = document.version();
    // The largest value is negated rather than the smallest used, because the smallest has no
    // positive counterpart in 32 bits.
    constexpr std::int32_t far = std::numeric_limits<std::int32_t>::max();
    std::unordered_set<NodeId> painted;
    for (const Node* node :
         version.drawn(*version.find(version.data().activePage), {-far, far, far, -far}))
      painted.insert(node->id);
    // Objects on other pages, master pages and in symbols are asked about too, so the comparison
    // also catches something called visible that the active page does not paint.
    for (const NodeId root : {document::pagesRoot, document::masterRoot, document::symbolRoot}) {
      forEachWithin(version, *version.find(root), [&](const Node& node) {
        if (!isPlaced(node)) return;
        // A failed assertion leaves just this lambda. The walk through the tree goes on, and
        // HasFailure() ends the outer loop before the next step.
        ASSERT_EQ(painted.contains(node.id), isFree(version, node, document::toSee))
            << i << " " << kindOf(node) << " in " << kindOf(*version.parent(node));
      });
    }
  }
}

INSTANTIATE_TEST_SUITE_P(Seeds, ReachWalk, seeds(10));
