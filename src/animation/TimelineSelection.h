// What a click in the timeline selects, and which objects a row stands for.
#pragma once

#include "module/docview/WVGDoc.h"

namespace animation {

/// All key frames of an object with the blends between them; the node alone for others.
std::vector<document::NodeId> wholeSequence(const document::Version& version,
                                            const document::Node& node);

/// What the user means by an object while he looks at a frame: its key frame there. The whole
/// sequence between key frames, and where the object is not seen.
std::vector<document::NodeId> meantIn(const document::Version& version, const document::Node& node,
                                      int frame);

/// The node whose times a row of the timeline shows: for what lies in a key frame, that.
const document::Node* timedBy(const document::Version& version, document::NodeId row);

/// Goes to a frame and selects what a row shows there: the object, its key frame or, between two of
/// them, the whole sequence; with `onlyBetween` just these two and their blend. Nothing stays
/// selected where the row shows nothing.
void selectAt(WVGDoc& document, document::NodeId row, int frame, bool onlyBetween);

}  // namespace animation
