// What features do in every view of a drawing. They say so in their install().
#pragma once

#include <functional>
#include <memory>

#include "windows/Message.h"

class WVGDoc;
class WVGView;

struct ViewExtras {
  /// Takes what is dropped on the view, and lives as long as its window.
  std::function<std::shared_ptr<void>(WVGView&)> dropTarget;
  /// Sees the input of the view that has the focus, shortcuts too, and when the focus leaves it.
  std::function<void(WVGDoc&, const MSG&)> inputWatcher;
};

ViewExtras& viewExtras();
