#include "document/TextEdges.h"

#include <algorithm>
#include <array>

#include "document/Bends.h"
#include "document/TextFrames.h"
#include "document/ZAdadTransDoc.h"
#include "geometry/Hits.h"
#include "text/Layout.h"

namespace document {

namespace {

using text::Frame;
using Zone = TextEdge::Zone;

/// A frame and where it lies.
struct Place {
  Frame frame;
  Matrix toPage;
};

geometry::Path outlineOf(const Place& place) {
  const Frame& frame = place.frame;
  geometry::Path path;
  if (frame.kind == Frame::Kind::shape && frame.path) {
    path = *frame.path;
  } else {
    path.moveTo({0, 0});
    path.lineTo({frame.width, 0});
    path.lineTo({frame.width + frame.slant, -frame.height});
    path.lineTo({frame.slant, -frame.height});
    path.close();
  }
  path.transform(place.toPage);
  return path;
}

/// The columns that stand side by side, as wide as they are. Those of vertical text lie below each
/// other: for the mouse it is one.
text::Columns columnsIn(const Node& text) {
  const text::Layout& layout = *text.details->layout;
  if (layout.story()->isVertical()) return {{{frameOf(text).width, 0}}};
  return layout.columns(text.details->frame);
}

/// The columns' widths are the real ones.
geometry::Path withColumns(const Place& place) {
  const Frame& frame = place.frame;
  geometry::Path edges;
  const auto& columns = frame.columns.columns;
  const auto addEdge = [&](double x) {
    edges.moveTo({toUnit(x), 0});
    edges.lineTo({toUnit(x + frame.slant), -frame.height});
  };
  double x = 0;
  for (std::size_t i = 0; i + 1 < columns.size(); ++i) {
    addEdge(x += columns[i].width);
    addEdge(x += columns[i].gutter);
  }
  edges.transform(place.toPage);
  geometry::Path path = outlineOf(place);
  path.append(edges);
  return path;
}

bool hasFrame(const Node& text) {
  const Frame::Kind kind = frameOf(text).kind;
  return kind == Frame::Kind::box || kind == Frame::Kind::shape;
}

/// Something of a frame, as it lies where the letters do.
geometry::Path onPage(geometry::Path path, const Node& text) {
  if (text.details->bends) path = bent(std::move(path), *text.details->bends);
  path.transform(text.transformation);
  return path;
}

void put(Draft& draft, NodeId text, const Place& place) {
  draft.change(text, [&](Node& changed) { changed.transformation = place.toPage; });
  setFrame(draft, text, place.frame);
}

/// What the frame becomes; the text itself stays where it is unless its edge moves.
std::optional<Place> dragged(const Node& text, TextEdge edge, Point offset) {
  const Matrix& toPage = text.transformation;
  const bool isOfColumn = edge.zone == Zone::columnEnd || edge.zone == Zone::columnStart;
  const bool isThere = frameOf(text).kind == Frame::Kind::box ||
                       (frameOf(text).kind == Frame::Kind::shape && isOfColumn);
  if (!isThere || !toPage.isInvertible()) return std::nullopt;
  const RealPoint by = toPage.inverted().mapVector(RealPoint(offset));
  Place place{frameOf(text), toPage};
  Frame& frame = place.frame;
  frame.columns = columnsIn(text);
  auto& columns = frame.columns.columns;
  if (edge.column < 0 || edge.column >= int(columns.size())) return std::nullopt;
  const auto within = [](double value, double low, double high) {
    return toUnit(std::clamp(value, std::min(low, high), high));
  };
  const auto shift = [&](double x, double y) {
    place.toPage = then(Matrix::translation(x, y), toPage);
  };

  switch (edge.zone) {
    case Zone::top: {
      const std::int32_t up = within(by.y, 1 - frame.height, INT32_MAX / 4);
      frame.height += up;
      shift(0, up);
      break;
    }
    case Zone::bottom:
      frame.height -= within(by.y, -INT32_MAX / 4, frame.height - 1);
      break;
    case Zone::start: {
      const std::int32_t right = within(by.x, -INT32_MAX / 4, columns.front().width - 1);
      columns.front().width -= right;
      frame.width -= right;
      shift(right, 0);
      break;
    }
    case Zone::end: {
      const std::int32_t right = within(by.x, 1 - columns.back().width, INT32_MAX / 4);
      columns.back().width += right;
      frame.width += right;
      break;
    }
    case Zone::columnEnd:
    case Zone::columnStart: {
      if (edge.column + 1 >= int(columns.size())) return std::nullopt;
      const bool isEnd = edge.zone == Zone::columnEnd;
      auto& column = columns[edge.column];
      auto& wider = isEnd ? column : columns[edge.column + 1];
      const double grown = isEnd ? by.x : -by.x;
      const std::int32_t growth = within(grown, 1 - wider.width, column.gutter);
      wider.width += growth;
      column.gutter -= growth;
      break;
    }
  }
  if (frame.columns.areEqual) {
    // All gutters follow, and the columns share what is left.
    const int count = int(columns.size());
    const std::int32_t gutter = columns[edge.zone == Zone::end ? 0 : edge.column].gutter;
    const std::int32_t width = std::max(1, (frame.width - gutter * (count - 1)) / count);
    for (auto& each : columns) each = {width, gutter};
  }
  if (text.details->story->isVertical()) frame.columns = frameOf(text).columns;
  return place;
}

}  // namespace

bool hasStraightLines(const Node& text) {
  return frameOf(text).kind != Frame::Kind::curve && !text.details->bends;
}

bool isInTextFrame(WNodeHandle text, Point point, double margin) {
  const Node* const node = findText(text);
  if (!node || !node->transformation.isInvertible()) return false;
  // Bent letters have left the frame.
  if (node->details->bends) {
    return text.GetDocument()->version().box(*node).grown(margin).contains(point);
  }
  const Frame& frame = frameOf(*node);
  const Rect around = Rect::between(point, point).grown(margin);
  if (frame.kind != Frame::Kind::free && frame.kind != Frame::Kind::curve) {
    return geometry::touchesFill(outlineOf({frame, node->transformation}), around);
  }
  const text::Layout& layout = *node->details->layout;
  const Matrix toFrame = node->transformation.inverted();
  return layout.isOnText(node->details->frame, toFrame.map(RealPoint(point))) ||
         toFrame.mapBox(around).touches(layout.inkBox(node->details->frame));
}

std::optional<TextEdge> textEdgeAt(WNodeHandle text, const Rect& area) {
  const Node* const node = findText(text);
  if (!node || node->pathType != PathType::paragraphText || area.isEmpty()) return std::nullopt;
  const Frame& frame = frameOf(*node);
  const Matrix& toPage = node->transformation;
  const text::Layout& layout = *node->details->layout;
  if (!hasStraightLines(*node) || !toPage.isInvertible() ||
      layout.isOnText(node->details->frame, toPage.inverted().map(area.centre()))) {
    return std::nullopt;
  }
  const auto meets = [&](RealPoint a, RealPoint b) {
    geometry::Path line;
    line.moveTo(rounded(toPage.map(a)));
    line.lineTo(rounded(toPage.map(b)));
    return geometry::touchesOutline(line, area);
  };
  const double height = frame.height;
  const auto upright = [&](double x) { return meets({x, 0}, {x + frame.slant, -height}); };

  const auto columns = columnsIn(*node).columns;
  const bool isBox = frame.kind == Frame::Kind::box;
  double x = 0;
  for (int i = 0; i < int(columns.size()); ++i) {
    const bool isLast = i + 1 == int(columns.size());
    x += columns[i].width;
    if (!isLast && upright(x)) return TextEdge{Zone::columnEnd, i};
    if (isLast && isBox && upright(x)) return TextEdge{Zone::end, i};
    x += columns[i].gutter;
    if (!isLast && upright(x)) return TextEdge{Zone::columnStart, i};
  }
  if (!isBox) return std::nullopt;
  if (upright(0)) return TextEdge{Zone::start, 0};
  if (meets({0, 0}, {double(frame.width), 0})) return TextEdge{Zone::top, 0};
  const double right = double(frame.width) + frame.slant;
  if (meets({double(frame.slant), -height}, {right, -height})) return TextEdge{Zone::bottom, 0};
  return std::nullopt;
}

geometry::Path outlineOfFrame(const Node& text) {
  return hasFrame(text) ? onPage(outlineOf({frameOf(text), {}}), text) : geometry::Path();
}

geometry::Path outlineWithColumns(const Node& text) {
  if (!hasFrame(text)) return {};
  Frame frame = frameOf(text);
  const text::Layout& layout = *text.details->layout;
  frame.columns =
      layout.story()->isVertical() ? text::Columns() : layout.columns(text.details->frame);
  return onPage(withColumns({std::move(frame), {}}), text);
}

geometry::Path draggedFrame(WNodeHandle text, TextEdge edge, Point offset) {
  const Node* const node = findText(text);
  const auto place = node ? dragged(*node, edge, offset) : std::nullopt;
  return place ? withColumns(*place) : geometry::Path();
}

bool dragTextEdge(Draft& draft, NodeId text, TextEdge edge, Point offset) {
  const auto place = dragged(*draft.find(text), edge, offset);
  if (place) put(draft, text, *place);
  return place.has_value();
}

bool stretchFrame(Draft& draft, NodeId text, const Matrix& scaling) {
  const Node& node = *draft.find(text);
  if (frameOf(node).kind != Frame::Kind::box) return false;
  Place place{frameOf(node), then(Matrix::translation(scaling.c, scaling.f), node.transformation)};
  Frame& frame = place.frame;
  frame.width = std::max(1, toUnit(frame.width * scaling.a));
  frame.height = std::max(1, toUnit(frame.height * scaling.e));
  frame.slant = toUnit(frame.slant * scaling.a);
  put(draft, text, place);
  return true;
}

}  // namespace document
