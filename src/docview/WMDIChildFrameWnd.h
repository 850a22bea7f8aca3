// The window of a drawing inside the main window.
#pragma once

#include "windows/CFrameWnd.h"

class WMDIChildFrameWnd : public CMDIChildWnd {
 protected:
  const MessageMap& GetMessageMap() const override;
  bool OnCreateClient(CREATESTRUCT& create, CCreateContext* context) override;
  void OnMDIActivate(WPARAM activated, LPARAM deactivated);
  void OnClose();
};
