// Which values a ruler writes, and where its ticks stand.
#pragma once

#include <string>
#include <vector>

#include "base/Units.h"

/// How a ruler lies on the drawing.
struct RulerPlace {
  Unit unit = Unit::millimetre;
  /// Pixels of the window where the ruler reads 0, and how many make a document unit: negative
  /// where values grow towards the left or the top.
  double origin = 0;
  double pixelsPerUnit = 0;
  /// What a document unit stands for in the world that is drawn.
  double worldScale = 1;
  /// Of the unit "pixel".
  Resolution resolution = {};
  /// Into how many parts ticks divide a step; 0 for as many as the unit has.
  int divisions = 0;
  /// Values of units that are not divided by ten are written as fractions.
  bool showsFractions = true;

  friend bool operator==(const RulerPlace&, const RulerPlace&) = default;
};

/// Values are so far from each other that they can be read at any zoom, and always round ones:
/// halves and quarters of an inch, tenths and fifths of a millimetre.
class RulerScale {
 public:
  struct Tick {
    double pixel = 0;
    /// In sixteenths of the longest.
    int length = 16;
    /// Empty for the ticks between.
    std::string label;
    /// How many steps from the origin a labelled one stands.
    long long index = 0;
  };

  explicit RulerScale(const RulerPlace& place);

  /// Those between two pixels, and one beyond each so that their labels are seen.
  std::vector<Tick> ticks(double from, double to) const;

  /// Between values that are written, in the ruler's unit; 0 when there is no room for any.
  double step() const { return step_; }
  /// Every so many steps there is room for a label of a width, in pixels.
  long long labelInterval(int width) const;

 private:
  std::string labelOf(long long index) const;

  RulerPlace place_;
  /// The unit is parted by this number, over and over.
  int divisions_ = 10;
  double step_ = 0;
  double pixelsPerStep_ = 0;
};
