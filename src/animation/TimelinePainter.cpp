/*
 * Draws the timeline in passes, later ones covering earlier ones: backgrounds of the rows, lines
 * of the columns, bars and key frames, then the head with its ruler, notes, marks and active
 * frame. The paint method decides for each row what is drawn and hands it to a Picture, which
 * lives for one painting and turns frames into pixels through the grid. The spans of layers
 * outlast a painting in known_, where framesBelow looks them up.
 */
#include "module/animation/TimelinePainter.h"

#include "document/DocumentData.h"
#include "document/KeyFrames.h"
#include "document/Reach.h"
#include "document/operations/Behaviours.h"
#include "module/animation/TimelineSelection.h"

namespace animation {

using document::Bar;
using document::FrameSpan;
using document::Node;
using document::Version;

namespace {

constexpr int barHeight = 8;
constexpr int endSize = 4;
constexpr int keySize = 4;
constexpr int everyNumber = 5;
constexpr int roomOfNumber = 22;

/// With corners left, above, right and below a place.
void diamond(CDC& dc, PixelPoint at, int size, COLORREF inside, COLORREF edge) {
  const auto selected = dc.select(CPen{PS_SOLID, 1, edge}, CBrush(inside));
  const PixelPoint corners[] = {
      {at.x - size, at.y}, {at.x, at.y - size}, {at.x + size, at.y}, {at.x, at.y + size}};
  dc.Polygon(corners);
}

class Picture {
 public:
  Picture(CDC& dc, const TimelineGrid& grid, const Version& version)
      : dc_(dc), grid_(grid), version_(version) {}

  void ruler(int active, int last) {
    dc_.FillSolidRect({0, 0, grid_.size.width, headHeight}, colours_.window);
    // Frames beyond the end hold nothing yet.
    const int end = grid_.leftOf(last + 1);
    // The end is negative once the timeline is scrolled well past the last frame; the strip is
    // then filled from 0.
    if (end < grid_.size.width)
      dc_.FillSolidRect({std::max(end, 0), TimelineGrid::rulerHeight, grid_.size.width, headHeight},
                        colours_.desktop);
    // Labels stand in this strip, where the line of the active frame would cross them.
    const int left = grid_.leftOf(active);
    dc_.FillSolidRect({left, TimelineGrid::rulerHeight, left + grid_.columnWidth, headHeight},
                      colours_.selected);
    dc_.SetBkMode(TRANSPARENT);
    dc_.SetTextColor(colours_.label);
    // Goes one beyond lastFrame(), because columns() rounds down and part of the next column can
    // still show at the right.
    for (int frame = grid_.firstFrame; frame <= grid_.lastFrame() + 1; ++frame) {
      // Frame 1 and multiples of 5 get a longer tick and a number, but the number is left out near
      // the active frame: with columns 7 wide, a distance of 3 frames makes 21 pixels, less than
      // roomOfNumber, while 4 make 28, which is enough.
      const bool hasNumber = frame % everyNumber == 0 || frame == 1;
      const int x = grid_.leftOf(frame), length = hasNumber ? 6 : 3;
      dc_.FillSolidRect({x, TimelineGrid::rulerHeight - length, x + 1, TimelineGrid::rulerHeight},
                        colours_.border);
      // The active frame has its own there, in front of its neighbours.
      if (hasNumber && std::abs(frame - active) * grid_.columnWidth >= roomOfNumber) number(frame);
    }
    dc_.FillSolidRect({0, headHeight - 1, grid_.size.width, headHeight}, colours_.border);
  }

  void notes() {
    const auto& all = version_.data().frameNotes;
    if (!all) return;
    for (auto each = all->lower_bound(grid_.firstFrame);
         each != all->end() && each->first <= grid_.lastFrame(); ++each) {
      const auto& [frame, note] = *each;
      const int left = grid_.leftOf(frame), top = TimelineGrid::rulerHeight;
      const int middle = top + TimelineGrid::stripHeight / 2;
      const bool hasActions = doesSomething(version_, frame);
      if (hasActions)
        dc_.FillSolidRect({left + 2, middle - 2, left + 6, middle + 2}, colours_.highlight);
      if (!showsLabelOf(version_, frame)) continue;
      const auto next = std::next(each);
      // A label ends 2 pixels before the next note, whether or not that one shows a label; the
      // last note has the rest of the width.
      const int right = next == all->end() ? grid_.size.width : grid_.leftOf(next->first);
      dc_.SetTextColor(colours_.text);
      dc_.DrawText(note.label, {left + (hasActions ? 8 : 2), top, right - 2, headHeight},
                   DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX | DT_END_ELLIPSIS);
    }
  }

  void background(bool isSelected, const TimelineGrid::Row& row) {
    dc_.FillSolidRect({0, row.top, grid_.size.width, row.bottom},
                      isSelected ? colours_.selected : colours_.base);
    dc_.FillSolidRect({0, row.bottom - 1, grid_.size.width, row.bottom}, colours_.window);
  }

  void columns(int bottom) {
    for (int frame = grid_.firstFrame; frame <= grid_.lastFrame() + 1; ++frame) {
      if (frame % everyNumber != 0) continue;
      const int x = grid_.leftOf(frame);
      dc_.FillSolidRect({x, headHeight, x + 1, bottom}, colours_.window);
    }
  }

  /// A layer lasts as long as its objects: no ends invite to drag them.
  void layer(const TimelineGrid::Row& row, const FrameSpan& frames) {
    const int y = (row.top + row.bottom) / 2;
    const int left = std::max(grid_.leftOf(frames.first), 0);
    const int right = std::min(grid_.leftOf(frames.last + 1), grid_.size.width);
    // The span was cut to the panel, so one that lies out of sight, or that ends before it begins,
    // leaves nothing between left and right.
    if (left < right) dc_.FillSolidRect({left + 1, y - 1, right - 1, y + 1}, colours_.border);
  }

  void bar(const TimelineGrid::Row& row, const FrameSpan& frames, bool isPale) {
    if (frames.last < grid_.firstFrame || frames.first > grid_.lastFrame() + 1) return;
    const COLORREF colour = isPale ? colours_.border : colours_.label;
    const int y = (row.top + row.bottom) / 2;
    // Cut 8 pixels beyond the panel, not at its edge: the circles reach 4 pixels to either side,
    // and would otherwise show where the bar merely goes on.
    const int left = std::max(grid_.middleOf(frames.first), -2 * endSize);
    const int right = std::min(grid_.middleOf(frames.last), grid_.size.width + 2 * endSize);
    dc_.FillSolidRect({left, y - 1, right + 1, y + 1}, colour);
    const auto selected = dc_.select(CPen{PS_SOLID, 1, colour}, CBrush(colour));
    for (const int x : {left, right})
      dc_.Ellipse(PixelRect{x - endSize, y - endSize, x + endSize, y + endSize});
  }

  /// A state that stays for several frames is drawn as long as these.
  void keyFrames(const TimelineGrid::Row& row, const std::vector<document::NodeId>& sequence,
                 const document::Selection& selection, bool isPale, int shift) {
    const int y = (row.top + row.bottom) / 2;
    const COLORREF edge = isPale ? colours_.border : colours_.text;
    for (const document::NodeId id : sequence) {
      const FrameSpan frames = spanOf(version_, *version_.find(id));
      const int x = grid_.middleOf(frames.first + shift);
      // The shift is how far a repetition lies behind the first run. A state that would start
      // after the last frame is left out; one that lasts beyond it is cut there.
      if (x < -keySize || x > grid_.size.width + keySize || frames.first + shift > last_) continue;
      if (frames.length() > 1) {
        const int end = grid_.middleOf(std::min(frames.last + shift, last_));
        const int right = std::min(end, grid_.size.width);
        dc_.FillSolidRect({x, y - barHeight / 4, right + 1, y + barHeight / 4}, edge);
      }
      diamond(dc_, {x, y}, keySize, selection.contains(id) ? colours_.highlight : colours_.base,
              edge);
    }
  }

  void activeFrame(int active, int bottom) {
    if (active < grid_.firstFrame || active > grid_.lastFrame()) return;
    const int left = grid_.leftOf(active), middle = grid_.middleOf(active);
    dc_.FillSolidRect({middle, headHeight, middle + 1, bottom}, colours_.highlight);
    dc_.SetTextColor(colours_.highlightedText);
    const std::string text = std::to_string(active);
    // A wide number makes the cell grow to both sides of its column: text 21 wide in a column of 7
    // gives 27, from left - 10 to left + 17.
    const int width = std::max(dc_.GetTextExtent(text).width + 6, grid_.columnWidth);
    const PixelRect cell{left + (grid_.columnWidth - width) / 2, 2,
                         left + (grid_.columnWidth + width) / 2, TimelineGrid::rulerHeight - 2};
    dc_.FillSolidRect(cell, colours_.highlight);
    dc_.DrawText(text, cell, DT_SINGLELINE | DT_CENTER | DT_VCENTER | DT_NOPREFIX);
  }

  void reach(const document::ShownFrames& frames) {
    // Runs from the left edge of the first frame to the right edge of the last: active 10 with 2
    // before and 3 behind goes from the edge of 8 to that of 14.
    const int left = grid_.leftOf(std::max(frames.active - frames.before, 1));
    const int right = grid_.leftOf(frames.active + frames.behind + 1);
    const int top = TimelineGrid::rulerHeight - 4;
    dc_.FillSolidRect({left, top + 1, right, top + 3}, colours_.highlight);
    for (const int x : {left, right - 4})
      dc_.FillSolidRect({x, top - 2, x + 4, top + 4}, colours_.highlight);
  }

 private:
  static constexpr int headHeight = TimelineGrid::rulerHeight + TimelineGrid::stripHeight;

  void number(int frame) {
    const std::string text = std::to_string(frame);
    const int width = dc_.GetTextExtent(text).width;
    dc_.TextOut(grid_.middleOf(frame) - width / 2, 1, text);
  }

  CDC& dc_;
  const TimelineGrid& grid_;
  const Version& version_;
  // Computed from version_, so it must stay declared after it: members are initialised in the
  // order of their declaration.
  const int last_ = lastFrame(version_);
  const surface::Palette& colours_ = surface::Palette::current();
};

/// 0 for what is not repeated, neither by itself nor with a group.
int lengthOfLoop(const Version& version, const Node& node) {
  // Climbs from the node through its groups and stops at the first loop, so the innermost one
  // counts and loops further out are not combined with it.
  for (const Node* each = &node; each && !isStructural(each->treeNodeType);
       each = version.parent(*each)) {
    const auto timeLine = timeLineOf(*each);
    if (timeLine && timeLine->loop) return timeLine->loop->length();
  }
  return 0;
}

}  // namespace

FrameSpan TimelinePainter::framesBelow(const Version& version, const Node& layer) {
  // Spans are kept by the id of the layer and hold while both the address of its node and the last
  // frame are unchanged; otherwise the children are gone through again.
  Known& known = known_[layer.id];
  const FrameSpan all{1, lastFrame(version)};
  if (known.layer == &layer && known.lastFrame == all.last) return known.frames;
  // Begins reversed, so that it claims no frame before a child is included. Once it equals all
  // frames, spanOf is no longer called for the remaining children.
  FrameSpan frames{document::mostFrames, 1};
  version.forEachChild(layer, [&](const Node& child) {
    if (frames != all) frames.include(spanOf(version, child));
  });
  known = {version, &layer, all.last, frames};
  return frames;
}

void TimelinePainter::paint(CDC& dc, const TimelineGrid& grid, const Version& version,
                            const document::Selection& selection,
                            const document::ShownFrames& reach, bool showsReach) {
  Picture picture(dc, grid, version);
  const int active = version.data().shownFrames.active;
  const int top = TimelineGrid::rulerHeight + TimelineGrid::stripHeight;
  const int bottom = grid.rows.empty() ? top : std::min(grid.rows.back().bottom, grid.size.height);
  dc.FillSolidRect({0, top, grid.size.width, grid.size.height}, surface::Palette::current().base);
  const auto isChosen = [&](document::NodeId id) { return selection.contains(id); };
  // The rows are walked twice, because the lines of the columns must lie over the backgrounds but
  // under the bars.
  for (const TimelineGrid::Row& row : grid.rows) {
    const Node* const node = version.find(row.node);
    const auto sequence = node ? sequenceOf(version, *node) : std::vector<document::NodeId>();
    picture.background(isChosen(row.node) || std::ranges::any_of(sequence, isChosen), row);
  }
  picture.columns(bottom);
  for (const TimelineGrid::Row& row : grid.rows) {
    const Node* const node = version.find(row.node);
    if (!node) continue;
    if (isStructural(node->treeNodeType)) {
      if (!node->children.isEmpty()) picture.layer(row, framesBelow(version, *node));
      continue;
    }
    const Node& timed = *timedBy(version, row.node);
    const auto sequence = sequenceOf(version, timed);
    // Pale when the row cannot be changed freely or takes its time from another node.
    const bool isPale = !isFree(version, *node, {Bar::locked, Bar::part}) || &timed != node;
    const FrameSpan own =
        sequence.empty() ? spanOf(version, timed) : spanOfSequence(version, sequence);
    const int length = lengthOfLoop(version, timed);
    // Without a loop, last is own.first and the body runs once. With own at 1 to 10, a length of
    // 10 and 35 frames, all in sight, the shifts are 0, 10, 20 and 30, and the last run is cut
    // from 40 to 35.
    const int last = length > 0 ? std::min(lastFrame(version), grid.lastFrame()) : own.first;
    for (int shift = 0; own.first + shift <= last; shift += std::max(length, 1)) {
      const bool isRepeated = isPale || shift > 0;
      const int end = shift > 0 ? std::min(own.last + shift, lastFrame(version)) : own.last;
      picture.bar(row, {own.first + shift, end}, isRepeated);
      picture.keyFrames(row, sequence, selection, isRepeated, shift);
      if (length == 0) break;
    }
  }
  // Comes after the rows, so that the head covers what reaches into it. The notes must follow the
  // ruler, which fills their strip; the active frame is last, so that its line crosses the bars
  // and its number stays on top.
  picture.ruler(active, lastFrame(version));
  picture.notes();
  if (showsReach) picture.reach(reach);
  picture.activeFrame(active, grid.size.height);
}

}  // namespace animation
