// What a drag with the tool of an effect costs: the geometry, the document, and the finished
// picture in a view of 1920 x 1080 pixels.
#pragma once

#include <benchmark/benchmark.h>

#include "display/Renderer.h"
#include "document/Trial.h"
#include "fills/Fill.h"
#include "fills/Outline.h"
#include "platform/document/Drawing.h"

namespace dragging {

constexpr PixelSize view{1920, 1080};
/// A page of 400 mm fills the view.
constexpr double pixelsPerUnit = 1920 / 4e6;
/// Of a fifth of a pixel.
constexpr double tolerance = 0.2 / pixelsPerUnit;

inline document::Node shape(geometry::Path path, colour::Colour fill) {
  document::Node node;
  node.pathType = document::PathType::curve;
  node.path = std::make_shared<const geometry::Path>(std::move(path));
  node.fill = std::make_shared<const fills::Fill>(fill);
  node.outline = std::make_shared<const fills::Outline>(2000);
  return node;
}

/// Calls `apply(i)` for each place of the pointer.
template <class Apply>
void run(benchmark::State& state, ZAdadTransDoc& document, Apply&& apply) {
  display::Renderer renderer;
  renderer.move({pixelsPerUnit, 0, view.width / 2.0, 0, -pixelsPerUnit, view.height / 2.0}, view);
  const auto show = [&] {
    const document::Version version = document.latest();
    renderer.show({.version = version, .pages = {{version.pages().front()->id, {}}}});
    renderer.finish();
  };
  show();
  std::optional<document::Trial> shown;
  int place = 0;
  for (auto _ : state) {
    shown.reset();
    shown.emplace(document);
    if (!apply(++place % 40)) state.SkipWithError("refused");
    show();
  }
}

}  // namespace dragging
