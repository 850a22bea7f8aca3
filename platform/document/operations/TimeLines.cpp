/*
 * Sets, shifts, stretches and loops the spans of frames in which objects are seen, and keeps what
 * depends on them in step. The Log functions pack their arguments into data and hand them to the
 * log; the functions in the operations namespace do the work on a draft. They share a few helpers:
 * one gathers a node with all timed nodes within it, one maps the frames of a time line, and
 * others settle loops and surrounding groups afterwards. Key frames of one object form a sequence,
 * which loops as a whole and has to stay in order. Tied lines follow once the objects have their
 * new times.
 */
#include "document/operations/TimeLines.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <utility>

#include "document/DocumentData.h"
#include "document/EffectGroups.h"
#include "document/KeyFrames.h"
#include "document/Log.h"
#include "document/Reach.h"
#include "document/ShownTimes.h"
#include "document/Symbols.h"
#include "document/TransactionTable.h"
#include "document/Within.h"
#include "document/operations/Behaviours.h"
#include "document/operations/Rollovers.h"
#include "document/operations/Sounds.h"
#include "names/texts/operations.h"

using document::Subject;
using document::TimeLine;

/// Several objects have a time line each, so this is for one.
static Result logTimeLine(const WNodeHandle& object, IDrawObjectTimeLineData data) {
  // A handle that has no document any more is refused here, since the log needs a document to work
  // on.
  ZAdadTransDoc* const document = object.GetDocument();
  if (!document) return document::refused(texts::operationNoObject);
  return document::log({*document, {object}}, document::Operation::timeLine, data);
}

Result LogObjectTimeLine(const WNodeHandle& object, const TimeLine& timeLine) {
  return logTimeLine(object, {.timeLine = timeLine});
}

// No time line is given, which makes changeTimeLine() move the present ones. The shift is cut to
// whole frames there: 2.7 moves by 2, and 0.5 is refused.
Result LogObjectTimeLineTranslate(const Subject& objects, double shift) {
  IDrawObjectTimeLineData data{.shift = shift};
  return document::log(objects, document::Operation::timeLine, data);
}

// The object gets the time line, while the stretch is for its contents: it tells how far the
// chosen ends of their old span move.
Result LogObjectTimeLineUpdate(const WNodeHandle& object, const TimeLine& timeLine, double stretch,
                               bool stretchesStart, bool stretchesEnd) {
  return logTimeLine(object, {.timeLine = timeLine,
                              .stretch = stretch,
                              .stretchesStart = stretchesStart,
                              .stretchesEnd = stretchesEnd});
}

Result LogObjectTimeLineLoop(const Subject& objects, bool isLooping) {
  IDrawObjectTimeLineLoopData data{isLooping};
  return document::log(objects, document::Operation::loop, data);
}

// The log works on a copy, because insertFrames() may lower the count in it.
Result LogFramesInsert(ZAdadTransDoc& document, const IDrawFramesData& frames) {
  IDrawFramesData data = frames;
  return document::log({document, {}}, document::Operation::insertFrames, data);
}

Result LogFrameNote(ZAdadTransDoc& document, int frame, const document::FrameNote& note) {
  IDrawFrameNoteData data{frame, note};
  return document::log({document, {}}, document::Operation::labelFrame, data);
}

namespace document {

namespace {

/// Effects follow what they are made from.
bool hasOwnTimes(const Node& node) {
  return !isEffectGroup(node) && !node.flags.isLockedByProgram;
}

/// All below a node that have times of their own.
template <class See>
void forEachTimed(const Version& version, const Node& node, const See& see) {
  forEachBelow(version, node, [&](const Node& child) {
    const bool isTimed = hasOwnTimes(child);
    if (isTimed) see(child);
    return isTimed;
  });
}

// The node itself comes first, whether or not it has times of its own. The ids are collected
// before anything is changed, so callers can alter the nodes while they go through the list.
std::vector<NodeId> withAllWithin(const Version& version, NodeId id) {
  std::vector<NodeId> all{id};
  forEachTimed(version, *version.find(id), [&](const Node& node) { all.push_back(node.id); });
  return all;
}

/// Nodes that stay to the end go on doing so.
template <class Map>
TimeLine mapped(TimeLine timeLine, const Map& map) {
  // An open end is no real frame and must not be mapped, or the node would stop at a fixed frame
  // from then on. It is tested before any part of the time line changes.
  if (!timeLine.staysToEnd()) timeLine.end = map(timeLine.end);
  timeLine.start = map(timeLine.start);
  if (timeLine.loop) timeLine.loop = {map(timeLine.loop->first), map(timeLine.loop->last)};
  return timeLine.bounded();
}

// A loop needs a fixed end, so an open one is replaced by the last frame of the node's span.
// Taking the loop away opens the end again if it is both the end of the loop and the last frame of
// the drawing: a loop from 5 to 20 with the end at 20 becomes open when the drawing ends at 20,
// but keeps its end when that lies at 30.
void setLoop(Draft& draft, NodeId id, const std::optional<FrameSpan>& loop) {
  TimeLine timeLine = timeLineOf(*draft.find(id)).value_or(TimeLine());
  if (loop && timeLine.staysToEnd()) {
    timeLine.end = spanOf(draft.version(), *draft.find(id)).last;
  } else if (!loop && timeLine.loop && timeLine.end == timeLine.loop->last &&
             timeLine.end == lastFrame(draft.version())) {
    // It stayed to the end before it began to loop, and no frame tells otherwise.
    timeLine.end = TimeLine().end;
  }
  timeLine.loop = loop;
  setTimeLine(draft, id, timeLine);
}

}  // namespace

// Grows the node's own span by those of its contents. Contents without a time line add nothing, as
// they have no times that could reach beyond it.
FrameSpan spanWithContents(const Version& version, const Node& node) {
  FrameSpan frames = spanOf(version, node);
  forEachTimed(version, node, [&](const Node& child) {
    if (timeLineOf(child)) frames.include(spanOf(version, child));
  });
  return frames;
}

// Moves a node and its contents by one common distance, in two passes. The first raises the shift
// until no start falls below frame 1, the second applies it. Starts at 3 and 5 with a shift of -4
// are moved by -2, to 1 and 3, and keep their distance. With `hasOnlyOwn`, a node without a time
// line does not get one.
static void shiftTimes(Draft& draft, NodeId node, int frames, bool hasOnlyOwn) {
  const std::vector<NodeId> all = withAllWithin(draft.version(), node);
  const auto timesOf = [&](NodeId id) {
    std::optional<TimeLine> times = timeLineOf(*draft.find(id));
    if (times || id != node || hasOnlyOwn) return times;
    // It was seen as long as its group.
    times = shownTimesOf(draft.version(), *draft.find(id));
    times->loop.reset();
    return times;
  };
  // The limit comes from all starts together; clamping each of them alone would push the contents
  // together at frame 1.
  for (const NodeId id : all) {
    if (const auto times = timesOf(id)) frames = std::max(frames, 1 - times->start);
  }
  if (frames == 0) return;
  for (const NodeId id : all) {
    const auto times = timesOf(id);
    if (!times) continue;
    // Towards the end nothing limits the shift as a whole: frames beyond the upper bound are cut
    // off there one by one, so spans may get shorter.
    setTimeLine(draft, id, mapped(*times, [frames](int frame) {
                  return std::clamp(frame + frames, 1, mostFrames - 1);
                }));
  }
}

// A node without a time line gets one here, made from the times at which it was shown.
void shiftTimes(Draft& draft, NodeId node, int frames) {
  shiftTimes(draft, node, frames, false);
}

// A node without a time line stays without one; its contents still move.
void shiftOwnTimes(Draft& draft, NodeId node, int frames) {
  if (frames != 0) shiftTimes(draft, node, frames, true);
}

// Maps the contents linearly from one span to the other and leaves the node itself alone. From 1
// to 11 onto 1 to 21, frame 6 lies halfway and becomes 11. Frames outside the first span are
// carried on at the same rate.
void stretchTimesWithin(Draft& draft, NodeId node, const FrameSpan& from, const FrameSpan& to) {
  const auto map = [&](int frame) {
    // A span of one frame has no rate, and would divide by zero below. It stands for a plain
    // shift, which some callers ask for in this way.
    if (from.length() == 1) return frame - from.first + to.first;
    const double part = double(frame - from.first) / (from.last - from.first);
    return int(std::lround(to.first + part * (to.last - to.first)));
  };
  for (const NodeId id : withAllWithin(draft.version(), node)) {
    const auto timeLine = timeLineOf(*draft.find(id));
    if (id != node && timeLine) setTimeLine(draft, id, mapped(*timeLine, map));
  }
}

// One looping key frame is enough to make its whole sequence loop, over the span of all of them.
// The span is measured before the first loop is set, and laid anew over old loops, as the times
// may have changed.
void settleLoops(Draft& draft, NodeId node) {
  const std::vector<NodeId> sequence = sequenceOf(draft.version(), *draft.find(node));
  const std::vector<NodeId> whole = sequence.empty() ? std::vector{node} : sequence;
  const bool isLooping = std::ranges::any_of(whole, [&](NodeId id) {
    const auto timeLine = timeLineOf(*draft.find(id));
    return timeLine && timeLine->loop;
  });
  if (!isLooping) return;
  const FrameSpan all = spanOfSequence(draft.version(), whole);
  for (const NodeId id : whole) setLoop(draft, id, all);
}

// Widens the time lines of the groups around a node, so that these do not hide it in the given
// frames. Groups without a time line are skipped, but the climb goes on above them until it meets
// a structural node or a key frame.
void showAround(Draft& draft, NodeId node, const FrameSpan& frames) {
  if (!draft.version().data().timeLineEnds) return;
  for (const Node* around = draft.version().parent(*draft.find(node));
       around && !isStructural(around->treeNodeType); around = draft.version().parent(*around)) {
    // A key frame has its own time, whatever it holds.
    if (isKeyFrame(draft.version(), *around)) return;
    const auto now = timeLineOf(*around);
    if (!now) continue;
    TimeLine wider = *now;
    wider.start = std::min(wider.start, frames.first);
    wider.end = std::max(wider.end, frames.last);
    // The id outlives the change. The node is looked up again after it, because the loop asks that
    // pointer for the next parent.
    const NodeId id = around->id;
    setTimeLine(draft, id, wider);
    around = draft.find(id);
  }
}

// Loops go first: they can turn an open end into a fixed one, and the groups around have to fit
// the end that results.
void settleTimes(Draft& draft, NodeId node) {
  settleLoops(draft, node);
  const TimeLine own = timeLineOf(*draft.find(node)).value_or(TimeLine());
  showAround(draft, node, {own.start, own.end});
}

// Gives a node the times it had through `around`: what its own span and the outer one have in
// common. With 3 to 8 inside 5 to 10 it gets 5 to 8; without a time line it takes the outer one.
// The outer loop is taken over when it has none of its own.
void takeTimesAlong(Draft& draft, NodeId node, NodeId around) {
  const auto outside = timeLineOf(*draft.find(around));
  if (!outside || !hasOwnTimes(*draft.find(node))) return;
  TimeLine both = timeLineOf(*draft.find(node)).value_or(*outside);
  // The states of an object that changes stay where they are.
  if (!isKeyFrame(draft.version(), *draft.find(node)))
    both.start = std::max(both.start, outside->start);
  both.end = std::min(both.end, outside->end);
  if (!both.loop) both.loop = outside->loop;
  // What was never seen there comes to light; in place of a key frame when that was seen.
  if (both.end < both.start) {
    if (!isKeyFrame(draft.version(), *draft.find(around))) return;
    both = *outside;
  }
  // The lines are found while the node still has its old times, and follow when it has the new
  // ones.
  const std::vector<NodeId> lines = linesFlyingWith(draft.version(), {node});
  setTimeLine(draft, node, both);
  takeTiedLinesAlong(draft, lines, {node});
}

// The smallest span that covers all nodes: 2 to 5 and 4 to 9 give 2 to 9. A loop survives if it is
// the same for all of them. Nodes with another parent than `beside` count with the times at which
// they are really shown, since their own may be narrowed by a group. Empty when no node has times
// of its own.
std::optional<TimeLine> timesOfAll(const Version& version, const std::vector<NodeId>& nodes,
                                   NodeId beside) {
  std::optional<TimeLine> all;
  for (const NodeId id : nodes) {
    const Node& node = *version.find(id);
    if (!hasOwnTimes(node)) continue;
    const bool isBeside = node.parent == version.find(beside)->parent;
    const TimeLine its =
        isBeside ? timeLineOf(node).value_or(TimeLine()) : shownTimesOf(version, node);
    if (!all) all = its;
    all->start = std::min(all->start, its.start);
    all->end = std::max(all->end, its.end);
    if (all->loop != its.loop) all->loop.reset();
  }
  return all;
}

// Looks at the active page and the master page, and finds nothing in a drawing without time lines.
std::vector<NodeId> timedNodes(const Version& version) {
  std::vector<NodeId> nodes;
  if (!version.data().timeLineEnds) return nodes;
  for (const Node* const page : {version.find(version.data().activePage), &version.masterPage()}) {
    forEachTimed(version, *page, [&](const Node& node) {
      if (timeLineOf(node)) nodes.push_back(node.id);
    });
  }
  return nodes;
}

bool isAnimated(const Version& version, const Node& page) {
  bool hasTimes = false;
  forEachTimed(version, page, [&hasTimes](const Node& node) {
    hasTimes = hasTimes || timeLineOf(node).has_value();
  });
  return hasTimes;
}

// Notes stay where they are if another page is animated but neither the active one nor the master
// page is: the frames that they mark are then not those being changed. If no page is animated,
// they do move.
void moveNotes(Draft& draft, const std::function<int(int)>& placeOf) {
  const Version& version = draft.version();
  const auto isMoving = [&version](const Node* page) { return isAnimated(version, *page); };
  if (!isMoving(version.find(version.data().activePage)) && !isMoving(&version.masterPage()) &&
      std::ranges::any_of(version.pages(), isMoving))
    return;
  followFrames(draft, placeOf);
  // Fetched after followFrames(), which gets the draft to work on as well.
  const auto now = draft.version().data().frameNotes;
  if (!now) return;
  FrameNotes notes;
  for (const auto& [frame, note] : *now) {
    const int place = placeOf(frame);
    // A note that is sent outside the range of frames is dropped.
    if (place >= 1 && place <= mostFrames) notes.emplace(place, note);
  }
  // Equal notes leave the shared ones in place; when none are left, a null pointer stands for
  // them.
  if (notes == *now) return;
  draft.data().frameNotes =
      notes.empty() ? nullptr : std::make_shared<const FrameNotes>(std::move(notes));
}

namespace operations {

namespace {

/// The sequences of the nodes and of all that lies in them, each once.
std::vector<std::vector<NodeId>> sequencesIn(const Version& version,
                                             const std::vector<NodeId>& nodes) {
  // Each key frame leads to the whole sequence, so two of one object would bring it twice; equal
  // lists are therefore taken once.
  std::vector<std::vector<NodeId>> sequences;
  for (const NodeId node : nodes) {
    for (const NodeId id : withAllWithin(version, node)) {
      std::vector<NodeId> sequence = sequenceOf(version, *version.find(id));
      if (!sequence.empty() && std::ranges::count(sequences, sequence) == 0)
        sequences.push_back(std::move(sequence));
    }
  }
  return sequences;
}

/// Whether each key frame still comes after the one before it.
bool isInOrder(const Version& version, const std::vector<NodeId>& sequence) {
  // Starts at 0, below the first valid frame, so the first key frame passes. Equal starts fail:
  // with 1, 5 and 5 the last comparison is 5 < 5.
  int last = 0;
  return std::ranges::all_of(sequence, [&](NodeId id) {
    const int before = std::exchange(last, spanOf(version, *version.find(id)).first);
    return before < last;
  });
}

/// Where a frame lies after the insertion.
int placeAfter(const IDrawFramesData& inserted, int frame) {
  // With 3 frames inserted at frame 5, that frame moves to 8 if they come before it. If they come
  // after it, 5 stays and 6 becomes 9.
  const bool isLater = inserted.isBefore ? frame >= inserted.frame : frame > inserted.frame;
  return isLater ? std::min(frame + inserted.count, mostFrames) : frame;
}

}  // namespace

Result insertFrames(Work& work, IDrawFramesData& data) {
  const int last = lastFrame(work.version());
  // The count is lowered to what still fits behind the last frame in use or the place of
  // insertion, whichever is later. If no room is left it falls below 1 and is refused.
  data.count = std::min(data.count, mostFrames - 1 - std::max(last, data.frame));
  if (data.count < 1 || data.frame < 1) return refused(texts::operationNoFrames);
  const Node& page = work.node(work.version().data().activePage);
  bool holdsObjects = false;
  work.version().forEachChild(
      page, [&](const Node& layer) { holdsObjects |= !layer.children.isEmpty(); });
  DocumentData& drawing = work.draft.data();
  const auto place = [&](int frame) { return placeAfter(data, frame); };
  for (const NodeId id : timedNodes(work.version())) {
    // Spans that reach across the insertion grow: 3 to 7 with 2 frames after frame 5 becomes 3 to
    // 9. A sound is moved by as much as its start, and keeps its length.
    const TimeLine now = *timeLineOf(work.node(id));
    // Sounds take no longer.
    soundRecipeOf(work.node(id)) ? shiftOwnTimes(work.draft, id, place(now.start) - now.start)
                                 : setTimeLine(work.draft, id, mapped(now, place));
    // The operation is logged without objects, so those that it changes are entered here.
    work.nodes.push_back(id);
  }
  // The old frame now lies behind the new ones; following it keeps the same state in view.
  if (data.isBefore && holdsObjects) drawing.shownFrames.active = data.frame + data.count;
  moveNotes(work.draft, place);
  drawing.frames = place(drawing.frames);
  // Behind the last frame there is nobody else to make room.
  if (data.frame >= last) drawing.frames = std::max(drawing.frames, last + data.count);
  return {};
}

Result changeNote(Work& work, IDrawFrameNoteData& data) {
  if (data.frame < 1 || data.frame > mostFrames) return refused(texts::operationNoFrames);
  // Read before the note is replaced, as references can only follow a label whose old name is
  // known. They follow a renaming, not a label that is new or removed.
  const std::string before = noteOf(work.version(), data.frame).label;
  setNote(work.draft, data.frame, data.note);
  if (!before.empty() && !data.note.label.empty() && before != data.note.label)
    followLabel(work.draft, before, data.note.label);
  return {};
}

// Either shifts the nodes or gives them a new time line, depending on whether the data hold one.
// Sequences and tied lines are gathered before the first change. Loops, groups and lines are
// settled after the last one, because they depend on the times of several nodes.
Result changeTimeLine(Work& work, IDrawObjectTimeLineData& data) {
  const int shift = int(data.shift);
  if (!data.timeLine && shift == 0) return refused(texts::operationNoFrames);
  const auto sequences = sequencesIn(work.version(), work.nodes);
  const std::vector<NodeId> lines = linesFlyingWith(work.version(), work.nodes);
  for (const NodeId id : work.nodes) {
    if (!data.timeLine) {
      shiftTimes(work.draft, id, shift);
    } else {
      const FrameSpan before = spanOf(work.version(), work.node(id));
      // A new time line without a loop keeps the old loop; loopTimeLine() is what ends one.
      const auto loop = timeLineOf(work.node(id)).value_or(TimeLine()).loop;
      TimeLine timeLine = data.timeLine->bounded();
      if (!timeLine.loop) timeLine.loop = loop;
      // Only the last state of an object can stay.
      const auto sequence = std::ranges::find_if(
          sequences, [id](const auto& each) { return std::ranges::count(each, id) > 0; });
      if (sequence != sequences.end() && sequence->back() != id) timeLine.end = timeLine.start;
      setTimeLine(work.draft, id, timeLine);
      // Only the ends that are asked for move, and they cannot pass each other. From 5 to 10, a
      // stretch of 3 at the end gives 5 to 13, while one of -8 stops at 5 to 5.
      FrameSpan after = before;
      if (data.stretchesStart) after.first = std::min(before.first + int(data.stretch), after.last);
      if (data.stretchesEnd) after.last = std::max(before.last + int(data.stretch), after.first);
      if (after != before) {
        stretchTimesWithin(work.draft, id, before, after);
      } else if (definitionOf(work.node(id)) != noNode) {
        const int start = timeLine.start;
        stretchTimesWithin(work.draft, id, {before.first, before.first}, {start, start});
      }
    }
  }
  for (const NodeId id : work.nodes) settleTimes(work.draft, id);
  takeTiedLinesAlong(work.draft, lines, work.nodes);
  // Checked last, since key frames that are changed together may be out of order in between.
  return std::ranges::all_of(sequences,
                             [&](const auto& each) { return isInOrder(work.version(), each); })
             ? Result()
             : refused(texts::operationKeyFrameOrder);
}

Result loopTimeLine(Work& work, IDrawObjectTimeLineLoopData& data) {
  // One chosen key frame stands for its whole sequence: all of its key frames get the same loop,
  // or lose it together.
  for (const NodeId id : work.nodes) {
    std::vector<NodeId> whole = sequenceOf(work.version(), work.node(id));
    if (whole.empty()) whole.push_back(id);
    const FrameSpan all = spanOfSequence(work.version(), whole);
    for (const NodeId each : whole)
      setLoop(work.draft, each, data.isLooping ? std::optional(all) : std::nullopt);
    takeTiedLinesAlong(work.draft, linesFlyingWith(work.version(), whole), whole);
  }
  return {};
}

/// One that changes is seen between its key frames, too.
static bool isSeenWithSteps(const Version& version, const Node& node, const TimeLine& own,
                            int frame) {
  // With key frames at 1 and 10, neither need be seen in frame 5, but the span from 1 to 10
  // contains it, so the object is on its way there.
  const std::vector<NodeId> sequence = sequenceOf(version, node);
  return own.isSeenIn(frame) ||
         (!sequence.empty() &&
          spanOfSequence(version, sequence).contains(frameShownIn(own, frame)));
}

/// What is drawn into a symbol without frames is seen in all its copies, whenever these come.
static bool isInStillSymbol(const Version& version, const Node& node) {
  const Node* symbol = version.parent(node);
  while (symbol && !isOpenSymbol(version, *symbol)) symbol = version.parent(*symbol);
  if (!symbol) return false;
  // Times within the node itself do not count, as it is the one that comes. One other timed node
  // is enough to make the symbol a moving one.
  bool isStill = true;
  forEachTimed(version, *symbol, [&](const Node& other) {
    isStill = isStill && (!timeLineOf(other) || version.isWithin(other, node.id));
  });
  return isStill;
}

/// Null for what lies in no rollover.
static const Node* rolloverAround(const Version& version, const Node& node) {
  const Node* around = version.parent(node);
  while (around && shownStateOf(*around) == MouseState::none) around = version.parent(*around);
  return around;
}

/// Whether others move there, or the user has chosen the frame there. Plain pages beside an
/// animated one show all that they have in every frame, and so do the layers that they share.
static bool countsFrames(const Version& version, const Node& page, std::vector<NodeId> come) {
  if (page.id == version.data().pageOfFrame || version.pages().size() == 1) return true;
  // Sorted for the binary search below; the list is the function's own copy.
  std::ranges::sort(come);
  bool moves = false;
  forEachBelow(version, page, [&](const Node& node) {
    const bool isOther = hasOwnTimes(node) && !std::ranges::binary_search(come, node.id);
    moves = moves || (isOther && timeLineOf(node));
    // Does not look into the nodes that come, whose contents would otherwise pass for others that
    // move there.
    return isOther && !moves;
  });
  return moves;
}

/// From which on things are seen that come to a page.
static int frameToComeIn(const Version& version, const Node* page,
                         const std::vector<NodeId>& come) {
  const int active = version.data().shownFrames.active;
  // Nodes without a page come in at the active frame, too.
  return active == 1 || !page || countsFrames(version, *page, come) ? active : 1;
}

// Makes nodes that come to a page visible in `frame`. Those without any times simply start there.
// The others are collected and, if none of them is seen yet, moved by one distance that brings the
// earliest start to `frame`: starts at 3 and 7 become 10 and 14 for frame 10. If one is seen
// already, they all keep their times.
static void appearIn(Work& work, const std::vector<NodeId>& nodes, int frame) {
  std::vector<NodeId> timed;
  int first = mostFrames;
  bool isAnySeen = false;
  // For a node without a time line: `frame` itself when a piece of it is seen there, or else the
  // earliest start among its pieces. With no pieces it stays at mostFrames, which the caller takes
  // for no times at all.
  const auto seenFrom = [&](const Node& node) {
    int start = mostFrames;
    for (const Node* const piece : piecesOf(work.version(), {node.id}, {})) {
      if (isSeenIn(work.version(), *piece, frame)) return frame;
      start = std::min(start, shownTimesOf(work.version(), *piece).start);
    }
    return start;
  };
  for (const NodeId id : nodes) {
    const Node& node = work.node(id);
    if (!hasOwnTimes(node) || node.pathType == PathType::guideline ||
        isInStillSymbol(work.version(), node))
      continue;
    // A movie knows one look for each state.
    const Node* const rollover = rolloverAround(work.version(), node);
    if (rollover && !isKeyFrame(work.version(), node)) {
      // It gets the time line of the state that holds it, or none if that has none. Key frames are
      // left out, as they need their own.
      setTimeLine(work.draft, id, timeLineOf(*rollover));
      continue;
    }
    const auto own = timeLineOf(node);
    if (const int start = own ? mostFrames : seenFrom(node); start != frame && start < mostFrames) {
      // All that it holds is seen at other times.
      timed.push_back(id);
      first = std::min(first, start);
    } else if (own) {
      timed.push_back(id);
      first = std::min(first, own->start);
      isAnySeen |= isSeenWithSteps(work.version(), node, *own, frame);
    } else if (frame > 1) {
      setTimeLine(work.draft, id, TimeLine{.start = frame});
      // The frames of a symbol count from where it comes.
      if (definitionOf(work.node(id)) != noNode)
        stretchTimesWithin(work.draft, id, {1, 1}, {frame, frame});
    }
  }
  if (isAnySeen) return;
  for (const NodeId id : timed) shiftOwnTimes(work.draft, id, frame - first);
}

Result appearNow(Work& work) {
  const int active = work.version().data().shownFrames.active;
  // In frame 1 of a drawing without time lines everything is seen anyway.
  if (active == 1 && !work.version().data().timeLineEnds) return {};
  // The words of a callout come with its lines.
  for (NodeId& id : work.nodes) {
    const Node& above = work.node(work.node(id).parent);
    if (above.treeNodeType == TreeNodeType::linkGroup) id = above.id;
  }
  flyAlong(work.draft, work.nodes);
  // Sorted by page, as the frame to come in can differ from one to the next. Nodes without a page
  // share the entry of noNode.
  std::map<NodeId, std::vector<NodeId>> onPages;
  for (const NodeId id : work.nodes) {
    const Node* const page = work.version().pageOf(work.node(id));
    onPages[page ? page->id : noNode].push_back(id);
  }
  for (const auto& [id, nodes] : onPages) {
    appearIn(work, nodes, frameToComeIn(work.version(), work.version().find(id), nodes));
  }
  return {};
}

}  // namespace operations

// Moves the times of nodes so that what went on in `frame` goes on in the frame where they come
// in. The page of the first node decides for all.
void beginAnew(Draft& draft, const std::vector<NodeId>& nodes, int frame) {
  // A copy, so that the lookups below show the state before the change.
  const Version version = draft.version();
  if (nodes.empty()) return;
  const Node* const page = version.pageOf(*version.find(nodes.front()));
  const int now = operations::frameToComeIn(version, page, nodes);
  if (now == frame) return;
  std::vector<NodeId> timed = nodes;
  // The frames of a symbol count from where it comes.
  std::erase_if(timed, [&](NodeId id) {
    const Node& node = *version.find(id);
    return definitionOf(node) != noNode && !timeLineOf(node);
  });
  // `first` is the earliest start of all; `begun` is the latest start of a main key frame that is
  // not after `frame`, or 0 if there is none.
  int first = mostFrames, begun = 0;
  for (const NodeId node : timed) {
    for (const NodeId id : withAllWithin(version, node)) {
      const auto times = timeLineOf(*version.find(id));
      if (!times) continue;
      first = std::min(first, times->start);
      if (times->start <= frame && mainKeyFrame(version, *version.find(id)) == id)
        begun = std::max(begun, times->start);
    }
  }
  // With a state begun at 4, `frame` at 6 and `now` at 10, the shift is 6, and that state begins
  // at 10. The second value keeps the earliest start at 1 or later. It is the same for all nodes,
  // because shiftTimes() limits each node separately and would change their distances.
  const int shift = std::max(now - (begun > 0 ? begun : frame), 1 - first);
  for (const NodeId node : timed) shiftOwnTimes(draft, node, shift);
}

}  // namespace document
