// What macros can do with the program: the classes of its objects.

#include "module/automation/coVGPeer.h"
#include "module/automation/coVGWindow.h"
#include "module/macros/Automation.h"

namespace {

ComPtr<IDispatch> objectOf(WVGDoc& document, WNodeHandle node) {
  const auto drawing = BoundDrawing::of(document);
  switch (node.GetTreeNodeType()) {
    case document::TreeNodeType::page:
      return boundTo<coVGPage>(drawing, node);
    case document::TreeNodeType::layer:
      return boundTo<coVGLayer>(drawing, node);
    default:
      return boundTo<coVGShape>(drawing, node);
  }
}

}  // namespace

namespace automation {

void install() {
  macros::automation() = {
      .application = []() -> ComPtr<IDispatch> { return coVGPeer::instance(); },
      .documentOf = [](WVGDoc& document) -> ComPtr<IDispatch> { return documentObject(document); },
      .windowOf = [](WVGView& view) -> ComPtr<IDispatch> { return windowObject(view); },
      .nodeOf = &objectOf,
  };
}

}  // namespace automation
