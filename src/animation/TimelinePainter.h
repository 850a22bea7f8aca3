// Draws the timeline: the ruler with the active frame and the reach of the onion skin, labels of
// frames, and a bar for each row that says when its object is seen, with a mark for each key frame.
#pragma once

#include <map>

#include "document/Selection.h"
#include "document/Version.h"
#include "module/animation/TimelineGrid.h"
#include "surface/DeviceContext.h"

namespace animation {

class TimelinePainter {
 public:
  /// `reach` are the frames beside the active one that are, or would be, seen faintly.
  void paint(CDC& dc, const TimelineGrid& grid, const document::Version& version,
             const document::Selection& selection, const document::ShownFrames& reach,
             bool showsReach);

 private:
  /// The frames in which anything below a layer is seen. What has not changed is not asked again.
  document::FrameSpan framesBelow(const document::Version& version, const document::Node& layer);

  struct Known {
    document::Version version;
    const document::Node* layer = nullptr;
    /// Objects that stay to the end reach as far as the animation does.
    int lastFrame = 1;
    document::FrameSpan frames;
  };
  std::map<document::NodeId, Known> known_;
};

}  // namespace animation
