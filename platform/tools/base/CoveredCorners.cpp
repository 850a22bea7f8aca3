#include "tools/base/CoveredCorners.h"

#include <algorithm>

#include "document/CoveredAreas.h"
#include "document/DocumentData.h"
#include "document/EffectGroups.h"
#include "document/Standing.h"
#include "document/snapping/MeasuredPoints.h"
#include "document/snapping/ObjectPoints.h"
#include "geometry/Hits.h"
#include "tools/base/HeldPoints.h"
#include "tools/base/MeasuredParts.h"
#include "tools/base/Pointing.h"

namespace tools {

namespace {

/// Where a straight side ends that leads from a corner through a place, or so near to that.
std::optional<RealPoint> endOfSide(const document::Node& part, RealPoint corner, RealPoint place,
                                   double within) {
  for (const geometry::Segment& side : sidesOf(part)) {
    if (!side.isLine || length(side.nearest(place).point - place) > within) continue;
    const bool begins = document::isSamePlace(side.start, corner);
    const RealPoint end = begins ? side.end : side.start;
    if ((begins || document::isSamePlace(side.end, corner)) && !document::isSamePlace(end, place))
      return end;
  }
  return std::nullopt;
}

using Blocks = std::vector<document::BuiltBody::Block>;

/// A ring that lies on its side, or a plate that is bored for a shaft, is whole for that: it ends
/// in the bore.
Blocks blocksAround(const document::BuiltBody& shaft, const document::BuiltBody& cover) {
  const bool isWhole = cover.levelOfAxis() || (cover.hasFront() && cover.levelInBore(shaft));
  return isWhole ? Blocks{{cover.foot(), 0, cover.height()}} : cover.blocks();
}

/// Whether a place so high above the foot of a body lies on that, or on a side of it.
bool touches(document::Standing& standing, RealPoint place, double above, const Blocks& blocks) {
  const geometry::Path below = document::areaAround(place - standing.way(above));
  return std::ranges::any_of(blocks, [&](const document::BuiltBody::Block& block) {
    return above > block.low - document::touching && above < block.high + document::touching &&
           document::covers(block.foot, below);
  });
}

/// How high above the foot of a body a place can lie that touches a side of it.
std::vector<double> levelsBeside(document::Standing& standing, RealPoint place,
                                 const document::Node& shape) {
  std::vector<double> levels;
  for (const document::BuiltBody::Block& block : standing.built(shape).blocks())
    std::ranges::copy(
        document::passageOver(block.foot, document::areaAround(place), standing.way(-1)),
        std::back_inserter(levels));
  return levels;
}

/// The hidden end of a side that leads from a corner through a place where another part covers it.
/// None if it doesn't end at that, or if that lies along it, as a door does.
std::optional<RealPoint> coveredEnd(const document::Version& version, const document::Node& part,
                                    RealPoint corner, RealPoint place, double within) {
  if (!part.path || !bodyOf(version, part)) return std::nullopt;
  const auto end = endOfSide(part, corner, place, within);
  if (!end || !isPaintedOver(version, *activePage(version), part, *end)) return std::nullopt;
  const auto standing =
      document::standingOn(version, version.data().drawingProfile.matrixOf(EDrawingPlane::xz));
  const document::Height from = standing->at(part, corner), to = standing->at(part, *end);
  // Amid what is hidden.
  const RealPoint amid = (place + *end) * 0.5;
  const double higher = (from.level - to.level) * length(*end - amid) / length(*end - corner);
  const auto endsAt = [&](const document::Node* cover) {
    const document::Node& shape = document::shapeOfBody(version, *cover);
    if (!cover->path || !version.isBehind(part, *cover) ||
        !geometry::nearestPlace(*cover->path, rounded(place), within, cover->transformation))
      return false;
    const document::Height foot = standing->below(shape);
    // Nobody knows how high a tenon and its rail hang that were pulled out of their leg.
    const bool isKnown = to.carrier || foot.carrier || to.base == foot.base;
    const std::vector<double> levels =
        isKnown ? std::vector{to.level - foot.level} : levelsBeside(*standing, *end, shape);
    const Blocks blocks =
        blocksAround(standing->built(document::shapeOfBody(version, part)), standing->built(shape));
    return std::ranges::any_of(levels, [&](double above) {
      return touches(*standing, *end, above, blocks) &&
             !touches(*standing, amid, above + higher, blocks);
    });
  };
  return std::ranges::any_of(partsAt(version, rounded(place)), endsAt) ? end : std::nullopt;
}

}  // namespace

void layOnCoveredCorners(const document::Version& version,
                         const document::DimensionRecipe& dimension, std::span<End> ends,
                         std::span<End> pointed, double within) {
  using Kind = document::DimensionRecipe::Kind;
  // How far a table top juts out is measured from the foot of a leg to where it covers that.
  const auto isMeasured = [&](RealPoint side) {
    const RealPoint way = wayOf(dimension)->mapVector(side);
    return dimension.kind == Kind::slanted || std::abs(way.y) <= 1e-3 * length(way);
  };
  for (End& end : pointed) {
    const End& other = &end == &ends.front() ? ends.back() : ends.front();
    const bool isCorner = end.point != document::snapIndex::none;
    // Along an axis the cover can be measured, if it has a corner there.
    if (!end.isTiedIn(version) || (isCorner && dimension.kind != Kind::slanted) ||
        end.place == other.place)
      continue;
    for (const document::Node* const part : partsAt(version, other.place)) {
      const auto corner = coveredEnd(version, *part, RealPoint(other.place), RealPoint(end.place),
                                     isCorner ? document::samePlace : within);
      if (!corner || !isMeasured(*corner - other.place)) continue;
      end = endOn(version, *part, {rounded(*corner)});
      end.isFoot = true;
      return;
    }
  }
}

}  // namespace tools
