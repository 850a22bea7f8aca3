#include "module/automation/coVGLayer.h"

#include "document/DocumentData.h"
#include "document/Node.h"
#include "document/PageTree.h"
#include "document/operations/Layers.h"
#include "module/automation/Collections.h"
#include "module/automation/coVGProperties.h"
#include "module/automation/curves/coVGCurve.h"
#include "module/automation/special/Symbols.h"
#include "module/docview/WVGDoc.h"
#include "names/texts/macros.h"

ComPtr<coVGPeer> coVGLayer::application() const {
  return coVGPeer::instance();
}
ComPtr<coVGPage> coVGLayer::page() const {
  return boundTo<coVGPage>(drawing(), node().GetAbove());
}
ComPtr<coVGLayers> coVGLayer::parent() const {
  return makeCom<coVGLayers>(page());
}

ComPtr<coVGProperties> coVGLayer::properties() const {
  return makeCom<coVGProperties>(drawing(), node());
}
std::string coVGLayer::name() const {
  return node().GetName();
}
void coVGLayer::setName(const std::string& name) {
  // The layers that every drawing has keep theirs: who names all layers goes on with the next.
  if (isSpecial()) return;
  need(LogLayerRename(document(), node(), name));
}
int coVGLayer::index() const {
  return isSpecial() ? 0 : page()->layers()->placeOf(*this);
}

void coVGLayer::activate() {
  // Macros say it with each object that they make.
  const document::DocumentData& now = document().version().data();
  if (now.activeLayer == data().id && now.activePage == data().parent) return;
  // One on another page is the same layer there.
  const ComPtr<coVGPage> page = this->page();
  if (page->index() > 0) page->activate();
  document().SetActiveLayer(node());
}

/// Each page says for itself what it does with a layer, and the master page for all of them.
bool coVGLayer::isOnOnePage() const {
  return data().parent != document::masterPage;
}

bool coVGLayer::isVisible() const {
  return data().flags.isVisibleItself;
}
void coVGLayer::setVisible(bool on) {
  need(LogLayerVisible(document(), node(), on, isOnOnePage()));
}
bool coVGLayer::isPrintable() const {
  return data().flags.isPrintableItself;
}
void coVGLayer::setPrintable(bool on) {
  need(LogLayerPrintable(document(), node(), on, isOnOnePage()));
}
bool coVGLayer::isEditable() const {
  return !data().flags.isLockedItself;
}
void coVGLayer::setEditable(bool on) {
  need(LogLayerEditable(document(), node(), on, isOnOnePage()));
}
bool coVGLayer::isMaster() const {
  return data().flags.master;
}
void coVGLayer::setMaster(bool on) {
  need(LogLayerOnAllPages(document(), node(), on));
}

bool coVGLayer::overridesColour() const {
  return data().details->layer->overridesColours;
}
void coVGLayer::overrideColour(bool on) {
  need(LogLayerEdit(document(), {.layers = subject(), .overridesColour = on}));
}
ComPtr<coVGColor> coVGLayer::color() {
  const ComPtr<coVGLayer> layer(this);
  const auto now = [layer] {
    layer->checkAlive();
    return layer->data().details->layer->colour;
  };
  const auto change = [layer](const colour::Colour& colour) {
    layer->checkAlive();
    need(LogLayerColor(layer->document(), layer->node(), colour));
  };
  return makeCom<coVGColor>(layer, now, change);
}
void coVGLayer::setColor(ComPtr<coVGColor> color) {
  if (!color || color->colour().isNone()) com::fail(E_FAIL, texts::automationNoColour);
  need(LogLayerColor(document(), node(), color->colour()));
}

bool coVGLayer::isSpecial() const {
  return !document::isOrdinaryLayer(data());
}
void coVGLayer::remove() {
  if (isSpecial()) com::fail(E_FAIL, texts::automationSpecialLayer);
  need(LogLayerDelete(document(), subject()));
}
void coVGLayer::moveBeside(ComPtr<coVGLayer> reference, bool isAbove) {
  if (!reference) com::fail(E_FAIL, texts::automationSpecialLayer);
  if (reference->drawing() != drawing()) com::fail(E_INVALIDARG, texts::automationOtherDrawing);
  need(LogLayerMove(document(), reference->node(), node(), isAbove));
}

ComPtr<coVGProperties> coVGLayer::masterProperties() const {
  const WNodeHandle master = document().handle(data().details->layer->onMasterPage);
  return makeCom<coVGProperties>(drawing(), master ? master : node());
}

const com::Class& coVGLayer::type() {
  using L = coVGLayer;
  using com::method;
  using com::property;
  using enum document::PathType;
  constexpr auto letters =
      "Text, LanguageID=0, CharSet=0, Font=\"\", Size=0, Bold=-2, Italic=-2, Underline=-2, "
      "Alignment=-1";
  static const std::string artistic = std::string("Left, Bottom, ") + letters;
  static const std::string paragraph = std::string("Left, Top, Right, Bottom, ") + letters;
  static const com::Class type(
      "Layer",
      joined(
          {shapeRows(),
           nodeRows(),
           linkRows(),
           fileRows(),
           {
               property("Application", &L::application, "", com::unchecked),
               property("Parent", &L::parent),
               property("Name", &L::name, &L::setName, "", com::isDefault),
               property("Properties", &L::properties),
               property("Index", &L::index),
               method("Activate", &L::activate),
               property("Visible", &L::isVisible, &L::setVisible),
               property("Printable", &L::isPrintable, &L::setPrintable),
               property("Editable", &L::isEditable, &L::setEditable),
               property("Master", &L::isMaster, &L::setMaster),
               property("OverrideColor", &L::overridesColour, &L::overrideColour),
               property("Color", &L::color, &L::setColor),
               property("IsGuidesLayer", &L::is<guidesLayer>),
               property("IsDesktopLayer", &L::is<desktopLayer>),
               property("IsGridLayer", &L::is<gridLayer>),
               property("IsSpecialLayer", &L::isSpecial),
               method("Delete", &L::remove),
               method("CustomCommand", &L::customCommand,
                      "ComponentID, CommandID, Parameters=Nothing"),
               method("MoveAbove", &L::move<true>, "Layer"),
               method("MoveBelow", &L::move<false>, "Layer"),
               property("MasterProperties", &L::masterProperties),
               method("CreateRectangle", &L::rectangle,
                      "Left, Top, Right, Bottom, CornerUL=0, CornerUR=0, CornerLR=0, CornerLL=0"),
               method("CreateRectangle2", &L::rectangle2,
                      "X, Y, Width, Height, RadiusUL=0, RadiusUR=0, RadiusLR=0, RadiusLL=0"),
               method("CreateEllipse", &L::ellipse,
                      "Left, Top, Right, Bottom, StartAngle=90, EndAngle=90, Pie=False"),
               method(
                   "CreateEllipse2", &L::ellipse2,
                   "CenterX, CenterY, Radius1, Radius2=0, StartAngle=90, EndAngle=90, Pie=False"),
               method("CreatePolygon", &L::polygon,
                      "Left, Top, Right, Bottom, Sides, SubPaths=1, Complexity=1, Star=False, "
                      "StarDepth=0, StarScale=10000"),
               method("CreatePolygon2", &L::polygon2,
                      "CenterX, CenterY, Radius, Sides=5, Angle=0, InnerRadius=0, Star=False, "
                      "Sharpness=1"),
               method("CreateGridBoxes", &L::gridBoxes, "Left, Top, Right, Bottom, Columns, Rows"),
               method("CreateSpiral", &L::spiral,
                      "Left, Top, Right, Bottom, NumRevolutions, SpiralType=0, GrowthRate=100"),
               method("CreateGuideAngle", &L::guideAt, "X, Y, Angle"),
               method("CreateGuide", &L::guide, "X1, Y1, X2, Y2"),
               method("CreateSymbol", &L::symbol, "X, Y, SymbolName, Library=Nothing"),
               method("CreateCustomShape", &L::customShape, "TypeID, Parameters=Nothing"),
               method("CreateLineSegment", &L::line, "StartX, StartY, EndX, EndY"),
               method("CreateCurveSegment2", &L::curve,
                      "X1, Y1, StartingControlPointX, StartingControlPointY, EndingControlPointX, "
                      "EndingControlPointY, X2, Y2"),
               method("CreateCurveSegment", &L::curveByAngles,
                      "X1, Y1, X2, Y2, StartingControlPointLength=-1, StartingControlPointAngle=0, "
                      "EndingControlPointLength=-1, EndingControlPointAngle=0"),
               method("CreateCurve", &L::shapeOf, "Source"),
               method("CreateArtisticText", &L::artisticText, artistic.c_str()),
               method("CreateArtisticText2", &L::artisticText, artistic.c_str()),
               method("CreateParagraphText", &L::paragraphText, paragraph.c_str()),
               method("CreateParagraphText2", &L::paragraphText, paragraph.c_str()),
           }}));
  return type;
}
