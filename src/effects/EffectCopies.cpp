#include "module/effects/EffectCopies.h"

#include "document/OneStep.h"
#include "document/operations/Containers.h"
#include "document/operations/Effects.h"
#include "document/operations/Objects.h"
#include "effects/blend/Blend.h"
#include "effects/distortion/Distortion.h"
#include "effects/envelope/Envelope.h"
#include "effects/extrusion/Extrusion.h"
#include "effects/lens/Lens.h"
#include "effects/perspective/Perspective.h"
#include "module/docview/InsetraCommands.h"
#include "module/states/TargetPicking.h"
#include "names/commands.h"
#include "names/texts/operations.h"

namespace {

using document::Node;
using document::PathType;

Result noEffect() {
  return document::refused(texts::operationNoEffect);
}

const Node& nodeOf(const WVGDoc& document, const WNodeHandle& handle) {
  return *document.version().find(handle.GetStaticID());
}

template <PathType kind, bool isClone>
Result copyGroup(WVGDoc& document, const WNodeHandle& from) {
  return LogEffectCopy(document, from, kind, isClone);
}

/// Halves of a blend that was split stay what they are, and others don't become halves.
Result copyBlend(WVGDoc& document, const WNodeHandle& from) {
  const document::Version& version = document.version();
  const auto blend = effects::blendOf(version, nodeOf(document, from));
  if (!blend) return noEffect();
  std::vector<document::NodeId> groups;
  for (const document::NodeId id : document.selection().ids()) {
    const document::NodeId group = effectFor(version, *version.find(id), PathType::blend);
    if (group != document::noNode && std::ranges::count(groups, group) == 0)
      groups.push_back(group);
  }
  std::erase(groups, effectFor(version, nodeOf(document, from), PathType::blend));
  if (groups.empty()) return document::refused(texts::operationNoEffectHere);
  return document::allOrNothing(document, [&] {
    Result result;
    for (std::size_t i = 0; i < groups.size() && result; ++i) {
      const WNodeHandle group = document.handle(groups[i]);
      result = LogBlend({document, {group}}, {.record = *blend}).result();
    }
    return result;
  });
}

/// With its slanted edges, and turned alike.
Result copyExtrusion(WVGDoc& document, const WNodeHandle& from) {
  const auto extrusion = effects::extrusionOf(document.version(), nodeOf(document, from));
  return extrusion ? LogExtrude(document, *extrusion) : noEffect();
}

/// A turned one can't be followed: the shape of its object is turned too.
Result cloneExtrusion(WVGDoc& document, const WNodeHandle& from) {
  const auto extrusion = effects::extrusionOf(document.version(), nodeOf(document, from));
  if (extrusion && extrusion->isTurned()) return document::refused(texts::operationNoEffectHere);
  return copyGroup<PathType::extrude, true>(document, from);
}

/// From one frame onto another.
Matrix between(const Rect& from, const Rect& to) {
  const double x = double(to.width()) / std::max<double>(1, double(from.width()));
  const double y = double(to.height()) / std::max<double>(1, double(from.height()));
  return {x, 0, to.left - from.left * x, 0, y, to.bottom - from.bottom * y};
}

Rect boxOfSelection(const WVGDoc& document) {
  Rect box;
  for (const document::NodeId id : document.selection().ids()) {
    box.include(document.version().box(*document.version().find(id)));
  }
  return box;
}

Result copyPerspective(WVGDoc& document, const WNodeHandle& from) {
  auto perspective = effects::perspectiveOf(document.version(), nodeOf(document, from));
  if (!perspective) return noEffect();
  const Rect box = boxOfSelection(document);
  const Matrix onto = between(perspective->box, box);
  for (Point& corner : perspective->corners) corner = onto.map(corner);
  perspective->box = box;
  return LogPerspectiveEdit(document, *perspective);
}

Result copyEnvelope(WVGDoc& document, const WNodeHandle& from) {
  auto envelope = effects::envelopeOf(document.version(), nodeOf(document, from));
  if (!envelope) return noEffect();
  const Rect box = boxOfSelection(document);
  const Matrix onto = between(envelope->box, box);
  for (geometry::Path* side :
       {&envelope->bottom, &envelope->top, &envelope->left, &envelope->right}) {
    side->transform(onto);
  }
  envelope->box = box;
  return LogEnvelopeAdd(document, *envelope);
}

Result copyDistortion(WVGDoc& document, const WNodeHandle& from) {
  auto distortion = effects::distortionOf(document.version(), nodeOf(document, from));
  if (!distortion) return noEffect();
  // It fits the objects anew.
  distortion->radius = 0;
  return LogDistortion(document, *distortion, true);
}

Result copyLens(WVGDoc& document, const WNodeHandle& from) {
  const Node& source = nodeOf(document, from);
  if (const auto lens = effects::lensOf(document.version(), source)) {
    return LogLensSet(document, *lens);
  }
  const auto transparency = effects::transparencyOf(document.version(), source);
  return transparency ? LogTransparencySet(document, *transparency) : noEffect();
}

Result copyContents(WVGDoc& document, const WNodeHandle& from) {
  const Node* const contents = contentsOf(document.version(), nodeOf(document, from));
  if (!contents) return document::refused(texts::operationNoContainer);
  return PlaceCopyInside(document, document.handle(*contents));
}

}  // namespace

void addEffectCopies() {
  addTargetCommand(cmd::shareVanishingPoint, [](WVGDoc& document, const WNodeHandle& other) {
    return LogExtrudeVPLinks(document, other);
  });
  addTargetCommand(cmd::copyPerspective, &copyPerspective);
  addTargetCommand(cmd::copyEnvelope, &copyEnvelope);
  addTargetCommand(cmd::copyBlend, &copyBlend);
  addTargetCommand(cmd::copyBlendFromAnimation, &copyBlend);
  addTargetCommand(cmd::copyExtrusion, &copyExtrusion);
  addTargetCommand(cmd::copyContour, &copyGroup<PathType::contour, false>);
  addTargetCommand(cmd::copyLens, &copyLens);
  addTargetCommand(cmd::copyContents, &copyContents);
  addTargetCommand(cmd::copyShadow, &copyGroup<PathType::dropShadow, false>);
  addTargetCommand(cmd::copyDistortion, &copyDistortion);
  addTargetCommand(cmd::cloneBlend, &copyGroup<PathType::blend, true>);
  addTargetCommand(cmd::cloneExtrusion, &cloneExtrusion);
  addTargetCommand(cmd::cloneContour, &copyGroup<PathType::contour, true>);
  addTargetCommand(cmd::cloneShadow, &copyGroup<PathType::dropShadow, true>);
}
