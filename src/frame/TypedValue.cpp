#include "module/frame/TypedValue.h"

#include <memory>

#include "document/UnderWay.h"
#include "framework/HalfTyped.h"
#include "module/docview/WVGDoc.h"

namespace {

using document::Ground;

class Held {
 public:
  Held(WVGDoc& document, const std::function<void()>& take)
      : selection_(document, Ground::selection, take),
        version_(document, Ground::version, [=, this] {
          // Macros that change something else let him type on.
          if (!version_.isLeftByMacros()) take();
        }) {}

 private:
  document::UnderWay selection_, version_;
};

std::unique_ptr<Held> held;

}  // namespace

void typed_value::hold(WCmnUI_MDIFrameWnd& frame) {
  const std::function<void()> take = framework::halfTyped(frame);
  WVGDoc* const document = GetActiveVGDoc();
  held = take && document ? std::make_unique<Held>(*document, take) : nullptr;
}

void typed_value::release() {
  held.reset();
}
