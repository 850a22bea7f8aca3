/*
 * Turns the lengths, places, angles and factors of a running tool into texts for the pointer and
 * the status bar. Vectors are first brought onto a plane where one matters, then numbers get the
 * rulers' scale and units through `along` or Measures, and `filled` puts them into the loaded
 * formats. The readout functions combine these smaller texts into tip, status and details. No
 * state is kept between calls, so a change of units shows in the next text.
 */
#include "tools/base/Readouts.h"

#include <numbers>

#include "application/CZozivorApp.h"
#include "application/CZozivorDoc.h"
#include "application/CZozivorView.h"
#include "application/Measures.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "base/Units.h"
#include "document/Paper.h"
#include "document/TUSR.h"
#include "names/texts/tools.h"
#include "text/Sizes.h"
#include "tools/base/Constraints.h"

namespace tools {

namespace {

// Indexed by the number of a Stretched value, so the order must stay that of the enumeration:
// both, across, up.
constexpr TextId scaleFormats[] = {texts::scaledTo, texts::widthScaledTo, texts::heightScaledTo};

/// Places beyond it are not told.
constexpr double farthest = 352'321'536;

enum class Axis { x, y };

const WPrefsDoc& rulersOf(const CZozivorView& view) {
  return view.GetDocument()->version().preferences();
}

// The length is scaled to the world before it is formatted. The two rulers can differ in unit and
// in resolution, so a length must be passed with the axis that it runs along.
std::string along(Axis axis, const CZozivorView& view, double length, bool withName = true) {
  const WPrefsDoc& rulers = rulersOf(view);
  const bool isAcross = axis == Axis::x;
  return units::format(length * rulers.GetWorldScale(),
                       isAcross ? rulers.GetXRulerUnits() : rulers.GetYRulerUnits(),
                       {.decimals = DRAWGetAppInterface()->GetAppPrefs().GetDrawingPrecision(),
                        .withName = withName},
                       Resolution::perKilometre(isAcross ? rulers.GetHPixelResolution()
                                                         : rulers.GetVPixelResolution()));
}

/// The unit is named once where both rulers have the same.
std::string pairText(const CZozivorView& view, const std::string& format, RealPoint pair) {
  // The second value names its unit in either case; the first one does so only if the units
  // differ. With both rulers in millimetres the name thus stands after y alone.
  const bool differ = rulersOf(view).GetXRulerUnits() != rulersOf(view).GetYRulerUnits();
  return filled(format, {along(Axis::x, view, pair.x, differ), along(Axis::y, view, pair.y)});
}

RealPoint flatWay(const CZozivorView& view, RealPoint from, RealPoint to) {
  // The difference is mapped as a vector, so the position of the plane's origin has no influence.
  return planeOfWay(view).inverted().mapVector(to - from);
}

std::string endsText(const CZozivorView& view, RealPoint from, RealPoint to) {
  return filled(loadString(texts::fromTo), {placeText(view, from), placeText(view, to)});
}

/// As exact as the user wants his measures; beside the pointer angles are short.
std::string exactAngleText(double degrees) {
  return units::format(degrees, Unit::degree,
                       {.decimals = DRAWGetAppInterface()->GetAppPrefs().GetDrawingPrecision()});
}

std::string percentText(double factor) {
  // The sign is dropped, so -0.5 reads as 50; scaleReadout tells of the mirroring in words.
  return units::format(std::abs(factor) * 100, Unit::plain, {.decimals = 1});
}

}  // namespace

// The result lies between -180 and 180: a way of {1, 1} gives 45 and {0, -1} gives -90. A way of
// no length gives 0 rather than an error.
double degreesOf(RealPoint way) {
  return std::atan2(way.y, way.x) * 180 / std::numbers::pi;
}

std::string sizeText(const CZozivorView& view, double width, double height) {
  return Measures(view.GetDocument()->version()).size(width, height);
}

std::string distanceText(const CZozivorView& view, double distance) {
  return Measures(view.GetDocument()->version()).across(distance);
}

std::string placeText(const CZozivorView& view, RealPoint place) {
  const RealPoint way = place - RealPoint(zeroOf(view.GetDocument()->version()));
  // The larger of both offsets is tested after scaling, so at a world scale of 2 the limit is
  // reached at half the distance in the drawing.
  if (std::max(std::abs(way.x), std::abs(way.y)) * rulersOf(view).GetWorldScale() > farthest) {
    return loadString(texts::outOfRange);
  }
  return filled(loadString(texts::readoutPlace),
                {along(Axis::x, view, way.x, false), along(Axis::y, view, way.y, false)});
}

std::string lineText(const CZozivorView& view, RealPoint from, RealPoint to) {
  const RealPoint way = flatWay(view, from, to);
  return filled(loadString(texts::readoutLine),
                {distanceText(view, length(way)), angleText(degreesOf(way))});
}

std::string angleText(double degrees) {
  return units::format(degrees, Unit::degree, {.decimals = 1});
}

Readout boxReadout(const CZozivorView& view, double width, double height, const Matrix& placement) {
  // The part runs along the diagonal of the box. For 30 by 20 the parts 0, 1 and 0.5 give (0, 0),
  // (30, 20) and (15, 10), which the placement then brings onto the page.
  const auto at = [&](double part) {
    return placeText(view, placement.map(RealPoint{width, height} * part));
  };
  const std::string size = sizeText(view, width, height);
  return {size, size, filled(loadString(texts::cornersAndCentre), {at(0), at(1), at(0.5)})};
}

Readout moveReadout(const CZozivorView& view, RealPoint from, RealPoint to, const Matrix& plane) {
  // Distance and angle are measured on the given plane, but the two ends in the details are told
  // as places in the drawing.
  const RealPoint way = plane.inverted().mapVector(to - from);
  const std::string distance = distanceText(view, length(way));
  return {distance,
          filled(loadString(texts::movedBy), {distance, angleText(degreesOf(way)),
                                              pairText(view, loadString(texts::xAndY), way)}),
          endsText(view, from, to)};
}

std::string offsetText(const CZozivorView& view, RealPoint way) {
  return filled(loadString(texts::readoutOffset),
                {pairText(view, loadString(texts::xAndY), way), distanceText(view, length(way))});
}

std::string spacingText(const CZozivorView& view, const std::string& what, RealPoint way) {
  return filled(loadString(texts::readoutSpacing), {what, distanceText(view, length(way)),
                                                    pairText(view, loadString(texts::xAndY), way)});
}

std::string extrusionText(const CZozivorView& view, double depth, std::optional<double> degrees) {
  const std::string deep = distanceText(view, depth);
  if (!degrees) return filled(loadString(texts::readoutDepth), {deep});
  // The angle is brought to the shorter way round, from -180 to 180: 350 reads as -10 and 725 as
  // 5.
  return filled(loadString(texts::readoutDepthAndAngle),
                {deep, exactAngleText(std::remainder(*degrees, 360))});
}

Readout segmentReadout(const CZozivorView& view, const geometry::Segment& segment,
                       const geometry::Path& before) {
  const Matrix flat = view.drawingPlane().inverted();
  // The segment is mapped before it is measured, because a plane can shorten one direction more
  // than another and the length of a bend cannot be corrected afterwards.
  const double own = segment.mapped(planeOfWay(view).inverted()).length();
  // The total includes the new segment: 10 and 15 drawn before and 5 now make 30.
  double total = own;
  for (const geometry::SegmentPlace place : segmentsOf(before)) {
    total += place.segment().mapped(flat).length();
  }
  // For a bent segment this is the direction of the straight line between its ends.
  const std::string angle = angleText(degreesOf(flatWay(view, segment.start, segment.end)));
  return {filled(loadString(texts::readoutLine), {distanceText(view, own), angle}),
          filled(loadString(texts::segmentCurveAndAngle),
                 {distanceText(view, own), distanceText(view, total), angle}),
          endsText(view, segment.start, segment.end)};
}

Readout scaleReadout(const CZozivorView& view, Stretched way, RealPoint factors, RealPoint size) {
  const std::string after =
      sizeText(view, std::abs(size.x * factors.x), std::abs(size.y * factors.y));
  return {after,
          filled(loadString(scaleFormats[int(way)]),
                 {percentText(way == Stretched::up ? factors.y : factors.x),
                  factors.x < 0 || factors.y < 0 ? loadString(texts::mirroredSuffix) : ""}),
          after};
}

std::string textPlaceText(const CZozivorView& view, WNodeHandle object, const Matrix& change) {
  // Reshaping::readout takes the empty text as the sign to tell the bounds instead.
  if (object.GetPathType() != document::PathType::artisticText) return {};
  const Matrix placed = then(matrixOfText(object), change);
  // The first character type stands for the whole text, even if later letters have other sizes.
  const std::int32_t size = attributesOf(object).character.types.front().size;
  const double shown = sizeUnder(placed, size, true) * rulersOf(view).GetWorldScale();
  return filled(loadString(texts::readoutText),
                {placeText(view, placed.map(RealPoint())),
                 units::format(shown, Unit::point, {.decimals = 1})});
}

Readout rotationReadout(double degrees, double before) {
  // The inner remainder can be negative, so a full turn is added before the second one; the result
  // is at least 0 and below 360. Turning by -30 from 10 gives -20 and then 340.
  const double now = std::fmod(std::fmod(degrees + before, 360) + 360, 360);
  return {angleText(degrees), filled(loadString(texts::readoutTurned), {exactAngleText(degrees)}),
          filled(loadString(texts::angle), {exactAngleText(now)})};
}

Readout skewReadout(double degrees) {
  return {
      angleText(degrees), filled(loadString(texts::readoutSkewed), {exactAngleText(degrees)}), {}};
}

}  // namespace tools
