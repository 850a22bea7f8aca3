#include "tools/base/Ties.h"

#include "application/CZozivorView.h"
#include "tools/base/Pointing.h"

namespace tools {

End endAt(CZozivorView& view, const Pointer& at) {
  const document::Snapped* snapped = view.GetSnappingMgr().last();
  if (!snapped || snapped->index == document::snapIndex::none) return {at.place};
  return {at.place, snapped->object, snapped->index};
}

End endOnObjectAt(CZozivorView& view, const Pointer& at, bool isWithin) {
  End end = endAt(view, at);
  if (end.isTied()) return end;
  const document::Node* object = objectAt(view, at.place);
  if (!object && isWithin) object = outlineAround(view, at.place);
  if (object) end.object = object->id;
  return end;
}

}  // namespace tools
