// An object of a drawing, or all that is selected in it as one. The members that it shares with
// ranges stand in ShapeMembers.h; those of its own in a file for each group, with their rows.
#pragma once

#include "module/automation/ShapeMembers.h"
#include "module/automation/ShapeType.h"
#include "module/automation/coVGFill.h"

namespace effects {
struct Distortion;
}
enum class kvtURLRegion : std::int32_t;
class coVGCurve;
class coVGArrowHead;
class coVGDataItems;
class coVGDimension;
class coVGEffect;
class coVGEffects;
class coVGLayer;
class coVGOutline;
class coVGPeer;
class coVGProperties;
class coVGShapeRange;
class coVGShapes;
class coVGTransparency;
class coVGTreeNode;
class coVGURL;
class coVGSnapPoints;

class coVGShape : public ShapeMembers {
 public:
  coVGShape(std::shared_ptr<BoundDrawing> drawing, WNodeHandle node)
      : ShapeMembers(type(), std::move(drawing)), known_(*this->drawing(), node, *this) {}
  static const com::Class& type();
  void checkAlive() const override;

  /// For the selection the node that stands for it.
  WNodeHandle node() const { return known_.node; }
  document::Nodes subject() const override;
  bool isSelection() const { return node().GetStaticID() == document::selector; }
  /// Of the selection the first object.
  WNodeHandle target() const;
  const document::Node& data() const;
  /// By its name or its effect, in its turn among all, or as one of those that are selected.
  enum class Way { byItself, amongOthers, bySelection };
  /// The object for a shape, which remembers how the macro has come to it now.
  static ComPtr<coVGShape> reached(const std::shared_ptr<BoundDrawing>& drawing, WNodeHandle node,
                                   Way way);

  // What it is: coVGShape.cpp.

  ComPtr<coVGPeer> application() const;
  /// The drawing, a layer, or the members of a group.
  ComPtr<IDispatch> parent() const;
  int staticId() const;
  /// Each change is a step of its own.
  bool isDirect() const { return false; }
  std::string name() const;
  void setName(const std::string& name);
  kvtShapeType shapeType() const;
  ComPtr<coVGLayer> layer() const;
  ComPtr<coVGShapes> shapes();
  ComPtr<coVGProperties> properties() const;
  ComPtr<coVGFill> fill();
  void setFill(ComPtr<coVGFill> fill);
  ComPtr<coVGOutline> outline();
  ComPtr<coVGTransparency> transparency();
  void setOutline(ComPtr<coVGOutline> outline);
  /// Adds its outline to the arrowheads of the program.
  ComPtr<coVGArrowHead> createArrowHead();
  ComPtr<coVGDataItems> objectData();
  ComPtr<coVGSnapPoints> snapPoints();

  double rotationAngle() const;
  void setRotationAngle(double degrees);

  // As what it is drawn: curves/ShapeForms.cpp. Each throws for an object of another kind.

  ComPtr<coVGCurve> curve() const;
  /// What is seen of it; it can only be read.
  ComPtr<coVGCurve> displayCurve() const;
  /// What shapes of its kind have: `Part` derives from ShapePart.
  template <class Part>
  ComPtr<Part> as() const;
  /// The same, or null.
  template <class Part>
  ComPtr<Part> ifAny() const;
  ComPtr<coVGDimension> dimension() const;

  // How it is transformed: ShapeMatrix.cpp.

  double scaleX() const;
  double scaleY() const;
  double skewAngle() const;
  void getMatrix(double& d11, double& d12, double& d21, double& d22, double& tx, double& ty) const;
  void setMatrix(double d11, double d12, double d21, double d22, double tx, double ty);
  /// On top of what it has.
  void transformMatrix(double d11, double d12, double d21, double d22, double tx, double ty);
  com::Width untransformedWidth() const;
  com::Height untransformedHeight() const;
  /// 0 outside, 1 on its outline, 2 inside. Below 0 the tolerance is that of the mouse.
  int hitTest(com::X x, com::Y y, double tolerance) const;

  // What is beside, around and made of it: ShapeNavigation.cpp.

  ComPtr<coVGShape> next(int level, bool entersGroups, bool loops) const;
  ComPtr<coVGShape> previous(int level, bool entersGroups, bool loops) const;
  ComPtr<coVGShape> containingGroup() const;
  ComPtr<coVGShape> containingShape() const;
  ComPtr<coVGShapeRange> cloneDependents() const;
  bool isInFrontOf(ComPtr<coVGShape> other) const;

  // Where it lies in the object tree: TreeNodes.cpp.

  ComPtr<coVGTreeNode> treeNode() const;
  /// The other one takes its place, and it is gone.
  void replaceWith(ComPtr<coVGShape> other);

  // What is set for it: ShapeAttributes.cpp.

  bool isSelected() const;
  void setSelected(bool on);
  bool isSelectable() const;
  bool isLocked() const;
  void setLocked(bool on);
  bool canHaveFill() const;
  bool isPlain() const;
  /// In kind, fill, outline and size, as the bits of `what` say.
  bool compareTo(ComPtr<coVGShape> other, int what, int condition) const;
  int mark() const;
  template <auto style>
  bool overprints() const;
  template <auto log>
  void overprint(bool on);
  /// Whether the tiles or the hatch of its fill follow what becomes of it.
  bool drapesFill();
  void drapeFill(bool on);
  void applyStyle(const std::string& name);
  /// From what it is linked with.
  void separate();
  /// How paragraph text flows around it; -1 when it does not.
  int textWrap() const;
  void setTextWrap(int style);
  com::Width textWrapOffset() const;
  void setTextWrapOffset(com::Width offset);
  ComPtr<coVGShape> placeTextInside(ComPtr<coVGShape> text);

  // Where it leads to: special/coVGURL.cpp.

  std::string linkAddress() const;
  void setLinkAddress(const std::string& address);
  std::string linkBookmark() const;
  void setLinkBookmark(const std::string& name);
  kvtURLRegion linkRegion() const;
  void setLinkRegion(kvtURLRegion region);
  /// Of all selected objects, where this stands for them.
  void changeLinks(const std::function<void(coVGURL&)>& change);

  // What changes with it: ShapeEffects.cpp. A colour that is not given is the usual one.

  ComPtr<coVGEffects> effects() const;
  /// Of a group that shows one.
  ComPtr<coVGEffect> groupEffect() const;
  ComPtr<coVGEffect> createBlend(ComPtr<coVGShape> end, int steps, kvtFountainFillBlendType way,
                                 kvtBlendMode mode, com::Width spacing, double angle, bool loops,
                                 ComPtr<coVGShape> path, bool turnsWithPath,
                                 int spacingAcceleration, int colourAcceleration,
                                 bool acceleratesSizes);
  /// The vanishing point lies on the page, or is told from the middle of the shape.
  ComPtr<coVGEffect> createExtrude(kvtExtrudeType type, kvtExtrudeVPType pointType, double x,
                                   double y, double depth, kvtExtrudeShading shading,
                                   ComPtr<coVGColor> colour, ComPtr<coVGColor> shade,
                                   com::Width bevelDepth, double bevelAngle,
                                   ComPtr<coVGColor> bevelColour, bool isOnlyBevel);
  ComPtr<coVGEffect> createContour(kvtContourDirection direction, com::Width offset, int steps,
                                   kvtFountainFillBlendType way, ComPtr<coVGColor> outline,
                                   ComPtr<coVGColor> fill, ComPtr<coVGColor> fillTo,
                                   int spacingAcceleration, int colourAcceleration);
  ComPtr<coVGEffect> createDropShadow(kvtDropShadowType type, int opacity, int feather,
                                      com::Width x, com::Height y, ComPtr<coVGColor> colour,
                                      kvtFeatherType featherType, kvtEdgeType edge, double angle,
                                      double stretch, int fade, kvtMergeMode mergeMode);
  ComPtr<coVGEffect> createEnvelope(int preset, kvtEnvelopeMode mode, bool keepsLines);
  ComPtr<coVGEffect> createLens(kvtLensType type, double rate, ComPtr<coVGColor> first,
                                ComPtr<coVGColor> second, int colourMap);
  ComPtr<coVGEffect> createPerspective(std::optional<com::X> horizontalX,
                                       std::optional<com::Y> horizontalY,
                                       std::optional<com::X> verticalX,
                                       std::optional<com::Y> verticalY);
  ComPtr<coVGEffect> createPushPull(com::X x, com::Y y, int amplitude);
  ComPtr<coVGEffect> createZipper(com::X x, com::Y y, int amplitude, int frequency, bool isRandom,
                                  bool isSmooth, bool isLocal);
  ComPtr<coVGEffect> createTwister(com::X x, com::Y y, double angle);

  // What components make of it: CustomObjects.cpp.

  void setCustomProperties(const VARIANT& parameters);
  ComPtr<coVGEffect> createCustomEffect(const std::string& name, const VARIANT& parameters);
  ComPtr<coVGEffect> createCustomDistortion(const std::string& name, const VARIANT& parameters);

  // Cut by others: ShapeShaping.cpp.

  template <int operation>
  ComPtr<coVGShape> shapeWith(ComPtr<coVGShape> target, bool leavesSource, bool leavesTarget);

 protected:
  document::NodeId measuredWith() const override { return node().GetStaticID(); }
  Point rotationCentre() const override;
  void keepRotationCentre(Point centre) override;
  double factorOf(std::int64_t wanted, std::int64_t present) const override;
  bool isUsersSelection() const override { return isSelection(); }
  bool isSingle() const override { return !isSelection(); }
  bool isFromSelection() const override { return way_ == Way::bySelection; }
  bool isMeantItself() const override { return way_ == Way::byItself; }
  Afterwards parted() const override { return Afterwards::showsResult; }

 private:
  static std::vector<com::Row> identityRows();
  static std::vector<com::Row> formRows();
  static std::vector<com::Row> matrixRows();
  static std::vector<com::Row> navigationRows();
  static std::vector<com::Row> shapingRows();
  static std::vector<com::Row> attributeRows();
  static std::vector<com::Row> effectRows();
  static std::vector<com::Row> treeRows();
  static std::vector<com::Row> linkRows();

  /// Fails when the operation has left none.
  ComPtr<coVGEffect> effectMade(kvtEffectType type) const;
  ComPtr<coVGEffect> distort(effects::Distortion distortion);

  /// Those that have a transformation of their own.
  std::vector<document::NodeId> transformed() const;
  const Matrix& matrix() const;
  void transform(double d11, double d12, double d21, double d22, double tx, double ty,
                 bool isOnTop);
  Rect untransformed() const;

  /// For members that only a single object has.
  void needSingle() const;

  KnownNode known_;
  Way way_ = Way::byItself;
};
