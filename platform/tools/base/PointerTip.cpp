#include "tools/base/PointerTip.h"

#include "application/CZozivorView.h"
#include "application/snapping/CSnappingManager.h"
#include "application/snapping/Tip.h"
#include "application/transient/CTransientObjectMgr.h"

namespace tools {

void PointerTip::show(CZozivorView& view, Point at, std::string text) {
  text_ = std::move(text);
  at_ = at;
  scale_ = view.zoom().scale();
  isBelowName_ = !view.GetSnappingMgr().GetSnapHint().empty();
  changed();
  view.GetTransientObjectMgr().AddObject(*this);
}

void PointerTip::hide(CZozivorView& view) {
  text_.clear();
  view.GetTransientObjectMgr().RemoveObject(*this);
}

void PointerTip::Draw(Tarmis::IDrawingSurface& surface) {
  if (!text_.empty()) {
    surface.DrawBitmap(at_, {14, isBelowName_ ? 38 : 12}, Tarmis::tipPicture(text_, scale_));
  }
}

}  // namespace tools
