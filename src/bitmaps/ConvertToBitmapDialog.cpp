#include "module/bitmaps/ConvertToBitmapDialog.h"

#include <unistd.h>

#include "base/Strings.h"
#include "base/Text.h"
#include "base/UserText.h"
#include "names/dialogs/ConvertToBitmap.h"
#include "names/texts/bitmap-effects.h"
#include "windows/controls/CButton.h"
#include "windows/controls/CComboBox.h"
#include "windows/controls/WNumbox.h"

using enum dialogs::ConvertToBitmap::Control;

namespace {

struct Mode {
  TextId text;
  int bitsPerPixel;
  bool isGrey;
};

constexpr Mode modes[] = {
    {texts::bitmapModeBlackWhite, 1, false}, {texts::bitmapMode16Colours, 4, false},
    {texts::bitmapModePalette, 8, false},    {texts::bitmapModeGrey, 8, true},
    {texts::bitmapModeRgb, 24, false},       {texts::bitmapModeCmyk, 32, false},
};

std::uint64_t freeMemory() {
  return std::uint64_t(sysconf(_SC_AVPHYS_PAGES)) * std::uint64_t(sysconf(_SC_PAGESIZE));
}

}  // namespace

ConvertToBitmapDialog::ConvertToBitmapDialog(const Rect& area, IDrawConvertToBitmapData data)
    : CDialog(dialogs::convertToBitmap), data(std::move(data)), area_(area) {}

bool ConvertToBitmapDialog::OnInitDialog() {
  CComboBox& list = *GetDlgItem<CComboBox>(mode);
  for (const Mode& each : modes) {
    list.AddString(loadString(each.text));
    if (each.bitsPerPixel == data.bitsPerPixel && each.isGrey == data.isGrey) {
      list.SetCurSel(list.GetCount() - 1);
    }
  }
  if (list.GetCurSel() < 0) list.SetCurSel(4);
  GetDlgItem<WNumbox>(resolution)
      ->Initialize({.range = {double(document::fewestDots), double(document::mostDots)},
                    .unit = Unit::integer},
                   data.dotsPerInch);
  CheckDlgButton(dithers, data.dithers);
  CheckDlgButton(transparent, data.isTransparent);
  CheckDlgButton(antialiased, data.antialiased);
  CheckDlgButton(profile, data.hasProfile);
  const colour::WorkingSpace& space = data.colours->space();
  enableItem(profile, space.rgb || space.cmyk);
  read();
  return CDialog::OnInitDialog();
}

std::uint64_t ConvertToBitmapDialog::bytes() const {
  return document::bytesOfBitmap(document::pixelsIn(area_, data.dotsPerInch), data.bitsPerPixel);
}

void ConvertToBitmapDialog::read() {
  const Mode& chosen = modes[std::max(GetDlgItem<CComboBox>(mode)->GetCurSel(), 0)];
  data.bitsPerPixel = chosen.bitsPerPixel;
  data.isGrey = chosen.isGrey;
  data.dotsPerInch = int(std::lround(GetDlgItem<WNumbox>(resolution)->GetValue()));
  const bool hasFewColours = chosen.bitsPerPixel < 24 && !chosen.isGrey;
  enableItem(dithers, hasFewColours);
  enableItem(transparent, chosen.bitsPerPixel > 1);
  data.dithers = hasFewColours && IsDlgButtonChecked(dithers);
  data.isTransparent = chosen.bitsPerPixel > 1 && IsDlgButtonChecked(transparent);
  data.antialiased = IsDlgButtonChecked(antialiased);
  data.hasProfile = IsDlgButtonChecked(profile);
  SetDlgItemText(room, filled(loadString(texts::bitmapRoom), {fileSizeText(bytes())}));
}

bool ConvertToBitmapDialog::OnCommand(WPARAM wParam, LPARAM lParam) {
  const int code = wParam.high();
  const int control = wParam.low();
  const bool isCheck = code == BN_CLICKED && control >= dithers && control <= antialiased;
  if (isCheck || code == CBN_SELENDOK || code == NBN_CHANGE || code == NBN_STEP) read();
  return CDialog::OnCommand(wParam, lParam);
}

void ConvertToBitmapDialog::OnOK() {
  read();
  if (bytes() >= freeMemory() / 3 &&
      AfxMessageBox(loadString(texts::bitmapMuchMemory), MB_YESNO | MB_ICONQUESTION) != IDYES) {
    return;
  }
  CDialog::OnOK();
}
