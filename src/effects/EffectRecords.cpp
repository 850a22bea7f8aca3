#include "module/effects/EffectRecords.h"

#include "names/commands.h"
#include "tools/base/Creation.h"
#include "tools/base/StateMachine.h"

namespace {

using document::Node;
using document::Version;

/// How each record is found, remembered and given to objects.
template <class Record>
struct Access;

template <>
struct Access<effects::Blend> {
  static constexpr UINT tool = cmd::blendTool;
  static auto of(const Version& v, const Node& n) { return effects::blendOf(v, n); }
  static auto& fresh() { return tools::newBlend(); }
  static void remember(const effects::Blend& r) { tools::newBlend() = r; }
  static Result set(WVGDoc& document, const effects::Blend& record) {
    return LogBlend(document, {.record = record}).result();
  }
};
template <>
struct Access<effects::Contour> {
  static constexpr UINT tool = cmd::contourTool;
  static auto of(const Version& v, const Node& n) { return effects::contourOf(v, n); }
  static auto& fresh() { return tools::newContour(); }
  static void remember(const effects::Contour& r) { tools::newContour() = r; }
  static Result set(WVGDoc& document, const effects::Contour& r) { return LogContour(document, r); }
};
template <>
struct Access<effects::Extrusion> {
  static constexpr UINT tool = cmd::extrudeTool;
  static auto of(const Version& v, const Node& n) { return effects::extrusionOf(v, n); }
  static auto& fresh() { return tools::newExtrusion(); }
  static void remember(const effects::Extrusion& r) { tools::newExtrusion() = r; }
  static Result set(WVGDoc& document, const effects::Extrusion& r) {
    return LogExtrude(document, r);
  }
};
template <>
struct Access<effects::Shadow> {
  static constexpr UINT tool = cmd::dropShadowTool;
  static auto of(const Version& v, const Node& n) { return effects::shadowOf(v, n); }
  static auto& fresh() { return tools::newShadow(); }
  static void remember(const effects::Shadow& r) { tools::newShadow() = r; }
  static Result set(WVGDoc& document, const effects::Shadow& r) {
    return LogDropShadowSet(document, r);
  }
};
template <>
struct Access<effects::Brush> {
  static constexpr UINT tool = cmd::brushTool;
  static auto of(const Version& v, const Node& n) { return effects::brushOf(v, n); }
  static auto& fresh() { return tools::newBrush(); }
  static void remember(const effects::Brush& r) { tools::newBrush() = r; }
  static Result set(WVGDoc& document, const effects::Brush& r) {
    return LogArtisticMediaPreset(document, r);
  }
};
template <>
struct Access<effects::Envelope> {
  static constexpr UINT tool = cmd::envelopeTool;
  static auto of(const Version& v, const Node& n) { return effects::envelopeOf(v, n); }
  static auto fresh() { return tools::newEnvelope(); }
  static void remember(const effects::Envelope& r) { tools::rememberEnvelope(r); }
  static Result set(WVGDoc& document, const effects::Envelope& r) {
    return LogEnvelopeEdit(document, r);
  }
};
template <>
struct Access<effects::Distortion> {
  static constexpr UINT tool = cmd::distortTool;
  static auto of(const Version& v, const Node& n) { return effects::distortionOf(v, n); }
  static auto& fresh() { return tools::newDistortion(); }
  static void remember(const effects::Distortion& r) { tools::newDistortion() = r; }
  static Result set(WVGDoc& document, const effects::Distortion& r) {
    return LogDistortion(document, r, false);
  }
};

template <class Record>
std::optional<Record> ofSelection() {
  const WVGDoc* document = GetActiveVGDoc();
  if (!document) return std::nullopt;
  for (const document::NodeId id : document->selection().ids()) {
    const Node* node = document->version().find(id);
    if (!node || node->flags.locked) continue;
    if (auto record = Access<Record>::of(document->version(), *node)) return record;
  }
  return std::nullopt;
}

bool isInUse(UINT tool) {
  IDrawStateMachine* machine = SMGetActiveStateMachine();
  const IDrawState* state = machine ? machine->GetBaseState() : nullptr;
  return state && state->GetCommandID() == tool;
}

}  // namespace

template <class Record>
bool isEffectSelected() {
  return ofSelection<Record>().has_value();
}

template <class Record>
std::optional<Record> shownEffect() {
  if (auto record = ofSelection<Record>()) return record;
  return isInUse(Access<Record>::tool) ? std::optional<Record>(Access<Record>::fresh())
                                       : std::nullopt;
}

template <class Record>
void setShownEffect(const Record& record) {
  Access<Record>::remember(record);
  if (isEffectSelected<Record>()) tools::report(Access<Record>::set(*GetActiveVGDoc(), record));
}

#define EFFECT(Record)                                   \
  template bool isEffectSelected<effects::Record>();     \
  template std::optional<effects::Record> shownEffect(); \
  template void setShownEffect(const effects::Record&)
EFFECT(Blend);
EFFECT(Contour);
EFFECT(Extrusion);
EFFECT(Shadow);
EFFECT(Brush);
EFFECT(Envelope);
EFFECT(Distortion);
#undef EFFECT
