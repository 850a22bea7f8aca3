#include "document/TimeLine.h"

#include <algorithm>

#include "document/DocumentData.h"
#include "document/Draft.h"
#include "document/NumberedProperties.h"
#include "document/ShownTimes.h"

namespace document {

namespace {

// A time line is stored as one number: start, end, and the first and last frame of what is
// repeated.
constexpr int bitsOfFrame = 13;
static_assert(mostFrames < 1 << bitsOfFrame);

std::int64_t toNumber(const TimeLine& timeLine) {
  const FrameSpan loop = timeLine.loop.value_or(FrameSpan{0, 0});
  std::int64_t number = 0;
  for (const int frame : {loop.last, loop.first, timeLine.end, timeLine.start})
    number = number << bitsOfFrame | frame;
  return number;
}

TimeLine fromNumber(std::int64_t number) {
  const auto next = [&number] {
    const int frame = int(number & ((1 << bitsOfFrame) - 1));
    number >>= bitsOfFrame;
    return frame;
  };
  TimeLine timeLine;
  timeLine.start = next();
  timeLine.end = next();
  const int first = next(), last = next();
  if (first > 0) timeLine.loop = {first, last};
  return timeLine.bounded();
}

/// Where an animation must reach for the object to be seen.
int lastOf(const TimeLine& timeLine) {
  return timeLine.staysToEnd() ? timeLine.start : timeLine.end;
}

}  // namespace

void FrameSpan::include(const FrameSpan& other) {
  first = std::min(first, other.first);
  last = std::max(last, other.last);
}

bool TimeLine::isSeenIn(int frame) const {
  frame = frameShownIn(*this, frame);
  return start <= frame && frame <= end;
}

TimeLine TimeLine::bounded() const {
  TimeLine result = *this;
  result.start = std::clamp(start, 1, mostFrames);
  result.end = std::clamp(end, result.start, mostFrames);
  if (loop) {
    result.loop->first = std::clamp(loop->first, 1, mostFrames);
    result.loop->last = std::clamp(loop->last, result.loop->first, mostFrames);
  }
  return result;
}

std::optional<TimeLine> timeLineOf(const Node& node) {
  const auto* const stored = findProperty<std::int64_t>(node, timeLineProperty);
  return stored ? std::optional(fromNumber(*stored)) : std::nullopt;
}

void setTimeLine(Details& details, const std::optional<TimeLine>& timeLine) {
  if (!timeLine || *timeLine == TimeLine()) {
    details.properties.erase(timeLineProperty);
  } else {
    details.properties[timeLineProperty] = toNumber(timeLine->bounded());
  }
}

void setTimeLine(Draft& draft, NodeId node, const std::optional<TimeLine>& timeLine) {
  const std::optional<TimeLine> now = timeLineOf(*draft.find(node));
  if (now == timeLine || now.value_or(TimeLine()) == timeLine.value_or(TimeLine())) return;
  draft.changeDetails(node, [&](Details& details) { setTimeLine(details, timeLine); });
}

FrameSpan spanOf(const Version& version, const Node& node) {
  const TimeLine timeLine = shownTimesOf(version, node);
  const int last = std::max(lastFrame(version), timeLine.start);
  return {timeLine.start, timeLine.staysToEnd() ? last : timeLine.end};
}

std::vector<FrameSpan> appearancesOf(const Version& version, const Node& node) {
  const FrameSpan own = spanOf(version, node);
  std::vector<FrameSpan> all{own};
  const auto timeLine = timeLineOf(node);
  if (!timeLine || !timeLine->loop) return all;
  const int last = lastFrame(version);
  const int length = timeLine->loop->length();
  for (int shift = length; own.first + shift <= last; shift += length)
    all.push_back({own.first + shift, std::min(own.last + shift, last)});
  return all;
}

int lastFrame(const Version& version) {
  const DocumentData& data = version.data();
  return std::max(data.frames, data.timeLineEnds ? data.timeLineEnds->rbegin()->first : 1);
}

bool isSeenIn(const Version& version, const Node& node, int frame) {
  if (!version.data().timeLineEnds) return true;
  for (const Node* each = &node; each && !isStructural(each->treeNodeType);
       each = version.parent(*each)) {
    const auto timeLine = timeLineOf(*each);
    if (timeLine && !timeLine->isSeenIn(frameWithin(version, *each, frame))) return false;
  }
  return true;
}

bool isSeenIn(const Version& version, const Node& node, const FrameSpan& frames) {
  if (!version.data().timeLineEnds) return true;
  for (int frame = std::max(frames.first, 1); frame <= frames.last; ++frame) {
    if (isSeenIn(version, node, frame)) return true;
  }
  return false;
}

const FrameNote& noteOf(const Version& version, int frame) {
  static const FrameNote none;
  const auto& notes = version.data().frameNotes;
  if (!notes) return none;
  const auto found = notes->find(frame);
  return found == notes->end() ? none : found->second;
}

void setNote(Draft& draft, int frame, FrameNote note) {
  if (noteOf(draft.version(), frame) == note) return;
  const auto& now = draft.version().data().frameNotes;
  FrameNotes notes = now ? *now : FrameNotes();
  if (note.isEmpty()) {
    notes.erase(frame);
  } else {
    notes[frame] = std::move(note);
  }
  draft.data().frameNotes =
      notes.empty() ? nullptr : std::make_shared<const FrameNotes>(std::move(notes));
}

void countEnd(TimeLineEnds& ends, const Node& node, int by) {
  if (const auto timeLine = timeLineOf(node)) ends[lastOf(*timeLine)] += by;
}

}  // namespace document
