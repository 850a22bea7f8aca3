// What macros can do with the program: the classes of its objects.

#include "module/automation/coVGPeer.h"
#include "module/automation/coVGWindow.h"
#include "module/macros/Automation.h"

namespace automation {

void install() {
  macros::automation() = {
      .application = []() -> ComPtr<IDispatch> { return coVGPeer::instance(); },
      .documentOf = [](WVGDoc& document) -> ComPtr<IDispatch> { return documentObject(document); },
      .windowOf = [](WVGView& view) -> ComPtr<IDispatch> { return windowObject(view); },
  };
}

}  // namespace automation
