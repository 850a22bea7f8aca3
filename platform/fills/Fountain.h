// A fill that runs from colour to colour.
#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "colour/Colour.h"
#include "fills/Screen.h"

namespace fills {

/// The numbers stand in files and macros.
enum class FountainType : std::uint8_t { linear = 1, radial, conical, square };

/// How two colours blend: straight, or through the colours that lie between them on the colour
/// circle. A fountain with colours between the first and the last one is always `stops`.
enum class FountainBlend : std::uint8_t { straight, clockwise, anticlockwise, stops };
constexpr FountainBlend lastValue(FountainBlend) {
  return FountainBlend::stops;
}

/// A colour on the way from one to another, of which `part` is done, from 0 to 1.
colour::Colour between(const colour::Colour& from, const colour::Colour& to, FountainBlend way,
                       double part);

/// A colour at a place from 0 to 100.
struct Stop {
  colour::Colour colour;
  int position = 0;

  friend bool operator==(const Stop&, const Stop&) = default;
};

/// Where a fountain begins and ends when it was laid by hand: in parts of the object's box, from 0
/// at its left and its bottom to 1.
struct FountainSpan {
  RealPoint start;
  RealPoint end{1, 0};
  /// How far it reaches across that way, in parts of its length: ellipses in place of circles.
  double breadth = 1;
  /// Where the last colour of a radial fountain stands, when not in the centre: along the way and
  /// across it, in parts of the distance to the edge.
  RealPoint light{};

  friend bool operator==(const FountainSpan&, const FountainSpan&) = default;
};

struct Fountain {
  static constexpr int mostStops = 101;
  static constexpr int mostSteps = 999;
  static constexpr int greatestEdgePad = 49;

  FountainType type = FountainType::linear;
  FountainBlend blend = FountainBlend::straight;
  /// Relative to the object: the object's rotation comes on top. Radial fountains have none.
  Angle angle = 0;
  /// In percent of the object's box. Linear fountains have none.
  int centreX = 0;
  int centreY = 0;
  /// Plain colour at both ends, in percent of the length. Conical fountains have none.
  int edgePad = 0;
  /// Where the two colours are equally strong, in percent of the way.
  int midPoint = 50;
  /// Bands of one colour; 0 for as many as drawing takes.
  int steps = 0;
  /// Stands in the place of angle, centre and edge pad.
  std::optional<FountainSpan> span;
  /// 2 to 101, from position 0 up to 100, each at a place of its own.
  std::vector<Stop> stops{{colour::Colour::black(), 0}, {colour::Colour::white(), 100}};
  Screen screen;

  friend bool operator==(const Fountain&, const Fountain&) = default;

  /// Puts a colour at a place: on the stop that is there, or as a new one. False outside 0 to 100.
  bool setColour(int position, const colour::Colour& colour);
  /// The first and the last stop stay.
  bool removeStop(int position);
  bool isValid() const;
};

}  // namespace fills
