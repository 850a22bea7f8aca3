#include "document/FittingFrames.h"

#include <algorithm>
#include <cmath>

#include "document/Reach.h"
#include "document/TextFrames.h"
#include "text/Layout.h"

namespace document {

namespace {

bool (*areBoxesGrowing)() = nullptr;

/// Whether the lines of a frame stand where they stood. Others have no need of another frame: one
/// that the user has made larger stays so when its text gets another colour.
bool hasSameLines(const Node& before, const Node& after) {
  const text::Layout &one = *before.details->layout, &other = *after.details->layout;
  if (one.story() == other.story()) return true;
  return one.story()->length() == other.story()->length() && one.shownEnd() == other.shownEnd() &&
         std::ranges::equal(one.lines(before.details->frame), other.lines(after.details->frame),
                            [](const text::Line& a, const text::Line& b) {
                              return a.range == b.range && a.start == b.start && a.end == b.end;
                            });
}

/// Made narrower, or beside a picture, a box has too few lines for its text, and so have those that
/// stay when others are deleted. How high the last one is, the user may tell; those before it leave
/// it more words when they become lower.
bool hasLostRoom(const Node& before, const Node& after) {
  const text::Layout &one = *before.details->layout, &other = *after.details->layout;
  if (one.overflows() || !other.overflows()) return false;
  if (other.frames().size() < one.frames().size()) return true;
  const text::Frame &was = frameOf(before), &is = frameOf(after);
  const bool isLast = after.details->frame + 1 == int(other.frames().size());
  const auto across = one.story()->isVertical() ? &text::Frame::height : &text::Frame::width;
  return isLast ? is.*across < was.*across || is.obstacles != was.obstacles : is != was;
}

/// Whether a box would have room for its text if there weren't the pictures beside it. Others were
/// made as low as they are.
bool isCrowded(const Node& text) {
  const text::Layout& layout = *text.details->layout;
  if (!layout.overflows()) return false;
  std::vector<text::Frame> frames = layout.frames();
  for (text::Frame& frame : frames) frame.obstacles.clear();
  return !layout.updated(layout.story(), std::move(frames))->overflows();
}

}  // namespace

void setAreBoxesGrowing(bool (*areThey)()) {
  areBoxesGrowing = areThey;
}

void growWithText(Draft& draft) {
  if (!areBoxesGrowing || !areBoxesGrowing()) return;
  std::vector<NodeId> grown;
  for (const auto& [before, after] : diff(draft.before(), draft.version())) {
    if (!after || !isText(*after) || frameOf(*after).kind != text::Frame::Kind::box) continue;
    if (!before) {
      if (isCrowded(*after)) grown.push_back(after->id);
      continue;
    }
    if (before->details == after->details || !isText(*before) ||
        frameOf(*before).kind != text::Frame::Kind::box)
      continue;
    const bool isWritten =
        frameOf(*before).columns != frameOf(*after).columns || !hasSameLines(*before, *after);
    if (isWritten) grown.push_back(after->id);
    if (hasLostRoom(*before, *after)) grown.push_back(framesOf(draft.version(), *after).back());
  }
  std::erase_if(
      grown, [&draft](NodeId id) { return !isFree(draft.version(), *draft.find(id), toChange); });
  const auto fits = [&draft](NodeId id) {
    const Node* const text = draft.find(id);
    return !text || !text->details->layout->overflows();
  };
  constexpr int mostRounds = 10;
  for (int i = 0; i < mostRounds && !grown.empty(); ++i) {
    std::erase_if(grown, [&draft](NodeId id) { return !fitFrameToText(draft, id); });
    // Pictures that they reach only now take room from them.
    if (!draft.settle()) return;
    std::erase_if(grown, fits);
  }
}

bool fitFrameToText(Draft& draft, NodeId id) {
  const Node* const text = draft.find(id);
  if (!text || !isText(*text) || frameOf(*text).kind != text::Frame::Kind::box) return false;
  const Node node = *text;
  if (framesOf(draft.version(), node).back() != id) return false;
  const text::Frame now = frameOf(node);
  const text::Layout& layout = *node.details->layout;
  const int index = node.details->frame;
  // Vertical lines stand side by side, from the right edge on.
  const bool isVertical = layout.story()->isVertical();
  std::int32_t text::Frame::*const size = isVertical ? &text::Frame::width : &text::Frame::height;
  auto frames = layout.frames();
  frames[index].verticalAlignment = text::VerticalAlignment::top;
  const auto laidIn = [&](std::int32_t room) {
    frames[index].*size = room;
    // Pictures stay at their distance from that edge.
    for (std::size_t i = 0; isVertical && i < now.obstacles.size(); ++i) {
      auto outline = std::make_shared<geometry::Path>(*now.obstacles[i].outline);
      outline->transform(Matrix::translation(double(room) - now.width, 0));
      frames[index].obstacles[i].outline = std::move(outline);
    }
    return layout.updated(layout.story(), frames);
  };
  const auto needed = [&](const text::Layout& laid) {
    return std::int32_t(std::ceil(std::max(1.0, laid.depth(index))));
  };
  // Laid out as if there were all the room in the world.
  constexpr std::int32_t roomy = 100'000'000;
  const auto all = laidIn(roomy);
  // One that the text has not reached yet waits for it as large as it is.
  if (index > 0 && all->shown(index).isEmpty()) return true;
  text::Frame wanted = now;
  wanted.*size = needed(*all);
  if (all->columnCount(index) > 1 && !all->overflows()) {
    // The columns share the text.
    constexpr std::int32_t precision = 1'000;
    for (std::int32_t tooSmall = 0; wanted.*size - tooSmall > precision;) {
      const std::int32_t middle = tooSmall + (wanted.*size - tooSmall) / 2;
      const auto tried = laidIn(middle);
      tried->overflows() ? tooSmall = middle : wanted.*size = std::min(middle, needed(*tried));
    }
  }
  const Matrix toRightEdge = Matrix::translation(double(now.width) - wanted.width, 0);
  if (wanted.width != now.width) {
    draft.change(id, [&](Node& changed) {
      changed.transformation = then(toRightEdge, changed.transformation);
    });
  }
  setFrame(draft, id, wanted);
  return true;
}

}  // namespace document
