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
  if (!areWords || !drop_->pointAt(view_.zoom().toDrawing(at))) drop_.reset();
  return drop_.has_value();
}

unsigned TextDropTarget::OnDragOver(CWnd& window, const COleDataObject& data, UINT keys,
                                    PixelPoint at) {
  const bool areOurs = tools::areWordsOutside();
  if (!pointAt(data, at) && !areOurs) return DrawingDropTarget::OnDragOver(window, data, keys, at);
  return areOurs && !(keys & MK_CONTROL) ? DROPEFFECT_MOVE : DROPEFFECT_COPY;
}

void TextDropTarget::OnDragLeave(CWnd& window) {
  drop_.reset();
  DrawingDropTarget::OnDragLeave(window);
}

bool TextDropTarget::OnDrop(CWnd& window, const COleDataObject& data, unsigned effect,
                            PixelPoint at) {
  if (!pointAt(data, at)) {
    if (!tools::areWordsOutside()) {
      return DrawingDropTarget::OnDrop(window, data, effect, at);
    }
    return tools::dropOnPage(view_, view_.zoom().toDrawing(at),
                             [&](TEXT& text) { return insertText(text, data); });
  }
  const bool areBack =
      tools::dropInOwnText(drop_->text(), drop_->position(), effect == DROPEFFECT_COPY);
  drop_.reset();
  return areBack ||
         ZAdadTextCommands::instance().DropTextDataAtPoint(data, view_, view_.zoom().toDrawing(at));
}

unsigned TextDropTarget::OnDropEx(CWnd& window, const COleDataObject& data, unsigned effect,
                                  unsigned allowed, PixelPoint at) {
  const bool areWords = pointAt(data, at) || tools::areWordsOutside();
  return areWords ? COleDropTarget::OnDropEx(window, data, effect, allowed, at)
                  : DrawingDropTarget::OnDropEx(window, data, effect, allowed, at);
}
