/*
 * Two number boxes hold the resolution of the screen in dots per inch, while resolution_ keeps it
 * in dots per metre. Each change of a box goes through OnChange into resolution_, which the rulers
 * see by reference, so a repaint is enough to show it. RunScreenResolutionDialog works on a copy
 * and hands it back only after OK.
 */
#include "module/guides/WScaleResolutionDlg.h"

#include "module/controls/RulerPainting.h"
#include "windows/PaintDC.h"
#include "windows/controls/WNumbox.h"

using enum dialogs::ScreenResolution::Control;

namespace {

constexpr int thickness = 20;
constexpr double unitsPerMetre = 1000.0 * unitsPerMillimetre;

// Turns dots per metre into the dots per inch of the boxes: 3780 * 0.0254 is about 96.
constexpr double metresPerInch = 0.0254;

}  // namespace

bool RunScreenResolutionDialog(ScreenResolution& resolution, bool isMetric) {
  WScaleResolutionDlg dialog(resolution, isMetric);
  // An OK that leaves the resolution equal counts as no change, just like a cancel.
  if (dialog.DoModal() != IDOK || dialog.resolution() == resolution) return false;
  resolution = dialog.resolution();
  return true;
}

const MessageMap& WScaleResolutionDlg::Rulers::GetMessageMap() const {
  static const auto map =
      MessageMapOf<Rulers>(CWnd::GetMessageMap()).message(WM_PAINT, &Rulers::OnPaint);
  return map;
}

/// They cross in the middle, where both begin.
void WScaleResolutionDlg::Rulers::OnPaint() {
  CPaintDC dc(*this);
  const surface::Palette& colours = surface::Palette::current();
  const PixelRect room = GetClientRect();
  dc.FillSolidRect(room, colours.base);
  const PixelPoint middle{room.width() / 2, room.height() / 2};
  // `origin` is the pixel where the zero lies. The upright scale is negative because pixels count
  // downwards and its values shall grow upwards. Dividing by GetScale() turns dots of the screen
  // into pixels of the window.
  const auto paint = [&](const PixelRect& area, bool isUpright, double dots, int origin) {
    dc.FillSolidRect(area, colours.window);
    paintRuler(dc,
               {.unit = isMetric_ ? Unit::centimetre : Unit::inch,
                .origin = double(origin),
                .pixelsPerUnit = (isUpright ? -1 : 1) * dots / unitsPerMetre / GetScale()},
               area, isUpright, true);
  };
  // In a room of 400 by 300 the strips are {0, 130, 400, 150} and {180, 0, 200, 300}, so both
  // zeros lie at (200, 150).
  paint({0, middle.y - thickness, room.width(), middle.y}, false, resolution_.across, middle.x);
  paint({middle.x - thickness, 0, middle.x, room.height()}, true, resolution_.down, middle.y);
}

WScaleResolutionDlg::WScaleResolutionDlg(const ScreenResolution& resolution, bool isMetric)
    : CDialog(dialogs::screenResolution), resolution_(resolution), isMetric_(isMetric) {}

const MessageMap& WScaleResolutionDlg::GetMessageMap() const {
  static const auto map = MessageMapOf<WScaleResolutionDlg>(CDialog::GetMessageMap())
                              .control(NBN_CHANGE, across, &WScaleResolutionDlg::OnChange)
                              .control(NBN_CHANGE, down, &WScaleResolutionDlg::OnChange);
  return map;
}

bool WScaleResolutionDlg::OnInitDialog() {
  const NumberFormat format{.range = {1, 2540}, .text = {.decimals = 2}};
  GetDlgItem<WNumbox>(across)->Initialize(format, resolution_.across * metresPerInch);
  GetDlgItem<WNumbox>(down)->Initialize(format, resolution_.down * metresPerInch);
  rulers_.SubclassDlgItem(rulers, *this);
  // The longer the rulers, the better they can be compared.
  MoveWindow(GetWorkArea({GetWindowRect().left, GetWindowRect().top}).grown(-40));
  return CDialog::OnInitDialog();
}

void WScaleResolutionDlg::OnOK() {
  // The boxes are read once more, so the caller gets what they hold when the dialog closes.
  OnChange();
  CDialog::OnOK();
}

void WScaleResolutionDlg::OnChange() {
  resolution_ = {GetDlgItem<WNumbox>(across)->GetValue() / metresPerInch,
                 GetDlgItem<WNumbox>(down)->GetValue() / metresPerInch};
  rulers_.Invalidate();
}
