#include "effects/distortion/Distortion.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "document/Log.h"
#include "document/Reach.h"
#include "document/TransactionRow.h"
#include "document/operations/shapes/PagePaths.h"
#include "geometry/Distortions.h"
#include "geometry/Warps.h"
#include "names/texts/operations.h"

namespace effects {

using document::EffectKind;

double Distortion::strength() const {
  return kind == Kind::twist ? double(angle) / angleUnitsPerDegree : amplitude;
}

void Distortion::setStrength(double value) {
  if (kind == Kind::twist) {
    angle = std::llround(value * angleUnitsPerDegree);
  } else {
    amplitude = int(std::lround(value));
  }
}

Distortion bounded(Distortion distortion) {
  constexpr std::int64_t tenTurns = 3'600'000'000;
  const bool isPush = distortion.kind == Distortion::Kind::push;
  distortion.amplitude = std::clamp(distortion.amplitude, isPush ? -200 : 0, isPush ? 200 : 100);
  distortion.frequency = std::clamp(distortion.frequency, 0, 100);
  distortion.angle = std::clamp(distortion.angle, -tenTurns, tenTurns);
  distortion.radius = std::max(distortion.radius, 1);
  return distortion;
}

std::int32_t reachFrom(Point centre, const Rect& box) {
  const RealPoint farthest{
      std::max(std::abs(double(box.left) - centre.x), std::abs(double(box.right) - centre.x)),
      std::max(std::abs(double(box.bottom) - centre.y), std::abs(double(box.top) - centre.y))};
  return std::max(toUnit(length(farthest)), 1);
}

geometry::Path DistortionEffect::bend(const geometry::Path& path, double tolerance) const {
  const Distortion& r = record();
  switch (r.kind) {
    case Distortion::Kind::none:
      break;
    case Distortion::Kind::push:
      return pushed(path, r.centre, r.amplitude / 200.0);
    case Distortion::Kind::zigzag:
      return zigzagged(path, {.height = r.amplitude / 100.0 * r.radius / 4,
                              .teeth = r.frequency,
                              .isSmooth = r.isSmooth,
                              .isRandom = r.isRandom,
                              .seed = std::uint32_t(r.seed),
                              .centre = r.centre,
                              .radius = r.isLocal ? double(r.radius) : 0});
    case Distortion::Kind::twist:
      return warped(path,
                    geometry::Twist{r.centre, double(r.radius),
                                    double(r.angle) / 1e6 * std::numbers::pi / 180},
                    tolerance);
  }
  return path;
}

std::optional<Distortion> distortionOf(const document::Version& version,
                                       const document::Node& node) {
  for (const document::NodeId id : objectsMeant(version, {node.id}, {})) {
    const document::Bend* bend = lastBend(*version.find(id), EffectKind::distortion);
    const auto* effect = bend ? dynamic_cast<const DistortionEffect*>(bend->effect.get()) : nullptr;
    if (effect) return effect->record();
  }
  return std::nullopt;
}

namespace {

Result setDistortion(document::Work& work, IDrawDistortionData& data) {
  using namespace document::operations;
  if (!data.isNew) return changeBendOf<DistortionEffect>(work, data);
  const Rect box = boxAround(work.version(), bendable(work.version(), work.nodes));
  if (box.isEmpty()) return document::refused(texts::operationNoEffectHere);
  Distortion record = *data.each.of(nullptr);
  const bool isInMiddle = record.radius == 0;
  if (isInMiddle) {
    record.centre = rounded(box.centre());
  } else if (data.made.isEmpty()) {
    data.beside = RealPoint(record.centre) - box.centre();
  } else {
    // As a recorded macro has it: beside the middle of the other objects. What it has bent already
    // is bent about the same point once more.
    const bool isBent = box.width() == data.made.width() && box.height() == data.made.height();
    const RealPoint beside = isBent ? RealPoint(record.centre) - data.made.centre() : data.beside;
    record.centre = rounded(box.centre() + beside);
    record.radius = 0;
  }
  if (record.radius <= 0) record.radius = reachFrom(record.centre, box);
  IDrawDistortionData laid = data;
  laid.each = Each<Distortion>::alike(record);
  Result bent = changeBendOf<DistortionEffect>(work, laid);
  if (isInMiddle) return bent;
  data.each = laid.each;
  data.made = boxAround(work.version(), bendable(work.version(), work.nodes));
  return bent;
}

Result clearDistortion(document::Work& work) {
  return document::operations::clearBend(work, EffectKind::distortion);
}

}  // namespace
}  // namespace effects

Result LogDistortionAdd(const document::Subject& objects, const effects::Distortion& distortion,
                        double tolerance) {
  IDrawDistortionData data{Each<effects::Distortion>::alike(distortion), true, tolerance};
  return document::log(objects, document::Operation::distortion, data);
}

Result LogDistortionEdit(const document::Subject& objects, const Each<effects::Distortion>& each,
                         double tolerance) {
  IDrawDistortionData data{each, false, tolerance};
  return document::log(objects, document::Operation::distortion, data);
}

Result LogDistortionClear(const document::Subject& objects) {
  return document::log(objects, document::Operation::clearDistortion);
}

void InitializeDistortionEffect() {
  using namespace document;
  registerEffect<effects::DistortionEffect>();
  provide<&effects::setDistortion>(Operation::distortion, onObjects, repeatable,
                                   Partners::controls);
  provide<&effects::clearDistortion>(Operation::clearDistortion, onObjects, repeatable,
                                     Partners::controls);
}
