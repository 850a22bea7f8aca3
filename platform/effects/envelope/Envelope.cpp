#include "effects/envelope/Envelope.h"

#include <algorithm>

#include "document/Log.h"
#include "document/TransactionRow.h"
#include "document/operations/shapes/PagePaths.h"
#include "geometry/Warps.h"
#include "names/texts/operations.h"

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
    case 2:  // a waist
      e.top = side(b, c, -0.2);
      e.bottom = side(a, d, 0.2);
      break;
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

bool Envelope::isPossible() const {
  return box.width() > 0 && box.height() > 0 && isSide(bottom) && isSide(top) && isSide(left) &&
         isSide(right);
}

Envelope bounded(Envelope envelope) {
  return envelope.isPossible() ? envelope : Envelope::of(Rect::between({0, 0}, {1000, 1000}));
}

Path EnvelopeEffect::bend(const Path& path, double tolerance) const {
  geometry::Envelope map{record().box, sideOf(record().bottom), sideOf(record().top),
                         sideOf(record().left), sideOf(record().right)};
  map.movesX = record().mode != Envelope::Mode::vertical;
  map.movesY = record().mode != Envelope::Mode::horizontal;
  return warped(path, map, tolerance, record().keepsLines);
}

std::optional<Envelope> envelopeOf(const document::Version& version, const document::Node& node) {
  for (const document::NodeId id : objectsIn(version, {node.id})) {
    const document::Bend* bend = lastBend(*version.find(id), EffectKind::envelope);
    const auto* effect = bend ? dynamic_cast<const EnvelopeEffect*>(bend->effect.get()) : nullptr;
    if (effect) return effect->record();
  }
  return std::nullopt;
}

namespace {

Result addEnvelope(document::Work& work, IDrawEnvelopeData& data) {
  using namespace document::operations;
  if (data.record.box.width() == 0 || data.preset > 0) {
    const Rect box = boxAround(work.version(), bendable(work));
    const Envelope asked = data.record;
    data.record = Envelope::preset(std::clamp(data.preset, 0, Envelope::presets), box);
    data.record.mode = asked.mode;
    data.record.keepsLines = asked.keepsLines;
  }
  if (!data.record.isPossible()) return document::refused(texts::operationNoEffectHere);
  return setBend(work, std::make_shared<const EnvelopeEffect>(data.record), data.isNew,
                 data.tolerance);
}

Result clearEnvelope(document::Work& work) {
  return document::operations::clearBend(work, EffectKind::envelope);
}

}  // namespace
}  // namespace effects

Result LogEnvelopeAdd(const document::Subject& objects, const effects::Envelope& envelope,
                      int preset) {
  IDrawEnvelopeData data{envelope, preset, true, 0};
  return document::log(objects, 64, data);
}

Result LogEnvelopeEdit(const document::Subject& objects, const effects::Envelope& envelope,
                       double tolerance) {
  IDrawEnvelopeData data{envelope, 0, false, tolerance};
  return document::log(objects, 64, data);
}

Result LogEnvelopeClear(const document::Subject& objects) {
  return document::log(objects, 67);
}

void InitializeEnvelopeEffect() {
  using namespace document;
  registerEffect<effects::EnvelopeEffect>();
  provide<&effects::addEnvelope>(64, onNodes, once, Partners::controls);
  provide<&effects::clearEnvelope>(67, onNodes, repeatable, Partners::controls);
}
