// How shapes look.
#include "document/Making.h"
#include "document/operations/Properties.h"
#include "document/operations/shapes/Curves.h"
#include "fills/WFillHandle.h"
#include "module/automation/ShapeMembers.h"
#include "module/automation/coVGShape.h"
#include "module/docview/WVGDoc.h"

void ShapeMembers::applyFill(const WFillHandle& fill) {
  change([&](const document::Subject& objects) {
    return LogLook(objects, fills::alike(fill.GetCGEFill()));
  });
}
ComPtr<coVGShape> ShapeMembers::convertOutline() {
  return shapeOf(make([](const document::Subject& objects) {
    return document::make(objects, document::Operation::outlineToObject);
  }));
}

// ---- Corners

void ShapeMembers::fillet(com::Width radius, bool combinesSmooth) {
  needPositive("Radius", radius);
  change([&](const document::Subject& objects) {
    return wanted(LogFillet(objects, radius, false, combinesSmooth));
  });
}
void ShapeMembers::scallop(com::Width radius, bool combinesSmooth) {
  needPositive("Radius", radius);
  change([&](const document::Subject& objects) {
    return wanted(LogScallop(objects, radius, false, combinesSmooth));
  });
}
void ShapeMembers::chamfer(com::Width first, com::Width second, bool combinesSmooth) {
  needPositive("DistanceA", first);
  needPositive("DistanceB", second);
  change([&](const document::Subject& objects) {
    return wanted(LogChamfer(objects, first, second, false, combinesSmooth));
  });
}

std::vector<com::Row> ShapeMembers::lookRows() {
  using S = ShapeMembers;
  using com::method;
  return {
      method("ClearEffect", &S::clearEffect, "Type"),
      method("Fillet", &S::fillet, "Radius, CombineSmoothSegments=False"),
      method("Scallop", &S::scallop, "Radius, CombineSmoothSegments=False"),
      method("Chamfer", &S::chamfer, "DistanceA, DistanceB, CombineSmoothSegments=False"),
  };
}
