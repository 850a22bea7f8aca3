/*
 * Keeps areas of pixels as Qt regions behind a shared pointer. Copies share one shape, which is
 * never altered: combining builds a new one, so other copies keep theirs. Nothing has two forms,
 * no shape at all or a shape with an empty region, and the methods must treat both alike.
 */
#include "surface/Region.h"

#include <QPolygon>
#include <QRegion>

struct CRgn::Shape {
  QRegion region;
};

namespace {

QRect toQt(const PixelRect& rect) {
  return {rect.left, rect.top, rect.width(), rect.height()};
}

// Goes by width and height because QRect::right() is the last pixel inside: for pixels 0 to 9 it
// says 9, while PixelRect ends at 10.
PixelRect fromQt(const QRect& rect) {
  return {rect.left(), rect.top(), rect.left() + rect.width(), rect.top() + rect.height()};
}

}  // namespace

CRgn::CRgn(const PixelRect& rect) {
  if (!rect.isEmpty()) shape_ = std::make_shared<Shape>(Shape{QRegion(toQt(rect))});
}

CRgn CRgn::CreatePolygonRgn(std::span<const PixelPoint> corners) {
  QPolygon polygon;
  for (const PixelPoint corner : corners) polygon.append(QPoint(corner.x, corner.y));
  CRgn result;
  result.shape_ = std::make_shared<Shape>(Shape{QRegion(polygon, Qt::WindingFill)});
  return result;
}

bool CRgn::isEmpty() const {
  return !shape_ || shape_->region.isEmpty();
}

PixelRect CRgn::box() const {
  return isEmpty() ? PixelRect{} : fromQt(shape_->region.boundingRect());
}

std::vector<PixelRect> CRgn::rects() const {
  std::vector<PixelRect> result;
  if (shape_) {
    for (const QRect& rect : shape_->region) result.push_back(fromQt(rect));
  }
  return result;
}

bool CRgn::PtInRegion(PixelPoint point) const {
  return shape_ && shape_->region.contains(QPoint(point.x, point.y));
}

// The order matters for RGN_DIFF, which takes the other region away from this one. Combining a
// region with itself works, as both operands are copied first.
void CRgn::CombineRgn(const CRgn& other, RegionOp how) {
  const QRegion a = shape_ ? shape_->region : QRegion();
  const QRegion b = other.shape_ ? other.shape_->region : QRegion();
  const auto combined = [&] {
    switch (how) {
      case RGN_AND:
        return a & b;
      case RGN_OR:
        return a | b;
      case RGN_XOR:
        return a ^ b;
      case RGN_DIFF:
        return a - b;
    }
    return a;
  };
  shape_ = std::make_shared<Shape>(Shape{combined()});
}

bool operator==(const CRgn& a, const CRgn& b) {
  // Past this line both shapes exist, so they can be followed without a check.
  if (a.isEmpty() || b.isEmpty()) return a.isEmpty() && b.isEmpty();
  return a.shape_->region == b.shape_->region;
}
