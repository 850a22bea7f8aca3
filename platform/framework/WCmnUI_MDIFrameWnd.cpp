#include "framework/WCmnUI_MDIFrameWnd.h"

#include "base/Folders.h"
#include "framework/WorkspaceFile.h"
#include "framework/native/Bars.h"
#include "windows/native/Window.h"

WCmnUI_MDIFrameWnd::WCmnUI_MDIFrameWnd() = default;
WCmnUI_MDIFrameWnd::~WCmnUI_MDIFrameWnd() = default;

const MessageMap& WCmnUI_MDIFrameWnd::GetMessageMap() const {
  static const auto map = MessageMapOf<WCmnUI_MDIFrameWnd>(CMDIFrameWnd::GetMessageMap())
                              .message(WM_CREATE, &WCmnUI_MDIFrameWnd::OnCreate)
                              .message(WM_DESTROY, &WCmnUI_MDIFrameWnd::OnDestroy);
  return map;
}

LRESULT WCmnUI_MDIFrameWnd::OnCreate(WPARAM wParam, LPARAM lParam) {
  if (CMDIFrameWnd::OnCreate(wParam, lParam).number() == -1) return -1;
  auto& window = dynamic_cast<QMainWindow&>(*native::widgetOf(this));
  const auto workspace = framework::loadWorkspace(folders::settings() / "workspace.txt");
  bars_ = std::make_unique<framework::Bars>(*this, window, workspace);
  setAccelerators(framework::Commands::all().accelerators());
  return 0;
}

void WCmnUI_MDIFrameWnd::OnDestroy() {
  CMDIFrameWnd::OnDestroy();
}

void WCmnUI_MDIFrameWnd::OnIdleUpdateCmdUI() {
  if (bars_) bars_->refresh();
}
