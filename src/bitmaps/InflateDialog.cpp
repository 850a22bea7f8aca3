#include "module/bitmaps/InflateDialog.h"

#include <cmath>

#include "base/Strings.h"
#include "base/Text.h"
#include "names/texts/bitmap-effects.h"
#include "windows/controls/CButton.h"
#include "windows/controls/WNumbox.h"

using enum dialogs::EnlargeBitmap::Control;

namespace {

constexpr int mostPixels = 30000;
constexpr int boxes[] = {width, widthPercent, height, heightPercent};

bool isPercent(int control) {
  return control == widthPercent || control == heightPercent;
}
bool isWidth(int control) {
  return control == width || control == widthPercent;
}

}  // namespace

double InflateDialog::valueOf(int control) const {
  const double now = isWidth(control) ? size.width : size.height;
  const double before = isWidth(control) ? before_.width : before_.height;
  return isPercent(control) ? std::floor(now / before * 100) : now;
}

bool InflateDialog::OnInitDialog() {
  for (const int box : boxes) {
    const double before = isWidth(box) ? before_.width : before_.height;
    const double most = std::max<double>(mostPixels, before);
    const units::Range range = isPercent(box) ? units::Range{100, std::floor(most / before * 100)}
                                              : units::Range{before, most};
    GetDlgItem<WNumbox>(box)->Initialize({.range = range, .unit = Unit::integer}, valueOf(box));
  }
  const auto pixels = [](int count) {
    return filled(loadString(texts::bitmapPixels), {std::to_string(count)});
  };
  SetDlgItemText(widthOld, pixels(before_.width));
  SetDlgItemText(heightOld, pixels(before_.height));
  CheckDlgButton(ratio, true);
  return CDialog::OnInitDialog();
}

void InflateDialog::take(int control) {
  const double value = GetDlgItem<WNumbox>(control)->GetValue();
  if (value == valueOf(control)) return;
  const double before = isWidth(control) ? before_.width : before_.height;
  isWidthLast_ = isWidth(control);
  grow(isPercent(control) ? value / 100 : value / before);
}

/// The side that was edited last, and the other one where both keep their ratio.
void InflateDialog::grow(double factor) {
  const auto grown = [&](int side) {
    return std::clamp(int(std::lround(side * factor)), side, std::max(side, mostPixels));
  };
  if (isWidthLast_ || IsDlgButtonChecked(ratio)) size.width = grown(before_.width);
  if (!isWidthLast_ || IsDlgButtonChecked(ratio)) size.height = grown(before_.height);
  for (const int box : boxes) GetDlgItem<WNumbox>(box)->SetValue(valueOf(box));
}

bool InflateDialog::OnCommand(WPARAM wParam, LPARAM lParam) {
  if (wParam.high() == NBN_CHANGE || wParam.high() == NBN_STEP) take(wParam.low());
  if (wParam.low() == ratio && wParam.high() == BN_CLICKED) {
    grow(isWidthLast_ ? double(size.width) / before_.width : double(size.height) / before_.height);
  }
  return CDialog::OnCommand(wParam, lParam);
}

void InflateDialog::OnOK() {
  for (const int box : boxes) take(box);
  CDialog::OnOK();
}
