// When an object is really seen: a group shows what it holds in its own time, and one that is
// repeated begins again with all of it.
#pragma once

#include "document/TimeLine.h"

namespace document {

/// The object's own time line, or else that of the nearest thing around it that has one.
TimeLine shownTimesOf(const Version& version, const Node& node);

/// Of what is repeated, the frame that comes again in another one.
int frameShownIn(const TimeLine& timeLine, int frame);
/// Where the time line of an object stands while the drawing shows a frame.
int frameWithin(const Version& version, const Node& node, int frame);

}  // namespace document
