// The settings of shadows, distortions and transparencies.

#include "base/Strings.h"
#include "display/Play.h"
#include "module/effects/EffectDialog.h"
#include "module/effects/EffectDialogs.h"
#include "module/frame/TileSources.h"
#include "names/dialogs/DistortionSettings.h"
#include "names/dialogs/ShadowSettings.h"
#include "names/dialogs/TransparencySettings.h"
#include "names/texts/effects.h"
#include "tools/base/Creation.h"

namespace {

using effects::Distortion;
using effects::Shadow;
using fills::Transparency;

/// In the order of fills::MergeMode.
constexpr std::initializer_list<TextId> mergeModes = {
    texts::mergeNormal,    texts::mergeMultiply,   texts::mergeScreen,     texts::mergeOverlay,
    texts::mergeDarken,    texts::mergeLighten,    texts::mergeDodge,      texts::mergeBurn,
    texts::mergeHardLight, texts::mergeSoftLight,  texts::mergeDifference, texts::mergeExclusion,
    texts::mergeHue,       texts::mergeSaturation, texts::mergeColour,     texts::mergeLuminosity};

class ShadowDialog : public EffectDialog<Shadow> {
 public:
  explicit ShadowDialog(const Shadow& shown) : EffectDialog(dialogs::shadowSettings, shown) {}

 protected:
  using enum dialogs::ShadowSettings::Control;

  void bind() override {
    bindOne(type,
            {texts::shadowFlat, texts::shadowFromBottom, texts::shadowFromTop,
             texts::shadowFromLeft, texts::shadowFromRight},
            &Shadow::type);
    bindAngle(angle, -80, 80, &Shadow::angle);
    bindNumber(
        length, panels::wholeNumbers(5, 1000), [this] { return std::round(record.stretch * 100); },
        [this](double value) { record.stretch = value / 100; });
    bindWhole(fade, 0, 100, &Shadow::fade);
    bindColourOf(colour, &Shadow::colour);
    bindNumber(
        opacity, panels::wholeNumbers(0, 100), [this] { return record.opacityInPercent(); },
        [this](double value) { record.setOpacity(int(std::lround(value))); });
    bindWhole(softness, 0, 100, &Shadow::feather);
    bindOne(side,
            {texts::shadowInside, texts::shadowMiddle, texts::shadowOutside, texts::shadowAverage},
            &Shadow::featherType);
    bindOne(edge,
            {texts::shadowEdge0, texts::shadowEdge1, texts::shadowEdge2, texts::shadowEdge3,
             texts::shadowEdge4, texts::shadowEdge5},
            &Shadow::edge);
    bindOne(mergeMode, mergeModes, &Shadow::mergeMode);
  }
  void showRest() override {
    for (const int id : {angle, length, fade}) enableItem(id, record.type != Shadow::Type::flat);
  }
};

class DistortionDialog : public EffectDialog<Distortion> {
 public:
  explicit DistortionDialog(const Distortion& shown)
      : EffectDialog(dialogs::distortionSettings, shown) {}

 protected:
  using enum dialogs::DistortionSettings::Control;
  using Kind = Distortion::Kind;

  void bind() override {
    bindChoice(
        kind, {texts::distortionPush, texts::distortionZigzag, texts::distortionTwist},
        [this] { return int(record.kind) - 1; },
        [this](int place) { record.kind = Kind(std::max(place, 0) + 1); });
    bindNumber(
        strength, {.range = {-3600, 3600}}, [this] { return record.strength(); },
        [this](double value) {
          record.setStrength(value);
          record = bounded(record);
        });
    bindWhole(frequency, 0, 100, &Distortion::frequency);
    bindSwitch(isRandom, &Distortion::isRandom);
    bindSwitch(isSmooth, &Distortion::isSmooth);
    bindSwitch(isLocal, &Distortion::isLocal);
  }
  void showRest() override {
    for (const int id : {frequency, isRandom, isSmooth, isLocal}) {
      enableItem(id, record.kind == Kind::zigzag);
    }
  }
};

class TransparencyDialog : public EffectDialog<Transparency> {
 public:
  TransparencyDialog(const Transparency& shown, bool isFrozen)
      : EffectDialog(dialogs::transparencySettings, shown), isFrozen(isFrozen) {}

  bool isFrozen;

 protected:
  using enum dialogs::TransparencySettings::Control;

  void bind() override {
    bindButton(levels, [this] { chooseLevels(); });
    bindNumber(
        start, panels::wholeNumbers(0, 100), [this] { return record.start; },
        [this](double value) { record.start = value; });
    bindNumber(
        end, panels::wholeNumbers(0, 100), [this] { return record.end; },
        [this](double value) { record.end = value; });
    bindOne(mergeMode, mergeModes, &Transparency::mergeMode);
    bindOne(part, {texts::transparencyAll, texts::transparencyFill, texts::transparencyOutline},
            &Transparency::part);
    bindCheck(
        freezes, [this] { return isFrozen; }, [this](bool on) { isFrozen = on; });
  }
  void showRest() override {
    const fills::FillKind kind = record.levels ? record.levels->kind() : fills::FillKind::uniform;
    enableItem(start, kind != fills::FillKind::fountain);
    enableItem(end, kind != fills::FillKind::fountain && kind != fills::FillKind::uniform);
  }

 private:
  /// As a fill in greys: what is black there lets all through.
  void chooseLevels() {
    const fills::Fill before =
        record.levels ? *record.levels : fills::Fill(colour::Colour::white());
    const WVGDoc& document = *GetActiveVGDoc();
    const document::Version& version = document.version();
    panels::FillSubject subject = fillSubjectOf(document);
    subject.frame = display::frameOf(version, *version.find(document.selection().first()));
    subject.offers = &effects::canBeLevels;
    panels::FillDialog dialog(before, before.kind(), subject);
    if (dialog.DoModal() != IDOK) return;
    const bool isEven = dialog.fill.isNone() || dialog.fill.kind() == fills::FillKind::uniform;
    record.levels = isEven ? nullptr : std::make_shared<const fills::Fill>(dialog.fill);
    show();
  }
};

}  // namespace

bool showSettingsOfLook(WVGDoc& document) {
  if (isEffectSelected<Shadow>()) {
    showSettings<Shadow, ShadowDialog>(document);
    return true;
  }
  if (isEffectSelected<Distortion>()) {
    showSettings<Distortion, DistortionDialog>(document);
    return true;
  }
  const document::Node* first = document.version().find(document.selection().first());
  const auto shown = first ? effects::transparencyOf(document.version(), *first) : nullptr;
  if (!shown) return false;
  const bool isFrozen = effects::isFrozenTransparency(*first);
  TransparencyDialog dialog(*shown, isFrozen);
  if (dialog.DoModal() == IDOK && (!(dialog.record == *shown) || dialog.isFrozen != isFrozen)) {
    const auto freezes = dialog.isFrozen == isFrozen ? std::nullopt : std::optional(!isFrozen);
    tools::report(
        LogTransparency(document, Each<Transparency>::changed(*shown, dialog.record), freezes));
  }
  return true;
}
