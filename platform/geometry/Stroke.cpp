#include "geometry/Stroke.h"

#include <algorithm>
#include <numbers>

#include "geometry/Parallel.h"

namespace geometry {

namespace {

/// Takes a circle to the nib, as wide as the pen along its angle and thinner across.
Matrix nibOf(const Pen& pen) {
  if (pen.nibStretch == 1) return {};
  const double stretch = std::clamp(pen.nibStretch, 0.01, 1.0);
  return then(then(Matrix::rotation(-pen.nibAngle), Matrix::scaling(1, stretch)),
              Matrix::rotation(pen.nibAngle));
}

/// From the right side of the last segment's end to its left.
void appendCap(Parallel& ink, const Segment& last, const Pen& pen) {
  if (pen.cap == Cap::round) {
    ink.arc(last.end, std::numbers::pi);
  } else if (pen.cap == Cap::square) {
    const RealPoint ahead = last.tangent(1) * (pen.width / 2), side{ahead.y, -ahead.x};
    ink.lineTo(last.end + side + ahead);
    ink.lineTo(last.end - side + ahead);
  }
}

}  // namespace

double Pen::reach() const {
  double factor = cap == Cap::square ? std::numbers::sqrt2 : 1;
  if (join == Join::mitred) {
    const double half = std::clamp(sharpestMitre, 0.1, 180.0) * std::numbers::pi / 360;
    factor = std::max(factor, 1 / std::sin(half));
  }
  return width / 2 * factor;
}

Path stroke(const Path& path, const Pen& pen, double tolerance) {
  Path inked;
  if (!(pen.width > 0) || path.isEmpty()) return inked;
  const Matrix nib = nibOf(pen);
  Parallel ink({pen.width / 2, pen.join, pen.sharpestMitre, tolerance, nib});

  const Runs runs(pen.dashes.empty() ? path : dashed(path, pen.dashes, pen.dashOffset),
                  nib.inverted());
  std::vector<Segment> back;
  for (const Runs::Run& run : runs.runs()) {
    std::span<const Segment> ahead = runs.segments(run);
    // A pen that is only set down and taken up again shows its cap.
    const Segment dot = Segment::line(run.start, run.start + RealPoint{1, 0});
    const bool isDot = ahead.empty();
    if (isDot && pen.cap == Cap::flat) continue;
    if (isDot) ahead = {&dot, 1};
    const bool closed = run.closed && !isDot;
    back.clear();
    for (std::size_t i = ahead.size(); i-- > 0;) back.push_back(ahead[i].reversed());

    ink.follow(ahead, closed);
    if (closed) {
      ink.endInto(inked, true);
    } else {
      appendCap(ink, ahead.back(), pen);
    }
    ink.follow(back, closed);
    if (!closed) appendCap(ink, back.back(), pen);
    ink.endInto(inked, true);
  }
  return inked;
}

}  // namespace geometry
