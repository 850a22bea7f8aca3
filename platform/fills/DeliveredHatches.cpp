#include <cmath>
#include <numbers>

#include "fills/DeliveredPens.h"

namespace fills {
namespace {

constexpr const char* technical = "NubixDefaultID_10983";
constexpr const char* own = "NubixDefaultID_10985";

/// Lengths in millimetres. Dashes count in half millimetres.
struct Family {
  double degrees = 45;
  double spacing = 3;
  double x = 0;
  double y = 0;
  double shift = 0;
  DashPattern dashes = {};
};

std::int32_t millimetres(double length) {
  return toUnit(length * unitsPerMillimetre);
}

Fill hatch(const char* name, std::initializer_list<Family> families) {
  Fill fill;
  Hatch& hatch = fill.content.emplace<Hatch>();
  hatch.library = technical;
  hatch.name = name;
  hatch.isFromLibrary = true;
  hatch.lines.clear();
  for (const Family& family : families) {
    HatchLines& lines = hatch.lines.emplace_back();
    lines.angle = toAngle(family.degrees);
    lines.spacing = millimetres(family.spacing);
    lines.origin = {millimetres(family.x), millimetres(family.y)};
    lines.shift = millimetres(family.shift);
    lines.pen = Outline(millimetres(0.18));
    lines.pen.dotLength = millimetres(0.5);
    LineStyle(family.dashes).applyTo(lines.pen);
  }
  return fill;
}

}  // namespace

std::vector<HatchLibrary> deliveredHatches() {
  // The height of a triangle with sides of one.
  const double high = std::numbers::sqrt3 / 2;
  HatchLibrary library{technical, {}, {}};
  library.hatches = {
      hatch("Metal", {{}}),
      hatch("Metal, wide", {{.spacing = 6}}),
      hatch("Metal, turned", {{.degrees = 135}}),
      hatch("Steel", {{.spacing = 5}, {.spacing = 5, .x = 1.5}}),
      hatch("Copper alloy", {{.spacing = 5}, {.spacing = 5, .x = 3.5, .dashes = {6, 3}}}),
      hatch("Light metal", {{.spacing = 3}, {.degrees = 135, .spacing = 3, .dashes = {6, 6}}}),
      hatch("Lead and zinc", {{}, {.degrees = 135}}),
      hatch("Plastic", {{.spacing = 6}, {.spacing = 6, .x = 1.2}, {.spacing = 6, .x = 2.4}}),
      hatch("Glass", {{.spacing = 2, .shift = 5, .dashes = {6, 14}}}),
      hatch("Insulation", {{.degrees = 60, .spacing = 4}, {.degrees = 120, .spacing = 4}}),
      hatch("Brick", {{.degrees = 0, .spacing = 5},
                      {.degrees = 90, .spacing = 7.5, .shift = 5, .dashes = {10, 10}}}),
      hatch("Tiles", {{.degrees = 0, .spacing = 5}, {.degrees = 90, .spacing = 5}}),
      hatch("Wood", {{.degrees = 0, .spacing = 4},
                     {.degrees = 0, .spacing = 4, .y = 1, .shift = 9, .dashes = {24, 4}},
                     {.degrees = 0, .spacing = 4, .y = 2.2, .shift = 7, .dashes = {16, 6}}}),
      hatch("Liquid", {{.degrees = 0, .spacing = 2.5, .shift = 6, .dashes = {12, 12}}}),
      hatch("Earth",
            {{.degrees = 0, .spacing = 6, .y = 0, .shift = 6, .dashes = {12, 12}},
             {.degrees = 0, .spacing = 6, .y = 2, .shift = 6, .dashes = {12, 12}},
             {.degrees = 0, .spacing = 6, .y = 4, .shift = 6, .dashes = {12, 12}},
             {.degrees = 90, .spacing = 6, .x = 1, .y = 5, .shift = 6, .dashes = {12, 12}},
             {.degrees = 90, .spacing = 6, .x = 3, .y = 5, .shift = 6, .dashes = {12, 12}},
             {.degrees = 90, .spacing = 6, .x = 5, .y = 5, .shift = 6, .dashes = {12, 12}}}),
      hatch("Honeycomb", {{.degrees = 0, .spacing = 3 * high, .shift = 4.5, .dashes = {6, 12}},
                          {.degrees = 120, .spacing = 3 * high, .shift = 4.5, .dashes = {6, 12}},
                          {.degrees = 60,
                           .spacing = 3 * high,
                           .x = 3,
                           .y = 6 * high,
                           .shift = 4.5,
                           .dashes = {6, 12}}}),
      hatch("Triangles", {{.degrees = 0, .spacing = 4 * high},
                          {.degrees = 60, .spacing = 4 * high},
                          {.degrees = 120, .spacing = 4 * high}}),
      hatch("Dots", {{.degrees = 0, .spacing = 1.5, .shift = 1.25, .dashes = {1, 4}}}),
  };
  return {std::move(library), HatchLibrary{own, {}, {}}};
}

}  // namespace fills
