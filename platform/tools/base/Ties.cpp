#include "tools/base/Ties.h"

#include "application/CZozivorView.h"

namespace tools {

End endAt(CZozivorView& view, const Pointer& at) {
  const document::Snapped* snapped = view.GetSnappingMgr().last();
  if (!snapped || snapped->index == document::snapIndex::none) return {at.place};
  return {at.place, snapped->object, snapped->index};
}

}  // namespace tools
