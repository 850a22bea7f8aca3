// Small drawings for the tests and benchmarks of documents.
#pragma once

#include <memory>

#include "document/DocumentData.h"
#include "document/ZAdadTransDoc.h"
#include "geometry/Path.h"
#include "harness/Unlogged.h"

namespace drawing {

/// A curve with its lower left corner at the given place.
inline document::Node curve(Point at, std::int32_t size = 10000) {
  geometry::Path path;
  path.moveTo({0, 0});
  path.curveTo({0, size}, {size, size}, {size, 0});
  path.close();
  document::Node node;
  node.pathType = document::PathType::curve;
  node.path = std::make_shared<const geometry::Path>(std::move(path));
  node.transformation = Matrix::translation(at.x, at.y);
  return node;
}

/// Puts nodes in front of the active layer, without logging them.
inline std::vector<document::NodeId> add(ZAdadTransDoc& document,
                                         std::vector<document::Node> nodes) {
  std::vector<document::NodeId> ids;
  const Result result = Unlogged::edit(document, [&](document::Draft& draft) {
    const auto layer = draft.version().data().activeLayer;
    for (auto& node : nodes) {
      ids.push_back(draft.add(std::move(node), document::Spot::frontOf(layer)));
    }
    return Result();
  });
  return result ? ids : std::vector<document::NodeId>();
}

}  // namespace drawing
