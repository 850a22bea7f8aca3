#include "module/docview/WMDIChildFrameWnd.h"

#include "module/app/WVGApp.h"
#include "module/display/WDesktopPageView.h"
#include "module/docview/WVGView.h"
#include "windows/CDocument.h"

const MessageMap& WMDIChildFrameWnd::GetMessageMap() const {
  static const auto map = [this] {
    MessageMapOf<WMDIChildFrameWnd> map(CMDIChildWnd::GetMessageMap());
    map.message(WM_MDIACTIVATE, &WMDIChildFrameWnd::OnMDIActivate);
    // As commands they have the same numbers.
    for (const UINT command : {SC_RESTORE, SC_MINIMIZE, SC_MAXIMIZE, SC_CLOSE}) {
      map.command(command,
                  [](WMDIChildFrameWnd& frame, UINT id) { frame.SendMessage(WM_SYSCOMMAND, id); });
    }
    map.command(SC_NEXTWINDOW, [](WMDIChildFrameWnd& frame) { frame.GetMDIFrame()->MDINext(); });
    return map;
  }();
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
