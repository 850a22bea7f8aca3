#include "module/effects/EffectDialogs.h"

#include <cmath>

#include "module/effects/EffectRecords.h"
#include "names/commands.h"
#include "names/dialogs/BlendSettings.h"
#include "names/dialogs/ContourSettings.h"
#include "names/dialogs/ExtrusionSettings.h"
#include "names/texts/effects.h"
#include "panels/BoundPage.h"

namespace {

using effects::Blend;
using effects::Contour;
using effects::Extrusion;

constexpr std::initializer_list<TextId> ways = {texts::effectStraight, texts::effectClockwise,
                                                texts::effectAnticlockwise};

Unit rulerUnit() {
  return GetActiveVGDoc()->version().preferences().GetXRulerUnits();
}

/// Shows a record, and changes it.
template <class Record>
class EffectDialog : public panels::BoundPage {
 public:
  EffectDialog(int layout, const Record& shown) : BoundPage(layout), record(shown) {}

  Record record;

 protected:
  template <class Value>
  void bindWhole(int id, int least, int most, Value Record::* member) {
    bindNumber(
        id, panels::wholeNumbers(least, most), [=, this] { return double(record.*member); },
        [=, this](double value) { record.*member = Value(std::lround(value)); });
  }
  void bindLength(int id, std::int32_t Record::* member) {
    bindNumber(
        id, panels::lengths(rulerUnit(), 100, 25'400'000),
        [=, this] { return double(record.*member); },
        [=, this](double value) { record.*member = toUnit(value); });
  }
  void bindAngle(int id, double least, double most, Angle Record::* member) {
    bindNumber(
        id, panels::degrees(least, most), [=, this] { return toDegrees(record.*member); },
        [=, this](double value) { record.*member = toAngle(value); });
  }
  void bindSwitch(int id, bool Record::* member) {
    bindCheck(
        id, [=, this] { return record.*member; }, [=, this](bool on) { record.*member = on; });
  }
  template <class Value>
  void bindOne(int id, std::initializer_list<TextId> names, Value Record::* member) {
    bindChoice(
        id, names, [=, this] { return int(record.*member); },
        [=, this](int place) { record.*member = Value(std::max(place, 0)); });
  }
  void bindColourOf(int id, colour::Colour Record::* member) {
    bindColour(
        id, false, [=, this] { return record.*member; },
        [=, this](colour::Colour colour) { record.*member = colour; });
  }
  /// How much sooner steps and colours come than evenly; both together when they are linked.
  void bindAccelerations(int first) {
    bindNumber(
        first, panels::wholeNumbers(-100, 100),
        [this] { return double(record.spacingAcceleration); },
        [this](double value) {
          record.spacingAcceleration = int(std::lround(value));
          if (record.areAccelerationsLinked) record.colourAcceleration = record.spacingAcceleration;
        });
    bindNumber(
        first + 1, panels::wholeNumbers(-100, 100),
        [this] { return double(record.colourAcceleration); },
        [this](double value) {
          record.colourAcceleration = int(std::lround(value));
          if (record.areAccelerationsLinked) record.spacingAcceleration = record.colourAcceleration;
        });
    bindCheck(
        first + 2, [this] { return record.areAccelerationsLinked; },
        [this](bool on) {
          record.areAccelerationsLinked = on;
          if (on) record.spacingAcceleration = record.colourAcceleration;
        });
  }
};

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
      bindNumber(
          firstStrength + 2 * i + 1, panels::wholeNumbers(1, Extrusion::Light::places),
          [this, i] { return double(record.lights[i].place + 1); },
          [this, i](double value) { record.lights[i].place = int(std::lround(value)) - 1; });
    }
    bindSwitch(hasBevel, &Extrusion::hasBevel);
    bindSwitch(isOnlyBevel, &Extrusion::isOnlyBevel);
    bindLength(bevelDepth, &Extrusion::bevelDepth);
    bindAngle(bevelAngle, 1, 89, &Extrusion::bevelAngle);
  }
  void showRest() override {
    enableItem(colour, record.shading != Extrusion::Shading::asObject);
    enableItem(shade, record.shading == Extrusion::Shading::shaded);
    for (const int id : {bevelDepth, bevelAngle})
      enableItem(id, record.hasBevel || record.isOnlyBevel);
  }
};

template <class Record, class Dialog>
void showSettings(WVGDoc&) {
  const auto shown = shownEffect<Record>();
  if (!shown) return;
  Dialog dialog(*shown);
  if (dialog.DoModal() == IDOK && dialog.record != *shown) setShownEffect(dialog.record);
}

template <class Record>
void updateSettings(WVGDoc&, CCmdUI& ui) {
  ui.Enable(shownEffect<Record>().has_value());
}

/// The one that the selection shows; other kinds have panels and bars of their own.
void showSelected(WVGDoc& document) {
  if (isEffectSelected<Blend>()) return showSettings<Blend, BlendDialog>(document);
  if (isEffectSelected<Extrusion>()) return showSettings<Extrusion, ExtrusionDialog>(document);
  if (isEffectSelected<Contour>()) return showSettings<Contour, ContourDialog>(document);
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
