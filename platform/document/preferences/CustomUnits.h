// Measuring units that a user has defined, as settings and drawings keep them. A unit's code is its
// place in a list that each user has for himself: a drawing brings the list to which its codes
// belong.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "base/Units.h"

namespace document {

/// All that there are now, each on a line.
std::string customUnitsText();
std::vector<units::Custom> customUnitsFrom(const std::string& text);

/// What the codes of a stored drawing mean here.
class StoredUnits {
 public:
  explicit StoredUnits(const std::string& text) : all_(customUnitsFrom(text)) {}

  /// Whether all codes are the same.
  bool areKnown() const;
  /// One that nobody has here is defined, under a free name.
  Unit here(Unit stored);

 private:
  std::vector<units::Custom> all_;
  std::map<Unit, Unit> here_;
};

}  // namespace document
