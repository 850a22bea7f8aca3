#include "module/frame/TypedValue.h"

#include <memory>

#include "document/UnderWay.h"
#include "framework/HalfTyped.h"
#include "module/docview/WVGDoc.h"

namespace {

using document::Ground;

class Held {
 public:
  /// Who types while macros are at work goes on typing.
  Held(WVGDoc& document, const std::function<void(bool staysInField)>& take)
      : selection_(document, Ground::selection, [=, this] { take(selection_.isLeftByMacros()); }),
        version_(document, Ground::version, [=, this] {
          if (!version_.isLeftByMacros()) take(false);
        }) {}

 private:
  document::UnderWay selection_, version_;
};

std::unique_ptr<Held> held;

}  // namespace

void typed_value::hold(WCmnUI_MDIFrameWnd& frame) {
  const auto take = framework::halfTyped(frame);
  WVGDoc* const document = GetActiveVGDoc();
  held = take && document ? std::make_unique<Held>(*document, take) : nullptr;
}

void typed_value::release() {
  held.reset();
}
