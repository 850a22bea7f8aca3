// What takes the place of what in fills, outlines and letters. Whether an object is concerned is
// asked of the change itself: so all that is found can be replaced, and nothing else is touched.
#pragma once

#include <variant>

#include "document/Draft.h"
#include "module/finding/ObjectTest.h"

namespace finding {

/// Where colours are replaced.
struct ColourPlaces {
  /// Else in fills.
  bool inOutlines = false;
  // Beside fills of one colour.
  bool inFountains = true;
  bool inPatterns = true;
  /// Black-and-white ones show the colours of their object.
  bool inBitmaps = true;

  friend bool operator==(const ColourPlaces&, const ColourPlaces&) = default;
};

struct ColourReplacement {
  ColourPlaces places;
  colour::Colour from = colour::Colour::black();
  colour::Colour to = colour::Colour::white();
};

struct ModelReplacement {
  ColourPlaces places;
  /// Empty for all colours.
  ColourGroups from;
  colour::Model to = colour::Model::cmyk;
};

struct OutlineReplacement {
  OutlineTest from;
  /// Of this the width, the overprint and whether it scales with its object.
  OutlineTest to;
};

/// All but words.
struct LetterReplacement {
  LetterTest from;
  LetterTest to;
};

using Replacement =
    std::variant<ColourReplacement, ModelReplacement, OutlineReplacement, LetterReplacement>;

/// Whether anything would change that the user sees as his own.
ObjectTest changes(const Replacement& replacement, const document::Version& version);

struct Replaced {
  std::size_t count = 0;
  std::size_t locked = 0;
};
/// As one step. Locked objects, and those that are gone, are passed over.
Outcome<Replaced> ApplyReplacement(ZAdadTransDoc& document, const Replacement& replacement,
                                   const std::vector<document::NodeId>& objects);

}  // namespace finding
