#include "module/docview/WMDIChildFrameWnd.h"

#include "module/app/WVGApp.h"
#include "module/display/WDesktopPageView.h"
#include "module/docview/WVGView.h"
#include "windows/CDocument.h"

const MessageMap& WMDIChildFrameWnd::GetMessageMap() const {
  static const auto map = MessageMapOf<WMDIChildFrameWnd>(CMDIChildWnd::GetMessageMap())
                              .message(WM_MDIACTIVATE, &WMDIChildFrameWnd::OnMDIActivate);
  return map;
}

bool WMDIChildFrameWnd::OnCreateClient(CREATESTRUCT&, CCreateContext* context) {
  auto* view = static_cast<WVGView*>(context->makeView());
  auto* page = new WDesktopPageView;
  if (!page->create(*this, *view)) return false;
  context->document->AddView(*view);
  SetActiveView(view, false);
  return true;
}

void WMDIChildFrameWnd::OnMDIActivate(WPARAM activated, LPARAM deactivated) {
  CMDIChildWnd::OnMDIActivate(activated, deactivated);
  const auto* child = CWnd::FromHandle<WMDIChildFrameWnd>(activated.window());
  g_pVGApp->setActiveView(child ? dynamic_cast<WVGView*>(child->GetActiveView()) : nullptr);
}
