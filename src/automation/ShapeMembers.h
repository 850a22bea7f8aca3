// What shapes, ranges of them and the selection can do alike. Operations work on the objects
// without selecting them. Each group of members stands in a file of its own, with its rows.
#pragma once

#include <functional>
#include <optional>
#include <set>

#include "document/MeasuringGround.h"
#include "document/Reach.h"
#include "module/automation/Bound.h"
#include "module/automation/EffectChoices.h"
#include "module/automation/ShapeChoices.h"

class WFillHandle;
struct IDrawAlignDistributeData;
class coVGLayer;
class coVGShape;
class coVGShapeRange;

/// What a shape can have from others.
enum class Given : std::uint8_t { place, size, look };

class ShapeMembers : public DocumentBound {
 public:
  /// Those that are there now, in their order.
  virtual document::Nodes subject() const = 0;
  std::vector<document::NodeId> ids() const;
  /// Those whose look can be changed: effects by what they are made of, and none that is locked.
  /// Fails when all are.
  document::Nodes changeable() const;
  /// Whoever goes through all shapes changes those, too, and it follows: an effect has all from its
  /// object, words in a shape have their place, and a dimension of one shape its size. Not what the
  /// user has selected alone, nor the look of an effect for which a macro has asked.
  bool hasFromOthers(Given what) const;
  /// All that is selected, as one shape: commands leave their results selected then.
  virtual bool isUsersSelection() const { return false; }

  // Where they are, and how large: ShapePlaces.cpp.

  /// Around all of them, without their outlines.
  Rect extent() const;
  /// Around those that get another place and size with the rest: without effects, which follow, and
  /// what is locked.
  Rect box() const;
  com::X positionX() const;
  com::Y positionY() const;
  void setPositionX(com::X x);
  void setPositionY(com::Y y);
  void getPosition(com::X& x, com::Y& y) const;
  void setPosition(com::X x, com::Y y);
  void move(com::Width dx, com::Height dy);
  com::Width width() const;
  com::Height height() const;
  void setWidth(com::Width width);
  void setHeight(com::Height height);
  void getSize(com::Width& width, com::Height& height) const;
  /// 0 keeps the proportions.
  void setSize(com::Width width, com::Height height, int onPlane, bool keepsAspect);
  /// The same, stretched from a point.
  void setSizeAbout(com::X x, com::Y y, com::Width width, com::Height height);
  /// With `isPainted` around all that is painted.
  void getBoundingBox(com::X& x, com::Y& y, com::Width& width, com::Height& height,
                      bool isPainted) const;
  /// Into a box, whose lower left corner is told. Keeping their proportions, they lie in it as the
  /// reference point says.
  void fitInto(com::X x, com::Y y, com::Width width, com::Height height, bool keepsProportions,
               int referencePoint);
  void setBoundingBox(com::X x, com::Y y, com::Width width, com::Height height);
  void stretch(double x, double y, bool stretchesText, int onPlane);
  void stretchAbout(com::X x, com::Y y, double factorX, double factorY, bool stretchesText);
  /// Across, up and down, or both.
  void flip(int axes);

  // How they are turned: ShapeTurning.cpp.

  com::X rotationCentreX() const;
  com::Y rotationCentreY() const;
  void setRotationCentreX(com::X x);
  void setRotationCentreY(com::Y y);
  void setRotationCentre(com::X x, com::Y y);
  void rotate(double degrees, int onPlane);
  void rotateAbout(double degrees, com::X x, com::Y y);
  void skew(double degreesX, double degreesY, int onPlane);
  void skewAbout(double degreesX, double degreesY, com::X x, com::Y y);
  void transformAbout(double d11, double d12, double d21, double d22, com::X x, com::Y y);

  // Which is in front: ShapeOrder.cpp.

  void placeInFrontOf(ComPtr<coVGShape> other);
  void placeBehind(ComPtr<coVGShape> other);

  // Groups, copies, layers: ShapeStructure.cpp.

  void breakApart();
  ComPtr<coVGShapeRange> breakApartEx();
  void convertToCurves();
  /// Without a name, or with one that is taken, it gets another.
  ComPtr<coVGShape> convertToSymbol(const std::string& name);
  ComPtr<coVGShape> duplicate(com::Width dx, com::Height dy);
  ComPtr<coVGShapeRange> duplicateAsRange(com::Width dx, com::Height dy);
  ComPtr<coVGShape> clone(com::Width dx, com::Height dy);
  ComPtr<coVGShapeRange> cloneAsRange(com::Width dx, com::Height dy);
  void copy();
  void cut();
  void remove();
  /// A component works on them, and says what it gives back (Components.h).
  VARIANT customCommand(const std::string& component, const VARIANT& command,
                        const VARIANT& parameters);
  void moveToLayer(ComPtr<coVGLayer> layer);
  ComPtr<coVGShape> copyToLayer(ComPtr<coVGLayer> layer);
  ComPtr<coVGShapeRange> copyToLayerAsRange(ComPtr<coVGLayer> layer);

  // In others: ShapeContainers.cpp.

  void placeInside(ComPtr<coVGShape> container, std::optional<bool> centres);
  /// Out of so many containers, or of all for 0.
  void removeFromContainer(int levels);

  // Outlines made of theirs: ShapeShaping.cpp.

  /// Around the region at a place; null when nothing encloses it.
  ComPtr<coVGShape> createBoundary(com::X x, com::Y y, bool isInFront, bool deletesSources);
  ComPtr<coVGShapeRange> dividePath(int pieces, com::Width gap, bool groups, bool combines,
                                    bool deletesSource);
  ComPtr<coVGShape> projectToPlane(int plane, int kind, bool leavesOriginals);
  ComPtr<coVGShapeRange> projectAllToPlane(int plane, int kind, bool leavesOriginals);

  // Pictures: ShapeBitmaps.cpp.

  ComPtr<coVGShape> convertToBitmap(int bitsPerPixel, bool isGrey, bool dithers, bool isTransparent,
                                    int dotsPerInch, kvtAntiAliasingType antialiasing,
                                    bool hasProfile);
  ComPtr<coVGShape> convertToBitmapEx(kvtImageType type, bool dithers, bool isTransparent,
                                      int dotsPerInch, kvtAntiAliasingType antialiasing,
                                      bool hasProfile);
  void invertColours();
  void posterize(int levels);
  void setBrightness(int brightness, int contrast, int intensity);
  void balanceColours(int cyanRed, int magentaGreen, int yellowBlue, bool ofShadows,
                      bool ofMidtones, bool ofHighlights, bool keepsLuminance);
  void setGamma(double gamma);
  /// Each a number, or one for all colours and for each of the seven.
  void setHue(const VARIANT& hue, const VARIANT& saturation, const VARIANT& lightness);

  // How they look: ShapeLooks.cpp.

  void applyFill(const WFillHandle& fill);
  /// The shape that stands in the place of the first one's outline.
  ComPtr<coVGShape> convertOutline();
  void fillet(com::Width radius, bool combinesSmooth);
  void scallop(com::Width radius, bool combinesSmooth);
  void chamfer(com::Width first, com::Width second, bool combinesSmooth);

  void clearEffect(kvtEffectType type);

  // Locks and marks: ShapeAttributes.cpp.

  void lock(bool on);
  /// 1 sets it, anything else takes it away. It is no step.
  void setMark(int value);

  // In line with others: ShapeAlignment.cpp.

  void alignToShape(kvtAlignType type, ComPtr<coVGShape> shape, kvtTextAlignOrigin origin);
  void alignToShapeRange(kvtAlignType type, ComPtr<coVGShapeRange> range,
                         kvtTextAlignOrigin origin);
  void alignToPage(kvtAlignType type, kvtTextAlignOrigin origin);
  void alignToPageCentre(kvtAlignType type, kvtTextAlignOrigin origin);
  void alignToGrid(kvtAlignType type, kvtTextAlignOrigin origin);
  void alignToPoint(kvtAlignType type, com::X x, com::Y y, kvtTextAlignOrigin origin);
  void distribute(kvtDistributeType type, bool overPage);
  // The same for all of them as one block.
  void alignBoundsToShape(kvtAlignType type, ComPtr<coVGShape> shape);
  void alignBoundsToShapeRange(kvtAlignType type, ComPtr<coVGShapeRange> range);
  void alignBoundsToPage(kvtAlignType type);
  void alignBoundsToPageCentre(kvtAlignType type);
  void alignBoundsToGrid(kvtAlignType type);
  void alignBoundsToPoint(kvtAlignType type, com::X x, com::Y y);

  // Whether the user has them: ShapeSelection.cpp.

  void createSelection();
  void addToSelection();
  void removeFromSelection();

 protected:
  using DocumentBound::DocumentBound;

  /// One object, which never becomes several.
  virtual bool isSingle() const { return false; }
  /// Whether a macro has it from the selection, and not from among other shapes.
  virtual bool isFromSelection() const { return false; }
  /// Whether it has asked for this one.
  virtual bool isMeantItself() const { return false; }
  /// True for an empty range; an empty selection is an error.
  bool hasNothing() const;
  /// What the calls log happens together, or not at all when one of them throws.
  void together(const std::function<void()>& calls);

  using Operation = std::function<Result(const document::Subject&)>;
  /// One step.
  void change(const Operation& operation);
  /// The same for another place or size, unless it has that from others.
  void place(const Operation& operation);
  template <auto log>
  void operate() {
    change([](const document::Subject& objects) { return log(objects); });
  }
  /// The new ones; of a selection that stands for them all now.
  ComPtr<coVGShape> shapeOfCopies(const document::Nodes& copies) const;
  /// An object of another drawing, and none, can't be used together with these.
  void needHere(const DocumentBound* other) const;

  /// What the user has selected when an operation is over.
  enum class Afterwards { asBefore, showsResult };
  using Making = std::function<Outcome<document::Nodes>(const document::Subject&)>;
  /// For what makes others of them: these are answered. Of a selection they are selected.
  document::Nodes make(const Making& operation, Afterwards selected = Afterwards::asBefore);
  /// Of shapes that were taken apart.
  virtual Afterwards parted() const = 0;
  /// What an operation has made of them. A range holds that from now on.
  virtual void take(const document::Nodes&) {}
  ComPtr<coVGShape> shapeOf(const document::Nodes& shapes) const;
  ComPtr<coVGShapeRange> rangeOf(const document::Nodes& shapes) const;

  /// About which they are turned as a whole.
  virtual Point rotationCentre() const;
  virtual void keepRotationCentre(Point centre);
  /// That leads from a width or height to another one.
  virtual double factorOf(std::int64_t wanted, std::int64_t present) const = 0;
  /// By which they get a size, of which one part can be 0.
  RealPoint factorsTo(std::int32_t width, std::int32_t height,
                      const document::MeasuringGround& ground = {}) const;
  /// What shines through frozen ones goes where they go.
  document::Subject operands() const;
  /// The same without what goes along.
  document::Subject chosen() const;

  static std::vector<com::Row> placeRows();
  static std::vector<com::Row> turningRows();
  static std::vector<com::Row> orderRows();
  static std::vector<com::Row> selectionRows();
  static std::vector<com::Row> structureRows();
  static std::vector<com::Row> technicalRows();
  static std::vector<com::Row> bitmapRows();
  static std::vector<com::Row> lookRows();
  static std::vector<com::Row> alignmentRows();
  static std::vector<com::Row> blockRows();

 private:
  template <auto log>
  void arrange();
  template <auto operation>
  void become();
  template <auto operation>
  ComPtr<coVGShapeRange> parts();
  template <auto operation>
  ComPtr<coVGShape> join();
  document::Nodes pieces();
  /// One of each shape, in their order. Effects come along without being named.
  document::Nodes duplicates(com::Width dx, com::Height dy);
  document::Nodes clones(com::Width dx, com::Height dy);
  document::Nodes copiesOn(const ComPtr<coVGLayer>& layer);
  void alignTo(IDrawAlignDistributeData data);
  /// Only in the directions in which a side is named, unless others move too.
  void moveBlock(kvtAlignType type, RealPoint to, bool movesUnnamed = false);
  void moveBlockInto(kvtAlignType type, const Rect& target);
  /// The paper of the first one.
  Rect page() const;
  void applyEffect(std::string_view title, const std::string& effect);
  /// On which they lie; null for none.
  std::set<const document::Node*> pages() const;
  /// Those of several can't become one.
  void needOnePage() const;
  /// The clipboard takes objects of one page, or what all of them share.
  void needWholePage() const;
  /// The innermost one that all lie in.
  WNodeHandle container() const;
  Result leaveContainer(const document::Nodes& objects);
  document::Nodes projected(int plane, bool leavesOriginals);
  bool leavesOriginals() const;
  /// The one of the nine points of their box that the macro has chosen for the drawing.
  Point reference() const;
  void moveBy(std::int64_t dx, std::int64_t dy);
  void turn(Angle angle, Point centre);
  /// The page for 0, or else the drawing plane on which they lie. Free lines don't tell theirs: it
  /// is the one with this number, or the one in use for True.
  document::MeasuringGround ground(int onPlane) const;
  void stretchFrom(double x, double y, int referencePoint, bool stretchesText = false,
                   const document::MeasuringGround& ground = {});
  void needFactors(double& x, double& y) const;
};

/// That there was nothing left to do is what was wanted.
Result wanted(const Result& result);
/// The objects stand for themselves then.
Outcome<document::Nodes> wanted(const Outcome<document::Nodes>& made,
                                const document::Subject& objects);
