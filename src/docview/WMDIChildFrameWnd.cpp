#include "module/docview/WMDIChildFrameWnd.h"

#include "base/Strings.h"
#include "module/app/HelpTopics.h"
#include "module/app/Messages.h"
#include "module/app/Occasions.h"
#include "module/app/WVGApp.h"
#include "module/display/WDesktopPageView.h"
#include "module/docview/WVGView.h"
#include "names/texts/saving.h"
#include "windows/CDocument.h"
#include "windows/HelpHitTest.h"

const MessageMap& WMDIChildFrameWnd::GetMessageMap() const {
  static const auto map = [this] {
    MessageMapOf<WMDIChildFrameWnd> map(CMDIChildWnd::GetMessageMap());
    map.message(WM_MDIACTIVATE, &WMDIChildFrameWnd::OnMDIActivate)
        .message(WM_CLOSE, &WMDIChildFrameWnd::OnClose)
        .message(WM_HELPHITTEST, [](WMDIChildFrameWnd&) { return helpTopics::scrollBars; });
    // As commands they have the same numbers.
    for (const UINT command : {SC_RESTORE, SC_MOVE, SC_SIZE, SC_MINIMIZE, SC_MAXIMIZE, SC_CLOSE}) {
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
  const auto viewOf = [](HWND window) {
    const auto* child = CWnd::FromHandle<WMDIChildFrameWnd>(window);
    return child ? dynamic_cast<WVGView*>(child->GetActiveView()) : nullptr;
  };
  WVGView* const now = viewOf(activated.window());
  WVGView* const before = g_pVGApp->GetActiveView();
  g_pVGApp->setActiveView(now);
  if (now == before) return;
  // Whoever has brought it to the front goes on with it, for instance because he opens it.
  const KeepsOpen keepsOpen(now ? now->GetDocument() : nullptr);
  if (before)
    announce({.occasion = Occasion::windowLeft, .document = before->GetDocument(), .view = before});
  if (now)
    announce({.occasion = Occasion::windowActivated, .document = now->GetDocument(), .view = now});
}

void WMDIChildFrameWnd::OnClose() {
  auto* const view = dynamic_cast<WVGView*>(GetActiveView());
  // The last one takes the drawing along, which has more to ask.
  if (view && view->GetDocument()->views().size() > 1) {
    if (KeepsOpen::isKept(*view->GetDocument()))
      return ShowWarningText(loadString(texts::drawingIsBusy));
    announce({.occasion = Occasion::windowCloses, .document = view->GetDocument(), .view = view});
  }
  CMDIChildWnd::OnClose();
}
