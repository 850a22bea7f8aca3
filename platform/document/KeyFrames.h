// Objects that change in the course of an animation. Each state of such an object is a key frame,
// an object of its own; the frames between two of them are the steps of a blend. All its key frames
// make a sequence.
#pragma once

#include <vector>

#include "document/TimeLine.h"

class ZAdadTransDoc;

namespace document {

/// Whether no frame shows both objects. Then a blend of the two joins key frames: its steps are
/// seen one after another, and not all at once.
bool areSeenApart(const Node& one, const Node& other);
/// Whether a node is the blend between two key frames. Other blends have both ends in one frame.
bool isKeyFrameBlend(const Version& version, const Node& node);
/// Whether an object is a state of one that changes.
bool isKeyFrame(const Version& version, const Node& node);

/// The key frames of the object that a key frame, a blend between two or a step of one belongs to,
/// in the order of time; empty for other nodes.
std::vector<NodeId> sequenceOf(const Version& version, const Node& node);
/// The same nodes, but all key frames of those that change: what is said of one is said of them
/// all.
std::vector<NodeId> withKeyFrames(const Version& version, const std::vector<NodeId>& nodes);
/// From the first key frame to the last.
FrameSpan spanOfSequence(const Version& version, const std::vector<NodeId>& sequence);
/// Of some selected nodes those that the frame at hand shows, in which the user works; macros work
/// on all. One that changes is seen between its key frames, too.
std::vector<NodeId> seenNow(const Version& version, std::vector<NodeId> nodes);
/// The same of what is selected. Who works on the selection, or measures it for that, means these.
std::vector<NodeId> selectedNow(const ZAdadTransDoc& document);
/// noNode when the two are not neighbours.
NodeId blendBetween(const Version& version, NodeId keyFrame, NodeId other);

/// The key frame that an object is, or lies in; null for one that does not change.
const Node* keyFrameAround(const Version& version, NodeId object);
/// What lies in another group as a node does in this one.
NodeId inPlaceOf(const Version& version, NodeId node, NodeId group, NodeId other);
/// Between two key frames the earlier one is shown on its way, with its effects. Answers of what a
/// piece there is the picture; noNode for others.
NodeId originalOf(const Version& version, NodeId piece);
/// What a blend between key frames shows now of their object, without its effects.
std::vector<NodeId> shownBetween(const Version& version, const Node& blend);
/// Dimensions, callouts and connectors that are tied to objects. They have key frames when these
/// do.
bool isTiedLine(const Node& node);
/// Those that have key frames because of an object's, with which they are seen: all on these nodes,
/// and among them.
std::vector<NodeId> linesFlyingWith(const Version& version, const std::vector<NodeId>& nodes);
/// To be called after the nodes have got other times. The lines are those from before: on their way
/// key frames may meet others.
void takeTiedLinesAlong(Draft& draft, const std::vector<NodeId>& lines,
                        const std::vector<NodeId>& nodes);

/// Lines that were just drawn get key frames with what they are tied to, and lose those of an
/// object that was deleted. The room that makes these says how, once at the start of the program.
using FlyAlong = void (*)(Draft& draft, const std::vector<NodeId>& lines);
void setFlyAlong(FlyAlong flyAlong);
void flyAlong(Draft& draft, const std::vector<NodeId>& lines);

/// The key frame that stands for the whole object in lists: the first. Other nodes stand for
/// themselves.
NodeId mainKeyFrame(const Version& version, const Node& node);

}  // namespace document
