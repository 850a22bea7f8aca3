/*
 * Fills two number boxes with the distances between lines, or with the lines per ruler unit, and
 * reads them back as distances. show() keeps a copy of the rulers, on which the formats and
 * steps() rest, so it has to run first. steps() goes by isByFrequency_ and not by the buttons, as
 * changeMode() reads the boxes while the button already shows the new way.
 */
#include "module/guides/StepBoxes.h"

#include "windows/controls/WNumbox.h"
#include "windows/dialogs/CDialog.h"

using Axis = CRulerGridBehavior::Axis;

namespace {

/// Nearer lines could not be told apart, and farther ones lie on no page.
constexpr units::Range allowed{100, 457'200'000};

}  // namespace

void StepBoxes::show(const CRulerGridBehavior& rulers, RealPoint steps, bool isByFrequency) {
  rulers_ = rulers;
  page_.enableItem(controls_.byFrequency, canBeByFrequency());
  fill(steps, isByFrequency && canBeByFrequency());
}

bool StepBoxes::canBeByFrequency() const {
  return rulers_.across.unit != Unit::pixel && rulers_.down.unit != Unit::pixel;
}

bool StepBoxes::isFrequencyChosen() const {
  return page_.IsDlgButtonChecked(controls_.byFrequency);
}

void StepBoxes::fill(RealPoint steps, bool isByFrequency) {
  isByFrequency_ = isByFrequency;
  page_.CheckDlgButton(controls_.byFrequency, isByFrequency);
  page_.CheckDlgButton(controls_.byDistance, !isByFrequency);
  const auto fillBox = [&](int id, const Axis& axis, double step) {
    NumberFormat format{.range = allowed,
                        .unit = axis.unit,
                        .resolution = Resolution::perKilometre(axis.dots),
                        .scale = rulers_.worldScale,
                        .units = units::lengths()};
    // So many lines to a unit on paper, which is so many times as long in reality.
    const double size = axis.sizeOfUnit();
    if (isByFrequency) {
      // A frequency is the unit's size divided by the distance, so the limits change places: with
      // a size of 1000 the shortest distance, 100, gives the highest count, 10. A distance of 250
      // gives 4.
      format = {.range = {size / allowed.highest, size / allowed.lowest},
                .scale = 1 / rulers_.worldScale};
    }
    page_.GetDlgItem<WNumbox>(id)->Initialize(format, isByFrequency ? size / step : step);
  };
  fillBox(controls_.across, rulers_.across, steps.x);
  fillBox(controls_.down, rulers_.down, steps.y);
}

RealPoint StepBoxes::steps() const {
  const auto read = [&](int id, const Axis& axis) {
    const double value = page_.GetDlgItem<WNumbox>(id)->GetValue();
    return isByFrequency_ ? axis.sizeOfUnit() / value : value;
  };
  return {read(controls_.across, rulers_.across), read(controls_.down, rulers_.down)};
}
