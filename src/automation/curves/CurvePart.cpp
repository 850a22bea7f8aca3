/*
 * Finds a node or a segment anew by its stored number whenever it is asked for. The kind picks the
 * numbering of nodes or that of segments, so both share this code. A number that names nothing any
 * more ends in an error.
 */
#include "module/automation/curves/CurvePart.h"

#include "module/automation/coVGPeer.h"
#include "module/automation/curves/coVGSubPath.h"
#include "names/texts/curves.h"

CurvePart::Found CurvePart::find() const {
  // Keeps the path together with the point, which is an index into just this path.
  Found found{path()};
  const auto point = ((*found.path).*kind_)().find(number_);
  if (!point) {
    com::fail(E_INVALIDARG,
              kind_ == &NumberedPath::nodes ? texts::curveNoNode : texts::curveNoSegment,
              {std::to_string(number_.index)});
  }
  found.point = *point;
  return found;
}

PartNumber CurvePart::numberNow() const {
  const Found found = find();
  // The stored number may count through the whole curve, with subpath 0. After a first subpath of
  // three nodes, number 5 becomes node 2 of subpath 2.
  return ((*found.path).*kind_)().numberOf(found.point);
}
int CurvePart::absoluteIndex() const {
  const Found found = find();
  return ((*found.path).*kind_)().placeOf(found.point);
}
ComPtr<coVGSubPath> CurvePart::subPath() const {
  return makeCom<coVGSubPath>(parent(), subPathIndex());
}

std::vector<com::Row> CurvePart::rows() {
  using P = CurvePart;
  return {com::property("Application", &P::application, "", com::unchecked),
          com::property("Parent", &P::parent, "", com::unchecked),
          com::property("SubPath", &P::subPath),
          com::property("Index", &P::index),
          com::property("SubPathIndex", &P::subPathIndex),
          com::property("AbsoluteIndex", &P::absoluteIndex)};
}
