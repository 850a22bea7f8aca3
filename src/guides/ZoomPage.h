// How the zoom tools work, and what 100 % means.
#pragma once

#include "application/TrueSize.h"
#include "module/frame/PreferencePage.h"
#include "names/dialogs/ZoomPage.h"

class ZoomPage : public PreferencePage {
 public:
  ZoomPage();

 protected:
  const MessageMap& GetMessageMap() const override;
  bool OnInitDialog() override;
  void OnOK() override;

 private:
  void OnCalibrate();
  void OnTrueSize();

  // In dots per metre: the stored measurement or an assumed one, until the user calibrates.
  ScreenResolution resolution_;
  // Set by a calibration that changed something, cleared when OnOK stores it.
  bool isMeasured_ = false;
};
