// What each ink of a press prints of a page. A page that was recorded is drawn once for each plate,
// in shades of its ink: darker for more of it, and white where an object keeps others away. So
// curves, letters and gradients stay what they are.
//
//   Plates plates(rules, colours);
//   for (const Plate& plate : plates.of(page)) plates.draw(page, plate, writer);
#pragma once

#include <array>
#include <memory>
#include <string>
#include <vector>

#include "colour/Conversion.h"
#include "filters/foreign/Recording.h"

namespace foreign {

/// Areas grow a little below those that touch them, so that no paper shows between two plates that
/// don't lie exactly on each other.
struct Spreading {
  bool isOn = false;
  std::int32_t distance = unitsPerMillimetre / 10;
  /// All grow as far. Otherwise light ones do, and dark ones less: their edges are what is seen.
  bool isFixed = false;
  /// Smaller letters would lose their form; in points.
  int leastText = 18;

  friend bool operator==(const Spreading&, const Spreading&) = default;
};

struct PlateRules {
  /// Spot colours have plates of their own, or else they are mixed from the process inks.
  bool keepsInks = true;
  /// Or nothing is printed over other inks.
  bool keepsOverprint = true;
  /// What is black is printed over all that lies below it.
  bool overprintsBlack = false;
  /// In the colour of the ink, to look at; presses want black.
  bool isInColour = false;
  Spreading spreading = {};

  friend bool operator==(const PlateRules&, const PlateRules&) = default;
};

struct Plate {
  /// As presses know it: "Cyan", or the name of a spot ink.
  std::string name;
  colour::Colour ink;
  /// Its place among the process inks; 4 for a spot ink.
  std::size_t place = 4;

  bool isSpot() const { return place == 4; }
  friend bool operator==(const Plate& a, const Plate& b) { return a.name == b.name; }
};

/// A tint of the ink, from 0 to 1, as it stands on its plate.
colour::Colour shadeOf(const Plate& plate, double amount, bool isInColour);

/// Keeps what it has made of colours and pictures: use one for all pages of a job.
class Plates {
 public:
  Plates(const PlateRules& rules, std::shared_ptr<const colour::Conversion> colours);
  ~Plates();

  static const std::array<Plate, 4>& ofProcess();
  /// Those on which the page leaves ink, the process inks first.
  std::vector<Plate> of(const Recording& page);
  void draw(const Recording& page, const Plate& plate, Port& to);

 private:
  class Inside;
  class Drawer;
  std::unique_ptr<Inside> inside_;
};

}  // namespace foreign
