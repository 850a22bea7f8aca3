#include "text/Curve.h"

#include <algorithm>
#include <cmath>

namespace text {

namespace {

/// Twice the area that the segments surround: positive when they run round it to the left.
double turning(const std::vector<geometry::Segment>& segments) {
  double area = 0;
  for (const geometry::Segment& segment : segments) {
    const RealPoint points[] = {segment.start, segment.control1, segment.control2, segment.end};
    for (int i = 0; i < 3; ++i) area += cross(points[i], points[i + 1]);
  }
  return area;
}

/// Where text begins on an open curve that is so much longer.
double beginOn(double room, int placement) {
  using enum FITTEXTDATA::OpenPlacement;
  return placement == int(end) ? room : placement == int(middle) ? room / 2 : 0;
}

}  // namespace

Curve::Curve(const geometry::Path& path, const FITTEXTDATA& fit) : fit_(fit) {
  std::vector<geometry::Segment> segments;
  for (const geometry::SegmentPlace place : geometry::segmentsOf(path)) {
    if (place.segment().length() > 0) segments.push_back(place.segment());
    if (!place.endsSubpath() || segments.empty()) continue;

    isClosed_ = path.types[place.last()].isClosed();
    const bool runsLeft = isClosed_ && turning(segments) > 0;
    if (runsLeft != fit.isOnOtherSide) {
      std::reverse(segments.begin(), segments.end());
      for (geometry::Segment& segment : segments) segment = segment.reversed();
    }
    for (const geometry::Segment& segment : segments) {
      pieces_.push_back({segment, length_, segment.length()});
      length_ += pieces_.back().length;
      box_.include(segment.box());
    }
    break;
  }
}

double Curve::startOf(double width) const {
  if (!isClosed_) {
    const double begin = beginOn(length_ - width, fit_.placement) + fit_.offset;
    return fit_.avoidsCorners ? besideCorners(begin, width) : begin;
  }
  RealPoint side{(box_.left + box_.right) / 2, (box_.bottom + box_.top) / 2};
  switch (FITTEXTDATA::ClosedPlacement(fit_.placement)) {
    case FITTEXTDATA::ClosedPlacement::left:
      side.x = box_.left;
      break;
    case FITTEXTDATA::ClosedPlacement::bottom:
      side.y = box_.bottom;
      break;
    case FITTEXTDATA::ClosedPlacement::right:
      side.x = box_.right;
      break;
    default:
      side.y = box_.top;
  }
  return nearest(side) - width / 2 + fit_.offset;
}

double Curve::besideCorners(double begin, double width) const {
  constexpr double mostBeside = 10'000;
  const double most = length_ - width;
  begin = most > 0 ? std::clamp(begin, 0.0, most) : most / 2;
  double nearest = begin, least = width;
  for (const Piece& piece : pieces_) {
    if (!piece.segment.isLine) return begin;
    const double room = piece.length - width;
    if (room < 0) continue;
    const double beside = std::min(room / 2, mostBeside);
    double there = begin;
    if (&piece != &pieces_.front()) there = std::max(there, piece.start + beside);
    if (&piece != &pieces_.back()) there = std::min(there, piece.start + room - beside);
    if (std::abs(there - begin) >= least) continue;
    least = std::abs(there - begin);
    nearest = there;
  }
  return nearest;
}

Matrix Curve::letter(double along, double width, double rise) const {
  const Spot spot = at(along + width / 2);
  const RealPoint normal{-spot.direction.y, spot.direction.x};
  RealPoint x = spot.direction;
  RealPoint y = normal;
  using enum FITTEXTDATA::Orientation;
  if (fit_.orientation == stretched || fit_.orientation == upright) x = {1, 0};
  if (fit_.orientation == slanted || fit_.orientation == upright) y = {0, 1};
  const RealPoint origin = spot.point + normal * rise - x * (width / 2);
  return {x.x, y.x, origin.x, x.y, y.y, origin.y};
}

double Curve::nearest(RealPoint point) const {
  double best = HUGE_VAL;
  double along = 0;
  for (const Piece& piece : pieces_) {
    const auto place = piece.segment.nearest(point);
    if (place.squaredDistance >= best) continue;
    best = place.squaredDistance;
    along = piece.start + piece.segment.lengthTo(place.t);
  }
  return along;
}

Curve::Spot Curve::at(double along) const {
  if (pieces_.empty()) return {{}, {1, 0}};
  if (isClosed_) {
    along = std::fmod(along, length_);
    if (along < 0) along += length_;
  }
  const auto next = std::upper_bound(pieces_.begin() + 1, pieces_.end(), along,
                                     [](double value, const Piece& p) { return value < p.start; });
  const Piece& piece = *std::prev(next);
  const double within = along - piece.start;
  const double t = piece.segment.parameterAt(std::clamp(within, 0.0, piece.length));
  const RealPoint direction = piece.segment.tangent(t);
  const double beyond = within < 0 ? within : std::max(0.0, within - piece.length);
  return {piece.segment.at(t) + direction * beyond, direction};
}

FITTEXTDATA fitFromNearestEnd(FITTEXTDATA fit, const geometry::Path& path, double width) {
  const double room = Curve(path, fit).length() - width;
  const double begin = beginOn(room, fit.placement) + fit.offset;
  double least = HUGE_VAL;
  using enum FITTEXTDATA::OpenPlacement;
  for (const auto place : {middle, start, end}) {
    const double way = begin - beginOn(room, int(place));
    if (std::abs(way) >= least) continue;
    least = std::abs(way);
    fit.placement = int(place);
    fit.offset = toUnit(way);
  }
  return fit;
}

FITTEXTDATA fitFromNearestSide(FITTEXTDATA fit, const geometry::Path& path) {
  const Curve curve(path, fit);
  if (!curve.isClosed()) return fit;
  const double place = curve.startOf(0);
  double least = HUGE_VAL;
  using enum FITTEXTDATA::ClosedPlacement;
  for (const auto side : {top, left, bottom, right}) {
    FITTEXTDATA there = fit;
    there.placement = int(side);
    there.offset = 0;
    const double way = std::remainder(place - Curve(path, there).startOf(0), curve.length());
    if (std::abs(way) >= least) continue;
    least = std::abs(way);
    there.offset = toUnit(way);
    fit = there;
  }
  return fit;
}

FITTEXTDATA fitTurnedRound(FITTEXTDATA fit) {
  using enum FITTEXTDATA::OpenPlacement;
  fit.isOnOtherSide ^= true;
  fit.offset = -fit.offset;
  if (fit.placement != int(middle)) fit.placement = int(fit.placement == int(end) ? start : end);
  return fit;
}

FITTEXTDATA fitOnPage(FITTEXTDATA fit, const Matrix& toPage) {
  for (const auto length : {&FITTEXTDATA::offset, &FITTEXTDATA::distance})
    fit.*length = toUnit(fit.*length * toPage.meanScale());
  return fit;
}

FITTEXTDATA fitInText(FITTEXTDATA now, const FITTEXTDATA& own, const Matrix& toPage) {
  const double scale = toPage.meanScale();
  const FITTEXTDATA before = fitOnPage(own, toPage);
  for (const auto length : {&FITTEXTDATA::offset, &FITTEXTDATA::distance}) {
    const bool isSame = now.*length == before.*length;
    now.*length = isSame || scale <= 0 ? own.*length : toUnit(now.*length / scale);
  }
  return now;
}

}  // namespace text
