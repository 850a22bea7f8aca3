// Effects that are cleared, and their settings.

#include "base/Strings.h"
#include "document/KeyFrames.h"
#include "effects/lens/Lens.h"
#include "effects/perspective/Perspective.h"
#include "module/docview/CommandSteps.h"
#include "module/docview/SelectionTests.h"
#include "module/effects/EffectDialogs.h"
#include "module/effects/EffectRecords.h"
#include "module/effects/Effects.h"
#include "names/commands.h"
#include "names/texts/effects.h"

namespace {

using document::EffectKind;
using document::Node;
using document::PathType;
using document::Version;

struct Clearable {
  /// What the menu says.
  TextId name;
  bool (*isThere)(const WVGDoc& document);
  Result (*clear)(WVGDoc& document);
};

template <PathType kind>
Clearable grouped(TextId name) {
  return {name,
          [](const WVGDoc& document) {
            return selection::any(document, [](const Version& version, const Node& node) {
              const Node* const effect = version.find(effectFor(version, node, kind));
              return effect && !isKeyFrameBlend(version, *effect);
            });
          },
          [](WVGDoc& document) { return LogEffectClear(document, kind); }};
}

template <EffectKind kind, Result (*log)(const document::Subject&)>
Clearable bent(TextId name) {
  return {name,
          [](const WVGDoc& document) {
            return selection::any(document, [](const Version& version, const Node& node) {
              return isBentBy(version, node, kind);
            });
          },
          [](WVGDoc& document) { return log(document); }};
}

/// Of a lens or a transparency.
template <class Look, auto of, auto log>
Clearable seenThrough(TextId name) {
  return {name,
          [](const WVGDoc& document) {
            return selection::any(document, [](const Version& version, const Node& node) {
              return of(version, node) != nullptr;
            });
          },
          [](WVGDoc& document) { return log(document, Each<Look>::gone(), std::nullopt); }};
}

/// The first one that an object has is cleared.
const Clearable clearables[] = {
    grouped<PathType::blend>(texts::clearBlend),
    grouped<PathType::extrude>(texts::clearExtrusion),
    grouped<PathType::bevel>(texts::clearBevel),
    grouped<PathType::contour>(texts::clearContour),
    grouped<PathType::dropShadow>(texts::clearShadow),
    bent<EffectKind::envelope, &LogEnvelopeClear>(texts::clearEnvelope),
    bent<EffectKind::perspective, &LogPerspectiveClear>(texts::clearPerspective),
    bent<EffectKind::distortion, &LogDistortionClear>(texts::clearDistortion),
    grouped<PathType::artisticMedia>(texts::clearBrush),
    seenThrough<fills::Lens, &effects::lensOf, &LogLens>(texts::clearLens),
    seenThrough<fills::Transparency, &effects::transparencyOf, &LogTransparency>(
        texts::clearTransparency),
};

const Clearable* firstOf(const WVGDoc& document) {
  for (const Clearable& each : clearables) {
    if (each.isThere(document)) return &each;
  }
  return nullptr;
}

void clearEffect(WVGDoc& document) {
  if (const Clearable* effect = firstOf(document)) tools::report(effect->clear(document));
}

void updateClearEffect(WVGDoc& document, CCmdUI& ui) {
  const Clearable* effect = firstOf(document);
  ui.Enable(effect);
  if (effect) ui.SetText(loadString(effect->name));
}

void toggleKeepLines(WVGDoc&) {
  changeShownEffect<effects::Envelope>([](auto& envelope) { envelope.keepsLines ^= true; });
}

void updateKeepLines(WVGDoc&, CCmdUI& ui) {
  const auto envelope = shownEffect<effects::Envelope>();
  ui.Enable(envelope.has_value());
  ui.SetCheck(envelope && envelope->keepsLines);
}

}  // namespace

void addEffectCommands(DocumentCommands& map) {
  map.command(cmd::clearEffect, &clearEffect)
      .update(cmd::clearEffect, &updateClearEffect)
      .command(cmd::keepLinesStraight, &toggleKeepLines)
      .update(cmd::keepLinesStraight, &updateKeepLines);
  addEffectSettings(map);
}
