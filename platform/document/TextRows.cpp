/*
 * Sorts texts into reading order: it measures where they begin along and across one common
 * direction, sorts them from top to bottom, cuts that into rows and sorts each row along the
 * direction.
 */
#include "document/TextRows.h"

#include <algorithm>
#include <functional>

#include "document/TextFrames.h"
#include "text/Layout.h"

namespace document {

namespace {

/// Where a text begins, seen along its lines.
struct Beginning {
  NodeId text = noNode;
  double along = 0;
  double up = 0;
  double height = 0;  ///< of its letters
};

RealPoint directionOf(const Node& text) {
  const Matrix& place = text.transformation;
  const RealPoint way = place.map(RealPoint{1, 0}) - place.map(RealPoint{});
  // The lower limit avoids a division by zero for a text flattened to no width, whose direction
  // then is zero as well.
  return way * (1 / std::max(length(way), 1e-9));
}

Beginning beginningOf(const Version& version, NodeId id, RealPoint direction) {
  const Node& text = *version.find(id);
  const Rect box = version.box(text);
  RealPoint head(Point{box.left, box.top});
  double height = 0;
  if (const auto first = text.details->layout->caretLine({rangeOfFrame(text).begin})) {
    head = text.transformation.map(first->head);
    height = length(head - text.transformation.map(first->foot));
  }
  // With the direction (1, 0) these are x and y; for texts turned a quarter to the left, with (0,
  // 1), along is y and up is -x.
  return {id, head.x * direction.x + head.y * direction.y,
          head.y * direction.x - head.x * direction.y, height};
}

}  // namespace

void putInRows(const Version& version, std::vector<NodeId>& texts) {
  if (texts.empty()) return;
  RealPoint direction = directionOf(*version.find(texts.front()));
  const bool areAlike = std::ranges::all_of(texts, [&](NodeId text) {
    return length(directionOf(*version.find(text)) - direction) < 0.01;
  });
  if (!areAlike) direction = {1, 0};

  std::vector<Beginning> rows;
  for (const NodeId text : texts) rows.push_back(beginningOf(version, text, direction));
  std::ranges::stable_sort(rows, std::greater(), &Beginning::up);
  for (auto first = rows.begin(), end = first; first != rows.end(); first = end) {
    // Distances count from the highest beginning of the row, not from the neighbour, so a row
    // can't creep downwards. With that at 1000, letters 300 high at 910 still belong to it, and at
    // 890 they begin the next row. The first one is at no distance from itself, so each row takes
    // at least one text and the loop comes to its end.
    end = std::find_if(first, rows.end(), [up = first->up](const Beginning& each) {
      return up - each.up > each.height / 3;
    });
    std::ranges::stable_sort(first, end, {}, &Beginning::along);
  }
  std::ranges::transform(rows, texts.begin(), &Beginning::text);
}

}  // namespace document
