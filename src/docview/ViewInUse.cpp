#include "module/docview/ViewInUse.h"

#include "document/DocumentData.h"
#include "document/KeyFrames.h"
#include "document/SharedPlane.h"
#include "module/docview/WVGDoc.h"
#include "module/docview/WVGView.h"

WVGView* viewInUse(const WVGDoc& document) {
  WVGView* const active = GetActiveVGView();
  if (active && active->GetDocument() == &document) return active;
  return document.views().empty() ? nullptr : dynamic_cast<WVGView*>(document.views().front());
}

EDrawingPlane planeInUse(const ZAdadTransDoc& document) {
  return planeInUse(document.version());
}

Matrix matrixOfPlaneInUse(const ZAdadTransDoc& document) {
  return document.version().data().drawingProfile.matrixOf(planeInUse(document));
}

document::MeasuringGround groundOfSelection(const ZAdadTransDoc& document) {
  return document::MeasuringGround::of(document.version(), document::selectedNow(document),
                                       planeInUse(document));
}
