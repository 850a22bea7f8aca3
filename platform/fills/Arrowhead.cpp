#include "fills/Arrowhead.h"

#include <algorithm>
#include <vector>

#include "geometry/Bounds.h"
#include "geometry/Flatten.h"

namespace fills {

// The line ends in the middle of the first part of the shape that it meets: inside a full arrow,
// and in the wall of a ring, so that the ring stays empty.
std::int32_t lineEndIn(const geometry::Path& shape, std::int32_t tip) {
  geometry::Polylines lines;
  geometry::flatten(shape, {}, 10, lines);
  // Just beside the axis, so that nodes on it are not counted twice.
  constexpr double y = 0.25;
  std::vector<double> crossings;
  for (std::size_t i = 0; i < lines.size(); ++i) {
    const auto line = lines[i];
    for (std::size_t k = 0; k < line.size(); ++k) {
      const RealPoint a = line[k];
      const RealPoint b = line[(k + 1) % line.size()];
      if ((a.y > y) != (b.y > y)) crossings.push_back(a.x + (b.x - a.x) * (y - a.y) / (b.y - a.y));
    }
  }
  if (crossings.size() < 2) return tip;
  std::ranges::sort(crossings);
  return std::min(tip, toUnit((crossings[0] + crossings[1]) / 2));
}

std::shared_ptr<const Arrowhead> Arrowhead::fromShape(const geometry::Path& shape,
                                                      std::string name) {
  const Rect box = geometry::bounds(shape);
  if (box.width() == 0 || box.height() == 0) return nullptr;
  const double size = double(std::max(box.width(), box.height()));
  const double scale = std::min(1.0, greatestSize / size);
  const RealPoint centre = box.centre();

  auto arrowhead = std::make_shared<Arrowhead>();
  arrowhead->name = std::move(name);
  arrowhead->path = shape;
  arrowhead->path.transform(
      then(Matrix::translation(-centre.x, -centre.y), Matrix::scaling(scale, scale)));
  arrowhead->tip = geometry::bounds(arrowhead->path).right;
  arrowhead->lineEnd = lineEndIn(arrowhead->path, arrowhead->tip);
  return arrowhead;
}

}  // namespace fills
