/*
 * Gives macros one object of a drawing, or its whole selection under the same type, and tells what
 * it is, how it is painted and how it is turned. Members that need one node go through target()
 * and data(), which mean the first selected object when the shape is the selection; subject()
 * yields the nodes that an operation works on. What makes no sense for a selection gives a neutral
 * value, does nothing, or fails through needSingle(). type() joins the rows of each group of
 * members into the one class that macros see.
 */
#include "module/automation/coVGShape.h"

#include "document/MeasuringGround.h"
#include "document/MeasuringPlane.h"
#include "document/TextFrames.h"
#include "document/operations/Layers.h"
#include "document/operations/Objects.h"
#include "document/operations/Properties.h"
#include "document/operations/Transforms.h"
#include "module/automation/Collections.h"
#include "module/automation/LineStyles.h"
#include "module/automation/ObjectData.h"
#include "module/automation/coVGProperties.h"
#include "module/automation/coVGShapes.h"
#include "module/automation/coVGSnapPoints.h"
#include "module/automation/coVGTransparency.h"
#include "module/docview/WVGDoc.h"
#include "module/frame/Arrowheads.h"
#include "names/texts/macros.h"

void coVGShape::checkAlive() const {
  ShapeMembers::checkAlive();
  if (!node()) failAsGone();
}

// The way is set after the lookup and replaces the one the shape held before; isFromSelection()
// and isMeantItself() answer by it from then on. A null shape is passed on as null.
ComPtr<coVGShape> coVGShape::reached(const std::shared_ptr<BoundDrawing>& drawing, WNodeHandle node,
                                     Way way) {
  ComPtr<coVGShape> shape = boundTo<coVGShape>(drawing, node);
  if (shape) shape->way_ = way;
  return shape;
}

// The selection is asked for anew at each call, so the nodes follow what is selected at that
// moment and may be none.
document::Nodes coVGShape::subject() const {
  if (!isSelection()) return {node()};
  return document().TreeMgr()->selectedNodes();
}
// Fails when nothing is selected, so that callers with a single object in mind need no test of
// their own.
WNodeHandle coVGShape::target() const {
  if (!isSelection()) return node();
  const WNodeHandle first = document().TreeMgr()->FirstSelected();
  if (!first) com::fail(E_FAIL, texts::automationNothingSelected);
  return first;
}
const document::Node& coVGShape::data() const {
  return *document().version().find(target().GetStaticID());
}
void coVGShape::needSingle() const {
  if (isSelection()) com::fail(E_FAIL, texts::automationNotSelection);
}

// ---- What it is

ComPtr<coVGPeer> coVGShape::application() const {
  return coVGPeer::instance();
}
// A group is not handed out itself: for a node above that is no layer the macro gets the
// collection of shapes in it.
ComPtr<IDispatch> coVGShape::parent() const {
  if (isSelection()) return documentObject(document());
  const WNodeHandle above = node().GetAbove();
  return above.IsLayer() ? objectOf(drawing(), above)
                         : ComPtr<IDispatch>(makeCom<coVGShapes>(drawing(), above));
}
int coVGShape::staticId() const {
  return isSelection() ? 0 : int(node().GetStaticID());
}
std::string coVGShape::name() const {
  return isSelection() ? std::string() : node().GetName();
}
void coVGShape::setName(const std::string& name) {
  if (!isSelection()) need(LogLayerRename(document(), node(), name));
}
kvtShapeType coVGShape::shapeType() const {
  return isSelection() ? kvtShapeType::selection : shapeTypeOf(data());
}
// Refused for the selection, whose objects may lie on different layers. Null when the version
// knows no layer for the object.
ComPtr<coVGLayer> coVGShape::layer() const {
  needSingle();
  const document::Node* const layer = document().version().layerOf(data());
  return layer ? boundTo<coVGLayer>(drawing(), document().handle(*layer)) : nullptr;
}
ComPtr<coVGShapes> coVGShape::shapes() {
  return makeCom<coVGShapes>(drawing(), node());
}
// The node is settled here: for a selection the properties are those of the first object, and they
// stay with it when the selection changes later.
ComPtr<coVGProperties> coVGShape::properties() const {
  return makeCom<coVGProperties>(drawing(), target());
}
ComPtr<coVGDataItems> coVGShape::objectData() {
  return makeCom<coVGDataItems>(ComPtr<coVGShape>(this));
}
ComPtr<coVGSnapPoints> coVGShape::snapPoints() {
  return makeCom<coVGSnapPoints>(ComPtr<coVGShape>(this));
}
ComPtr<coVGFill> coVGShape::fill() {
  return makeCom<coVGFill>(fillOf(ComPtr<coVGShape>(this)));
}
void coVGShape::setFill(ComPtr<coVGFill> fill) {
  if (!fill) throw com::Error(E_INVALIDARG);
  fillOf(ComPtr<coVGShape>(this))->take(fill->source()->handedOut());
}
ComPtr<coVGTransparency> coVGShape::transparency() {
  return makeCom<coVGTransparency>(ComPtr<coVGShape>(this));
}
ComPtr<coVGOutline> coVGShape::outline() {
  return makeCom<coVGOutline>(outlineOf(ComPtr<coVGShape>(this)));
}
void coVGShape::setOutline(ComPtr<coVGOutline> outline) {
  if (!outline) throw com::Error(E_INVALIDARG);
  outlineOf(ComPtr<coVGShape>(this))->set(outline->outline(), WOutlineFlags::all());
}
ComPtr<coVGArrowHead> coVGShape::createArrowHead() {
  // The selection is asked for its single object instead of using target(), which would take the
  // first of several. No number back means that no arrowhead could be made of it.
  const auto number =
      createArrowhead(isSelection() ? document().GetSelectionInfo().single() : &data());
  if (!number) com::fail(E_FAIL, texts::automationWrongKind);
  return makeCom<coVGArrowHead>(*number);
}

// ---- How it is turned

Point coVGShape::rotationCentre() const {
  // A centre kept for the selection in the bound drawing goes before the computed one. A single
  // object uses its own centre if it has one, else the rounded middle of its box.
  if (isSelection())
    return drawing()->rotationCentre.get().value_or(
        document().GetSelectionInfo().GetSelectionCentre());
  return ownCentreOf(document().version(), data()).value_or(rounded(box().centre()));
}
void coVGShape::keepRotationCentre(Point centre) {
  // That of the user's handles stays his.
  if (isSelection()) return drawing()->rotationCentre.set(centre);
  // For one object the centre is part of the document and is changed by an operation, whereas that
  // of the selection is only remembered in the bound drawing.
  need(LogObjectMoveCentre({document(), subject()}, centre));
}
// From 200 to 300 the factor is 1.5. No factor can give an extent to an object that has none, so 0
// fails here, while a range takes 1 instead.
double coVGShape::factorOf(std::int64_t wanted, std::int64_t present) const {
  if (present == 0) com::fail(E_INVALIDARG, texts::automationNoExtent);
  return double(wanted) / double(present);
}

double coVGShape::rotationAngle() const {
  if (isSelection()) return 0;
  return document::turnOf(matrix());
}
// Turns by the difference, since rotate() adds to what is there: from 30 to 45 degrees it turns by
// 15. A selection has no angle of its own, reads as 0 and is left as it is.
void coVGShape::setRotationAngle(double degrees) {
  if (!isSelection()) rotate(degrees - rotationAngle(), 0);
}

std::vector<com::Row> coVGShape::identityRows() {
  using S = coVGShape;
  using com::method;
  using com::property;
  return {
      property("Application", &S::application, "", com::unchecked),
      property("Parent", &S::parent),
      property("StaticID", &S::staticId),
      property("Name", &S::name, &S::setName),
      property("Type", &S::shapeType),
      property("Layer", &S::layer),
      property("Shapes", &S::shapes),
      property("Properties", &S::properties),
      property("ObjectData", &S::objectData),
      property("SnapPoints", &S::snapPoints),
      property("DirectMode", &S::isDirect),
      property("Fill", &S::fill, &S::setFill),
      property("Outline", &S::outline, &S::setOutline),
      property("Transparency", &S::transparency),
      method("CreateArrowHead", &S::createArrowHead),
  };
}

const com::Class& coVGShape::type() {
  using S = coVGShape;
  using com::method;
  constexpr auto offset = "OffsetX=0, OffsetY=0";
  // These stand apart from the shared rows because ranges bind some of the same names to other
  // functions: Duplicate gives a shape here, but a range there.
  const std::vector<com::Row> own = {
      method("Duplicate", &S::duplicate, offset),
      method("DuplicateAsRange", &S::duplicateAsRange, offset),
      method("Clone", &S::clone, offset),
      method("CloneAsRange", &S::cloneAsRange, offset),
      method("MoveToLayer2", &S::moveToLayer, "Layer"),
      method("CopyToLayer", &S::copyToLayer, "Layer"),
      method("CopyToLayerAsRange", &S::copyToLayerAsRange, "Layer"),
      method("AddToInsetra", &S::placeInside, "Container, Center"),
      method("RemoveFromInsetra", &S::removeFromContainer, "Level=0"),
  };
  // Built at the first call and kept for the life of the program, so the reference handed out
  // stays valid.
  static const com::Class type(
      "Shape", joined({identityRows(), formRows(), linkRows(), own, attributeRows(), effectRows(),
                       matrixRows(), navigationRows(), shapingRows(), placeRows(), turningRows(),
                       orderRows(), selectionRows(), structureRows(), technicalRows(), bitmapRows(),
                       lookRows(), alignmentRows(), treeRows()}));
  return type;
}
