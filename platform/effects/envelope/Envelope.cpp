#include "effects/envelope/Envelope.h"

#include <algorithm>

#include "document/Log.h"
#include "document/Reach.h"
#include "document/TransactionRow.h"
#include "document/operations/shapes/PagePaths.h"
#include "geometry/Bounds.h"
#include "geometry/Ruler.h"
#include "geometry/Subpaths.h"
#include "geometry/Warps.h"

namespace effects {

using document::EffectKind;
using geometry::Path;

namespace {

/// A curve whose middle bows out, to the left of its way.
Path side(RealPoint from, RealPoint to, double bow = 0, double turn = 0) {
  const RealPoint way = to - from, across = RealPoint{-way.y, way.x};
  Path path;
  path.moveTo(rounded(from));
  path.curveTo(rounded(from + way * (1.0 / 3) + across * (bow + turn)),
               rounded(from + way * (2.0 / 3) + across * (bow - turn)), rounded(to));
  return path;
}

bool isSide(const Path& path) {
  return path.isWellFormed() && path.points.size() > 1 &&
         std::ranges::count_if(path.types, [](auto type) { return type.isStart(); }) == 1;
}

geometry::Envelope::Side sideOf(const Path& path) {
  std::vector<geometry::Segment> curves;
  for (const auto place : segmentsOf(path)) curves.push_back(place.segment());
  return geometry::Envelope::Side::of(std::move(curves));
}

}  // namespace

Envelope Envelope::of(const Rect& box) {
  return preset(0, box);
}

Envelope Envelope::preset(int number, const Rect& box) {
  const RealPoint a{double(box.left), double(box.bottom)}, b{double(box.left), double(box.top)};
  const RealPoint c{double(box.right), double(box.top)}, d{double(box.right), double(box.bottom)};
  const RealPoint up{0, double(box.height()) / 4}, in{double(box.width()) / 4, 0};
  Envelope e;
  e.box = box;
  e.bottom = side(a, d);
  e.top = side(b, c);
  e.left = side(a, b);
  e.right = side(d, c);
  switch (number) {
    case 1:  // a barrel
      e.top = side(b, c, 0.25);
      e.bottom = side(a, d, -0.25);
      break;
    case 2: {  // a waist
      // Above a long line the sides would meet, and turn its letters upside down.
      const double bow =
          std::min(0.2, 0.4 * double(box.height()) / std::max(1.0, double(box.width())));
      e.top = side(b, c, -bow);
      e.bottom = side(a, d, bow);
      break;
    }
    case 3:  // an arch
      e.top = side(b, c, 0.3);
      e.bottom = side(a, d, 0.3);
      break;
    case 4:  // a bowl
      e.top = side(b, c, -0.3);
      e.bottom = side(a, d, -0.3);
      break;
    case 5:  // a wave
      e.top = side(b, c, 0, 0.3);
      e.bottom = side(a, d, 0, 0.3);
      break;
    case 6:  // narrow at the top
      e.top = side(b + in, c - in);
      e.left = side(a, b + in);
      e.right = side(d, c - in);
      break;
    case 7:  // lower at the right
      e.top = side(b, c - up);
      e.bottom = side(a, d + up);
      e.right = side(d + up, c - up);
      break;
    case 8:  // a pillow
      e.top = side(b, c, 0.2);
      e.bottom = side(a, d, -0.2);
      e.left = side(a, b, 0.2);
      e.right = side(d, c, -0.2);
      break;
  }
  return e;
}

std::optional<Envelope> Envelope::along(const Path& outline) {
  Path ring;
  for (const geometry::Subpath& each : subpathsOf(outline)) {
    Path part = extracted(outline, each);
    const auto sizeOf = [](const Path& path) {
      const Rect box = bounds(path);
      return double(box.width()) * box.height();
    };
    if (each.closed && (ring.isEmpty() || sizeOf(part) > sizeOf(ring))) ring = std::move(part);
  }
  if (ring.isEmpty()) return std::nullopt;

  Envelope e;
  e.box = bounds(ring);
  // Clockwise from the bottom left.
  const std::array<Point, 4> corners = {{{e.box.left, e.box.bottom},
                                         {e.box.left, e.box.top},
                                         {e.box.right, e.box.top},
                                         {e.box.right, e.box.bottom}}};
  const geometry::Ruler ruler(ring);
  struct Cut {
    double distance;
    int corner;
  };
  std::array<Cut, 4> cuts{};
  std::vector<double> distances;
  for (int i = 0; i < 4; ++i) {
    const double distance = ruler.nearestDistance(corners[i]);
    const bool isStart = distance < 1 || distance > ruler.length() - 1;
    cuts[i] = {isStart ? 0 : distance, i};
    distances.push_back(cuts[i].distance);
  }
  std::ranges::sort(cuts, {}, &Cut::distance);
  std::vector<Path> parts = cutAt(ring, std::move(distances));
  // What lies before the first cut goes on from behind the last one.
  if (parts.size() == 5) {
    for (const auto place : segmentsOf(parts.front())) appendSegment(parts.back(), place.segment());
    parts.erase(parts.begin());
  }
  if (parts.size() != 4) return std::nullopt;
  const bool isClockwise = cuts[1].corner == (cuts[0].corner + 1) % 4;
  for (int i = 0; i < 4; ++i) {
    const int from = cuts[i].corner, to = cuts[(i + 1) % 4].corner;
    if (to != (from + (isClockwise ? 1 : 3)) % 4) return std::nullopt;
    Path* const sides[] = {&e.left, &e.top, &e.right, &e.bottom};
    Path& side = *sides[isClockwise ? from : to];
    side = std::move(parts[i]);
    // Both upright sides run up, and both level ones to the right.
    const bool runsBack = isClockwise ? from > 1 : from == 1 || from == 2;
    if (runsBack) reverse(side);
  }
  return e.isPossible() ? std::optional(e) : std::nullopt;
}

Envelope Envelope::fitted(const Rect& other) const {
  if (other == box) return *this;
  const Matrix fit =
      then(then(Matrix::translation(-box.left, -box.bottom),
                Matrix::scaling(double(other.width()) / std::max<double>(box.width(), 1),
                                double(other.height()) / std::max<double>(box.height(), 1))),
           Matrix::translation(other.left, other.bottom));
  Envelope e = *this;
  e.box = other;
  for (Path* side : {&e.bottom, &e.top, &e.left, &e.right}) side->transform(fit);
  return e;
}

bool Envelope::isPossible() const {
  return box.width() > 0 && box.height() > 0 && isSide(bottom) && isSide(top) && isSide(left) &&
         isSide(right);
}

Envelope bounded(Envelope envelope) {
  return envelope.isPossible() ? envelope : Envelope::of(Rect::between({0, 0}, {1000, 1000}));
}

void takeOver(Envelope& own, const Envelope& shown, const Envelope& wanted) {
  if (shown.mode != wanted.mode) own.mode = wanted.mode;
  if (shown.keepsLines != wanted.keepsLines) own.keepsLines = wanted.keepsLines;
  const Envelope form = wanted.fitted(own.box);
  for (const auto side : {&Envelope::bottom, &Envelope::top, &Envelope::left, &Envelope::right})
    if (shown.*side != wanted.*side) own.*side = form.*side;
}

Path EnvelopeEffect::bend(const Path& path, double tolerance) const {
  geometry::Envelope map{record().box, sideOf(record().bottom), sideOf(record().top),
                         sideOf(record().left), sideOf(record().right)};
  map.movesX = record().mode != Envelope::Mode::vertical;
  map.movesY = record().mode != Envelope::Mode::horizontal;
  return warped(path, map, tolerance, record().keepsLines);
}

document::EffectPtr EnvelopeEffect::filledBy(const Rect& now, const Rect& before) const {
  const double across = double(now.width()) / std::max<double>(before.width(), 1);
  const double up = double(now.height()) / std::max<double>(before.height(), 1);
  Envelope same = record();
  same.box =
      then(then(Matrix::translation(-before.left, -before.bottom), Matrix::scaling(across, up)),
           Matrix::translation(now.left, now.bottom))
          .mapBox(same.box);
  return std::make_shared<EnvelopeEffect>(bounded(same));
}

std::optional<Envelope> envelopeOf(const document::Version& version, const document::Node& node) {
  for (const document::NodeId id : objectsMeant(version, {node.id}, {})) {
    const document::Bend* bend = lastBend(*version.find(id), EffectKind::envelope);
    const auto* effect = bend ? dynamic_cast<const EnvelopeEffect*>(bend->effect.get()) : nullptr;
    if (effect) return effect->record();
  }
  return std::nullopt;
}

namespace {

Result setEnvelope(document::Work& work, IDrawEnvelopeData& data) {
  using namespace document::operations;
  if (!data.isNew) return changeBendOf<EnvelopeEffect>(work, data);
  const Rect box = boxAround(work.version(), bendable(work.version(), work.nodes));
  const Envelope frame = Envelope::preset(std::clamp(data.preset, 0, Envelope::presets), box);
  IDrawEnvelopeData framed = data;
  framed.each = Each<Envelope>::alike(*data.each.of(&frame));
  return changeBendOf<EnvelopeEffect>(work, framed);
}

Result clearEnvelope(document::Work& work) {
  return document::operations::clearBend(work, EffectKind::envelope);
}

}  // namespace
}  // namespace effects

Result LogEnvelopeAdd(const document::Subject& objects, const effects::Envelope& envelope,
                      int preset) {
  using effects::Envelope;
  const bool isFramed = preset == 0 && envelope.box.width() > 0;
  const auto suit = [](Envelope& frame, const Envelope& asked) {
    frame.mode = asked.mode;
    frame.keepsLines = asked.keepsLines;
  };
  IDrawEnvelopeData data{
      .each = isFramed ? Each<Envelope>::alike(envelope) : Each<Envelope>(suit, envelope),
      .isNew = true,
      .preset = preset};
  return document::log(objects, document::Operation::envelope, data);
}

Result LogEnvelopeEdit(const document::Subject& objects, const Each<effects::Envelope>& each,
                       double tolerance) {
  IDrawEnvelopeData data{.each = each, .tolerance = tolerance};
  return document::log(objects, document::Operation::envelope, data);
}

Result LogEnvelopeClear(const document::Subject& objects) {
  return document::log(objects, document::Operation::clearEnvelope);
}

void InitializeEnvelopeEffect() {
  using namespace document;
  registerEffect<effects::EnvelopeEffect>();
  provide<&effects::setEnvelope>(Operation::envelope, onObjects, once, Partners::controls);
  provide<&effects::clearEnvelope>(Operation::clearEnvelope, onObjects, repeatable,
                                   Partners::controls);
}
