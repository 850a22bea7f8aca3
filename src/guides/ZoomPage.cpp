#include "module/guides/ZoomPage.h"

#include "module/app/WVGApp.h"
#include "module/docview/WVGDoc.h"
#include "module/guides/WScaleResolutionDlg.h"

using enum dialogs::ZoomPage::Control;

namespace {

constexpr double inchesPerMetre = 39.37007874015748;

bool isMetric() {
  const WVGDoc* const drawing = GetActiveVGDoc();
  const Unit unit = (drawing ? drawing->version().preferences() : g_pVGApp->GetDefaultDocPrefs())
                        .GetXRulerUnits();
  return unit == Unit::millimetre || unit == Unit::centimetre || unit == Unit::metre ||
         unit == Unit::kilometre;
}

}  // namespace

ZoomPage::ZoomPage() : CPropertyPage(dialogs::zoomPage) {}

const MessageMap& ZoomPage::GetMessageMap() const {
  static const auto map = MessageMapOf<ZoomPage>(CPropertyPage::GetMessageMap())
                              .command(isTrueSize, &ZoomPage::OnTrueSize)
                              .command(calibrate, &ZoomPage::OnCalibrate);
  return map;
}

bool ZoomPage::OnInitDialog() {
  const WPrefsApp& preferences = g_pVGApp->GetAppPrefs();
  CheckDlgButton(zoomsOut, preferences.GetButton2ZoomOut());
  CheckDlgButton(panZoomsOut, preferences.GetPanButton2ZoomOut());
  CheckDlgButton(isTrueSize, preferences.GetUseZoom_rel_1to1());
  const double usual = 96 * GetScale() * inchesPerMetre;
  resolution_ = measuredResolution().value_or(ScreenResolution{usual, usual});
  OnTrueSize();
  return CPropertyPage::OnInitDialog();
}

void ZoomPage::OnTrueSize() {
  enableItem(calibrate, IsDlgButtonChecked(isTrueSize));
}

void ZoomPage::OnCalibrate() {
  if (RunScreenResolutionDialog(resolution_, isMetric())) SetModified();
}

void ZoomPage::OnOK() {
  WPrefsApp& preferences = g_pVGApp->GetAppPrefs();
  preferences.SetButton2ZoomOut(IsDlgButtonChecked(zoomsOut));
  preferences.SetPanButton2ZoomOut(IsDlgButtonChecked(panZoomsOut));
  preferences.SetUseZoom_rel_1to1(IsDlgButtonChecked(isTrueSize));
  setMeasuredResolution(resolution_);
  CPropertyPage::OnOK();
}
