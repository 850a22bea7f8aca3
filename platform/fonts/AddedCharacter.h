// A font with one more character, drawn by the user.
#pragma once

#include <string>

#include "fonts/Face.h"

namespace fonts {

struct AddedCharacter {
  char32_t code = 0;
  /// In units of `em`, with the baseline at y = 0. It is filled wherever an odd number of its lines
  /// lies around a place.
  geometry::Path shape;
  std::int32_t advance = 0;
};

/// Whether it allows changes, and is a plain TrueType font.
bool takesCharacters(const Face& face);

/// The first code of those that are free for everybody which the face has no character for; 0 when
/// there is none left.
char32_t freeCode(const Face& face);

/// The bytes of a TrueType file: a copy of the face under the name of another family, with the
/// character. Fails for fonts that forbid changes, or whose letters are drawn in another way.
Outcome<std::string> withCharacter(const Face& face, const AddedCharacter& character,
                                   const std::string& family);

}  // namespace fonts
