#include "module/guides/StepBoxes.h"

#include "windows/controls/WNumbox.h"
#include "windows/dialogs/CDialog.h"

namespace {

/// Nearer lines could not be told apart, and farther ones lie on no page.
constexpr units::Range steps{100, 457'200'000};

}  // namespace

void StepBoxes::show(const WPrefsDoc& preferences, RealPoint frequency, bool isByFrequency) {
  const auto axis = [](Unit unit, double resolution) {
    return Axis{unit, units::toBase(1, unit, Resolution::perKilometre(resolution))};
  };
  across_ = axis(preferences.GetXRulerUnits(), preferences.GetHPixelResolution());
  down_ = axis(preferences.GetYRulerUnits(), preferences.GetVPixelResolution());
  const bool isInPixels = across_.unit == Unit::pixel || down_.unit == Unit::pixel;
  page_.enableItem(controls_.byFrequency, !isInPixels);
  fill(frequency, isByFrequency && !isInPixels);
}

bool StepBoxes::isFrequencyChosen() const {
  return page_.IsDlgButtonChecked(controls_.byFrequency);
}

void StepBoxes::fill(RealPoint frequency, bool isByFrequency) {
  isByFrequency_ = isByFrequency;
  page_.CheckDlgButton(controls_.byFrequency, isByFrequency);
  page_.CheckDlgButton(controls_.byDistance, !isByFrequency);
  const auto fillBox = [&](int id, const Axis& axis, double lines) {
    NumberFormat format{.range = steps, .unit = axis.unit, .units = units::lengths()};
    if (isByFrequency) format = {.range = {axis.size / steps.highest, axis.size / steps.lowest}};
    page_.GetDlgItem<WNumbox>(id)->Initialize(format, isByFrequency ? lines : axis.size / lines);
  };
  fillBox(controls_.across, across_, frequency.x);
  fillBox(controls_.down, down_, frequency.y);
}

RealPoint StepBoxes::frequency() const {
  const auto read = [&](int id, const Axis& axis) {
    const double value = page_.GetDlgItem<WNumbox>(id)->GetValue();
    return isByFrequency_ ? value : axis.size / value;
  };
  return {read(controls_.across, across_), read(controls_.down, down_)};
}
