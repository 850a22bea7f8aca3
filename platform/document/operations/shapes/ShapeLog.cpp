#include "document/operations/shapes/ShapeLog.h"

using document::log;
using document::Subject;

namespace {

Result logCorners(const Subject& subject, IDrawFilletScallopChamferData data) {
  return log(subject, 356, data);
}

}  // namespace

Result LogWeld(const Subject& subject, IDrawShapingData& data) {
  return log(subject, 106, data);
}

Result LogCombine(const Subject& subject) {
  IDrawShapingData data;
  data.isShaping = false;
  return log(subject, 106, data, 104);
}

Result LogBreakApart(const Subject& subject) {
  return log(subject, 105);
}

Result LogConvertToCurves(const Subject& subject) {
  return log(subject, 110);
}

Result LogOutlineToObject(const Subject& subject) {
  return log(subject, 277);
}

Result LogFillet(const Subject& subject, std::int32_t radius, bool isNodeEdit) {
  return logCorners(subject, {.kind = IDrawFilletScallopChamferData::Kind::fillet,
                              .radius = radius,
                              .isNodeEdit = isNodeEdit});
}

Result LogScallop(const Subject& subject, std::int32_t radius, bool isNodeEdit) {
  return logCorners(subject, {.kind = IDrawFilletScallopChamferData::Kind::scallop,
                              .radius = radius,
                              .isNodeEdit = isNodeEdit});
}

Result LogChamfer(const Subject& subject, std::int32_t distance1, std::int32_t distance2,
                  bool isNodeEdit) {
  return logCorners(subject, {.kind = IDrawFilletScallopChamferData::Kind::chamfer,
                              .distance1 = distance1,
                              .distance2 = distance2,
                              .isNodeEdit = isNodeEdit});
}

Result LogCurveEdit(WNodeHandle object, geometry::Path path) {
  ZAdadTransDoc* const owner = object.GetDocument();
  if (!owner) return document::refused("no-document");
  IDrawCurveEditData data{std::make_shared<const geometry::Path>(std::move(path))};
  return log(Subject(*owner, {object}), 22, data);
}

Result LogCurveClose(const Subject& subject) {
  return log(subject, 29);
}

Result LogCurveOpenClose(const Subject& subject) {
  return log(subject, 30);
}

Result LogAlign(const Subject& subject, IDrawAlignDistributeData data) {
  data.isDistributing = false;
  return log(subject, 96, data);
}

Result LogDistribute(const Subject& subject, IDrawAlignDistributeData data) {
  data.isDistributing = true;
  return log(subject, 96, data, 122);
}
