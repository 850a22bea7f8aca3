// What becomes what in a blend, and in which frames its steps are seen.
#pragma once

#include "document/Effect.h"

namespace effects {

/// The steps from one key frame to the next.
struct FrameWay {
  int from = 1;
  int direction = 1;
  int frames = 0;
  /// So many frames show the same step, where there would be too many objects otherwise.
  int framesOfStep = 1;

  int steps() const { return (frames + framesOfStep - 1) / framesOfStep; }
  /// Of a step, from 0; the earlier frame first.
  std::pair<int, int> framesOf(int step) const;
  /// The step that is seen in a frame; -1 for none.
  int stepAt(int frame) const;
};

/// Members of groups are matched by their order, the hindmost first; where one group has more of
/// them, several come from one object or end in one.
struct Pair {
  const document::Node* from;
  const document::Node* to;
};
std::vector<Pair> pairsOf(const document::Making& making);
/// What takes part in a blend of a node; pictures only where they move from frame to frame.
std::vector<const document::Node*> membersToBlend(const document::Version& version,
                                                  const document::Node& node, bool areKeyFrames);

/// Nothing for a blend that is seen as a whole. `objects` are those of a step.
std::optional<FrameWay> framesBetween(const document::Making& making, std::size_t objects);

}  // namespace effects
