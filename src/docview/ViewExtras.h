// What features do in every view of a drawing. They say so in their install().
#pragma once

#include <functional>
#include <memory>

#include "document/WNodeHandle.h"
#include "windows/Message.h"

class WVGDoc;
class WVGView;

struct ViewExtras {
  /// Takes what is dropped on the view, and lives as long as its window.
  std::function<std::shared_ptr<void>(WVGView&)> dropTarget;
  /// Sees the input of the view that has the focus, shortcuts too, and when the focus leaves it.
  std::function<void(WVGDoc&, const MSG&)> inputWatcher;
  /// The pages that are chosen as one chooses objects, instead of working on one of them; none in
  /// views that show a page.
  std::function<document::Nodes(const WVGView&)> chosenPages;
};

ViewExtras& viewExtras();

/// Those of the drawing's active view.
document::Nodes chosenPages(const WVGDoc& document);
