// A curve to write on, measured along its length.
#pragma once

#include <vector>

#include "geometry/Segment.h"
#include "text/Frame.h"

namespace text {

/// Letters stand on the left of its direction. That is the outside of a closed curve, and the
/// inside when the text is on the other side.
class Curve {
 public:
  /// Writes on the first subpath that has a length.
  Curve(const geometry::Path& path, const FITTEXTDATA& fit);

  double length() const { return length_; }
  bool isClosed() const { return isClosed_; }

  /// Where a line of text begins.
  double startOf(double width) const;
  /// Maps a letter of a width, whose baseline begins at (0, 0), onto the curve, `rise` above it.
  /// Open curves go straight on beyond their ends, closed ones round again.
  Matrix letter(double along, double width, double rise) const;
  /// The distance along the curve of the place nearest to a point.
  double nearest(RealPoint point) const;

 private:
  struct Piece {
    geometry::Segment segment;
    double start;
    double length;
  };
  struct Spot {
    RealPoint point;
    RealPoint direction;
  };
  Spot at(double along) const;
  /// The nearest place where it runs round none.
  double besideCorners(double begin, double width) const;

  FITTEXTDATA fit_;
  std::vector<Piece> pieces_;
  double length_ = 0;
  bool isClosed_ = false;
  geometry::Box box_;
};

/// The same place on a closed curve, told from the side that lies nearest: text stays there when
/// the curve gets another size.
FITTEXTDATA fitFromNearestSide(FITTEXTDATA fit, const geometry::Path& path);

/// The same on an open curve for text so wide, told from its nearest end or its middle.
FITTEXTDATA fitFromNearestEnd(FITTEXTDATA fit, const geometry::Path& path, double width);

/// For text that stays at its place on an open curve and runs the other way, on the other side.
FITTEXTDATA fitTurnedRound(FITTEXTDATA fit);

/// How text sits on its curve as the page shows it: texts grow together with their curves. `toPage`
/// leads there from the text's coordinates.
FITTEXTDATA fitOnPage(FITTEXTDATA fit, const Matrix& toPage);
/// For the text what has become of its `own` on the page. What was not changed is not rounded.
FITTEXTDATA fitInText(FITTEXTDATA now, const FITTEXTDATA& own, const Matrix& toPage);

}  // namespace text
