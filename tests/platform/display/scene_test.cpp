// What a scene shows, besides what the objects look like.
#include "display/Scene.h"

#include <gtest/gtest.h>

#include "display/Canvas.h"
#include "display/DottedFrame.h"
#include "display/Painting.h"
#include "display/Renderer.h"
#include "document/DocumentData.h"
#include "document/LayerData.h"
#include "document/PageTree.h"
#include "document/TextFrames.h"
#include "document/ZAdadTransDoc.h"
#include "fills/Fill.h"
#include "fills/Lens.h"
#include "harness/Unlogged.h"
#include "platform/geometry/shapes.h"

using display::Pixel;
using display::Scene;
using document::Node;
using document::NodeId;

namespace {

constexpr Pixel red = display::pixel(255, 0, 0);
constexpr Pixel green = display::pixel(0, 255, 0);
constexpr Pixel blue = display::pixel(0, 0, 255);

/// Ten units to the pixel, and the zero point in the middle.
constexpr PixelSize size{100, 100};
// Pixel rows grow downwards: (-200, 0) is at pixel (30, 50) and (0, 300) at (50, 20).
constexpr Matrix toPixels{0.1, 0, 50, 0, -0.1, 50};

// Gives each test an empty document, squares to put in it and the colour of a single place. The
// tests choose places where only one order or one way of cutting off gives the expected colour.
class SceneTest : public testing::Test {
 protected:
  /// A square of 20 pixels.
  NodeId add(Pixel colour, Point centre, NodeId parent) {
    Node node;
    node.path = std::make_shared<const geometry::Path>(shapes::rectangle(-100, -100, 100, 100));
    // The path lies around zero and the transformation brings it to its place. Centres are counted
    // from the page's zero point, also for objects inside others.
    node.transformation = Matrix::translation(centre.x, centre.y);
    fills::Fill fill(colour::Colour::rgb(colour >> 16 & 255, colour >> 8 & 255, colour & 255));
    // This makes no difference until a scene's look shows overprinting, which one test below turns
    // on.
    fill.overprints = true;
    node.fill = std::make_shared<const fills::Fill>(fill);
    // Stays noNode if the edit fails, since the ASSERT in edit returns from edit alone and not
    // from the test.
    NodeId id = document::noNode;
    edit([&](document::Draft& draft) {
      id = draft.add(std::move(node), document::Spot::frontOf(parent));
    });
    return id;
  }
  template <class Change>
  void edit(Change&& change) {
    ASSERT_TRUE(Unlogged::edit(document_, [&](document::Draft& draft) {
      change(draft);
      return Result();
    }));
  }

  NodeId layer() const { return document_.version().data().activeLayer; }
  // Holds the version of this moment, so a test that edits afterwards needs a new scene or must
  // set the version again.
  Scene scene() const {
    return {.version = document_.latest(), .pages = {{document_.version().data().activePage, {}}}};
  }
  /// The colour of a place on the page.
  static Pixel at(const Scene& scene, Point place) {
    // The place must fall on a pixel from 0 to 99 both ways, as the row is read without a check.
    const Point pixel = toPixels.map(place);
    return display::pictureOf(scene, toPixels, size).row(pixel.y)[pixel.x];
  }

  ZAdadTransDoc document_;
};

}  // namespace

TEST_F(SceneTest, HidesAndChoosesObjectsWithWhatLiesInThem) {
  Node group;
  group.treeNodeType = document::TreeNodeType::group;
  NodeId both = document::noNode;
  // The red square goes into the group and the blue one beside it on the layer, so the two places
  // tell whether a choice reaches what a group holds and spares the rest.
  edit([&](document::Draft& draft) { both = draft.add(group, document::Spot::frontOf(layer())); });
  add(red, {-200, 0}, both);
  const NodeId right = add(blue, {200, 0}, layer());

  Scene scene = this->scene();
  scene.hidden = {both};
  EXPECT_EQ(at(scene, {-200, 0}), display::white);
  EXPECT_EQ(at(scene, {200, 0}), blue);
  scene.hidden = {};
  scene.only = {both};
  EXPECT_EQ(at(scene, {-200, 0}), red);
  EXPECT_EQ(at(scene, {200, 0}), display::white);
  scene.only = {};
  // Objects in front of this one are left out. The blue square was added later and lies in front
  // of the group, so it goes.
  scene.frontmost = both;
  EXPECT_EQ(at(scene, {-200, 0}), red);
  EXPECT_EQ(at(scene, {200, 0}), display::white);
  scene.frontmost = document::noNode;
  edit([&](document::Draft& draft) {
    draft.change(right, [](Node& node) { node.flags.isPrintableItself = false; });
  });
  // Without this the scene would still show the version in which the blue square is printable.
  scene.version = document_.latest();
  scene.onlyPrintable = true;
  EXPECT_EQ(at(scene, {-200, 0}), red);
  EXPECT_EQ(at(scene, {200, 0}), display::white);
}

TEST_F(SceneTest, WhatIsChosenInAContainerIsDrawnWholeAndWithoutIt) {
  // From left to right the container reaches from -100 to 100, the inner square from -50 to 150
  // and the small one from 20 to 220.
  const NodeId container = add(red, {}, layer());
  const NodeId inner = add(blue, {50, 0}, container);
  const NodeId small = add(green, {120, 0}, inner);

  Scene scene = this->scene();
  // Both squares inside reach 120, but the container ends at 100 and cuts them off.
  EXPECT_EQ(at(scene, {120, 0}), display::white);
  scene.only = {inner};
  EXPECT_EQ(at(scene, {-75, 0}), display::white) << "the container's fill";
  EXPECT_EQ(at(scene, {120, 0}), green) << "cut off by the container";
  // 180 is within the small square but beyond 150, where the inner one ends, so what was chosen
  // still cuts off its own contents.
  EXPECT_EQ(at(scene, {180, 0}), display::white) << "not cut off by what was chosen";
  scene.only = {small};
  EXPECT_EQ(at(scene, {180, 0}), green);
}

/// Handles, printers and other programs lay it so.
TEST_F(SceneTest, AFillLiesOverTheWholeObjectAlsoWhereItIsOpen) {
  const NodeId shape = add(red, {}, layer());
  edit([&](document::Draft& draft) {
    draft.change(shape, [](Node& node) {
      // Changed on a copy, because earlier versions may share the path.
      auto path = std::make_shared<geometry::Path>(*node.path);
      path->moveTo({100, 0});
      path->lineTo({400, 0});
      node.path = std::move(path);
      fills::Fountain halves;
      halves.stops = {{colour::Colour::rgb(255, 0, 0), 0}, {colour::Colour::rgb(0, 0, 255), 100}};
      // Two steps give two plain halves, red and blue, whose border shows how wide the fill takes
      // the object to be.
      halves.steps = 2;
      fills::Fill fill;
      fill.content = halves;
      node.fill = std::make_shared<const fills::Fill>(fill);
    });
  });
  // With the open line the object reaches from -100 to 400, so the halves meet at 150 and 50 is
  // red. Measured by the closed square alone they would meet at 0, and 50 would be blue.
  EXPECT_EQ(at(scene(), {50, 50}), red);
}

/// As a marker on words, which other programs cut out by itself.
TEST_F(SceneTest, WhatMergesInAContainerDoesSoWithAllBelowIt) {
  add(display::pixel(255, 255, 0), {-50, 0}, layer());
  const NodeId container = add(red, {}, layer());
  const NodeId marker = add(display::pixel(0, 255, 255), {}, container);
  edit([&](document::Draft& draft) {
    // Without a fill the container has nothing of its own for the marker to merge with.
    draft.change(container, [](Node& node) { node.fill = nullptr; });
    draft.changeDetails(marker, [](document::Details& details) {
      details.transparency = std::make_shared<const fills::Transparency>(
          fills::Transparency{.start = 0, .mergeMode = fills::MergeMode::multiply});
    });
  });
  const auto expectMerged = [&] {
    // At -20 the marker lies over yellow, and cyan multiplied by yellow is green. At 80 there is
    // only white below it, so cyan stays as it is.
    EXPECT_EQ(at(scene(), {-20, 0}), green);
    EXPECT_EQ(at(scene(), {80, 0}), display::pixel(0, 255, 255));
  };
  expectMerged();
  edit([&](document::Draft& draft) {
    draft.changeDetails(container, [](document::Details& details) {
      // The container now has a transparency of its own, and even so the marker must merge with
      // the yellow square below the container.
      details.transparency =
          std::make_shared<const fills::Transparency>(fills::Transparency{.start = 0});
    });
  });
  expectMerged();
}

TEST_F(SceneTest, ALensShowsNothingElseOnAClearBackgroundEither) {
  add(red, {}, layer());
  const NodeId glass = add(red, {}, layer());
  edit([&](document::Draft& draft) {
    draft.changeDetails(glass, [](document::Details& details) {
      details.lens = std::make_shared<const fills::Lens>(
          fills::Lens{.kind = fills::LensKind::magnify, .rate = 1, .viewPoint = Point{300, 300}});
    });
  });
  Scene scene = this->scene();
  for (const Pixel background : {display::white, display::clearPixel}) {
    scene.background = background;
    EXPECT_EQ(at(scene, {}), background);
  }
}

TEST_F(SceneTest, AMagnifyingGlassThatIsDrawnAloneShowsWhatLiesBelow) {
  add(red, {}, layer());
  const NodeId glass = add(green, {}, layer());
  edit([&](document::Draft& draft) {
    draft.changeDetails(glass, [](document::Details& details) {
      details.lens = std::make_shared<const fills::Lens>(
          fills::Lens{.kind = fills::LensKind::magnify, .rate = 2});
    });
  });
  Scene scene = this->scene();
  scene.only = {glass};
  // Red comes from the square that wasn't chosen: the lens still looks at what lies below it,
  // though that isn't drawn beside it.
  EXPECT_EQ(at(scene, {}), red);
}

TEST_F(SceneTest, ARendererDrawsAnewWhatIsHiddenOrShown) {
  const NodeId square = add(red, {}, layer());
  display::Renderer renderer;
  renderer.move(toPixels, size);
  Scene scene = this->scene();
  // The version stays the same throughout, so the renderer has to notice a change in the list of
  // hidden objects alone.
  for (const auto& [hidden, colour] :
       {std::pair{std::vector<NodeId>(), red}, {{square}, display::white}, {{}, red}}) {
    scene.hidden = hidden;
    renderer.show(scene);
    renderer.finish();
    renderer.read([&](const display::Pixels& picture) { EXPECT_EQ(picture.row(50)[50], colour); });
  }
}

TEST_F(SceneTest, ARendererDrawsAnewWhatHasTheColourOfItsLayer) {
  NodeId group = document::noNode, coloured = document::noNode;
  edit([&](document::Draft& draft) {
    Node node;
    node.treeNodeType = document::TreeNodeType::group;
    group = draft.add(std::move(node), document::Spot::frontOf(layer()));
    const NodeId added = document::addLayer(draft, {.name = "Coloured", .colour = {}, .flags = {}});
    const Node& page = *draft.find(draft.version().data().activePage);
    // The layer that was added and its place on a page are different nodes. Objects go into the
    // one on the page.
    coloured = layerOnPage(draft.version(), page, added)->id;
  });
  // The sketch of a container is kept.
  add(green, {100, 0}, add(red, {}, group));
  const auto show = [&](bool overrides) {
    edit([&](document::Draft& draft) {
      draft.changeDetails(coloured, [&](document::Details& details) {
        // The layer's data is shared with earlier versions, so it is copied before it is changed.
        auto layer = std::make_shared<document::LayerData>(*details.layer);
        layer->colour = colour::Colour::rgb(0, 0, 255);
        layer->overridesColours = overrides;
        details.layer = std::move(layer);
      });
    });
  };
  show(true);
  display::Renderer renderer;
  renderer.move(toPixels, size);
  const auto edge = [&] {
    Scene scene = this->scene();
    scene.aids.layerColours = true;
    renderer.show(scene);
    renderer.finish();
    Pixel colour = 0;
    // Column 40 is at -100, the left edge of the red square. The green one inside it begins at 0
    // and doesn't reach so far.
    renderer.read([&](const display::Pixels& picture) { colour = picture.row(50)[40]; });
    return colour;
  };
  EXPECT_EQ(edge(), red);
  // Nothing in the group itself changes, only the layer above it, and still its objects must be
  // drawn anew.
  edit([&](document::Draft& draft) { draft.move(group, document::Spot::frontOf(coloured)); });
  EXPECT_EQ(edge(), blue);
  // Now the objects don't even move: the change is in the layer's data alone.
  show(false);
  EXPECT_EQ(edge(), red);
}

TEST_F(SceneTest, DecorationsLieBehindBetweenAndInFrontOfObjects) {
  add(red, {-200, 0}, layer());
  const auto stripe = [](int y, Pixel colour) {
    // Captured by value, because the function returned here is called after stripe has ended. The
    // stripe is given in units, but its height of four pixels doesn't depend on the scale.
    return [=](display::Canvas& canvas, const Matrix& toPixels) {
      const Point left = toPixels.map(Point{-400, y});
      const Point right = toPixels.map(Point{400, y});
      canvas.fill({left.x, left.y - 2, right.x, left.y + 2}, colour);
    };
  };
  Scene scene = this->scene();
  // The first stripe lies behind the objects, the second belongs to the layer and lies behind the
  // objects on it, and the third is in front of them. The square reaches from -100 to 100 in
  // height and so crosses all three.
  scene.decorations = {{.draw = stripe(50, green)},
                       {.layer = layer(), .draw = stripe(0, green)},
                       {.isInFront = true, .draw = stripe(-50, blue)},
                       display::dottedFrame({-450, 450, 450, -450}, blue)};
  EXPECT_EQ(at(scene, {-200, 50}), red);
  EXPECT_EQ(at(scene, {200, 50}), green);
  EXPECT_EQ(at(scene, {-200, 0}), red);
  EXPECT_EQ(at(scene, {200, 0}), green);
  EXPECT_EQ(at(scene, {-200, -50}), blue);
  EXPECT_EQ(at(scene, {-450, 450}), blue);
  // The corner at pixel 5 has a dot, and two pixels further on there is a gap.
  EXPECT_EQ(at(scene, {-430, 450}), display::white);
}

TEST_F(SceneTest, PagesFaceEachOtherAndShareTheMasterPage) {
  const NodeId first = document_.version().data().activePage;
  NodeId second = document::noNode;
  edit([&](document::Draft& draft) {
    second = document::addPage(draft, draft.version().data().newPage);
  });
  add(red, {}, layer());
  NodeId masterLayer = document::noNode;
  edit([&](document::Draft& draft) {
    masterLayer =
        document::addLayer(draft, {.name = "Frame", .colour = {}, .flags = {.master = true}});
  });
  add(blue, {0, 300}, masterLayer);
  Scene scene = this->scene();
  // Each page is shifted by its own offset, so the zero point of the first appears at -200 and
  // that of the second at 200. The one blue object on the master layer is thus seen twice, the red
  // one once.
  scene.pages = {{first, {-200, 0}}, {second, {200, 0}}};
  EXPECT_EQ(at(scene, {-200, 0}), red);
  EXPECT_EQ(at(scene, {200, 0}), display::white);
  EXPECT_EQ(at(scene, {-200, 300}), blue);
  EXPECT_EQ(at(scene, {200, 300}), blue);
}

TEST_F(SceneTest, ShowsInksOnEachOther) {
  add(green, {}, layer());
  add(red, {}, layer());
  Scene scene = this->scene();
  EXPECT_EQ(at(scene, {}), red);
  scene.look.showsOverprint = true;
  // Green ink lets only green light through and red ink only red, so where both lie nothing is
  // left and the place is black.
  EXPECT_EQ(at(scene, {}), display::pixel(0, 0, 0));
}

TEST_F(SceneTest, LettersHaveAWholeOutlineWhichMayLieBehindThemAll) {
  NodeId text = document::noNode;
  edit([&](document::Draft& draft) {
    text =
        document::addText(draft, text::Story::of("HH"), {}, {}, document::Spot::frontOf(layer()));
  });
  // Sets the outline anew on the same text, so that the pictures differ only by what the arguments
  // say.
  const auto seenWith = [&](bool grows, bool isBehind, std::int32_t width) {
    fills::Outline outline(width, colour::Colour::rgb(255, 0, 0));
    outline.scalesWithObject = grows;
    outline.behindFill = isBehind;
    edit([&](document::Draft& draft) {
      draft.change(text, [&](Node& node) {
        node.fill = std::make_shared<const fills::Fill>(colour::Colour::rgb(0, 255, 0));
        node.outline = std::make_shared<const fills::Outline>(outline);
      });
    });
    return display::pictureOf(scene(), {0.002, 0, 10, 0, -0.002, 90}, size).pixels;
  };
  const auto usual = seenWith(false, false, 4000);
  EXPECT_NE(std::ranges::count(usual, red), 0);
  // The text hasn't been scaled, so an outline that grows with it must look like one that doesn't.
  EXPECT_EQ(seenWith(true, false, 4000), usual);
  // Broad enough for the letter beside it.
  const auto letters = std::ranges::count(seenWith(false, true, 1), green);
  EXPECT_GT(letters, std::ranges::count(usual, green));
  // A width of 20'000 units is 40 pixels, of which 20 spread outwards from each letter. If the
  // letters were drawn one after the other, the second outline would cover part of the first
  // letter and the count would drop.
  EXPECT_EQ(std::ranges::count(seenWith(false, true, 20000), green), letters);
}

TEST_F(SceneTest, AnOutlineBehindItsFillStaysThereWhenTheFillIsClearOrHoldsSomething) {
  const NodeId plate = add(green, {}, layer());
  edit([&](document::Draft& draft) {
    // On the left edge at -100 the outline covers -130 to -70. The half from -100 to -70 lies
    // under the fill.
    fills::Outline outline(60, colour::Colour::rgb(255, 0, 0));
    outline.behindFill = true;
    draft.change(
        plate, [&](Node& node) { node.outline = std::make_shared<const fills::Outline>(outline); });
  });
  add(blue, {}, plate);
  // The blue square covers the plate exactly, so red here would mean that the outline was drawn
  // after the contents.
  EXPECT_EQ(at(scene(), {-85, 0}), blue);
  edit([&](document::Draft& draft) {
    draft.remove(draft.version().find(plate)->children.front());
    fills::Transparency half{.part = fills::Transparency::Part::fill};
    draft.changeDetails(plate, [&](document::Details& details) {
      details.transparency = std::make_shared<const fills::Transparency>(half);
    });
  });
  EXPECT_NE(at(scene(), {-85, 0}), red);
  // The outer half of the outline isn't under the fill, so it must stay plain red.
  EXPECT_EQ(at(scene(), {-115, 0}), red);
}
