// Dimensions, callouts and connectors get key frames with the objects that they are tied to, so
// that their lines end on these in every frame.
#pragma once

#include "document/Draft.h"

namespace effects {

/// What is tied to objects, to key frames of theirs, or to something in them.
std::vector<document::NodeId> linesTiedTo(const document::Version& version,
                                          const std::vector<document::NodeId>& objects);

/// To be called after key frames have come or gone.
void followKeyFrames(document::Draft& draft, const std::vector<document::NodeId>& lines);

/// To be called before a key frame goes: lines that hold on to no other of its object hold on to
/// the one beside it.
void handTiesOn(document::Draft& draft, document::NodeId keyFrame, document::NodeId heir);

/// For lines that were just drawn, and those whose objects were deleted.
void followWhenDrawn(document::Draft& draft, const std::vector<document::NodeId>& lines);

}  // namespace effects
