/*
 * Lets the user choose how the zoom tools behave and measure the true size of the screen. The
 * switches are bound to the preferences through the table in the constructor. The measured
 * resolution takes its own way: OnCalibrate keeps it in the page, and OnOK stores it.
 */
#include "module/guides/ZoomPage.h"

#include <utility>

#include "module/app/WVGApp.h"
#include "module/docview/WVGDoc.h"
#include "module/guides/WScaleResolutionDlg.h"

using enum dialogs::ZoomPage::Control;

namespace {

constexpr double inchesPerMetre = 39.37007874015748;

bool isMetric() {
  // The open drawing decides by its horizontal ruler; without one the default preferences do.
  const WVGDoc* const drawing = GetActiveVGDoc();
  const Unit unit = (drawing ? drawing->version().preferences() : g_pVGApp->GetDefaultDocPrefs())
                        .GetXRulerUnits();
  return unit == Unit::millimetre || unit == Unit::centimetre || unit == Unit::metre ||
         unit == Unit::kilometre;
}

}  // namespace

ZoomPage::ZoomPage()
    : PreferencePage(
          dialogs::zoomPage,
          {{zoomsOut, &WPrefsApp::GetButton2ZoomOut, &WPrefsApp::SetButton2ZoomOut},
           {panZoomsOut, &WPrefsApp::GetPanButton2ZoomOut, &WPrefsApp::SetPanButton2ZoomOut},
           {isTrueSize, &WPrefsApp::GetUseZoom_rel_1to1, &WPrefsApp::SetUseZoom_rel_1to1}}) {}

const MessageMap& ZoomPage::GetMessageMap() const {
  static const auto map = MessageMapOf<ZoomPage>(PreferencePage::GetMessageMap())
                              .command(isTrueSize, &ZoomPage::OnTrueSize)
                              .command(calibrate, &ZoomPage::OnCalibrate);
  return map;
}

bool ZoomPage::OnInitDialog() {
  const bool focusesFirst = PreferencePage::OnInitDialog();
  // 96 dots per inch at scale 1 make about 3780 per metre. It only serves as a start while nothing
  // has been measured.
  const double usual = 96 * GetScale() * inchesPerMetre;
  resolution_ = measuredResolution().value_or(ScreenResolution{usual, usual});
  // Follows the base, so that the calibrate button starts in agreement with the check box.
  OnTrueSize();
  return focusesFirst;
}

void ZoomPage::OnTrueSize() {
  enableItem(calibrate, IsDlgButtonChecked(isTrueSize));
}

void ZoomPage::OnCalibrate() {
  if (!RunScreenResolutionDialog(resolution_, isMetric())) return;
  isMeasured_ = true;
  SetModified();
}

void ZoomPage::OnOK() {
  // Who has measured nothing goes on with what the screen says.
  if (std::exchange(isMeasured_, false)) setMeasuredResolution(resolution_);
  PreferencePage::OnOK();
}
