/*
 * Shows a short text at a place of the drawing: show fills the tip and adds it to the view's
 * transient objects, hide empties it and takes it out again.
 */
#include "tools/base/PointerTip.h"

#include "application/CZozivorView.h"
#include "application/snapping/CSnappingManager.h"
#include "application/transient/CTransientObjectMgr.h"

namespace tools {

void PointerTip::show(CZozivorView& view, Point at, std::string text) {
  tip_.SetText(std::move(text));
  tip_.SetPosition(&view.GetSnappingMgr().lastTip());
  at_ = at;
  // Only the address is kept, so the zoom must outlive the drawing of this tip.
  zoom_ = &view.zoom();
  changed();
  view.GetTransientObjectMgr().AddObject(*this);
}

void PointerTip::hide(CZozivorView& view) {
  tip_.SetText({});
  view.GetTransientObjectMgr().RemoveObject(*this);
}

void PointerTip::Draw(Tarmis::IDrawingSurface& surface) {
  if (zoom_) tip_.Draw(surface, *zoom_, at_);
}

}  // namespace tools
