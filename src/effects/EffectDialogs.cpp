#include "module/effects/EffectDialogs.h"

#include "module/effects/EffectDialog.h"
#include "names/commands.h"
#include "names/dialogs/BlendSettings.h"
#include "names/dialogs/ContourSettings.h"
#include "names/dialogs/ExtrusionSettings.h"
#include "names/texts/effects.h"
#include "windows/controls/arcball/CArcballRTN.h"

namespace {

using effects::Blend;
using effects::Contour;
using effects::Extrusion;

constexpr std::initializer_list<TextId> ways = {texts::effectStraight, texts::effectClockwise,
                                                texts::effectAnticlockwise};

class BlendDialog : public EffectDialog<Blend> {
 public:
  explicit BlendDialog(const Blend& shown) : EffectDialog(dialogs::blendSettings, shown) {}

 protected:
  using enum dialogs::BlendSettings::Control;

  void bind() override {
    bindWhole(steps, 1, Blend::mostSteps, &Blend::steps);
    bindSwitch(isSpaced, &Blend::isSpaced);
    bindLength(spacing, &Blend::spacing);
    bindAngle(angle, -360, 360, &Blend::angle);
    bindSwitch(isLoop, &Blend::isLoop);
    bindOne(colourWay, ways, &Blend::colourWay);
    bindAccelerations(spacingAcceleration);
    bindSwitch(acceleratesShapes, &Blend::acceleratesShapes);
    bindSwitch(usesFullPath, &Blend::usesFullPath);
    bindSwitch(turnsWithPath, &Blend::turnsWithPath);
  }
  void showRest() override { enableItem(spacing, record.isSpaced); }
};

class ContourDialog : public EffectDialog<Contour> {
 public:
  explicit ContourDialog(const Contour& shown) : EffectDialog(dialogs::contourSettings, shown) {}

 protected:
  using enum dialogs::ContourSettings::Control;

  void bind() override {
    bindOne(direction, {texts::contourInside, texts::contourOutside, texts::contourToCentre},
            &Contour::direction);
    bindWhole(steps, 1, Contour::mostSteps, &Contour::steps);
    bindLength(offset, &Contour::offset);
    bindOne(colourWay, ways, &Contour::colourWay);
    bindColourOf(outlineColour, &Contour::outlineColour);
    bindColourOf(fillColour, &Contour::fillColour);
    bindColourOf(fillColourTo, &Contour::fillColourTo);
    bindAccelerations(spacingAcceleration);
  }
  void showRest() override { enableItem(steps, record.direction != Contour::Direction::toCentre); }
};

bool isAlike(const effects::Turn& a, const effects::Turn& b) {
  return std::abs(a.x - b.x) + std::abs(a.y - b.y) + std::abs(a.z - b.z) < 1e-9;
}

class ExtrusionDialog : public EffectDialog<Extrusion> {
 public:
  explicit ExtrusionDialog(const Extrusion& shown)
      : EffectDialog(dialogs::extrusionSettings, shown) {}

 protected:
  using enum dialogs::ExtrusionSettings::Control;

  void bind() override {
    bindWhole(depth, 1, 99, &Extrusion::depth);
    bindOne(shading, {texts::effectAsObject, texts::effectSolid, texts::effectShaded},
            &Extrusion::shading);
    bindColourOf(colour, &Extrusion::colour);
    bindColourOf(shade, &Extrusion::shade);
    for (int i = 0; i < int(record.lights.size()); ++i) {
      bindNumber(
          firstStrength + 2 * i, panels::wholeNumbers(0, 255),
          [this, i] { return double(record.lights[i].strength); },
          [this, i](double value) { record.lights[i].strength = int(std::lround(value)); });
      bindChoice(
          firstStrength + 2 * i + 1,
          {texts::lightRight, texts::lightTopRight, texts::lightTop, texts::lightTopLeft,
           texts::lightLeft, texts::lightBottomLeft, texts::lightBottom, texts::lightBottomRight,
           texts::lightFrontRight, texts::lightFrontTopRight, texts::lightFrontTop,
           texts::lightFrontTopLeft, texts::lightFrontLeft, texts::lightFrontBottomLeft,
           texts::lightFrontBottom, texts::lightFrontBottomRight},
          [this, i] { return record.lights[i].place; },
          [this, i](int place) { record.lights[i].place = std::max(place, 0); });
    }
    bindSwitch(hasBevel, &Extrusion::hasBevel);
    bindSwitch(isOnlyBevel, &Extrusion::isOnlyBevel);
    bindLength(bevelDepth, &Extrusion::bevelDepth);
    bindAngle(bevelAngle, 1, 89, &Extrusion::bevelAngle);
    bindSwitch(bevelsAsBody, &Extrusion::bevelsAsBody);
    bindColourOf(bevelColour, &Extrusion::bevelColour);
    for (int axis = 0; axis < 3; ++axis) {
      bindNumber(
          turnX + axis, panels::degrees(-180, 180), [this, axis] { return angles_[axis]; },
          [this, axis](double value) {
            angles_[axis] = value;
            record.turn = effects::Turn::about(angles_[0], angles_[1], angles_[2]);
          });
    }
    ball_.Attach(*this, ball);
  }
  void showRest() override {
    // The bar tells how long these are.
    for (const int id : {depthLabel, depth}) showItem(id, !record.isParallel());
    enableItem(colour, record.shading != Extrusion::Shading::asObject);
    enableItem(shade, record.shading == Extrusion::Shading::shaded);
    const bool hasBevels = record.hasBevel || record.isOnlyBevel;
    for (const int id : {bevelDepth, bevelAngle, bevelsAsBody}) enableItem(id, hasBevels);
    enableItem(bevelColour, hasBevels && !record.bevelsAsBody);
    if (!isAlike(turnOfBall(), record.turn)) {
      const auto [x, y, z] = record.turn;
      ball_.SetRotation({x, y, z, std::sqrt(std::max(1 - x * x - y * y - z * z, 0.0))});
    }
  }
  bool OnCommand(WPARAM wParam, LPARAM lParam) override {
    if (wParam.low() != ball) return EffectDialog::OnCommand(wParam, lParam);
    const effects::Turn turn = turnOfBall();
    if (wParam.high() == ARCBALL_ROTATIONCHANGED && !isAlike(turn, record.turn)) {
      record.turn = turn;
      angles_ = turn.degrees();
      show();
    }
    return true;
  }

 private:
  effects::Turn turnOfBall() const {
    const auto [x, y, z, w] = ball_.GetRotation();
    return w < 0 ? effects::Turn{-x, -y, -z} : effects::Turn{x, y, z};
  }

  /// As they are typed: several angles may stand for one rotation.
  std::array<double, 3> angles_ = record.turn.degrees();
  CArcballRTN ball_;
};

template <class Record>
void updateSettings(WVGDoc&, CCmdUI& ui) {
  ui.Enable(shownEffect<Record>().has_value());
}

/// The one that the selection shows; other kinds have panels and bars of their own.
void showSelected(WVGDoc& document) {
  if (isEffectSelected<Blend>()) return showSettings<Blend, BlendDialog>(document);
  if (isEffectSelected<Extrusion>()) return showSettings<Extrusion, ExtrusionDialog>(document);
  if (isEffectSelected<Contour>()) return showSettings<Contour, ContourDialog>(document);
  if (showSettingsOfLook(document)) return;
  const document::Node* first = document.version().find(document.selection().first());
  const bool isLens = first && effects::lensOf(document.version(), *first);
  AfxGetMainWnd()->PostMessage(WM_COMMAND, isLens ? cmd::lens : cmd::dimensionSettings);
}

}  // namespace

void addEffectSettings(DocumentCommands& map) {
  map.command(cmd::blendSettings, &showSettings<Blend, BlendDialog>)
      .update(cmd::blendSettings, &updateSettings<Blend>)
      .command(cmd::contourSettings, &showSettings<Contour, ContourDialog>)
      .update(cmd::contourSettings, &updateSettings<Contour>)
      .command(cmd::extrusionSettings, &showSettings<Extrusion, ExtrusionDialog>)
      .update(cmd::extrusionSettings, &updateSettings<Extrusion>)
      .command(cmd::effectSettings, &showSelected);
}
