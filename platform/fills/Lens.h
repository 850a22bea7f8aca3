// What an object does to the picture below it: it lets it shine through, or shows it changed.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>

#include "colour/Colour.h"
#include "fills/Fill.h"

namespace fills {

/// How the colours of an object and of what lies below it become one. The numbers stand in files
/// and macros.
enum class MergeMode : std::uint8_t {
  normal = 0,
  multiply,
  screen,
  overlay,
  darken,
  lighten,
  dodge,
  burn,
  hardLight,
  softLight,
  difference,
  exclusion,
  hue,
  saturation,
  colour,
  luminosity,
};
constexpr MergeMode lastValue(MergeMode) {
  return MergeMode::luminosity;
}

struct Transparency {
  enum class Part : std::uint8_t { all = 0, fill, outline };

  /// Of one colour, or a fountain, pattern or texture in grey: white covers, black lets all
  /// through.
  FillPtr levels = {};
  /// In percent: of the whole object where the levels are of one colour; else of what is white, and
  /// `end` of what is black in patterns and textures. Fountains need neither.
  double start = 50;
  double end = 100;
  MergeMode mergeMode = MergeMode::normal;
  Part part = Part::all;
  /// What a newer version of the program has stored in it.
  std::string unknown = {};

  /// Whether anything below shines through.
  bool isClear() const { return levels || start > 0 || mergeMode != MergeMode::normal; }

  friend bool operator==(const Transparency& a, const Transparency& b) {
    return (a.levels == b.levels || (a.levels && b.levels && *a.levels == *b.levels)) &&
           a.start == b.start && a.end == b.end && a.mergeMode == b.mergeMode && a.part == b.part &&
           a.unknown == b.unknown;
  }
};

/// The numbers stand in macros.
enum class LensKind : std::uint8_t {
  magnify = 0,
  fishEye,
  wireframe,
  limitColour,  ///< only black and the colour get through
  addColour,    ///< as coloured light does
  invert,
  brighten,
  tintedGrey,
  heatMap,
  transparency,  ///< a film of the colour
  mapColours,    ///< greys become the way from one colour to the other
};

struct Lens {
  LensKind kind = LensKind::transparency;
  /// A factor for magnify, from -1000 to 1000 for fishEye, else percent.
  double rate = 50;
  /// No colour where a wireframe keeps the colours of the objects.
  colour::Colour first = {};
  colour::Colour second = {};
  /// From the first to the second colour.
  FountainBlend way = FountainBlend::straight;
  /// The place of the page that the lens shows, instead of what lies below it.
  std::optional<Point> viewPoint = {};
  /// Without it, only objects are seen through the lens, not the empty page.
  bool changesPage = true;
  /// What the colours become when a wireframe shows them again.
  colour::Colour firstAgain = {};
  colour::Colour secondAgain = {};
  /// What a newer version of the program has stored in it.
  std::string unknown = {};

  friend bool operator==(const Lens&, const Lens&) = default;
};

}  // namespace fills
