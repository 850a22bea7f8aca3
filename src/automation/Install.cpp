// What macros can do with the program: the classes of its objects.

#include "module/automation/Collections.h"
#include "module/automation/coVGWindow.h"
#include "module/automation/curves/CurveElements.h"
#include "module/macros/Automation.h"

namespace automation {

void install() {
  macros::automation() = {
      .application = []() -> ComPtr<IDispatch> { return coVGPeer::instance(); },
      .documentOf = [](WVGDoc& document) -> ComPtr<IDispatch> { return documentObject(document); },
      .windowOf = [](WVGView& view) -> ComPtr<IDispatch> { return windowObject(view); },
      .nodeOf = [](WVGDoc& document, WNodeHandle node) -> ComPtr<IDispatch> {
        return objectOf(BoundDrawing::of(document), node);
      },
      .records = {curveElementType()},
  };
}

}  // namespace automation
