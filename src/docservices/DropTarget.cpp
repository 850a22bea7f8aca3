#include "module/docservices/DropTarget.h"

#include "module/docservices/Pasting.h"
#include "module/docview/WVGDoc.h"
#include "module/docview/WVGView.h"
#include "module/states/SelectionDrag.h"
#include "tools/base/Creation.h"

DrawingDropTarget::DrawingDropTarget(WVGView& view) : view_(view) {
  Register(view);
}

unsigned DrawingDropTarget::OnDragOver(CWnd&, const COleDataObject& data, UINT keys, PixelPoint) {
  if (isDraggedFrom(*view_.GetDocument())) {
    return keys & MK_CONTROL ? DROPEFFECT_COPY : DROPEFFECT_MOVE;
  }
  const bool isPartOfWindow =
      data.IsDataAvailable("Nubix DockObject") || data.IsDataAvailable("Nubix Menu");
  const bool isTaken = !isPartOfWindow && !view_.GetDocument()->IsExclusiveOperationRunning() &&
                       !pasteFormatsOf(data).empty();
  return isTaken ? DROPEFFECT_COPY : DROPEFFECT_NONE;
}

bool DrawingDropTarget::OnDrop(CWnd&, const COleDataObject& data, unsigned effect, PixelPoint at) {
  WVGDoc& document = *view_.GetDocument();
  const Point place = view_.ZoomMgr()->ZMCgiDPtoLP(at);
  if (isDraggedFrom(document)) return dropDragged(document, place, effect == DROPEFFECT_COPY);
  const Result dropped = pasteData(document, data, place);
  tools::report(dropped);
  return dropped.ok();
}
