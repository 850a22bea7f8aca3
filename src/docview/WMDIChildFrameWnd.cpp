#include "module/docview/WMDIChildFrameWnd.h"

#include "module/app/WVGApp.h"
#include "module/docview/WVGView.h"

const MessageMap& WMDIChildFrameWnd::GetMessageMap() const {
  static const auto map = MessageMapOf<WMDIChildFrameWnd>(CMDIChildWnd::GetMessageMap())
                              .message(WM_MDIACTIVATE, &WMDIChildFrameWnd::OnMDIActivate);
  return map;
}

void WMDIChildFrameWnd::OnMDIActivate(WPARAM activated, LPARAM deactivated) {
  CMDIChildWnd::OnMDIActivate(activated, deactivated);
  const auto* child = CWnd::FromHandle<WMDIChildFrameWnd>(activated.window());
  g_pVGApp->setActiveView(child ? dynamic_cast<WVGView*>(child->GetActiveView()) : nullptr);
}
