// What shapes answer about the way they are drawn.
#include "document/Node.h"
#include "document/TextFrames.h"
#include "module/automation/CustomObjects.h"
#include "module/automation/coVGShape.h"
#include "module/automation/curves/BasicShapes.h"
#include "module/automation/curves/coVGCurve.h"
#include "module/automation/special/Symbols.h"
#include "module/automation/special/coVGBitmap.h"
#include "module/automation/special/coVGCloneLink.h"
#include "module/automation/special/coVGConnector.h"
#include "module/automation/special/coVGDimension.h"
#include "module/automation/special/coVGGuide.h"
#include "module/automation/special/coVGInsetra.h"
#include "module/automation/special/coVGOLE.h"
#include "module/automation/special/coVGURL.h"
#include "module/automation/text/coVGText.h"
#include "names/texts/macros.h"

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
  const auto* const maker = ofComponents::findMaker(ofComponents::Kind::shape, data());
  if (maker && !maker->HasCurve(*boundTo<coVGShape>(drawing(), node())))
    com::fail(E_NOINTERFACE, texts::automationWrongKind);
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
      com::fail(E_NOINTERFACE, texts::automationWrongKind);
  }
}
template <class Part>
ComPtr<Part> coVGShape::as() const {
  needSingle();
  return formOf<Part>(*this);
}
template <class Part>
ComPtr<Part> coVGShape::ifAny() const {
  needSingle();
  auto part = makeCom<Part>(drawing(), node());
  return part->isThere() ? part : nullptr;
}

ComPtr<coVGDimension> coVGShape::dimension() const {
  needSingle();
  const WNodeHandle around = node().GetAbove();
  // Its text stands for it too.
  const bool isText = document::isText(data()) && around.GetPathType() == PathType::dimension;
  auto dimension = makeCom<coVGDimension>(drawing(), isText ? around : node());
  dimension->checkAlive();
  return dimension;
}

std::vector<com::Row> coVGShape::formRows() {
  using S = coVGShape;
  using com::property;
  return {property("Curve", &S::curve),
          property("DisplayCurve", &S::displayCurve),
          property("Rectangle", &S::as<coVGRectangle>),
          property("Ellipse", &S::as<coVGEllipse>),
          property("Polygon", &S::as<coVGPolygon>),
          property("Text", &S::as<coVGText>),
          property("Dimension", &S::dimension),
          property("Connector", &S::as<coVGConnector>),
          property("Guide", &S::as<coVGGuide>),
          property("Symbol", &S::as<coVGSymbol>),
          property("Bitmap", &S::as<coVGBitmap>),
          property("OLE", &S::as<coVGOLE>),
          property("URL", &S::as<coVGURL>),
          property("Insetra", &S::ifAny<coVGInsetra>),
          property("CloneLink", &S::ifAny<coVGCloneLink>)};
}
