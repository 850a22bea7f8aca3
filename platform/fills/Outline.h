// The pen that an object is drawn with: a value that objects, styles and presets share.
#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <span>
#include <string>

#include "colour/Colour.h"
#include "fills/Screen.h"
#include "geometry/Stroke.h"

namespace fills {

struct Arrowhead;
struct WideLine;

/// The numbers stand in files and macros.
enum class OutlineKind : std::uint8_t { none = 1, solid = 2, dashed = 4, enhanced = 8 };

/// Lengths of dashes and gaps in turn, in units of the pen's dot length.
class DashPattern {
 public:
  static constexpr int mostElements = 10;
  static constexpr int greatestSum = 60;

  DashPattern() = default;
  DashPattern(std::initializer_list<int> elements);

  friend bool operator==(const DashPattern&, const DashPattern&) = default;

  bool isEmpty() const { return count_ == 0; }
  int size() const { return count_; }
  std::int16_t operator[](int i) const { return elements_[i]; }
  std::span<const std::int16_t> elements() const { return {elements_.data(), count_}; }
  /// Never 0, so that lengths can be divided by it.
  int sum() const;

  /// Lengths of 0 and above whose sum keeps within the greatest one. False, and no change, for
  /// others.
  bool set(int i, int length);
  /// New elements are 1.
  bool resize(int count);

 private:
  std::uint8_t count_ = 0;
  std::array<std::int16_t, mostElements> elements_{};
};

class Outline {
 public:
  /// The thinnest line that every printer shows.
  static constexpr std::int32_t hairline = 762;

  OutlineKind kind = OutlineKind::solid;
  bool behindFill = false;
  /// The width belongs to the untransformed object and grows and turns with it.
  bool scalesWithObject = false;
  bool overprints = false;
  geometry::Cap cap = geometry::Cap::flat;
  geometry::Join join = geometry::Join::mitred;
  std::int32_t width = hairline;
  colour::Colour colour = colour::Colour::black();
  /// The nib's breadth in percent of its width, 1 to 100; 100 is a round nib.
  int nibStretch = 100;
  Angle nibAngle = 0;
  DashPattern dashes;
  /// Length of one unit of the dash pattern; 0 for the width of the pen.
  std::int32_t dotLength = 0;
  /// How far into the dash pattern the line begins.
  std::int32_t dashOffset = 0;
  /// Corners sharper than this are bevelled; 0 for what holds everywhere in the program.
  Angle sharpestMitre = 0;
  std::shared_ptr<const Arrowhead> startArrow;
  std::shared_ptr<const Arrowhead> endArrow;
  /// Of enhanced outlines.
  std::shared_ptr<const WideLine> wideLine;
  Screen screen;
  /// The colour style that the colour follows; 0 for none.
  std::uint64_t colourStyle = 0;
  /// What a newer version of the program has stored in it.
  std::string unknown;

  Outline() = default;
  explicit Outline(std::int32_t width, const colour::Colour& colour = colour::Colour::black())
      : width(width), colour(colour) {}
  static Outline none();

  friend bool operator==(const Outline&, const Outline&);

  bool isNone() const { return kind == OutlineKind::none; }
};

using OutlinePtr = std::shared_ptr<const Outline>;

}  // namespace fills
