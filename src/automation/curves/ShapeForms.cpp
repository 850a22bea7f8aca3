// What shapes answer about the way they are drawn.
#include "document/Node.h"
#include "module/automation/coVGDimension.h"
#include "module/automation/coVGShape.h"
#include "module/automation/curves/BasicShapes.h"
#include "module/automation/curves/coVGCurve.h"
#include "module/automation/text/coVGText.h"

using document::PathType;

namespace {

template <class Form, class... More>
ComPtr<Form> formOf(const coVGShape& shape, More... more) {
  auto form = makeCom<Form>(shape.drawing(), shape.node(), more...);
  form->checkAlive();
  return form;
}

}  // namespace

ComPtr<coVGCurve> coVGShape::curve() const {
  return formOf<coVGCurve>(*this, coVGCurve::Source::shape);
}
ComPtr<coVGCurve> coVGShape::displayCurve() const {
  needSingle();
  switch (data().pathType) {
    case PathType::rectangle:
    case PathType::ellipse:
    case PathType::curve:
    case PathType::bitmap:
    case PathType::polygon:
    case PathType::liveShape:
      if (data().path) return formOf<coVGCurve>(*this, coVGCurve::Source::shown);
      [[fallthrough]];
    default:
      com::fail(E_NOINTERFACE, "automation.wrong-kind");
  }
}
ComPtr<coVGRectangle> coVGShape::rectangle() const {
  return formOf<coVGRectangle>(*this);
}
ComPtr<coVGEllipse> coVGShape::ellipse() const {
  return formOf<coVGEllipse>(*this);
}
ComPtr<coVGPolygon> coVGShape::polygon() const {
  return formOf<coVGPolygon>(*this);
}

std::vector<com::Row> coVGShape::formRows() {
  using S = coVGShape;
  return {
      com::property("Curve", &S::curve),         com::property("DisplayCurve", &S::displayCurve),
      com::property("Rectangle", &S::rectangle), com::property("Ellipse", &S::ellipse),
      com::property("Polygon", &S::polygon),     com::property("Text", &S::text),
      com::property("Dimension", &S::dimension),
  };
}
