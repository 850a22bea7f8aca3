// A drawing with everything that a file format may hold.
#pragma once

#include "filters/foreign/Port.h"
#include "raster/Builder.h"

namespace foreign {

constexpr std::int32_t mm = unitsPerMillimetre;

inline std::shared_ptr<const geometry::Path> box(int left, int bottom, int right, int top) {
  auto path = std::make_shared<geometry::Path>();
  path->moveTo({left * mm, bottom * mm});
  path->lineTo({right * mm, bottom * mm});
  path->lineTo({right * mm, top * mm});
  path->lineTo({left * mm, top * mm});
  path->close();
  return path;
}

/// A closed curve as high as wide.
inline std::shared_ptr<const geometry::Path> drop(int left, int bottom, int size) {
  const auto at = [&](double x, double y) {
    return rounded(RealPoint{(left + x * size) * mm, (bottom + y * size) * mm});
  };
  auto path = std::make_shared<geometry::Path>();
  path->moveTo(at(0.5, 1));
  path->curveTo(at(0.5, 0.7), at(1, 0.6), at(1, 0.3));
  path->curveTo(at(1, -0.1), at(0, -0.1), at(0, 0.3));
  path->curveTo(at(0, 0.6), at(0.5, 0.7), at(0.5, 1));
  path->close();
  return path;
}

inline raster::ImagePtr colouredSquares(bool isTransparent) {
  auto made = raster::Builder::make(raster::Kind::rgb, {4, 4});
  auto alpha = raster::Builder::make(raster::Kind::mask, {4, 4});
  for (int y = 0; y < 4; ++y) {
    for (int x = 0; x < 4; ++x) {
      made->fill({x, y, x + 1, y + 1}, colour::Colour::rgb(85 * x, 85 * y, 200),
                 *colour::Conversion::plain());
      alpha->row(y)[x] = static_cast<std::uint8_t>(isTransparent ? 85 * x : 255);
    }
  }
  if (isTransparent) made->properties.alpha = alpha->finish();
  return made->finish();
}

/// On a page of 100 by 100 mm, beginning at (-50, -50).
inline void drawSample(Port& port) {
  using colour::Colour;
  const auto gradient = [](bool isRadial, Matrix toPage, std::vector<Stop> stops) {
    return std::make_shared<const Gradient>(Gradient{isRadial, toPage, std::move(stops)});
  };
  port.beginPage({Rect{-50 * mm, 50 * mm, 50 * mm, -50 * mm}, "Sheet 1"});
  port.beginLayer({"Maße"});
  Shape shape;
  shape.path = drop(-45, 25, 20);
  shape.fill.colour = Colour::cmyk(100, 50, 0, 10);
  shape.line.colour = Colour::rgb(255, 0, 0);
  shape.line.pen = {.width = 0.7 * mm, .dashes = {2. * mm, 1. * mm}};
  port.shape(shape);

  shape = {};
  shape.path = box(-20, 25, 0, 45);
  shape.fill.gradient = gradient(false, {20. * mm, 0, -20. * mm, 0, 20. * mm, 0},
                                 {{0, Colour::cmyk(0, 100, 100, 0)},
                                  {0.5, Colour::cmyk(0, 0, 100, 0)},
                                  {1, Colour::cmyk(100, 0, 100, 0)}});
  port.shape(shape);
  shape.path = drop(5, 25, 20);
  shape.fill.gradient =
      gradient(true, {10. * mm, 0, 15. * mm, 0, 10. * mm, 33. * mm},
               {{0, Colour::rgb(255, 255, 255)}, {1, Colour::rgb(0, 0, 128), 0.2}});
  port.shape(shape);
  shape = {};
  shape.path = box(30, 25, 45, 45);
  shape.fill.colour = Colour::ofInk("Signal Orange", Colour::cmyk(0, 60, 100, 0), 80);
  port.shape(shape);
  port.endLayer();

  port.beginLayer({"Text"});
  Text text;
  text.characters = "Bohrung Ø 12 mm, AV office";
  text.family = "Noto Sans";
  text.size = 5 * mm;
  text.matrix = {1, 0, -45. * mm, 0, 1, 15. * mm};
  text.fill.colour = Colour::black();
  port.text(text);
  text.characters = "Größe 3×45°";
  text.style = {700, false};
  text.matrix = then(Matrix::rotation(20), Matrix::translation(-45 * mm, -5 * mm));
  text.fill = {};
  text.fill.gradient = gradient(false, {40. * mm, 0, -45. * mm, 0, 40. * mm, 0},
                                {{0, Colour::rgb(255, 0, 0)}, {1, Colour::rgb(0, 0, 255)}});
  port.text(text);
  port.endLayer();

  port.beginLayer({"Pictures"});
  port.picture({colouredSquares(false), {20. * mm, 0, 0, 0, 20. * mm, -12. * mm}});
  Group group;
  group.name = "Cut out";
  group.clip = drop(25, -12, 20);
  port.beginGroup(group);
  port.picture({colouredSquares(true), {20. * mm, 0, 25. * mm, 0, 20. * mm, -12. * mm}});
  port.endGroup();

  group = {};
  group.opacity = 0.5;
  group.mergeMode = fills::MergeMode::multiply;
  port.beginGroup(group);
  shape = {};
  shape.path = box(-45, -45, -20, -25);
  shape.fill.colour = Colour::rgb(255, 200, 0);
  port.shape(shape);
  shape.path = box(-30, -35, -5, -15);
  shape.fill.colour = Colour::rgb(0, 200, 255);
  shape.fill.opacity = 0.5;
  port.shape(shape);
  port.endGroup();

  group = {};
  group.name = "Fading";
  group.fading = gradient(false, {40. * mm, 0, 5. * mm, 0, 40. * mm, 0},
                          {{0, Colour::black(), 0}, {1, Colour::black(), 1}});
  port.beginGroup(group);
  shape.path = box(5, -45, 45, -20);
  shape.fill = {Colour::grey(90)};
  shape.line.colour = Colour::black();
  shape.line.pen = {.width = 2. * mm, .join = geometry::Join::round};
  port.shape(shape);
  port.endGroup();
  port.endLayer();
  port.endPage();
}

inline std::string fileOf(Writer& writer) {
  std::string file;
  const Result written = writer.finish([&](std::string_view bytes) {
    file += bytes;
    return Result();
  });
  return written.ok() ? file : "failed: " + written.reason();
}

}  // namespace foreign
