#include "module/effects/EffectCopies.h"

#include "document/KeyFrames.h"
#include "document/OneStep.h"
#include "document/Reach.h"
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
  const auto become = [](effects::Blend& own, const effects::Blend& other) {
    takeSettings(own, other);
  };
  return LogBlend(document, {.each = Each<effects::Blend>(become, *blend)}).result();
}

Result copyExtrusion(WVGDoc& document, const WNodeHandle& from) {
  const auto extrusion = effects::extrusionOf(document.version(), nodeOf(document, from));
  return extrusion ? LogExtrusionCopy(document, *extrusion) : noEffect();
}

/// A turned one can't be followed: the shape of its object is turned too.
Result cloneExtrusion(WVGDoc& document, const WNodeHandle& from) {
  const auto extrusion = effects::extrusionOf(document.version(), nodeOf(document, from));
  if (extrusion && extrusion->isTurned()) return document::refused(texts::operationNoEffectHere);
  return copyGroup<PathType::extrude, true>(document, from);
}

/// Of the objects that are bent.
Rect boxOfSelection(const WVGDoc& document) {
  Rect box;
  const document::Version& version = document.version();
  for (const document::NodeId id : nodesMeant(version, document::selectedNow(document),
                                              document::toChange, document::Partners::controls))
    box.include(version.box(*version.find(id)));
  return box;
}

Result copyPerspective(WVGDoc& document, const WNodeHandle& from) {
  const auto perspective = effects::perspectiveOf(document.version(), nodeOf(document, from));
  if (!perspective) return noEffect();
  return document::allOrNothing(document, [&] {
    document.GetTransactionMgr()->NameStep(document::Operation::perspective);
    // One that is there was given elsewhere: the new one takes its place.
    (void)LogPerspectiveClear(document);
    return LogPerspectiveEdit(
        document, Each<effects::Perspective>::alike(perspective->fitted(boxOfSelection(document))));
  });
}

Result copyEnvelope(WVGDoc& document, const WNodeHandle& from) {
  const auto envelope = effects::envelopeOf(document.version(), nodeOf(document, from));
  if (!envelope) return noEffect();
  return LogEnvelopeAdd(document, envelope->fitted(boxOfSelection(document)));
}

Result copyDistortion(WVGDoc& document, const WNodeHandle& from) {
  auto distortion = effects::distortionOf(document.version(), nodeOf(document, from));
  if (!distortion) return noEffect();
  // It fits the objects anew.
  distortion->radius = 0;
  return LogDistortionAdd(document, *distortion);
}

Result copyLens(WVGDoc& document, const WNodeHandle& from) {
  const Node& source = nodeOf(document, from);
  if (const auto lens = effects::lensOf(document.version(), source)) {
    return LogLens(document, Each<fills::Lens>::alike(*lens));
  }
  const auto transparency = effects::transparencyOf(document.version(), source);
  return transparency ? LogTransparency(document, Each<fills::Transparency>::alike(*transparency))
                      : noEffect();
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
