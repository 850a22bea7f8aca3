// A fill of parallel lines, and those.
#pragma once

#include "module/automation/FillSource.h"

class coVGFill;
class coVGHatchLibrary;
class coVGHatchPattern;
class coVGHatchPatterns;
class coVGOutline;
class coVGOutlineStyle;

/// How a hatch is laid, in the order in which macros tell it.
struct HatchPlace {
  /// None lets what lies below show through.
  ComPtr<coVGColor> background;
  bool followsShape = false;
  bool linesFollowShape = false;
  bool scalesLineWidths = false;
  /// These two stay as they are when they are not above 0.
  double scale = 0;
  double lineWidthScale = 0;
  double rotation = 0;
  double skew = 0;

  void applyTo(fills::Fill& hatch, const fills::Frame& frame) const;
};

/// What the object adds to the scale of the pens.
double scaleOfPens(const fills::Hatch& hatch, const fills::Frame& frame);

/// One family of lines, likewise. What is not given, a spacing of 0 and lengths below 0 change
/// nothing; a pen of 0 draws nothing.
struct HatchLinesPlace {
  std::optional<double> angle;
  std::int32_t spacing = 0;
  std::optional<std::int32_t> shift;
  std::optional<std::int32_t> originX;
  std::optional<std::int32_t> originY;
  std::int32_t pen = -1;
  ComPtr<coVGColor> colour;
  ComPtr<coVGOutlineStyle> style;
  std::int32_t dashLength = -1;
  std::int32_t penWidth = -1;

  void applyTo(fills::HatchLines& lines) const;
};

class coVGHatchFill : public FillPart {
 public:
  explicit coVGHatchFill(FillSourcePtr source) : FillPart(type(), std::move(source)) {}
  static const com::Class& type();

  /// Nothing without one.
  ComPtr<coVGColor> background() const;
  void setBackground(ComPtr<coVGColor> colour);
  bool hasBackground() const { return !hatch().background.isNone(); }
  void clearBackground() { setBackground({}); }
  bool followsShape() const { return hatch().followsObject; }
  void setFollowsShape(bool on);
  bool linesFollowShape() const { return hatch().linesFollowObject; }
  void setLinesFollowShape(bool on);
  bool scalesLineWidths() const { return hatch().scalesLineWidths; }
  void scaleLineWidths(bool on);

  template <double fills::Stretching::*way>
  double stretch() const;
  template <double fills::Stretching::*way, double fills::Stretching::*other>
  void setStretch(double factor);
  template <double fills::Stretching::*which>
  double angle() const;
  template <double fills::Stretching::*which>
  void setAngle(double degrees);
  double scale() const;
  void setScale(double scale);
  /// As the pens are drawn, when they are scaled with the shape.
  double lineWidthScale() const;
  void setLineWidthScale(double scale);

  ComPtr<coVGHatchPatterns> patterns() const;
  ComPtr<coVGHatchPattern> addPattern(double angle, com::Height spacing, com::Width shift,
                                      com::Width originX, com::Height originY, com::Width pen,
                                      ComPtr<coVGColor> colour, ComPtr<coVGOutlineStyle> style,
                                      com::Width dashLength, com::Width penWidth);

  // Where it comes from: HatchLibraries.cpp.

  std::string libraryName() const;
  std::string name() const { return hatch().name; }
  bool isFromLibrary() const;
  /// Of the hatch in its library, from 1; 0 for one that was changed.
  int libraryIndex() const;
  ComPtr<coVGHatchLibrary> library() const;
  void addToLibrary(const std::string& library, const std::string& name);
  void loadFromLibrary(const std::string& library, const VARIANT& hatch,
                       ComPtr<coVGColor> background, bool followsShape, bool linesFollowShape,
                       bool scalesLineWidths, double scale, double lineWidthScale, double rotation,
                       double skew);

 private:
  static std::vector<com::Row> libraryRows();

  fills::Hatch hatch() const { return as<fills::Hatch>(); }
  /// As it lies on the page.
  fills::Stretching place() const;
  void setPlace(const fills::Stretching& place, double scale) const;
};

class coVGHatchPatterns : public FillPart {
 public:
  explicit coVGHatchPatterns(FillSourcePtr source) : FillPart(type(), std::move(source)) {}
  static const com::Class& type();

  ComPtr<coVGHatchPattern> item(int index) const;
  ComPtr<com::Items> each() const;
  int count() const { return int(as<fills::Hatch>().lines.size()); }
  void reset();
};

/// The lines at a place.
class coVGHatchPattern : public FillPart {
 public:
  /// Counted from 0.
  coVGHatchPattern(FillSourcePtr source, std::size_t place)
      : FillPart(type(), std::move(source)), place_(place) {}
  static const com::Class& type();

  double angle() const { return toDegrees(lines().angle); }
  void setAngle(double degrees);
  com::Height spacing() const { return lines().spacing; }
  void setSpacing(com::Height spacing);
  com::Width shift() const { return lines().shift; }
  void setShift(com::Width shift);
  /// Of the length of the dashes; 0 for an unbroken line.
  double shiftPercent() const;
  void setShiftPercent(double percent);
  com::Width originX() const { return lines().origin.x; }
  com::Height originY() const { return lines().origin.y; }
  void setOriginX(com::Width x);
  void setOriginY(com::Height y);
  void getOrigin(com::Width& x, com::Height& y) const;
  void setOrigin(com::Width x, com::Height y);
  ComPtr<coVGOutline> outline() const;
  int index() const { return int(place_) + 1; }
  void setProperties(std::optional<double> angle, com::Height spacing,
                     std::optional<com::Width> shift, std::optional<com::Width> originX,
                     std::optional<com::Height> originY, com::Width pen, ComPtr<coVGColor> colour,
                     ComPtr<coVGOutlineStyle> style, com::Width dashLength, com::Width penWidth);
  void reset();
  /// A hatch keeps one at least.
  void remove();

 private:
  fills::HatchLines lines() const;
  template <class Change>
  void change(Change change) const;

  std::size_t place_;
};

/// Fails when there is none; by name or by place.
const fills::Fill& hatchInLibrary(const std::string& library, const VARIANT& hatch);
/// All of them, for the manual.
std::string hatchList();
