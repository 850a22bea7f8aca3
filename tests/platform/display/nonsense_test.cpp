// What damaged files may hold, and zooms and sizes that nobody wants: pictures still come, soon,
// and objects beside the damaged ones look as they should.
#include <gtest/gtest.h>

#include "display/Painting.h"
#include "document/DocumentData.h"
#include "document/ZAdadTransDoc.h"
#include "fills/Fill.h"
#include "fills/Lens.h"
#include "fills/Outline.h"
#include "harness/Unlogged.h"
#include "platform/geometry/shapes.h"
#include "platform/raster/Samples.h"

using colour::Colour;
using document::Node;
using fills::Fill;

namespace {

// Near the greatest 32-bit int, 2147483647: the distance from -far to far is 4000000000 and no
// longer fits.
constexpr int far = 2000000000;

// A square of 100000 units around the origin. The nonsense nodes nearly all lie on this same
// place, so they are drawn over each other.
template <class Content>
Node filled(Content content, const Matrix& placement = {}) {
  Fill fill;
  fill.content = std::move(content);
  fill.placement = placement;
  Node node;
  node.path =
      std::make_shared<const geometry::Path>(shapes::rectangle(-50000, -50000, 50000, 50000));
  node.fill = std::make_shared<const Fill>(std::move(fill));
  return node;
}

// The change is made before the outline is copied into its const pointer, which nodes may share.
template <class Change>
Node outlined(Change&& change) {
  fills::Outline outline(5000);
  change(outline);
  Node node;
  node.path = std::make_shared<const geometry::Path>(shapes::circle({}, 50000));
  node.outline = std::make_shared<const fills::Outline>(outline);
  return node;
}

std::vector<Node> nonsense() {
  std::vector<Node> nodes;
  fills::Fountain fountain;
  fountain.stops = {{Colour(), 0}, {Colour(), 100}};
  fountain.edgePad = fills::Fountain::greatestEdgePad;
  fountain.steps = fills::Fountain::mostSteps;
  nodes.push_back(filled(fountain));
  // First a span without length, then one whose length overflows: 1e300 squared is infinite in a
  // double.
  for (const RealPoint end : {RealPoint{}, {1e300, -1e300}}) {
    fountain.span = fills::FountainSpan{{}, end};
    nodes.push_back(filled(fountain));
  }

  fills::DotPattern dots;
  dots.dots = fills::DotPattern::Dots(8, 8);
  // This placement has no inverse. The next has determinant 1, but stretches by 1e300 one way,
  // shrinks by 1e-300 the other and shifts by 1e300.
  nodes.push_back(filled(dots, {0, 0, 0, 0, 0, 0}));
  nodes.push_back(filled(dots, {1e300, 0, 0, 0, 1e-300, 1e300}));
  // Tiles of one unit on this square would be ten thousand million, far too many to draw one by
  // one.
  dots.tiling = {.width = 1, .height = 1, .shift = 100};
  nodes.push_back(filled(dots));
  // Patterns without an image or a drawing to repeat.
  nodes.push_back(filled(fills::ImagePattern{}));
  nodes.push_back(filled(fills::DrawingPattern{}));
  fills::Texture texture;
  // Dividing by the resolution would give no usable size.
  texture.resolution = 0;
  nodes.push_back(filled(texture));

  fills::Hatch hatch;
  hatch.lines[0].spacing = 1;
  // An ordinary scale, none, a mirrored one, and two that take the spacing to the ends of what a
  // double holds.
  for (const double scale : {1.0, 0.0, -1.0, 1e-300, 1e300}) {
    hatch.scale = scale;
    nodes.push_back(filled(hatch));
  }

  // Wider than the page; pens without width or shape; dashes without length.
  nodes.push_back(outlined([](fills::Outline& o) { o.width = 30000000; }));
  nodes.push_back(outlined([](fills::Outline& o) { o.width = 0; }));
  // Dashes of 0 add up to nothing at either length, so a loop that steps along them would not
  // advance. Dashes of 1 with a length of 1 are tiny against a circle of about 314000 units.
  for (const int length : {0, 1}) {
    nodes.push_back(outlined([&](fills::Outline& o) {
      o.kind = fills::OutlineKind::dashed;
      o.dashes = {0, 0};
      o.dotLength = length;
    }));
    nodes.push_back(outlined([&](fills::Outline& o) {
      o.kind = fills::OutlineKind::dashed;
      o.dashes = {1, 1};
      o.dotLength = length;
    }));
  }
  // The kind asks for an enhanced style, but none has been applied.
  nodes.push_back(outlined([](fills::Outline& o) { o.kind = fills::OutlineKind::enhanced; }));

  // The pen follows a transformation that presses everything into one point and can't be inverted.
  Node flattened = outlined([](fills::Outline& o) { o.scalesWithObject = true; });
  flattened.transformation = {0, 0, 0, 0, 0, 0};
  nodes.push_back(flattened);
  Node huge;
  huge.path = std::make_shared<const geometry::Path>(shapes::rectangle(-far, -far, far, far));
  huge.outline = std::make_shared<const fills::Outline>(5000);
  nodes.push_back(huge);

  document::Details details;
  details.image = raster::test::gradient(3, 3);
  // Nine pixels of image with a box that has no area to put them in.
  details.imageBox = {};
  Node image = filled(fills::Uniform{});
  image.details = std::make_shared<const document::Details>(details);
  nodes.push_back(image);
  details = {};
  details.transparency = std::make_shared<const fills::Transparency>(
      fills::Transparency{.start = 100, .mergeMode = fills::MergeMode::burn});
  // Fully transparent, yet with a merge mode that would darken what lies beneath.
  Node clear = filled(fills::Uniform{Colour::black(), {}});
  clear.details = std::make_shared<const document::Details>(details);
  nodes.push_back(clear);
  return nodes;
}

}  // namespace

TEST(Nonsense, IsDrawnSomehowAndHarmsNoNeighbour) {
  ZAdadTransDoc document;
  const Result result = Unlogged::edit(document, [](document::Draft& draft) {
    const document::NodeId layer = draft.version().data().activeLayer;
    for (Node& node : nonsense()) draft.add(std::move(node), document::Spot::frontOf(layer));
    Node good = filled(fills::Uniform{Colour::rgb(1, 2, 3), {}});
    // Added last and so in front of all the nonsense, around the origin, which each view puts in
    // the middle of the picture.
    good.path = std::make_shared<const geometry::Path>(shapes::rectangle(-5000, -5000, 5000, 5000));
    draft.add(std::move(good), document::Spot::frontOf(layer));
    return Result();
  });
  ASSERT_TRUE(result) << result.reason();
  const document::Version version = document.latest();

  const double usual = 96.0 / unitsPerInch;
  // Thirty pictures, among them empty ones and views of scale 0. For most of them the test asks
  // only that drawing returns.
  for (const int quality : {1, 4}) {
    for (const double zoom : {0.0, 1e-12, 1.0, 30.0, 1e4}) {
      for (const PixelSize size : {PixelSize{1, 1}, {0, 0}, {301, 101}}) {
        const double scale = zoom * usual;
        const raster::Picture picture =
            display::pictureOf({.version = version,
                                .pages = {{version.data().activePage, {}}},
                                .look = {.quality = display::Quality(quality)}},
                               {scale, 0, size.width / 2.0, 0, -scale, size.height / 2.0}, size);
        // At lower zooms the small square may cover the middle pixel only in part, and an empty
        // picture has no such pixel to read.
        if (zoom >= 30 && quality == 4 && !size.isEmpty()) {
          EXPECT_EQ(picture.row(size.height / 2)[size.width / 2], display::pixel(1, 2, 3)) << zoom;
        }
      }
    }
  }
}
