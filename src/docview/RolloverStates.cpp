#include "module/docview/RolloverStates.h"

#include "base/Strings.h"
#include "module/docview/SelectionTests.h"
#include "module/docview/WVGDoc.h"
#include "names/texts/operations.h"
#include "tools/base/Creation.h"
#include "tools/base/Pointing.h"

using document::MouseState;
using document::Node;

const Node* rolloverAtHand(const WVGDoc& document) {
  if (const Node* const open = document::openRollover(document.version())) return open;
  const Node* const node = tools::onlySelected(document);
  return node && document::shownStateOf(*node) != MouseState::none ? node : nullptr;
}

void RegroupRolloverState(WVGDoc& document, MouseState state) {
  const Node* const rollover = rolloverAtHand(document);
  if (!rollover || document::shownStateOf(*rollover) == state) return;
  const WNodeHandle handle = document.handle(*rollover);
  // What is selected in the other state can't be seen any more.
  if (document.GetSelectionInfo().IsEditingRollover()) selection::choose(document, {});
  tools::report(LogROState({document, {handle}}, state));
}

std::string GetRolloverStateName(MouseState state) {
  switch (state) {
    case MouseState::normal:
      return loadString(texts::rolloverNormal);
    case MouseState::over:
      return loadString(texts::rolloverOver);
    case MouseState::down:
      return loadString(texts::rolloverDown);
    default:
      return {};
  }
}
