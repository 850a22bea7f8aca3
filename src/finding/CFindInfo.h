// What a search looks for: a value that the wizard edits, that objects are compared with, and that
// criteria files keep. Lengths are in document units.
#pragma once

#include <array>
#include <bitset>
#include <set>
#include <string>

#include "base/Units.h"
#include "fills/Fill.h"
#include "fills/Lens.h"
#include "fills/Outline.h"
#include "text/Format.h"

class WVGDoc;

namespace finding {

/// A condition that can be switched off without losing its value.
template <class Value>
struct Condition {
  Value value{};
  bool isOn = false;

  friend bool operator==(const Condition&, const Condition&) = default;
};

enum class Comparison : std::uint8_t { more, less, equal };

template <class Value>
struct Compared : Condition<Value> {
  Comparison comparison = Comparison::equal;

  friend bool operator==(const Compared&, const Compared&) = default;
};

/// Of a length, which the user sees in a unit of his choice.
template <class Asked>
struct Measured : Asked {
  Unit unit = Unit::millimetre;

  friend bool operator==(const Measured&, const Measured&) = default;
};

// The numbers of all of these stand in criteria files.

enum class Kind : std::uint8_t {
  curve = 0,
  rectangle = 1,
  ellipse = 2,
  polygon = 3,
  connector = 4,
  artisticText = 6,
  paragraphText = 7,
  textOnPath = 8,
  linearDimension = 10,
  angularDimension = 11,
  callout = 12,
  bitmap = 15,
  embedded = 16,
  model = 17,
  count
};

enum class FillType : std::uint8_t {
  none = 0,
  uniform,
  fountain,
  dots,
  image,
  drawing,
  texture,
  printerTexture,
  mesh,
  count
};
FillType fillTypeOf(fills::FillKind kind);

enum class Effect : std::uint8_t {
  envelope = 0,
  perspective,
  blend,
  extrusion,
  contour,
  lens,
  container,
  colourMask,
  transparency,
  distortion,
  shadow,
  rollover,
  count
};

template <class Number>
struct Chosen : std::bitset<std::size_t(Number::count)> {};
template <class Number>
bool has(const Chosen<Number>& set, Number number) {
  return set[std::size_t(number)];
}

struct SizeTest {
  Measured<Condition<double>> width{{10 * unitsPerMillimetre}};
  Measured<Condition<double>> height{{10 * unitsPerMillimetre}};

  friend bool operator==(const SizeTest&, const SizeTest&) = default;
};

struct CurveTest {
  Compared<std::uint32_t> nodes{{2}};

  friend bool operator==(const CurveTest&, const CurveTest&) = default;
};

struct RectangleTest {
  /// In percent of half its shorter side.
  Compared<int> roundness;
  /// Else one corner is enough.
  bool isForAllCorners = true;
  SizeTest size;

  friend bool operator==(const RectangleTest&, const RectangleTest&) = default;
};

struct EllipseTest {
  enum class Shape : std::uint8_t { whole, pie, arc };

  Condition<Shape> shape;
  bool hasAngles = false;
  bool isClockwise = false;
  Angle start = 0;
  Angle end = 0;
  SizeTest size;

  friend bool operator==(const EllipseTest&, const EllipseTest&) = default;
};

struct PolygonTest {
  enum class Shape : std::uint8_t { polygon, star };

  Condition<int> corners{5};
  /// How many corners the lines of a star pass over.
  Condition<int> sharpness;
  Condition<Shape> shape;
  SizeTest size;

  friend bool operator==(const PolygonTest&, const PolygonTest&) = default;
};

enum class BitmapMode : std::uint8_t { blackWhite, fewColours, grey, palette, rgb, cmyk, inks };

/// Ways to write a measure: decimals and fractions.
constexpr int numberStyles = 2;

struct LinearDimensionTest {
  Measured<Compared<double>> distance;
  /// How its value is written.
  Condition<int> style;
  Condition<int> precision{2};
  Condition<std::string> prefix;
  Condition<std::string> suffix;

  friend bool operator==(const LinearDimensionTest&, const LinearDimensionTest&) = default;
};

struct AngularDimensionTest {
  enum class Measure : std::uint8_t { degrees, radians, grads };

  /// In degrees, whatever it is shown in.
  Compared<double> angle;
  Measure measure = Measure::degrees;
  Condition<int> precision{2};
  Condition<std::string> prefix;
  Condition<std::string> suffix;

  friend bool operator==(const AngularDimensionTest&, const AngularDimensionTest&) = default;
};

struct WordTest {
  Condition<std::string> words;
  bool matchesCase = false;

  friend bool operator==(const WordTest&, const WordTest&) = default;
};

/// Letters that have all of it.
struct LetterTest : WordTest {
  Condition<std::string> family;
  /// As it shows on the page.
  Measured<Condition<std::int32_t>> size{{text::fromPoints(12)}, Unit::point};
  Condition<fonts::Style> style;
  Condition<text::Alignment> alignment;
  Condition<text::LineKind> underline;
  Condition<text::LineKind> strikeout;
  Condition<text::LineKind> overline;
  Condition<text::Capitals> capitals;
  Condition<text::Elevation> elevation;

  friend bool operator==(const LetterTest&, const LetterTest&) = default;
};

struct ContourTest {
  enum class Direction : std::uint8_t { toCentre, inside, outside };

  Condition<Direction> direction{Direction::inside};
  Measured<Condition<double>> offset{{double(unitsPerInch) / 10}};
  Condition<int> steps{3};
  /// Colours run straight from one to the other.
  Condition<bool> isStraight{true};

  friend bool operator==(const ContourTest&, const ContourTest&) = default;
};

struct BlendTest {
  Condition<int> steps{20};
  Condition<Angle> angle;
  Condition<bool> isLoop{true};
  Condition<bool> isStraight{true};

  friend bool operator==(const BlendTest&, const BlendTest&) = default;
};

struct ExtrusionTest {
  Condition<int> depth{20};
  /// Numbers of effects::Extrusion::Type and PointKind.
  Condition<int> type;
  Condition<int> pointKind;
  Condition<int> lights;
  Condition<bool> hasBevel{true};

  friend bool operator==(const ExtrusionTest&, const ExtrusionTest&) = default;
};

struct LensTest {
  Condition<fills::LensKind> kind{fills::LensKind::brighten};
  /// It keeps what lay below it.
  Condition<bool> isFrozen{true};
  Condition<int> rate{50};
  Condition<colour::Colour> first{colour::Colour::black()};
  Condition<colour::Colour> second{colour::Colour::black()};

  friend bool operator==(const LensTest&, const LensTest&) = default;
};

enum class TransparencyType : std::uint8_t {
  uniform,
  linear,
  radial,
  conical,
  square,
  dots,
  drawing,
  image,
  texture
};

/// All of them hold: what is not asked for must not be there.
struct DistortionTest {
  bool isPush = false;
  bool isZigzag = false;
  bool isRandom = false;
  bool isSmooth = false;
  bool isLocal = false;
  bool isTwist = false;

  friend bool operator==(const DistortionTest&, const DistortionTest&) = default;
  bool isOn() const { return *this != DistortionTest(); }
};

/// Colours from delivered palettes by these, all others by what they are made of.
struct ColourGroups {
  std::set<colour::Model> models;
  std::set<int> palettes;

  friend bool operator==(const ColourGroups&, const ColourGroups&) = default;
  bool isEmpty() const { return models.empty() && palettes.empty(); }
  bool has(const colour::Colour& colour) const;
};

/// Two models that differ in their steps alone count as one.
colour::Model groupOf(colour::Model model);

struct UniformTest {
  Condition<colour::Colour> colour{colour::Colour::black()};
  Condition<bool> overprints{true};

  friend bool operator==(const UniformTest&, const UniformTest&) = default;
  bool isOn() const { return colour.isOn || overprints.isOn; }
};

struct OutlineTest {
  Measured<Compared<std::int32_t>> width{{{fills::Outline::hairline}}};
  Condition<colour::Colour> colour{colour::Colour::black()};
  Condition<bool> isBehindFill{true};
  Condition<bool> scalesWithObject{true};
  Condition<bool> overprints{true};
  Condition<geometry::Cap> cap;

  friend bool operator==(const OutlineTest&, const OutlineTest&) = default;
  bool isOn() const {
    return width.isOn || colour.isOn || isBehindFill.isOn || scalesWithObject.isOn ||
           overprints.isOn || cap.isOn;
  }
};

struct NameTest {
  enum class StyleBy : std::uint8_t { name, colourStyle, type };
  enum class StyleType : std::uint8_t { text, graphic, framedText, colour };

  /// How it begins.
  Condition<std::string> name;
  bool matchesCase = false;
  Condition<StyleBy> style;
  std::string styleName;
  std::string colourStyle;
  StyleType styleType = StyleType::text;

  friend bool operator==(const NameTest&, const NameTest&) = default;
};

}  // namespace finding

/// Each group of conditions narrows the search; within a group one of those asked for is enough.
class CFindInfo {
 public:
  /// Every kind is meant, whatever is chosen.
  bool allKinds = false;
  finding::Chosen<finding::Kind> kinds;
  finding::CurveTest curve;
  finding::RectangleTest rectangle;
  finding::EllipseTest ellipse;
  finding::PolygonTest polygon;
  finding::Condition<finding::BitmapMode> bitmap;
  finding::Condition<std::string> embedded;
  finding::LinearDimensionTest linearDimension;
  finding::AngularDimensionTest angularDimension;
  finding::WordTest callout;
  finding::LetterTest artisticText;
  finding::LetterTest paragraphText;
  finding::LetterTest textOnPath;

  finding::Chosen<finding::FillType> fills;
  finding::UniformTest uniform;
  /// Fills that others have to be like; off where every one of the type is meant.
  std::array<finding::Condition<fills::FillPtr>, std::size_t(finding::FillType::count)> samples;
  finding::ColourGroups fillColours;

  bool noOutline = false;
  bool anyOutline = false;
  finding::OutlineTest outline;
  finding::ColourGroups outlineColours;

  finding::Chosen<finding::Effect> effects;
  /// Else all of those asked for have to be there.
  bool oneEffectIsEnough = true;
  finding::Condition<int> envelopeMode{2};
  finding::ContourTest contour;
  finding::BlendTest blend;
  finding::ExtrusionTest extrusion;
  finding::LensTest lens;
  finding::Condition<finding::TransparencyType> transparency;
  finding::DistortionTest distortion;

  /// Nothing else counts then.
  bool byNameOnly = false;
  finding::NameTest name;

  friend bool operator==(const CFindInfo&, const CFindInfo&) = default;

  /// As tools and new texts are set now.
  static CFindInfo fresh(const WVGDoc* document);

  /// Whether it asks for anything.
  bool HasCriteria() const;
  bool asksKind() const { return !byNameOnly && !allKinds && kinds.any(); }
  bool asksFill() const { return !byNameOnly && (fills.any() || !fillColours.isEmpty()); }
  bool asksOutline() const {
    return !byNameOnly && (noOutline || anyOutline || !outlineColours.isEmpty());
  }
  bool asksEffect() const { return !byNameOnly && effects.any(); }

  /// Whether more is said of a kind or an effect than that it is meant.
  bool hasDetails(finding::Kind kind) const;
  bool hasDetails(finding::Effect effect) const;
};
