/*
 * Works out frames and time lines by climbing from an object through its parents, until a
 * structural node or the top ends the way.
 */
#include "document/ShownTimes.h"

#include "document/Version.h"

namespace document {

TimeLine shownTimesOf(const Version& version, const Node& node) {
  for (const Node* each = &node; each && !isStructural(each->treeNodeType);
       each = version.parent(*each)) {
    if (const auto timeLine = timeLineOf(*each)) return *timeLine;
  }
  return {};
}

int frameShownIn(const TimeLine& timeLine, int frame) {
  const auto& loop = timeLine.loop;
  const bool isRepeated = loop && frame > loop->last;
  // With a loop from 10 of length 5 that is over, frame 17 gives 10 + 7 % 5 = 12.
  return isRepeated ? loop->first + (frame - loop->first) % loop->length() : frame;
}

int frameWithin(const Version& version, const Node& node, int frame) {
  const Node* const around = version.parent(node);
  if (!around || isStructural(around->treeNodeType)) return frame;
  // The outermost time line comes first: each loop gets a frame that those around it have turned
  // back already.
  const int outside = frameWithin(version, *around, frame);
  const auto timeLine = timeLineOf(*around);
  return timeLine ? frameShownIn(*timeLine, outside) : outside;
}

}  // namespace document
