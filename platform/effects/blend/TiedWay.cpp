#include "effects/blend/TiedWay.h"

#include <algorithm>

#include "document/EffectGroups.h"
#include "document/KeyFrames.h"
#include "document/snapping/ObjectPoints.h"
#include "effects/blend/Course.h"

namespace effects {

using document::FrameSpan;
using document::Node;
using document::NodeId;
using document::Version;

TiedWay::TiedWay(const Version& version, const Node& from, const Node& to) {
  const auto startOf = [&](NodeId keyFrame) {
    return timeLineOf(*version.find(keyFrame)).value_or(document::TimeLine()).start;
  };
  const auto &ties = from.details->links.to, &others = to.details->links.to;
  for (std::size_t i = 0; i < std::min(ties.size(), others.size()); ++i) {
    const Node* shape = version.find(shapeOfBody(version, ties[i].node));
    const Node* const first = shape ? keyFrameAround(version, shape->id) : nullptr;
    const Node* const last = keyFrameAround(version, others[i].node);
    if (!first || !last) continue;
    const std::vector<NodeId> keyFrames = sequenceOf(version, *first);
    Part part{ties[i].role};
    for (auto at = std::ranges::find(keyFrames, first->id);
         shape && *at != last->id && at + 1 != keyFrames.end(); ++at) {
      const Node* const next = version.find(inPlaceOf(version, shape->id, *at, *(at + 1)));
      const auto change = next ? changeBetween(*shape, *next) : std::nullopt;
      const Node* const blend = version.find(blendBetween(version, *at, *(at + 1)));
      if (change && blend) {
        part.legs.push_back(
            {{startOf(*at), startOf(*(at + 1))},
             document::effectAs<BlendEffect>(*blend)->record(),
             motionBetween(version, *version.find(*at), *version.find(*(at + 1)), *change)});
      }
      shape = change && blend ? next : nullptr;
    }
    if (shape) parts_.push_back(std::move(part));
  }
}

bool TiedWay::hasOtherTimes(FrameSpan frames) const {
  return std::ranges::any_of(parts_, [&](const Part& part) {
    return !part.legs.empty() && (part.legs.size() > 1 || part.legs.front().frames != frames);
  });
}

RealPoint TiedWay::Part::placeIn(double frame, RealPoint place) const {
  for (const auto& [frames, record, motion] : legs) {
    const double time = std::clamp((frame - frames.first) / (frames.last - frames.first), 0.0, 1.0);
    place = motion.at(progress(record, time, record.spacingAcceleration)).map(place);
  }
  return place;
}

/// What goes along with a part does so all the way. Parts that are turned together go each its own:
/// an end follows the one to which it is tied.
RealPoint TiedWay::placeIn(double frame, double part, document::LinkRole role, RealPoint was,
                           RealPoint will) const {
  const Part* along = nullptr;
  for (const Part& each : parts_) {
    // It may have come back.
    const bool isOwn = each.role == role, fits = isOwn || was != will;
    if (fits && (isOwn || !along) &&
        document::isSamePlace(each.placeIn(document::mostFrames, was), will))
      along = &each;
  }
  return along ? along->placeIn(frame, was) : was + (will - was) * part;
}

}  // namespace effects
