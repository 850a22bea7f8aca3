// What an object was made from, as far as it can be edited by its measures: the width, height and
// corners of a rectangle, the points that a dimension measures. Objects drawn freely have none.
//
// Measures are those of the object before its transformation.
#pragma once

#include <array>
#include <memory>
#include <string>
#include <variant>

#include "base/Wire.h"
#include "geometry/Path.h"

namespace document {

/// Its lower left corner lies at the origin.
struct RectangleRecipe {
  std::int32_t width = 0;
  std::int32_t height = 0;
  /// Radii of the corners, from the lower left one clockwise.
  std::array<std::int32_t, 4> corners{};

  friend bool operator==(const RectangleRecipe&, const RectangleRecipe&) = default;
};

/// The lower left corner of its box lies at the origin.
struct EllipseRecipe {
  std::int32_t width = 0;
  std::int32_t height = 0;
  /// An arc runs counter-clockwise from one to the other; a whole ellipse has both the same.
  Angle start = 0;
  Angle end = 0;
  /// The ends of an arc are joined with the centre.
  bool isPie = false;

  friend bool operator==(const EllipseRecipe&, const EllipseRecipe&) = default;
};

/// Corners on an ellipse whose box has its lower left corner at the origin, the first at the top.
struct PolygonRecipe {
  std::int32_t width = 0;
  std::int32_t height = 0;
  std::int32_t corners = 5;
  /// Lines lead from each corner to the one so many places on: 1 makes a polygon, more a star.
  std::int32_t step = 1;
  /// The middles of the lines are drawn towards the centre, by so many millionths of their way.
  std::int32_t notch = 0;

  friend bool operator==(const PolygonRecipe&, const PolygonRecipe&) = default;
};
inline bool isStar(const PolygonRecipe& polygon) {
  return polygon.step > 1 || polygon.notch != 0;
}

/// A shape whose outline follows a few free points. Its box has its lower left corner at the
/// origin.
struct LiveShapeRecipe {
  /// The numbers stand in files and macros.
  enum class Kind : std::uint8_t { arrow, banner, callout, doubleArrow, chevron, roundCallout };
  static constexpr std::size_t mostControls = 2;

  Kind kind = Kind::arrow;
  std::int32_t width = 0;
  std::int32_t height = 0;
  /// In parts of the box. Of arrows where the head begins, of a banner the corner of its middle and
  /// the notch of its ends, of callouts the tip, and the rounding of corners.
  std::array<RealPoint, mostControls> controls{};

  static LiveShapeRecipe usual(Kind kind, std::int32_t width, std::int32_t height);
  std::size_t controlCount() const;
  /// Where the shape can be pulled, in its own coordinates.
  RealPoint controlPoint(std::size_t control) const;
  /// What becomes of it when a control point is pulled to a place.
  LiveShapeRecipe pulled(std::size_t control, RealPoint place) const;

  friend bool operator==(const LiveShapeRecipe&, const LiveShapeRecipe&) = default;
  friend constexpr Kind lastValue(Kind) { return Kind::roundCallout; }
};

struct GuidelineRecipe {
  static constexpr std::int32_t reach = 114'300'000;

  /// 0 for a horizontal one.
  Angle angle = 0;
  Point through;
  bool canTurn = true;
  /// Made from the preset guidelines of the page, and replaced with them.
  bool isPreset = false;

  friend bool operator==(const GuidelineRecipe&, const GuidelineRecipe&) = default;
};

/// Of the link group that holds the lines and the text. The points are on the page.
struct DimensionRecipe {
  /// The numbers stand in files and macros.
  enum class Kind : std::uint8_t { vertical, horizontal, slanted, leader, angular, connector };
  enum class TextPlace : std::uint8_t { above, within, below };

  Kind kind = Kind::slanted;
  /// The drawing plane on which it measures: maps flat distances onto the page.
  Matrix plane;
  Point start;
  Point end;
  /// Of an angle; of a leader its elbow.
  Point vertex;
  Point text;
  TextPlace textPlace = TextPlace::above;
  bool isTextCentred = false;
  bool isTextHorizontal = false;
  /// The text follows the measured value.
  bool isDynamic = true;
  bool showsUnits = true;
  /// "0.5" in place of ".5".
  bool showsLeadingZero = true;
  /// How the value is written: fractions or decimals; then the unit's and the
  /// number of places.
  std::int32_t style = 0;
  std::int32_t units = 0;
  std::int32_t precision = 2;
  std::string prefix;
  std::string suffix;
  /// The text of a leader stands in a circle.
  bool hasBalloon = false;

  friend bool operator==(const DimensionRecipe&, const DimensionRecipe&) = default;
  friend constexpr Kind lastValue(Kind) { return Kind::connector; }
  friend constexpr TextPlace lastValue(TextPlace) { return TextPlace::below; }
};

class Effect;
struct MadeParts;

/// Of the link group that shows what a live effect makes of its controls.
struct EffectRecipe {
  std::shared_ptr<const Effect> effect;
  /// How exact the parts are, as long as they are dragged; 0 for the usual way. Not stored.
  double tolerance = 0;
  /// What the parts were made from last, and the parts. Not stored.
  std::shared_ptr<const MadeParts> made;

  friend bool operator==(const EffectRecipe& a, const EffectRecipe& b);
};

/// Of a sound: see operations/Sounds.h.
struct SoundRecipe {
  /// As it was when the sound came into the drawing; never null.
  std::shared_ptr<const std::string> file;
  /// What is done to it before it is played, as sound::Edits says. Each has a field of its own.
  std::array<std::uint32_t, 5> edits{1000};

  friend bool operator==(const SoundRecipe&, const SoundRecipe&) = default;
};

class Recipe {
 public:
  std::variant<std::monostate, RectangleRecipe, EllipseRecipe, PolygonRecipe, GuidelineRecipe,
               DimensionRecipe, EffectRecipe, LiveShapeRecipe, SoundRecipe>
      content;
  /// What a newer version of the program has stored in it.
  std::string unknown;

  Recipe() = default;
  template <class Content>
  explicit Recipe(Content content) : content(std::move(content)) {}

  friend bool operator==(const Recipe&, const Recipe&) = default;

  /// Null for a recipe of another kind.
  template <class Content>
  const Content* as() const {
    return std::get_if<Content>(&content);
  }
};

/// Whether it tells places on the page, which have to move with the node.
bool isOnPage(const Recipe& recipe);
Recipe mapped(Recipe recipe, const Matrix& matrix);

/// Empty for a recipe whose object has no path of its own.
geometry::Path outlineOf(const Recipe& recipe);
geometry::Path outlineOf(const LiveShapeRecipe& shape);

void write(wire::Writer& out, std::uint32_t field, const Recipe& recipe);
void read(wire::Reader& in, Recipe& recipe);

}  // namespace document
