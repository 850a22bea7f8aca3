// When objects are seen. A drawing is an animation as soon as it has more than one frame: each of
// its objects is seen from one frame to another, or always.
//
// Which frame the user looks at stands in the version (DocumentData::shownFrames), so that whatever
// draws, picks or prints one leaves out what is not seen then; Version::atFrame() gives another.
// Showing another frame is no change of the drawing, and no step of its history.
//
// In-between frames are the steps of blends: see effects/blend/KeyFrames.h.
#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "document/NodeTypes.h"

namespace document {

struct Details;
struct Node;
class Draft;
class Version;

/// Frames are counted from 1.
constexpr int mostFrames = 5000;

struct FrameSpan {
  int first = 1;
  int last = 1;

  friend bool operator==(const FrameSpan&, const FrameSpan&) = default;
  bool contains(int frame) const { return first <= frame && frame <= last; }
  int length() const { return last - first + 1; }
  void include(const FrameSpan& other);
};

/// The frames in which an object is seen, if all that it lies in is seen too.
struct TimeLine {
  int start = 1;
  /// `mostFrames` for one that stays to the end, however long the animation becomes.
  int end = mostFrames;
  /// What is shown again and again after its last frame: the object's own frames, or those of the
  /// whole sequence that it belongs to.
  std::optional<FrameSpan> loop = {};

  friend bool operator==(const TimeLine&, const TimeLine&) = default;
  bool isSeenIn(int frame) const;
  bool staysToEnd() const { return end == mostFrames; }
  /// Within what is possible; a start behind the end pushes that on.
  TimeLine bounded() const;
};

/// What the user looks at: a frame and, faintly, some frames before and behind it.
struct ShownFrames {
  int active = 1;
  int before = 0;
  int behind = 0;

  friend bool operator==(const ShownFrames&, const ShownFrames&) = default;
  bool hasOnionSkin() const { return before > 0 || behind > 0; }
  FrameSpan all() const { return {active - before, active + behind}; }
};

/// What is said of a frame itself, and not of the objects in it.
struct FrameNote {
  std::string label;
  /// What happens when the animation comes to the frame, in the form in which it is stored; empty
  /// for nothing.
  std::string actions;

  friend bool operator==(const FrameNote&, const FrameNote&) = default;
  bool isEmpty() const { return label.empty() && actions.empty(); }
};
using FrameNotes = std::map<int, FrameNote>;

/// Of how many time lines each frame is the last one.
using TimeLineEnds = std::map<int, int>;

/// The object's own time line; nothing for one that is always seen.
std::optional<TimeLine> timeLineOf(const Node& node);
void setTimeLine(Details& details, const std::optional<TimeLine>& timeLine);
void setTimeLine(Draft& draft, NodeId node, const std::optional<TimeLine>& timeLine);

/// The frames that a panel shows for an object: one that stays to the end ends with the animation.
FrameSpan spanOf(const Version& version, const Node& node);
/// All appearances of an object that is repeated: the first is the original. An object that does
/// not loop has one.
std::vector<FrameSpan> appearancesOf(const Version& version, const Node& node);

/// The last frame that holds anything; 1 for a drawing that is no animation.
int lastFrame(const Version& version);

/// Whether an object is seen in a frame, with all that it lies in.
bool isSeenIn(const Version& version, const Node& node, int frame);
/// In one of several frames.
bool isSeenIn(const Version& version, const Node& node, const FrameSpan& frames);

/// The note of a frame; an empty one when there is none.
const FrameNote& noteOf(const Version& version, int frame);
/// An empty note goes.
void setNote(Draft& draft, int frame, FrameNote note);

/// Counts the time line of a node that comes (1) or goes (-1).
void countEnd(TimeLineEnds& ends, const Node& node, int by);

}  // namespace document
