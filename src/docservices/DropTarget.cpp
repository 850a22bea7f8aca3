#include "module/docservices/DropTarget.h"

#include "module/docservices/DrawingClipboard.h"
#include "module/docview/WVGDoc.h"
#include "module/docview/WVGView.h"
#include "tools/base/Creation.h"

DrawingDropTarget::DrawingDropTarget(WVGView& view) : view_(view) {
  Register(view);
}

unsigned DrawingDropTarget::OnDragOver(CWnd&, const COleDataObject& data, UINT, PixelPoint) {
  return canPaste(data) ? DROPEFFECT_COPY : DROPEFFECT_NONE;
}

bool DrawingDropTarget::OnDrop(CWnd&, const COleDataObject& data, unsigned, PixelPoint at) {
  const Result dropped = pasteData(*view_.GetDocument(), data, view_.ZoomMgr()->ZMCgiDPtoLP(at));
  tools::report(dropped);
  return dropped.ok();
}
