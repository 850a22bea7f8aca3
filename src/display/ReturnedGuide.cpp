/*
 * Notices when a drag of guidelines ends over a ruler window and then deletes the selected
 * guidelines instead of finishing the move.
 */
#include "module/display/ReturnedGuide.h"

#include "document/operations/Objects.h"
#include "module/controls/RulerWnd.h"
#include "module/docview/WVGDoc.h"
#include "module/docview/WVGView.h"
#include "module/states/ZAdadStateMachine.h"
#include "tools/base/Creation.h"

bool isGuideDragged(const WVGView& view) {
  const ZAdadStateMachine* const machine = view.GetStateMachine();
  const IDrawState* const tool = machine ? machine->GetStateAt(0) : nullptr;
  const SelectionPreview* const preview = tool ? tool->GetPreview() : nullptr;
  // One that is turned, or whose centre of turning is moved, stays.
  return preview && preview->change.isTranslation() && !preview->change.isIdentity() &&
         view.GetDocument()->GetSelectionInfo().facts().kindOfAll == selection::Kind::guideline;
}

bool takesGuideBack(WVGView& view, UINT message, const LPARAM& place) {
  if (message != WM_LBUTTONUP || !isGuideDragged(view)) return false;
  // The message has come to the view, so the window under the pointer is looked up on the screen.
  if (!dynamic_cast<RulerWnd*>(CWnd::WindowFromPoint(view.ClientToScreen(place.point())))) {
    return false;
  }
  // The drag is cancelled first, so that the tool has let go of the guide before it is deleted.
  view.GetStateMachine()->DispatchMessage(WM_CANCELMODE, {}, {});
  tools::report(LogObjectDelete(*view.GetDocument()));
  return true;
}
