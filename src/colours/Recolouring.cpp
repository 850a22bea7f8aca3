/*
 * Shows a colour in the selected objects while it is being mixed, and applies it at the end. One
 * TryOut serves a whole run of previews in the same document. apply and cancel both end it.
 */
#include "module/colours/Recolouring.h"

#include "application/text/OnscreenText.h"
#include "document/operations/Properties.h"
#include "module/docview/WVGDoc.h"
#include "module/frame/WTBItemsMgr.h"

void Recolouring::preview(Part part, const colour::Colour& colour) {
  WVGDoc* const document = GetActiveVGDocIfIdle();
  // A trial belongs to the document in which it began, so a change of document drops it.
  if (std::exchange(document_, document) != document) tryOut_.reset();
  if (!document || !document->GetSelectionInfo().HasSelection() || OnscreenText::of(*document)) {
    return tryOut_.reset();
  }
  if (!tryOut_) tryOut_.emplace(*document);
  tryOut_->show([&](WVGDoc& shown) {
    (void)(part == Part::fill ? LogLook(shown, WTBItemsMgr::inColour(colour))
                              : LogOutline(shown, colour));
  });
}

/// Who mixes a colour with nothing selected does not mean all that he is going to draw.
bool Recolouring::isPossible() {
  return WTBItemsMgr().target() == ItemGroupTarget_Selection;
}

void Recolouring::apply(Part part, const colour::Colour& colour) {
  // Ended first, also when nothing can be applied.
  tryOut_.reset();
  if (!isPossible()) return;
  const WTBItemsMgr items;
  part == Part::fill ? items.applyFillColour(colour) : items.applyOutlineColour(colour);
}
