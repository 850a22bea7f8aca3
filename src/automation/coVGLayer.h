// A layer of a page, on which macros draw.
#pragma once

#include "document/Links.h"
#include "document/operations/Objects.h"
#include "module/automation/SavingOptions.h"
#include "module/automation/ShapeHolder.h"

class coVGArrowHead;
class coVGImportFilter;
class coVGLayers;
class coVGPage;
class coVGPeer;
class coVGSnapPoint;
class coVGSymbolLibrary;
struct StructImportOptions;

namespace document {
struct DimensionRecipe;
}
namespace geometry {
struct Path;
}
namespace links {
struct FileStep;
}
namespace text {
struct CharacterFormat;
}
namespace tools {
struct End;
}

class coVGLayer : public ShapeHolder {
 public:
  coVGLayer(std::shared_ptr<BoundDrawing> drawing, WNodeHandle node)
      : ShapeHolder(type(), std::move(drawing), node) {}
  static const com::Class& type();

  ComPtr<coVGPeer> application() const;
  ComPtr<coVGLayers> parent() const;
  ComPtr<coVGPage> page() const;
  ComPtr<coVGProperties> properties() const;
  std::string name() const;
  void setName(const std::string& name);
  /// Counted from 1; 0 for the layers that every drawing has.
  int index() const;
  void activate();
  /// What a command puts where the user works, and selects, comes here.
  document::Nodes bringHere(const std::function<void()>& put);
  bool isVisible() const;
  void setVisible(bool on);
  bool isPrintable() const;
  void setPrintable(bool on);
  bool isEditable() const;
  void setEditable(bool on);
  bool isMaster() const;
  void setMaster(bool on);
  bool overridesColour() const;
  void overrideColour(bool on);
  ComPtr<coVGColor> color();
  void setColor(ComPtr<coVGColor> color);
  template <document::PathType kind>
  bool is() const {
    return data().pathType == kind;
  }
  bool isSpecial() const;
  void remove();
  template <bool isAbove>
  void move(ComPtr<coVGLayer> reference) {
    moveBeside(std::move(reference), isAbove);
  }
  /// Of its layer on the master page, which stands for it on all others.
  ComPtr<coVGProperties> masterProperties() const;

  // What comes from elsewhere: see LayerFiles.cpp.

  void importFile(const std::string& file, kvtFilter filter, ComPtr<StructImportOptions> options);
  ComPtr<coVGImportFilter> beginImport(const std::string& file, kvtFilter filter,
                                       ComPtr<StructImportOptions> options);
  /// In a format of the clipboard; false when that is not there. Nothing is linked.
  bool pasteSpecial(const std::string& format, bool isLink, bool isIcon, const std::string& caption,
                    const VARIANT& icon);
  /// The first of the objects that came; null when there were none.
  ComPtr<coVGShape> paste();
  /// A new note or table, named by its type, such as "text/plain". An icon can have a picture of
  /// its own, which is given by its file.
  ComPtr<coVGShape> newObject(const std::string& type, bool isIcon, const std::string& caption,
                              const VARIANT& icon);
  ComPtr<coVGShape> objectFromFile(const std::string& file, bool isLinked, bool isIcon,
                                   const std::string& caption, const VARIANT& icon);

  // What can be drawn: see LayerShapes.cpp.

  /// Corners in percent of half the shorter side.
  ComPtr<coVGShape> rectangle(com::X left, com::Y top, com::X right, com::Y bottom, int upperLeft,
                              int upperRight, int lowerRight, int lowerLeft);
  /// With radii.
  ComPtr<coVGShape> rectangle2(com::X x, com::Y y, com::Width width, com::Height height,
                               com::Width upperLeft, com::Width upperRight, com::Width lowerRight,
                               com::Width lowerLeft);
  ComPtr<coVGShape> ellipse(com::X left, com::Y top, com::X right, com::Y bottom, double start,
                            double end, bool isPie);
  ComPtr<coVGShape> ellipse2(com::X x, com::Y y, com::Width radius1, com::Height radius2,
                             double start, double end, bool isPie);
  /// Of a star the middles of the sides lie nearer to the centre, by `depth` in units of `scale`.
  ComPtr<coVGShape> polygon(com::X left, com::Y top, com::X right, com::Y bottom, int sides,
                            int subPaths, int complexity, bool isStar, int depth, int scale);
  /// Around a centre. An inner radius makes a star of the corners' lines; with `isStar` these lead
  /// past so many corners.
  ComPtr<coVGShape> polygon2(com::X x, com::Y y, com::Width radius, int sides, double angle,
                             com::Width innerRadius, bool isStar, int sharpness);
  ComPtr<coVGShape> gridBoxes(com::X left, com::Y top, com::X right, com::Y bottom, int columns,
                              int rows);
  /// The angle in degrees.
  ComPtr<coVGShape> guideAt(com::X x, com::Y y, double angle);
  ComPtr<coVGShape> guide(com::X x1, com::Y y1, com::X x2, com::Y y2);
  /// From the drawing's own symbols, unless a library is given.
  ComPtr<coVGShape> symbol(com::X x, com::Y y, const std::string& name,
                           ComPtr<coVGSymbolLibrary> library);
  /// One that a component draws: CustomObjects.cpp.
  ComPtr<coVGShape> customShape(const std::string& name, const VARIANT& parameters);
  ComPtr<coVGShape> line(com::X x1, com::Y y1, com::X x2, com::Y y2);
  ComPtr<coVGShape> curve(com::X x1, com::Y y1, com::X controlX1, com::Y controlY1,
                          com::X controlX2, com::Y controlY2, com::X x2, com::Y y2);
  /// A length of -1 stands for a third of the way.
  ComPtr<coVGShape> curveByAngles(com::X x1, com::Y y1, com::X x2, com::Y y2, double startLength,
                                  double startAngle, double endLength, double endAngle);
  /// Null for a path without points.
  ComPtr<coVGShape> shapeOf(ComPtr<coVGCurve> curve);
  ComPtr<coVGShape> spiral(com::X left, com::Y top, com::X right, com::Y bottom, int revolutions,
                           int type, int growth);
  /// The language and the character set are those of the letters.
  ComPtr<coVGShape> artisticText(com::X left, com::Y bottom, const std::string& text, int language,
                                 int characterSet, const std::string& font, double size, int bold,
                                 int italic, int underline, int alignment);
  ComPtr<coVGShape> paragraphText(com::X left, com::Y top, com::X right, com::Y bottom,
                                  const std::string& text, int language, int characterSet,
                                  const std::string& font, double size, int bold, int italic,
                                  int underline, int alignment);

  // What holds on to shapes: see LayerLinks.cpp.

  ComPtr<coVGShape> connector(ComPtr<coVGSnapPoint> start, ComPtr<coVGSnapPoint> end);
  ComPtr<coVGShape> freeConnector(com::X x1, com::Y y1, com::X x2, com::Y y2);
  /// 0 measures across, 1 up and down, 2 straight. What is not given is as the user has it.
  ComPtr<coVGShape> linearDimension(
      int type, ComPtr<coVGSnapPoint> first, ComPtr<coVGSnapPoint> second,
      std::optional<bool> isTextCentred, std::optional<com::X> textX, std::optional<com::Y> textY,
      std::optional<int> style, std::optional<int> precision, std::optional<bool> showsUnits,
      std::optional<int> units, std::optional<int> textPlace, std::optional<bool> isTextHorizontal,
      std::optional<bool> isDynamic, std::optional<bool> showsLeadingZero,
      std::optional<std::string> prefix, std::optional<std::string> suffix, com::Width outlineWidth,
      ComPtr<coVGArrowHead> arrows, ComPtr<coVGColor> outlineColour, const std::string& font,
      double fontSize, ComPtr<coVGColor> textColour);
  ComPtr<coVGShape> angularDimension(
      ComPtr<coVGSnapPoint> corner, ComPtr<coVGSnapPoint> first, ComPtr<coVGSnapPoint> second,
      com::X textX, com::Y textY, std::optional<int> precision, std::optional<bool> showsUnits,
      std::optional<int> units, std::optional<bool> isDynamic, std::optional<bool> showsLeadingZero,
      std::optional<std::string> prefix, std::optional<std::string> suffix, com::Width outlineWidth,
      ComPtr<coVGArrowHead> arrows, ComPtr<coVGColor> outlineColour, const std::string& font,
      double fontSize, ComPtr<coVGColor> textColour);

 private:
  static std::vector<com::Row> linkRows();
  static std::vector<com::Row> fileRows();
  ComPtr<coVGShape> embed(const links::FileStep& step);
  /// Null for none.
  ComPtr<coVGShape> first(const document::Nodes& objects) const;

  struct DimensionLook {
    std::optional<std::string> prefix;
    std::optional<std::string> suffix;
    std::int32_t outlineWidth;
    ComPtr<coVGArrowHead> arrows;
    ComPtr<coVGColor> outlineColour;
    std::string font;
    /// In points.
    double fontSize;
    ComPtr<coVGColor> textColour;

    void applyTo(document::Draft& draft, document::NodeId text) const;
  };
  using DimensionEnds = std::vector<std::pair<document::LinkRole, ComPtr<coVGSnapPoint>>>;
  ComPtr<coVGShape> measure(document::DimensionRecipe recipe, const DimensionEnds& ends,
                            const DimensionLook& look);
  void dress(coVGShape& dimension, const DimensionLook& look);
  ComPtr<coVGShape> connect(const tools::End& from, const tools::End& to);

  bool isOnOnePage() const;
  void moveBeside(ComPtr<coVGLayer> reference, bool isAbove);
  /// What is left out stays as the drawing's style for text says.
  struct Lettering {
    int language;
    std::string font;
    double size;
    int bold;
    int italic;
    int underline;
    int alignment;
    void applyTo(text::CharacterFormat& letters) const;
  };

  /// While a container is being edited, what is drawn on the active layer goes into that, as the
  /// user's own objects do.
  bool meansContainer() const;
  document::NodeId placeOfNewShapes();
  using Add = std::function<Outcome<document::NodeId>(document::Draft&, const document::Spot&)>;
  ComPtr<coVGShape> create(const Add& add,
                           document::Operation operation = document::Operation::createObject);
  ComPtr<coVGShape> create(document::Node node);
  ComPtr<coVGShape> create(geometry::Path path);
  ComPtr<coVGShape> makeRectangle(const Rect& box, std::array<std::int32_t, 4> radii);
  using Write =
      std::function<std::optional<document::NodeId>(document::Draft&, document::NodeId below)>;
  ComPtr<coVGShape> write(const Write& make, const std::string& text, const Lettering& look);
};
