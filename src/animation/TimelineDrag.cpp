/*
 * Turns a pointer that moves over frames into new time lines for the selected objects. The
 * constructor picks what is held from the selection and the pressed frame, and works out how far
 * it may go; moveTo shows a result for each new frame, and finish keeps the last one. Results do
 * not build on each other: show takes the earlier trial back, and apply starts again from frames_
 * and from_ as they were at the press. Once grip_ is none, later calls return at once.
 */
#include "module/animation/TimelineDrag.h"

#include "document/KeyFrames.h"
#include "document/Reach.h"
#include "document/ShownTimes.h"
#include "document/operations/TimeLines.h"

namespace animation {

using document::FrameSpan;
using document::mostFrames;
using document::Node;
using document::NodeId;
using document::TimeLine;
using document::Version;

namespace {

/// Between its neighbours.
FrameSpan roomOf(const Version& version, const std::vector<NodeId>& sequence, NodeId keyFrame) {
  FrameSpan room{1, mostFrames - 1};
  // The key frame must be in the sequence, as its neighbours are read on either side. With starts
  // at 3, 10 and 20, the middle one gets 4 to 19.
  const auto place = std::ranges::find(sequence, keyFrame);
  const auto startOf = [&](NodeId id) { return spanOf(version, *version.find(id)).first; };
  if (place != sequence.begin()) room.first = startOf(*(place - 1)) + 1;
  if (place + 1 != sequence.end()) room.last = startOf(*(place + 1)) - 1;
  return room;
}

/// How far objects can go together until one of them meets a key frame that stays.
FrameSpan wayOf(const Version& version, const document::Nodes& objects) {
  // Shifts, not frames: an object that starts at 10, between key frames at 4 and 15 that stay, has
  // distances -6 and 5 and gets -5 to 4.
  FrameSpan way{-mostFrames, mostFrames};
  for (const WNodeHandle& object : objects) {
    const Node& node = *version.find(object.GetStaticID());
    const int start = spanOf(version, node).first;
    for (const NodeId other : sequenceOf(version, node)) {
      // What is selected moves along and sets no limit.
      if (std::ranges::count(objects, other, &WNodeHandle::GetStaticID) > 0) continue;
      const int distance = spanOf(version, *version.find(other)).first - start;
      distance < 0 ? void(way.first = std::max(way.first, distance + 1))
                   : void(way.last = std::min(way.last, distance - 1));
    }
  }
  return way;
}

/// What lies in a group must stay in its time.
void keepContents(const Version& version, const Node& node, FrameSpan& room) {
  // The room holds two limits here, not a span: last becomes the earliest start, first the latest
  // end. Contents at 5 to 10 and 8 to 20 give last 5 and first 20, so the start can go up to 5 and
  // the end down to 20.
  version.forEachChild(node, [&](const Node& child) {
    if (timeLineOf(child)) {
      const FrameSpan frames = spanWithContents(version, child);
      // The start comes no later than the first, the end no earlier than the last.
      room.last = std::min(room.last, frames.first);
      room.first = std::max(room.first, frames.last);
    }
    keepContents(version, child, room);
  });
}

}  // namespace

TimelineDrag::TimelineDrag(WVGDoc& document, int frame, bool stretches)
    : root_(document.handle(document::pagesRoot)),
      stretches_(stretches),
      from_(frame),
      now_(frame) {
  const Version& version = document.version();
  bool isAnySequence = false;
  for (const NodeId id : document.selection().ids()) {
    const Node* const node = version.find(id);
    if (!node || node->treeNodeType == document::TreeNodeType::linkGroup ||
        !isFree(version, *node, document::toChange))
      continue;
    const FrameSpan frames = spanOf(version, *node);
    objects_.empty() ? void(frames_ = frames) : frames_.include(frames);
    objects_.push_back(document.handle(id));
    isAnySequence |= isKeyFrame(version, *node);
    staysToEnd_ |= shownTimesOf(version, *node).staysToEnd();
  }
  if (objects_.empty() || !frames_.contains(frame)) return;
  if (isAnySequence && objects_.size() == 1) {
    grip_ = Grip::keyFrame;
    const Node& only = *version.find(objects_.front().GetStaticID());
    const std::vector<NodeId> sequence = sequenceOf(version, only);
    room_ = roomOf(version, sequence, only.id);
    // The last state of an object can stay for a while.
    const bool isAtEnd = frame == frames_.last && (stretches || frames_.length() > 1);
    if (isAtEnd && only.id == sequence.back()) grip_ = Grip::stay;
  } else if (isAnySequence || (frames_.first < frame && frame < frames_.last)) {
    // With an object at 5 to 10, a press on 7 holds the whole, on 5 the start, on 10 the end.
    grip_ = Grip::whole;
    room_ = wayOf(version, objects_);
  } else {
    grip_ = frames_.length() == 1    ? Grip::eitherEnd
            : frame == frames_.first ? Grip::start
                                     : Grip::end;
    room_ = {1, mostFrames};
    for (const WNodeHandle& object : objects_) {
      if (!stretches_) keepContents(version, *version.find(object.GetStaticID()), room_);
    }
  }
  shown_.emplace(document);
  const auto end = [this] {
    const bool hasMoved = now_ != from_;
    takeBack(true);
    return hasMoved;
  };
  underWay_.emplace(document, document::Ground::attention, end, end);
}

TimelineDrag::~TimelineDrag() {
  takeBack(true);
}

void TimelineDrag::takeBack(bool isOver) {
  WVGDoc* const drawing = document();
  if (isEmpty()) return;
  if (isOver) {
    // Set before the rest, so that a nested call through the end callback finds the drag empty and
    // returns.
    grip_ = Grip::none;
    underWay_.reset();
  }
  shown_.reset();
  if (drawing && !isOver) shown_.emplace(*drawing);
}

void TimelineDrag::moveTo(int frame) {
  WVGDoc* const drawing = document();
  if (!drawing || isEmpty() || frame == now_) return;
  now_ = frame;
  underWay_->own([&] { show(*drawing, frame); });
}

void TimelineDrag::show(WVGDoc& drawing, int frame) {
  // Read before the trial is replaced, to fall back on when the change fails or a limit keeps the
  // objects away from the pointer.
  const int active = drawing.GetActiveFrame();
  takeBack(false);
  const Result result = apply(drawing, frame);
  // The user sees what he drags, in the frame where he holds it.
  const bool isThere = result && std::ranges::any_of(objects_, [&](const WNodeHandle& object) {
                         const Node* const node = drawing.version().find(object.GetStaticID());
                         return node && spanOf(drawing.version(), *node).contains(frame);
                       });
  drawing.SetActiveFrame(isThere ? frame : active);
}

void TimelineDrag::finish() {
  WVGDoc* const drawing = document();
  if (!drawing || isEmpty()) return;
  const int active = drawing->GetActiveFrame();
  underWay_.reset();
  // A drag that came back to where it began leaves no step.
  if (now_ != from_) shown_->keep();
  shown_.reset();
  grip_ = Grip::none;
  drawing->SetActiveFrame(active);
}

/// Each object has an end of its own, which goes as far as the one that is held.
Result TimelineDrag::moveEnds(WVGDoc& document, int start, int end) const {
  const int startBy = start - frames_.first, endBy = end - frames_.last;
  for (const WNodeHandle& object : objects_) {
    const Node& node = *document.version().find(object.GetStaticID());
    const FrameSpan own = spanOf(document.version(), node);
    const bool staysToEnd = endBy == 0 && shownTimesOf(document.version(), node).staysToEnd();
    // With 5 to 20 pulled to 8 by its start, startBy is 3: an object at 5 to 6 stops at 6, its own
    // last frame, and keeps that one frame.
    const int first = std::clamp(own.first + startBy, 1, own.last);
    const TimeLine timeLine{first, staysToEnd ? mostFrames : std::max(own.last + endBy, first)};
    // The callers move one end at a time, so startBy or endBy is 0; when both are, it counts as
    // the end.
    const Result moved =
        stretches_ ? LogObjectTimeLineUpdate(object, timeLine, startBy != 0 ? startBy : endBy,
                                             startBy != 0, startBy == 0)
                   : LogObjectTimeLine(object, timeLine);
    if (!moved) return moved;
  }
  return {};
}

Result TimelineDrag::apply(WVGDoc& document, int frame) const {
  const int start = std::min({frame, frames_.last, room_.last});
  const int end = std::max({frame, frames_.first, room_.first});
  switch (grip_) {
    case Grip::whole:
      // Counted from the pressed frame, and stopped at frame 1: a time that begins at 5 goes back
      // by 4 at most.
      return LogObjectTimeLineTranslate(
          {document, objects_},
          std::clamp(frame - from_, std::max(room_.first, 1 - frames_.first), room_.last));
    case Grip::keyFrame: {
      const int to = std::clamp(frame, room_.first, room_.last);
      // The length goes along: 10 to 12 taken to 15 becomes 15 to 17.
      const int last = staysToEnd_ ? mostFrames : std::max(to, to + frames_.length() - 1);
      return LogObjectTimeLine(objects_.front(), {to, last});
    }
    case Grip::stay:
      return LogObjectTimeLine(objects_.front(), {frames_.first, std::max(frame, frames_.first)});
    case Grip::start:
      return moveEnds(document, start, frames_.last);
    case Grip::end:
      return moveEnds(document, frames_.first, end);
    case Grip::eitherEnd:
      // A single frame has no separate ends, so the side to which the pointer goes decides.
      return frame < from_ ? moveEnds(document, start, frames_.last)
                           : moveEnds(document, frames_.first, end);
    case Grip::none:
      break;
  }
  return {};
}

}  // namespace animation
