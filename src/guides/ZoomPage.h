// How the zoom tools work, and what 100 % means.
#pragma once

#include "application/TrueSize.h"
#include "names/dialogs/ZoomPage.h"
#include "windows/dialogs/CPropertySheet.h"

class ZoomPage : public CPropertyPage {
 public:
  ZoomPage();

 protected:
  const MessageMap& GetMessageMap() const override;
  bool OnInitDialog() override;
  void OnOK() override;

 private:
  void OnCalibrate();
  void OnTrueSize();

  ScreenResolution resolution_;
};
