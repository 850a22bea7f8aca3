#include "display/LensPainter.h"

#include <algorithm>
#include <atomic>
#include <cmath>

#include "display/PagePainter.h"
#include "display/Shaders.h"
#include "display/Tiles.h"
#include "document/LensViews.h"

namespace display {
namespace {

using fills::LensKind;

// A bent picture is drawn this much larger at most, and stretched from there on.
constexpr double sharpestBend = 4;

/// How a fish eye bends a picture: more in the middle than at the rim, where nothing moves.
class Bend {
 public:
  /// The lens's box in pixels. Above 0 the middle comes nearer, by `strength` + 1; below 0 it goes
  /// further away.
  Bend(const geometry::Box& lens, double strength, double magnification)
      : centre_{(lens.left + lens.right) / 2, (lens.bottom + lens.top) / 2},
        halfWidth_(std::max((lens.right - lens.left) / 2, 1.0)),
        halfHeight_(std::max((lens.top - lens.bottom) / 2, 1.0)),
        strength_(strength),
        magnification_(magnification) {}

  /// Where a pixel's colour lies in the straight picture.
  RealPoint source(RealPoint p) const {
    const RealPoint way = p - centre_;
    return centre_ + way * factor(distance(way));
  }

  /// All sources of an area.
  PixelRect sources(const PixelRect& area) const {
    const RealPoint a = RealPoint(area.left, area.top) - centre_;
    const RealPoint b = RealPoint(area.right, area.bottom) - centre_;
    const auto nearest = [](double from, double to) {
      return from <= 0 && to >= 0 ? 0 : std::min(std::abs(from), std::abs(to));
    };
    const RealPoint near{nearest(a.x, b.x), nearest(a.y, b.y)};
    const RealPoint far{std::max(std::abs(a.x), std::abs(b.x)),
                        std::max(std::abs(a.y), std::abs(b.y))};
    // The factor grows, or falls, all the way from the middle to the rim.
    const double first = factor(distance(near));
    const double last = factor(distance(far));
    const auto least = [&](double v) { return std::min(v * first, v * last); };
    const auto most = [&](double v) { return std::max(v * first, v * last); };
    return PixelRect{int(std::floor(centre_.x + least(a.x))),
                     int(std::floor(centre_.y + least(a.y))), int(std::ceil(centre_.x + most(b.x))),
                     int(std::ceil(centre_.y + most(b.y)))}
        .grown(1);
  }

 private:
  /// 1 at the rim of the ellipse that the lens's box holds.
  double distance(RealPoint way) const {
    return std::hypot(way.x / halfWidth_, way.y / halfHeight_);
  }
  double factor(double distance) const {
    const double r = std::min(distance, 1.0);
    const double k = std::abs(strength_);
    return magnification_ * (strength_ > 0 ? 1 / (1 + k * (1 - r)) : (1 + k) / (1 + k * r));
  }

  RealPoint centre_;
  double halfWidth_;
  double halfHeight_;
  double strength_;
  double magnification_;
};

double bendOf(const fills::Lens& lens) {
  return lens.kind == LensKind::fishEye ? std::clamp(lens.rate / 100, -10.0, 10.0) : 0;
}

double magnificationOf(const fills::Lens& lens) {
  if (lens.kind == LensKind::magnify) return document::enlargementOf(lens);
  return std::clamp(1 + bendOf(lens), 1.0, sharpestBend);
}

}  // namespace

bool LensPainter::isNeededFor(const fills::Lens& lens) {
  return showsDetail(lens) || lens.kind == LensKind::wireframe || !lens.changesPage;
}
bool LensPainter::showsDetail(const fills::Lens& lens) {
  return lens.viewPoint || lens.kind == LensKind::magnify || lens.kind == LensKind::fishEye;
}

LensPainter::LensPainter(const document::Node& node, const PagePainter& outer)
    : id_(node.id),
      lens_(*node.details->lens),
      box_(outer.version().box(node)),
      outer_(outer),
      magnification_(magnificationOf(lens_)),
      behind_(std::make_unique<PagePainter>(outer, node)) {
  const RealPoint centre = box_.centre();
  const RealPoint seen = lens_.viewPoint ? RealPoint(*lens_.viewPoint) : centre;
  through_ = then(Matrix::translation(centre.x - seen.x, centre.y - seen.y),
                  Matrix::scaling(magnification_, magnification_, centre));
  update(true);
}

LensPainter::~LensPainter() = default;

void LensPainter::update(bool isNewLook) {
  behind_->show(outer_.page(), isNewLook);
  const Point offset = outer_.page().offset;
  sceneToPixels_ =
      then(Matrix::translation(-offset.x, -offset.y), then(through_, outer_.toPixels()));
  behind_->move(sceneToPixels_, outer_.window());
}

void LensPainter::forget(document::NodeId id) {
  behind_->forget(id);
}

bool LensPainter::shows(const Rect& painted) const {
  if (through_.isIdentity() && bendOf(lens_) == 0) return false;
  // The whole page may come into sight of a bent lens.
  const Rect reach =
      bendOf(lens_) == 0
          ? box_
          : Matrix::scaling(magnification_, magnification_, box_.centre()).mapBox(box_);
  return through_.mapBox(painted).touches(reach);
}

bool LensPainter::drawStraight(Canvas& canvas, const std::function<bool()>& isStopped) const {
  if (lens_.changesPage) outer_.scene().drawPaper(canvas, sceneToPixels_);
  return behind_->draw(canvas, isStopped, id_);
}

bool LensPainter::draw(Canvas& canvas, const std::function<bool()>& isStopped) const {
  if (canvas.area().isEmpty()) return true;
  if (bendOf(lens_) == 0) return drawStraight(canvas, isStopped);

  const Bend bend(outer_.exactPixelsOf(box_), bendOf(lens_), magnification_);
  const PixelRect source = bend.sources(canvas.area());
  std::atomic<bool> isDrawn = true;
  const raster::Picture picture = drawInTiles(source, [&](Canvas& part, const PixelRect& tile) {
    part.begin(tile, clearPixel, outer_.scene().look.antialiased);
    if (!drawStraight(part, isStopped)) isDrawn = false;
  });
  if (!isDrawn) return false;
  canvas.paint([&](int x, int y) {
    const RealPoint p = bend.source({x + 0.5, y + 0.5});
    return smoothPixel(picture, {p.x - source.left, p.y - source.top});
  });
  return true;
}

}  // namespace display
