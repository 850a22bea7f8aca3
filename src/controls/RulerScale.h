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
  };

  explicit RulerScale(const RulerPlace& place);

  /// Those between two pixels, and one beyond each so that their labels are seen.
  std::vector<Tick> ticks(double from, double to) const;

  /// Between values that are written, in the ruler's unit; 0 when there is no room for any.
  double step() const { return step_; }
  /// Between neighbouring ticks, in document units.
  double minorStep() const;

 private:
  std::string labelOf(long long index) const;

  RulerPlace place_;
  /// The unit is parted by this number, over and over.
  int divisions_ = 10;
  double step_ = 0;
  double pixelsPerStep_ = 0;
};
