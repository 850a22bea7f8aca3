/*
 * Shares out the frames between two key frames among steps, and matches the objects that turn into
 * each other. Both depend on whether the controls are seen apart: if not, there is no way through
 * frames, and bitmaps take no part. framesOf and stepAt lead from steps to frames and back.
 */
#include "effects/blend/Pairs.h"

#include <algorithm>
#include <cmath>

#include "document/EffectGroups.h"
#include "document/KeyFrames.h"
#include "document/Reach.h"
#include "document/operations/Effects.h"
#include "document/operations/Properties.h"
#include "document/operations/shapes/PagePaths.h"

namespace effects {

using document::LinkRole;
using document::Making;
using document::Node;
using document::NodeId;

namespace {

constexpr std::size_t mostParts = 100'000;

int startOf(const Making& making, LinkRole role) {
  return timeLineOf(*making.control(role)).value_or(document::TimeLine()).start;
}

bool joinsKeyFrames(const Making& making) {
  return areSeenApart(*making.control(LinkRole::start), *making.control(LinkRole::end));
}

}  // namespace

std::pair<int, int> FrameWay::framesOf(int step) const {
  // The key frames themselves are left out: from frame 20 down to 10 there are 9 frames, and with
  // 2 to a step, step 0 has 18 and 19. The last step is cut short and has 11 alone.
  const int first = from + direction * (1 + step * framesOfStep);
  const int last = from + direction * std::min((step + 1) * framesOfStep, frames);
  return std::minmax(first, last);
}

int FrameWay::stepAt(int frame) const {
  const int place = (frame - from) * direction - 1;
  return place < 0 || place >= frames ? -1 : place / framesOfStep;
}

std::optional<FrameWay> framesBetween(const Making& making, std::size_t objects) {
  if (!joinsKeyFrames(making)) return std::nullopt;
  const int from = startOf(making, LinkRole::start), to = startOf(making, LinkRole::end);
  FrameWay way{from, from < to ? 1 : -1, std::abs(to - from) - 1};
  // Rounded up: 300 frames of 1000 objects give 3 frames to a step. The product is taken as
  // std::size_t, since an int could overflow.
  way.framesOfStep = int((std::size_t(way.frames) * objects + mostParts - 1) / mostParts);
  way.framesOfStep = std::max(way.framesOfStep, 1);
  return way;
}

std::vector<const Node*> membersToBlend(const document::Version& version, const Node& node,
                                        bool areKeyFrames) {
  std::vector<const Node*> members = piecesOf(version, {node.id}, {});
  std::erase_if(members, [&](const Node* object) {
    return !document::operations::hasShape(version, *object) &&
           !(areKeyFrames && object->pathType == document::PathType::bitmap);
  });
  return members;
}

std::vector<Pair> pairsOf(const Making& making) {
  const bool areKeyFrames = joinsKeyFrames(making);
  const auto members = [&](LinkRole role) {
    return membersToBlend(making.version, *making.control(role), areKeyFrames);
  };
  const auto from = members(LinkRole::start), to = members(LinkRole::end);
  std::vector<Pair> pairs;
  const std::size_t count = from.empty() || to.empty() ? 0 : std::max(from.size(), to.size());
  // Of 2 and 5 objects, the first list is read at 0, 0, 0, 1, 1 and the second straight through.
  for (std::size_t i = 0; i < count; ++i)
    pairs.push_back({from[i * from.size() / count], to[i * to.size() / count]});
  return pairs;
}

}  // namespace effects
