/*
 * Finds the box that positions refer to, and turns an anchor counted by rows into the number and
 * point that operations use.
 */
#include "module/selection/Anchors.h"

#include "document/operations/Transforms.h"
#include "document/operations/shapes/Alignment.h"
#include "module/docview/WVGDoc.h"

Rect GetPositionedBox(const WVGDoc& document) {
  const document::Node* const single = document.GetSelectionInfo().single();
  return single ? document::operations::boxInLine({}, document.version(), *single)
                : document.GetSelectionInfo().facts().box;
}

int MapAnchorToReferencePoint(int anchor) {
  // Indexed by anchor: 1 gives 3, 9 gives 7. 0, 5 and whatever is out of range give the centre.
  constexpr int points[] = {document::centreOfBox, 3, 2, 1, 4, document::centreOfBox, 8, 5, 6, 7};
  return anchor >= 0 && anchor < int(std::size(points)) ? points[anchor] : document::centreOfBox;
}

Point GetAnchorPointOfRect(int anchor, const Rect& box) {
  return document::referencePoint(box, MapAnchorToReferencePoint(anchor));
}
