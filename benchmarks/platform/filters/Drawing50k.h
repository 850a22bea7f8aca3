// 50,000 closed curves and 2,000 texts on one page, the same each time.
#pragma once

#include <cmath>
#include <random>

#include "filters/foreign/Port.h"

namespace foreign {

inline void drawMany(Port& port) {
  constexpr int side = 300 * unitsPerMillimetre;
  std::mt19937 random(7);
  const auto number = [&](int from, int to) {
    return from + static_cast<int>(random() % unsigned(to - from));
  };
  port.beginPage({Rect{0, side, side, 0}, ""});
  port.beginLayer({"Parts"});
  for (int i = 0; i < 50000; ++i) {
    const Point centre{number(0, side), number(0, side)};
    const auto near = [&] {
      return Point{centre.x + number(-30000, 30000), centre.y + number(-30000, 30000)};
    };
    auto path = std::make_shared<geometry::Path>();
    path->moveTo(centre);
    for (int k = 0; k < 6; ++k) path->curveTo(near(), near(), near());
    path->close();
    Shape shape;
    shape.path = std::move(path);
    shape.fill.colour = colour::Colour::rgb(number(0, 256), number(0, 256), number(0, 256));
    if (i % 2 == 0) {
      shape.line.colour = colour::Colour::black();
      shape.line.pen.width = number(1, 8) * 1000;
    }
    port.shape(shape);
  }
  Text text;
  text.family = "Noto Sans";
  text.size = 20000;
  text.fill.colour = colour::Colour::black();
  for (int i = 0; i < 2000; ++i) {
    text.characters = "Label " + std::to_string(i) + " of part";
    text.matrix = Matrix::translation(i % 10 * 300000., i / 10 * 15000.);
    port.text(text);
  }
  port.endLayer();
  port.endPage();
}

}  // namespace foreign
