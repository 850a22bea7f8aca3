/*
 * Rounds, hollows or bevels corners: each of the three Apply calls wraps its own Log function in a
 * lambda and hands it to apply. That runs it on the whole document or, while a curve is edited, on
 * that one object once its edited path is logged. CanApply asks the matching question for both
 * cases. It is also where a null document is caught, so call it before the Apply calls, which
 * dereference the pointer untested.
 */
#include "module/arrange/WFilletScallopChamferOp.h"

#include "document/OneStep.h"
#include "document/operations/shapes/Curves.h"
#include "geometry/Nodes.h"
#include "module/docview/SelectionTests.h"
#include "module/docview/ViewInUse.h"
#include "module/docview/WVGDoc.h"
#include "tools/node/EditedCurve.h"
#include "tools/node/NodeTool.h"

using document::PathType;

namespace {

/// A line has no document::Operation::cutCorners, nor has an ellipse that is whole.
bool hasCorners(const document::Version&, const document::Node& node) {
  switch (node.pathType) {
    case PathType::curve:
    case PathType::bitmap:
    case PathType::rectangle:
    case PathType::ellipse:
    case PathType::polygon:
    case PathType::liveShape:
      // A corner lies between two segments, so two points are too few.
      return node.path && node.path->points.size() > 2;
    default:
      return false;
  }
}

}  // namespace

bool WFilletScallopChamferOp::CanApply() const {
  if (!document_ || !document_->GetSelectionInfo().HasSelection()) return false;
  // While a curve is edited, its enabled inner nodes decide alone; the types of the selected
  // objects are not looked at.
  if (const tools::EditedCurve* const edited = editedCurve()) {
    return geometry::enabledInnerCount(edited->path()) > 0;
  }
  return selection::any(*document_, hasCorners);
}

Result WFilletScallopChamferOp::ApplyFillet(std::int32_t radius) const {
  return apply(
      [=, plane = planeInUse(*document_)](const document::Subject& objects, bool isNodeEdit) {
        return LogFillet(objects, radius, isNodeEdit, true, plane);
      });
}

Result WFilletScallopChamferOp::ApplyScallop(std::int32_t radius) const {
  return apply(
      [=, plane = planeInUse(*document_)](const document::Subject& objects, bool isNodeEdit) {
        return LogScallop(objects, radius, isNodeEdit, true, plane);
      });
}

Result WFilletScallopChamferOp::ApplyChamfer(std::int32_t distanceA, std::int32_t distanceB) const {
  return apply(
      [=, plane = planeInUse(*document_)](const document::Subject& objects, bool isNodeEdit) {
        return LogChamfer(objects, distanceA, distanceB, isNodeEdit, true, plane);
      });
}

Result WFilletScallopChamferOp::apply(
    const std::function<Result(const document::Subject&, bool)>& operation) const {
  const tools::EditedCurve* const edited = editedCurve();
  if (!edited) return operation(*document_, false);
  // The tool alone knows which nodes are chosen.
  const WNodeHandle object = edited->object();
  // Held in locals, so that the step below does not read the tool once the document has begun to
  // change.
  const geometry::Path chosen = edited->path();
  const bool isBent = edited->isBent();
  return document::allOrNothing(*document_, [&] {
    document_->GetTransactionMgr()->NameStep(document::Operation::cutCorners);
    // Must come first: the operation finds the chosen nodes in the document. If this fails, no
    // corner is cut.
    const Result marked = LogCurveEdit(object, chosen, isBent);
    return marked ? operation({*document_, {object}}, true) : marked;
  });
}
