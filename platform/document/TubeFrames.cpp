#include "document/TubeFrames.h"

#include <algorithm>
#include <unordered_map>

#include "document/CoveredAreas.h"
#include "document/DocumentData.h"
#include "document/EffectGroups.h"
#include "document/MeasuringPlane.h"
#include "document/snapping/ObjectPoints.h"

namespace document {

namespace {

std::vector<RealPoint> endsOf(const Node& lines) {
  std::vector<RealPoint> ends;
  for (const geometry::Segment& side : sidesOf(lines)) {
    if (ends.empty() || ends.back() != side.start) ends.push_back(side.start);
    ends.push_back(side.end);
  }
  return ends;
}

}  // namespace

bool isTube(const Node& part, const Version& version, const Matrix& plane) {
  const CDrawingProfile& profile = version.data().drawingProfile;
  const bool isFloor = isTurned(profile.matrixOf(EDrawingPlane::xz), plane);
  // Maps and traced pictures have more nodes than anybody draws.
  constexpr std::size_t mostPoints = 1000;
  return !isFloor && part.path && part.path->points.size() < mostPoints && !bodyOf(version, part) &&
         !ownPlaneOf(part, profile) && !surelyLiesOn(plane, part, profile) &&
         !isPartOfDimension(version, part);
}

bool hasEndOn(const Node& face, const Node& tube, const Version& version) {
  const Rect& around = version.box(face);
  return face.path && std::ranges::any_of(endsOf(tube), [&](RealPoint end) {
           return around.contains(rounded(end)) && surrounds(face, end);
         });
}

std::vector<const Node*> frameOf(const Node& part, const Version& version, const Matrix& plane,
                                 const std::function<bool(const Node&)>& isLeft) {
  std::vector<const Node*> tubes{&part};
  if (!isTube(part, version, plane)) return tubes;
  // Many meet at each place. What is no tube of the frame has none.
  std::unordered_map<const Node*, std::vector<RealPoint>> ends{{&part, endsOf(part)}};
  const auto endsOfTube = [&](const Node* other) -> const std::vector<RealPoint>& {
    const auto [known, isNew] = ends.try_emplace(other);
    if (isNew && !isLeft(*other) && isTube(*other, version, plane)) known->second = endsOf(*other);
    return known->second;
  };
  for (std::size_t i = 0; i < tubes.size() && tubes.size() < mostTubes; ++i)
    for (const RealPoint end : endsOfTube(tubes[i])) {
      const auto meets = [&](const Node* other) {
        return std::ranges::find(tubes, other) == tubes.end() &&
               std::ranges::any_of(endsOfTube(other),
                                   [&](RealPoint its) { return isSamePlace(its, end); });
      };
      std::ranges::copy_if(drawnAt(version, *version.pageShowing(part), end),
                           std::back_inserter(tubes), meets);
    }
  return tubes;
}

}  // namespace document
