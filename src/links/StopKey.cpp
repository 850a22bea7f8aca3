// Escape in a drawing, while servers are asked whether its links lead anywhere.

#include <algorithm>

#include "module/docview/WVGView.h"
#include "module/links/LinkCommands.h"
#include "module/links/WExternalLinkMgr.h"
#include "module/states/ZAdadStateMachine.h"
#include "tools/base/StateMachine.h"
#include "windows/Keys.h"

namespace links {

namespace {

// Names the state both for its factory and when the machine's listeners are searched.
constexpr GUID state = "0c1de6a4-3f0b-4e43-8a57-5f1f6c0b9a21"_guid;

// Listens beside the tool in use and acts on the pressed Escape key alone. Without the panel there
// is no checking to stop, and the key does nothing here.
class StopKey : public IDrawState {
 public:
  void HandleMessage(CZozivorView&, UINT message, WPARAM wParam, LPARAM) override {
    if (message != WM_KEYDOWN || wParam.number() != VK_ESCAPE) return;
    if (WExternalLinkMgr* const panel = WExternalLinkMgr::present()) panel->StopChecking();
  }
  int GetStateNumber() const override { return 0; }
  GUID GetStateID() const override { return state; }
};

}  // namespace

// Registers the factory under the same GUID that listenForStopKey later hands to the machine.
void initializeStopKey() {
  RegisterStateFactory(state, [] { return std::make_unique<StopKey>(); });
}

// May be called again for the same view: the listeners are searched first, so one Escape is not
// handled twice. Without an active view nothing happens.
void listenForStopKey() {
  const WVGView* const view = GetActiveVGView();
  if (!view) return;
  ZAdadStateMachine& machine = *view->GetStateMachine();
  const bool isListening = std::ranges::any_of(
      machine.listeners(), [](const IDrawState* each) { return each->GetStateID() == state; });
  if (!isListening) (void)machine.RegisterState(state);
}

}  // namespace links
