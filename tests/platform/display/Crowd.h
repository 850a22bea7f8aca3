// A drawing of very many small objects, for measuring speeds.
#pragma once

#include <array>
#include <numbers>
#include <random>

#include "document/DocumentData.h"
#include "document/ZAdadTransDoc.h"
#include "fills/Fill.h"
#include "fills/Lens.h"
#include "fills/Outline.h"
#include "harness/Unlogged.h"

namespace crowd {

/// What the objects cover at 100 per cent.
constexpr PixelSize view{1920, 1080};
// Multiplying by this turns document units into pixels; dividing turns pixels into document units.
constexpr double pixelsPerUnit = 96.0 / unitsPerInch;

/// A closed curve around a point, more or less round.
inline geometry::Path blob(std::mt19937& random, RealPoint centre, double radius) {
  std::uniform_real_distribution<double> part(0.6, 1.2);
  constexpr int corners = 6;
  std::array<RealPoint, corners> nodes;
  for (int i = 0; i < corners; ++i) {
    const double angle = 2 * std::numbers::pi * i / corners;
    nodes[i] = centre + RealPoint{std::cos(angle), std::sin(angle)} * (radius * part(random));
  }
  geometry::Path path;
  path.moveTo(rounded(nodes[0]));
  for (int i = 0; i < corners; ++i) {
    const RealPoint a = nodes[i];
    const RealPoint b = nodes[(i + 1) % corners];
    // The side turned by a right angle and cut to a quarter of its length. As the corners follow
    // rising angles, it points away from the centre, so both handles make the side bulge outwards.
    const RealPoint out{(b.y - a.y) * 0.25, (a.x - b.x) * 0.25};
    path.curveTo(rounded(a + (b - a) * 0.3 + out), rounded(b - (b - a) * 0.3 + out), rounded(b));
  }
  path.close();
  return path;
}

/// Filled, outlined, dashed, transparent and graded curves all over the view, half of them less
/// than 10 pixels wide.
inline void addTo(ZAdadTransDoc& document, int objects) {
  // The fixed seed repeats the same objects from run to run, so that timings can be compared.
  std::mt19937 random(1);
  std::uniform_real_distribution<double> x(-view.width / 2, view.width / 2);
  std::uniform_real_distribution<double> y(-view.height / 2, view.height / 2);
  // The median of a lognormal distribution is e to the power of its first parameter, here a radius
  // of 5 pixels. Its tail is long, hence the limit of 300 below.
  std::lognormal_distribution<double> size(std::log(5), 0.8);
  std::uniform_int_distribution<int> level(0, 255);
  const auto colour = [&] {
    return colour::Colour::rgb(level(random), level(random), level(random));
  };

  const auto result = Unlogged::edit(document, [&](document::Draft& draft) {
    const document::NodeId layer = draft.version().data().activeLayer;
    for (int i = 0; i < objects; ++i) {
      document::Node node;
      node.pathType = document::PathType::curve;
      const RealPoint centre = RealPoint{x(random), y(random)} * (1 / pixelsPerUnit);
      node.path = std::make_shared<const geometry::Path>(
          blob(random, centre, std::min(size(random), 300.0) / pixelsPerUnit));
      // 0 is filled, 1 outlined, 2 dashed, 3 filled, outlined and transparent, 4 graded.
      const int kind = i % 5;
      if (kind != 1 && kind != 2) node.fill = std::make_shared<const fills::Fill>(colour());
      if (kind == 1 || kind == 2 || kind == 3) {
        // Kinds repeat after five objects and parity after two, so each outlined kind gets both
        // widths: object 1 has 5000, object 6 has 1800.
        fills::Outline outline(i % 2 == 0 ? 1800 : 5000, colour());
        if (kind == 2) {
          outline.kind = fills::OutlineKind::dashed;
          outline.dashes = {3, 2};
          outline.dotLength = 5000;
        }
        node.outline = std::make_shared<const fills::Outline>(outline);
      }
      if (kind == 3) {
        auto details = std::make_shared<document::Details>();
        details->transparency = std::make_shared<const fills::Transparency>(fills::Transparency{});
        node.details = details;
      }
      if (kind == 4) {
        fills::Fountain fountain;
        // i / 5 counts the rounds of five: objects 4, 9, 14 and 19 get types 1 to 4, and object 24
        // gets type 1 again.
        fountain.type = fills::FountainType(1 + i / 5 % 4);
        fountain.stops = {{colour(), 0}, {colour(), 100}};
        auto fill = std::make_shared<fills::Fill>();
        fill->content = fountain;
        // Replaces the plain fill that this kind was given above.
        node.fill = fill;
      }
      draft.add(std::move(node), document::Spot::frontOf(layer));
    }
    return Result();
  });
  // A failed edit ends the program, so no timing is taken from a document without its objects.
  if (!result) std::abort();
}

}  // namespace crowd
