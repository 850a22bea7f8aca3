/*
 * Converts points between page coordinates and coordinates counted from a reference place. One
 * method subtracts the place that the other adds, so a round trip needs the same object, reference
 * and selection both times.
 */
#include "module/selection/ZAdadToolbarCommands.h"

#include "document/Paper.h"
#include "module/docview/WVGDoc.h"

namespace {

using Reference = IVGToolbarCommands::Reference;

// Without an object the box of the whole selection counts. An empty box gives a default point
// instead of a centre.
RealPoint placeOf(const CZozivorDoc& document, WNodeHandle object, Reference reference) {
  if (reference == Reference::origin) return zeroOf(document.version());
  const Rect box = object
                       ? object.GetObjectBBox()
                       : static_cast<const WVGDoc&>(document).GetSelectionInfo().GetSelectionBBox();
  return box.isEmpty() ? RealPoint() : box.centre();
}

}  // namespace

Point ZAdadToolbarCommands::ToReferencePosition(const CZozivorDoc& document, WNodeHandle object,
                                                Reference reference, Point onPage) const {
  return rounded(RealPoint(onPage) - placeOf(document, object, reference));
}

Point ZAdadToolbarCommands::FromReferencePosition(const CZozivorDoc& document, WNodeHandle object,
                                                  Reference reference, Point shown) const {
  return rounded(RealPoint(shown) + placeOf(document, object, reference));
}
