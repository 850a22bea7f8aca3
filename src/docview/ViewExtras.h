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
  /// Whether a step of such a type and name can be undone and redone while the view shows what it
  /// shows; all of them where nobody says no. There may be thousands: only who needs it asks for
  /// the name.
  std::function<bool(const WVGView&, document::Operation operation,
                     const std::function<std::string()>& name)>
      reachesStep;
};

ViewExtras& viewExtras();

/// Those of the drawing's active view.
document::Nodes chosenPages(const WVGDoc& document);
/// How many steps the drawing's active view lets the user undo, or redo.
std::size_t stepsWithinReach(WVGDoc& document, bool isUndo);
