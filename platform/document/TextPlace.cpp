#include "document/TextPlace.h"

#include <algorithm>

#include "document/Bends.h"
#include "document/Framing.h"
#include "document/TextFrames.h"
#include "text/Layout.h"

namespace document {

namespace {

/// Where the longest line begins.
RealPoint startOf(const std::vector<text::Line>& lines) {
  return std::ranges::max(lines, {},
                          [](const text::Line& line) { return length(line.end - line.start); })
      .start;
}

}  // namespace

void stayInPlace(Draft& draft, const Node& before) {
  const Node& text = *draft.find(before.id);
  if (frameOf(text).kind != text::Frame::Kind::free) return;
  const text::ParagraphFormat& was = *before.details->story->paragraph(0).format;
  const text::ParagraphFormat& is = *text.details->story->paragraph(0).format;
  if (was.alignment == is.alignment && was.isRightToLeft == is.isRightToLeft) return;
  const auto old = before.details->layout->lines(0), now = text.details->layout->lines(0);
  if (old.empty() || now.empty()) return;
  const RealPoint back = startOf(old) - startOf(now);
  const Point way = rounded(before.transformation.mapVector(back));
  if (way != Point() && bendElsewhere(draft, before.id, back)) draft.shift(before.id, way.x, way.y);
}

bool bendElsewhere(Draft& draft, NodeId text, RealPoint way) {
  const Node& node = *draft.find(text);
  if (!node.details->bends) return true;
  const EffectPtr first = node.details->bends->all.front().effect;
  if (node.pathType == PathType::artisticText && dynamic_cast<const Framing*>(first.get()))
    return false;
  draft.changeDetails(text, [way](Details& details) {
    auto bends = std::make_shared<Bends>(*details.bends);
    for (Bend& bend : bends->all) bend.given = then(Matrix::translation(way.x, way.y), bend.given);
    bends->isStale = true;
    details.bends = std::move(bends);
  });
  return true;
}

}  // namespace document
