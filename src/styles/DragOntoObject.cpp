/*
 * Carries a callback from a panel to an object of the drawing while the panel holds the mouse
 * capture. begin stores the callback, move shows by the cursor whether the spot would take it, and
 * letGo runs it there. Both ask objectBelow, so the cursor and the drop go by the same test.
 */
#include "module/styles/DragOntoObject.h"

#include "document/EffectGroups.h"
#include "document/Pick.h"
#include "document/Reach.h"
#include "module/docview/WVGView.h"
#include "tools/base/Pointing.h"

void DragOntoObject::begin(Drop drop, bool isForShapes) {
  drop_ = std::move(drop);
  isForShapes_ = isForShapes;
  panel_.SetCapture();
}

void DragOntoObject::move(PixelPoint at) {
  if (drop_) panel_.SetCursor(objectBelow(at) ? Cursor::bucket : Cursor::grabbing);
}

void DragOntoObject::letGo(PixelPoint at) {
  // Taken out before end(), which clears drop_ and releases the capture. The local copy is what
  // runs afterwards, when the drag is already over.
  const Drop drop = std::exchange(drop_, {});
  const WNodeHandle object = drop ? objectBelow(at) : WNodeHandle();
  end();
  if (object) drop(*GetActiveVGDoc(), object);
}

void DragOntoObject::end() {
  drop_ = {};
  panel_.SetCursor(Cursor::arrow);
  if (CWnd::GetCapture() == &panel_) panel_.ReleaseCapture();
}

// Empty unless the window under the pointer is a view of the active drawing.
WNodeHandle DragOntoObject::objectBelow(PixelPoint at) const {
  const PixelPoint pointer = panel_.ClientToScreen(at);
  const auto* const view = dynamic_cast<WVGView*>(CWnd::WindowFromPoint(pointer));
  WVGDoc* const document = GetActiveVGDocIfIdle();
  if (!view || !document || view->GetDocument() != document) return {};
  const Point place = view->zoom().toDrawing(view->ScreenToClient(pointer));
  const document::Node* object = tools::objectAt(*view, place);
  if (object && isForShapes_) object = &seenAt(document->version(), *object, place);
  if (!object) object = tools::outlineAround(*view, place);
  // The sides of a body have the look of what it was made from.
  if (object) object = document->version().find(modelOf(document->version(), object->id));
  const bool isMeant =
      object && isFree(document->version(), *object, document::toClick | document::toChange);
  return isMeant ? document->handle(*object) : WNodeHandle();
}
