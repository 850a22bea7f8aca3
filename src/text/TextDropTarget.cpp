#include "module/text/TextDropTarget.h"

#include "application/text/TextClipboard.h"
#include "module/docview/WVGDoc.h"
#include "module/docview/WVGView.h"
#include "module/states/SelectionDrag.h"
#include "module/text/ZAdadTextCommands.h"
#include "tools/text/TextDrag.h"
#include "windows/Keys.h"

bool TextDropTarget::pointAt(const COleDataObject& data, PixelPoint at) {
  // Files and objects often come with their names or their words as well.
  const bool areWords = holdsText(data) && !isDraggedFrom(*view_.GetDocument()) &&
                        !data.IsDataAvailable(formats::files) &&
                        !data.IsDataAvailable(formats::svg);
  if (areWords && !drop_) drop_.emplace(view_);
  if (!areWords || !drop_->pointAt(view_.zoom().ZMCgiDPtoLP(at))) drop_.reset();
  return drop_.has_value();
}

unsigned TextDropTarget::OnDragOver(CWnd& window, const COleDataObject& data, UINT keys,
                                    PixelPoint at) {
  if (!pointAt(data, at)) return DrawingDropTarget::OnDragOver(window, data, keys, at);
  const bool moves = !(keys & MK_CONTROL) && tools::areWordsDraggedInto(drop_->text());
  return moves ? DROPEFFECT_MOVE : DROPEFFECT_COPY;
}

void TextDropTarget::OnDragLeave(CWnd& window) {
  drop_.reset();
  DrawingDropTarget::OnDragLeave(window);
}

bool TextDropTarget::OnDrop(CWnd& window, const COleDataObject& data, unsigned effect,
                            PixelPoint at) {
  if (!pointAt(data, at)) return DrawingDropTarget::OnDrop(window, data, effect, at);
  drop_.reset();
  return ZAdadTextCommands::instance().DropTextDataAtPoint(data, view_,
                                                           view_.zoom().ZMCgiDPtoLP(at));
}
