#include "effects/blend/Blend.h"
#include "module/finding/DetailDialog.h"
#include "module/finding/DetailDialogs.h"
#include "module/finding/LensParts.h"
#include "names/dialogs/FindBlends.h"
#include "names/dialogs/FindContours.h"
#include "names/dialogs/FindDistortions.h"
#include "names/dialogs/FindExtrusions.h"
#include "names/dialogs/FindLenses.h"
#include "names/texts/effects.h"
#include "names/texts/finding.h"

namespace finding {

namespace {

class CFRWDlgContour : public DetailDialog<ContourTest> {
 public:
  explicit CFRWDlgContour(const ContourTest& shown) : DetailDialog(dialogs::findContours, shown) {}

 protected:
  using enum dialogs::FindContours::Control;

  void bind() override {
    bindCondition(hasDirection, test.direction.isOn, {direction});
    bindList(direction, numberedTexts("search.contour-", 3), test.direction.value);
    bindCondition(hasOffset, test.offset.isOn, {offset});
    bindLength(offset, test.offset);
    bindCondition(hasSteps, test.steps.isOn, {steps});
    bindCount(steps, 1, 999, test.steps.value);
    bindCondition(hasWay, test.isStraight.isOn, {way});
    bindYesNo(way, test.isStraight.value);
    bindClear(clear);
  }
};

class CFRWDlgBlend : public DetailDialog<BlendTest> {
 public:
  explicit CFRWDlgBlend(const BlendTest& shown) : DetailDialog(dialogs::findBlends, shown) {}

 protected:
  using enum dialogs::FindBlends::Control;

  void bind() override {
    bindCondition(hasSteps, test.steps.isOn, {steps});
    bindCount(steps, 1, 999, test.steps.value);
    bindCondition(hasAngle, test.angle.isOn, {angle});
    // A whole turn is not none.
    bindNumber(
        angle, panels::degrees(-360, 360), [this] { return toDegrees(test.angle.value); },
        [this](double degrees) { test.angle.value = effects::Blend::turn(degrees); });
    bindCondition(hasLoop, test.isLoop.isOn, {loop});
    bindYesNo(loop, test.isLoop.value);
    bindCondition(hasWay, test.isStraight.isOn, {way});
    bindYesNo(way, test.isStraight.value);
    bindClear(clear);
  }
};

class CFRWDlgExtrude : public DetailDialog<ExtrusionTest> {
 public:
  explicit CFRWDlgExtrude(const ExtrusionTest& shown)
      : DetailDialog(dialogs::findExtrusions, shown) {}

 protected:
  using enum dialogs::FindExtrusions::Control;

  void bind() override {
    bindCondition(hasDepth, test.depth.isOn, {depth});
    bindCount(depth, 1, 99, test.depth.value);
    bindCondition(hasType, test.type.isOn, {type});
    bindList(type, numberedTexts("search.extrusion-", 6), test.type.value);
    bindCondition(hasPoint, test.pointKind.isOn, {point});
    bindList(point, numberedTexts("search.point-", 2), test.pointKind.value);
    bindCondition(hasLights, test.lights.isOn, {lights});
    bindList(lights, {"0", "1", "2", "3"}, test.lights.value);
    bindCondition(hasBevel, test.hasBevel.isOn, {bevel});
    bindYesNo(bevel, test.hasBevel.value);
    bindClear(clear);
  }
};

class CFRWDlgLens : public DetailDialog<LensTest> {
 public:
  explicit CFRWDlgLens(const LensTest& shown) : DetailDialog(dialogs::findLenses, shown) {}

 protected:
  using enum dialogs::FindLenses::Control;

  void bind() override {
    std::vector<std::string> names;
    for (const LensParts& lens : lensParts()) names.push_back(loadString(lens.name));
    GetDlgItem<CComboBox>(kind)->SetStrings(names);
    bindCondition(hasKind, test.kind.isOn, {kind});
    bindChoice(
        kind, [this] { return int(&partsOf(test.kind.value) - lensParts().data()); },
        [this](int place) {
          test.kind.value = lensParts()[std::size_t(place)].kind;
          for (bool* part : {&test.rate.isOn, &test.first.isOn, &test.second.isOn}) *part = false;
        });
    bindCondition(hasRate, test.rate.isOn, {});
    bindCount(rate, -1000, 1000, test.rate.value);
    bindCondition(hasFirst, test.first.isOn, {});
    bindChosen(first, test.first.value);
    bindCondition(hasSecond, test.second.isOn, {});
    bindChosen(second, test.second.value);
    bindCondition(hasFrozen, test.isFrozen.isOn, {frozen});
    bindYesNo(frozen, test.isFrozen.value);
    bindClear(clear);
  }

  void showRest() override {
    ConditionPage::showRest();
    const LensParts& lens = partsOf(test.kind.value);
    const auto show = [this](int box, int control, bool isThere, const auto& part) {
      showItem(box, isThere);
      showItem(control, isThere);
      enableItem(box, test.kind.isOn);
      enableItem(control, test.kind.isOn && part.isOn);
    };
    show(hasRate, rate, lens.hasRate(), test.rate);
    show(hasFirst, first, lens.hasFirst, test.first);
    show(hasSecond, second, lens.hasSecond, test.second);
    if (lens.hasRate())
      GetDlgItem<WNumbox>(rate)->SetRange({double(lens.least), double(lens.most)});
  }
};

class CFRWDlgDistort : public DetailDialog<DistortionTest> {
 public:
  explicit CFRWDlgDistort(const DistortionTest& shown)
      : DetailDialog(dialogs::findDistortions, shown) {}

 protected:
  using enum dialogs::FindDistortions::Control;

  void bind() override {
    bindPart(push, test.isPush);
    // Only zigzags are random, smooth or local.
    bindCheck(
        zigzag, [this] { return test.isZigzag; },
        [this](bool on) { test.isZigzag = test.isRandom = test.isSmooth = test.isLocal = on; });
    bindPart(random, test.isRandom);
    bindPart(smooth, test.isSmooth);
    bindPart(local, test.isLocal);
    bindPart(twist, test.isTwist);
  }

  void showRest() override {
    ConditionPage::showRest();
    for (const int id : {random, smooth, local}) enableItem(id, test.isZigzag);
  }

 private:
  void bindPart(int id, bool& part) {
    bindCheck(
        id, [&part] { return part; }, [&part](bool on) { part = on; });
  }
};

}  // namespace

bool canEdit(Effect effect) {
  return effect == Effect::envelope || effect == Effect::blend || effect == Effect::extrusion ||
         effect == Effect::contour || effect == Effect::lens || effect == Effect::transparency ||
         effect == Effect::distortion;
}

void editDetails(CFindInfo& info, Effect effect) {
  switch (effect) {
    case Effect::envelope:
      return editOneValue(info.envelopeMode, texts::searchEffect0, texts::searchEnvelopeMode,
                          {loadString(texts::envelopeHorizontal),
                           loadString(texts::envelopeVertical), loadString(texts::envelopeBoth)});
    case Effect::blend:
      return editIn<CFRWDlgBlend>(info.blend);
    case Effect::extrusion:
      return editIn<CFRWDlgExtrude>(info.extrusion);
    case Effect::contour:
      return editIn<CFRWDlgContour>(info.contour);
    case Effect::lens:
      return editIn<CFRWDlgLens>(info.lens);
    case Effect::transparency:
      return editOneValue(info.transparency, texts::searchEffect8, texts::searchTransparencyType,
                          numberedTexts("search.transparency-", 9));
    case Effect::distortion:
      return editIn<CFRWDlgDistort>(info.distortion);
    default:
      return;
  }
}

}  // namespace finding
