/*
 * Asks for a new size in pixels, either directly or as a resolution, while the size in inches
 * stays fixed. valueOf() derives what the four boxes show from data.size; take() goes the other
 * way, sets data.size from one box and refreshes them all. After OK the caller finds the size and
 * the way of scaling in data.
 */
#include "module/bitmaps/ResampleDialog.h"

#include "document/Node.h"
#include "names/dialogs/Resample.h"
#include "windows/controls/WNumbox.h"

namespace {

constexpr double mostPixels = 30000;
constexpr int boxes[] = {ResampleDialog::width, ResampleDialog::height, ResampleDialog::across,
                         ResampleDialog::down};

}  // namespace

ResampleDialog::ResampleDialog(const document::Node& bitmap)
    : CDialog(dialogs::resample),
      data{.size = bitmap.details->image->size()},
      inches_(document::sizeOfImage(bitmap) * (1.0 / unitsPerInch)),
      original_(data.size) {}

double ResampleDialog::valueOf(int control) const {
  const bool isAcross = control == width || control == across;
  const double pixels = isAcross ? data.size.width : data.size.height;
  if (control == width || control == height) return pixels;
  // 600 pixels over 2 inches give 300. The result is at least 1 because the range of the boxes
  // begins there.
  return std::max(std::round(pixels / (isAcross ? inches_.x : inches_.y)), 1.0);
}

bool ResampleDialog::OnInitDialog() {
  for (const int box : boxes) {
    const units::Range range{1, std::max(mostPixels, valueOf(box))};
    GetDlgItem<WNumbox>(box)->Initialize({.range = range, .unit = Unit::integer}, valueOf(box));
  }
  CheckDlgButton(keepsRatio, true);
  CheckDlgButton(isSmooth, true);
  return CDialog::OnInitDialog();
}

void ResampleDialog::take(int control) {
  const double value = GetDlgItem<WNumbox>(control)->GetValue();
  // A shown resolution is rounded, so taking an untouched box over could shift the exact pixel
  // size. This also ends the round if setting the boxes below reports changes again.
  if (value == valueOf(control)) return;
  const bool isAcross = control == width || control == across;
  const double pixels = value * (control == across ? inches_.x : control == down ? inches_.y : 1);
  // Measured against the original size, so that rounding does not pile up over several changes.
  // With 600 by 400 pixels on 2 inches across, 150 per inch means 300 pixels, a factor of 0.5 and,
  // with the ratio kept, 300 by 200.
  const double factor = pixels / (isAcross ? original_.width : original_.height);
  const auto scaled = [&](int side) {
    return int(std::clamp(side * factor + 0.5, 1.0, mostPixels));
  };
  if (isAcross || IsDlgButtonChecked(keepsRatio)) data.size.width = scaled(original_.width);
  if (!isAcross || IsDlgButtonChecked(keepsRatio)) data.size.height = scaled(original_.height);
  for (const int box : boxes) GetDlgItem<WNumbox>(box)->SetValue(valueOf(box));
}

bool ResampleDialog::OnCommand(WPARAM wParam, LPARAM lParam) {
  if (wParam.high() == NBN_CHANGE || wParam.high() == NBN_STEP) take(wParam.low());
  return CDialog::OnCommand(wParam, lParam);
}

void ResampleDialog::OnOK() {
  // Catches a number that was typed but not yet reported. The first box with a new value resets
  // the others, which then have nothing new to give.
  for (const int box : boxes) take(box);
  data.scaling = IsDlgButtonChecked(isSmooth) ? raster::Scaling::smooth : raster::Scaling::nearest;
  CDialog::OnOK();
}
