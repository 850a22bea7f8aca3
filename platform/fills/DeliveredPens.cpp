#include "fills/DeliveredPens.h"

#include <cstdint>
#include <sstream>

namespace fills {
namespace {

// In tenths of the pen's width, pointing to the right; the line ends at 0. "M x y" and "L x y"
// begin and continue an outline, "Z" closes it, and "O radius" is a circle about the line's end.
constexpr const char* arrowheads[] = {
    // Full
    "M -100 -13 L 0 0 L -100 13 Z",
    "M -60 -16 L 0 0 L -60 16 Z",
    "M -40 -20 L 0 0 L -40 20 Z",
    "M -60 -22 L 0 0 L -60 22 L -44 0 Z",
    "M -90 -20 L 0 0 L -90 20 L -66 0 Z",
    // Open
    "M -60 -16 L 0 0 L -60 16 L -62.6 6.3 L -38.6 0 L -62.6 -6.3 Z",
    "M -30 -30 L 0 0 L -30 30 L -37 23 L -14 0 L -37 -23 Z",
    // Dots and rings
    "O 15",
    "O 18 O 10",
    "M -14 -14 L 14 -14 L 14 14 L -14 14 Z",
    "M -18 -18 L 18 -18 L 18 18 L -18 18 Z M -10 -10 L 10 -10 L 10 10 L -10 10 Z",
    "M -20 0 L 0 -20 L 20 0 L 0 20 Z",
    "M -25 0 L 0 -25 L 25 0 L 0 25 Z M -14 0 L 0 -14 L 14 0 L 0 14 Z",
    // Strokes
    "M -23 -19 L -19 -23 L 23 19 L 19 23 Z",
    "M -5 -25 L 5 -25 L 5 25 L -5 25 Z",
    "M -5 -25 L 5 -25 L 5 -5 L 25 -5 L 25 5 L 5 5 L 5 25 L -5 25 L -5 5 L -25 5 L -25 -5 L -5 -5 Z",
    // Others
    "M -100 -13 L 0 0 L -100 13 Z M 0 -25 L 8 -25 L 8 25 L 0 25 Z",
    "M 0 -20 L 0 20 L -40 0 Z",
    "M -60 0 L 0 0 L -60 20 Z",
    "M -40 -18 L 0 0 L -40 18 Z M -80 -18 L -40 0 L -80 18 Z",
};

geometry::Path pathOf(const char* text) {
  constexpr double unit = Arrowhead::penWidth / 10.0;
  geometry::Path path;
  std::istringstream in(text);
  const auto point = [&] {
    double x = 0;
    double y = 0;
    in >> x >> y;
    return rounded({x * unit, y * unit});
  };
  for (char command; in >> command;) {
    if (command == 'M') path.moveTo(point());
    if (command == 'L') path.lineTo(point());
    if (command == 'Z') path.close();
    if (command == 'O') {
      double r = 0;
      in >> r;
      r *= unit;
      // The distance of the controls that makes four curves a circle.
      const double c = r * 0.5522847498;
      path.moveTo(rounded({r, 0}));
      path.curveTo(rounded({r, c}), rounded({c, r}), rounded({0, r}));
      path.curveTo(rounded({-c, r}), rounded({-r, c}), rounded({-r, 0}));
      path.curveTo(rounded({-r, -c}), rounded({-c, -r}), rounded({0, -r}));
      path.curveTo(rounded({c, -r}), rounded({r, -c}), rounded({r, 0}));
      path.close();
    }
  }
  return path;
}

// Rows of eight dots, from top to bottom.
constexpr std::uint64_t dotPatterns[] = {
    0xAA55AA55AA55AA55, 0x8800220088002200, 0x8000080080000800, 0x77DD77DD77DD77DD,
    0xFF000000FF000000, 0x8888888888888888, 0x8040201008040201, 0x0102040810204080,
    0xFF808080FF080808, 0xFF888888FF888888, 0x8142241818244281, 0x003C424242423C00,
    0xF0F0F0F00F0F0F0F, 0x183C7EFFFF7E3C18, 0x8244281028448201, 0xC0300C03030C30C0,
};

}  // namespace

std::vector<std::shared_ptr<const Arrowhead>> deliveredArrowheads() {
  std::vector<std::shared_ptr<const Arrowhead>> all;
  for (const char* text : arrowheads) {
    auto arrowhead = std::make_shared<Arrowhead>();
    arrowhead->path = pathOf(text);
    arrowhead->lineEnd = lineEndIn(arrowhead->path, 0);
    all.push_back(std::move(arrowhead));
  }
  return all;
}

std::vector<LineStyle> deliveredStandardStyles() {
  std::vector<LineStyle> styles;
  for (const DashPattern& dashes : std::initializer_list<DashPattern>{
           {},
           {1, 1},
           {1, 2},
           {1, 4},
           {2, 2},
           {3, 1},
           {4, 4},
           {8, 3},
           {12, 3},
           {12, 18},
           {6, 2, 1, 2},
           {12, 3, 1, 3},
           {24, 3, 1, 3},
           {24, 3, 6, 3},
           {12, 3, 1, 3, 1, 3},
           {24, 3, 1, 3, 1, 3},
           {24, 3, 6, 3, 6, 3},
           {12, 3, 12, 3, 1, 3},
           {12, 3, 1, 3, 1, 3, 1, 3},
       }) {
    styles.emplace_back(dashes);
  }
  return styles;
}

std::vector<LineStyle> deliveredEnhancedStyles() {
  const auto style = [](std::vector<WideLine::Strand> strands) {
    auto line = std::make_shared<WideLine>();
    line->penWidth = unitsPerMillimetre / 4;
    line->strands = std::move(strands);
    return LineStyle(std::move(line));
  };
  return {
      style({{100, 100, {}}}),
      style({{100, 100, {}}, {0, 100, {}}}),
      style({{100, 100, {}}, {33, 100, {}}}),
      style({{100, 100, {}}, {0, 200, {}}}),
      style({{100, 200, {}}, {0, 100, {}}}),
      style({{100, 100, {}}, {0, 100, {24, 3, 1, 3}}}),
      style({{100, 100, {}}, {0, 100, {12, 3}}}),
      style({{100, 100, {12, 3}}}),
  };
}

std::vector<DotPattern::Dots> deliveredDotPatterns() {
  std::vector<DotPattern::Dots> patterns;
  for (const std::uint64_t bits : dotPatterns) {
    DotPattern::Dots& dots = patterns.emplace_back(8, 8);
    for (int row = 0; row < 8; ++row) dots.rows[row] = std::uint8_t(bits >> (56 - 8 * row));
  }
  return patterns;
}

}  // namespace fills
