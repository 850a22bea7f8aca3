/*
 * Serves clipboard and drag requests made through the IVGClipboardCommands interface by passing
 * them on to the pasting and dragging functions of the program. Views and documents arrive as base
 * classes and are cast to WVGView and WVGDoc before they go further. A null data object stands for
 * the clipboard itself. ReleaseClipboard settles at the end whether copied objects are written out
 * in full or given up.
 */
#include "module/docservices/WClipboardManager.h"

#include "base/Strings.h"
#include "document/Reach.h"
#include "document/ZAdadTransDoc.h"
#include "module/app/Messages.h"
#include "module/docservices/ClipboardCommands.h"
#include "module/docservices/Pasting.h"
#include "module/docview/WVGDoc.h"
#include "module/docview/WVGView.h"
#include "module/docview/transfer/ClipboardFormats.h"
#include "module/docview/transfer/ZAdadSrvrItem.h"
#include "module/states/SelectionDrag.h"
#include "names/texts/docservices.h"
#include "names/texts/editing.h"
#include "windows/CWaitCursor.h"

namespace {

// Inclusive: 1000 objects are still written out without a question, 1001 bring it up.
constexpr std::size_t mostWithoutQuestion = 1000;

// Gives every method the same rule for a null pointer, so that none has to test for it.
COleDataObject given(const COleDataObject* data) {
  return data ? *data : COleDataObject::clipboard();
}

}  // namespace

WClipboardManager& WClipboardManager::instance() {
  static WClipboardManager manager;
  return manager;
}

unsigned WClipboardManager::DragSelection(CZozivorView& view, Point from) {
  return ::DragSelection(dynamic_cast<WVGView&>(view), from);
}

Point WClipboardManager::GetDragPoint() const {
  return ::GetDragPoint();
}

// The first usable format counts as the preferred one; empty if nothing can be pasted.
std::string WClipboardManager::GetPasteFormat(const COleDataObject* data) const {
  const std::vector<const ::PasteFormat*> usable = pasteFormatsOf(given(data));
  return usable.empty() ? "" : std::string(usable.front()->format);
}

// True only if the native format comes first, not if it is merely somewhere among the usable ones.
bool WClipboardManager::IsNativeDataAvailable(const COleDataObject* data) const {
  const std::vector<const ::PasteFormat*> usable = pasteFormatsOf(given(data));
  return !usable.empty() && usable.front()->kind == ::PasteFormat::Kind::native;
}

Result WClipboardManager::Paste(CZozivorDoc& document) {
  return PasteFromClipboard(dynamic_cast<WVGDoc&>(document));
}

Result WClipboardManager::PasteFormat(CZozivorDoc& document, std::string_view format,
                                      const COleDataObject* data, std::optional<Point> drop) {
  // An unknown name ends here as a failure, before the document is touched.
  const ::PasteFormat* known = findPasteFormat(format);
  if (!known) return Result::failure(texts::clipboardNotUsable);
  return PasteDataObjectFormat(dynamic_cast<WVGDoc&>(document), *known, given(data), drop);
}

void WClipboardManager::ReleaseClipboard() {
  // Must stay alive as long as `copied`, which points into it. The cast yields null if something
  // else, or nothing, is attached.
  const std::any attached = COleDataObject::clipboard().attached();
  const auto* copied = std::any_cast<std::shared_ptr<const ZAdadSrvrItem>>(&attached);
  if (!copied) return COleDataSource::FlushClipboard();
  // Making all formats of a few objects takes less time than an answer.
  const bool isSmall =
      everythingIn((*copied)->version(), (*copied)->objects()).size() <= mostWithoutQuestion;
  // The question comes up only for large selections, since the test for small ones goes first.
  if (isSmall ||
      AppMessageBox({.text = loadString(texts::keepClipboard), .type = MB_YESNO | MB_ICONQUESTION},
                    IDYES) == IDYES) {
    const CWaitCursor wait;
    COleDataSource::FlushClipboard();
  } else {
    // On a no, an empty source takes the place of the copied objects, and nothing is written out.
    COleDataSource().SetClipboard();
  }
}
