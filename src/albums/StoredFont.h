// A font as settings keep it: thirteen values with commas between them.
#pragma once

#include <array>
#include <optional>
#include <string>
#include <string_view>

namespace albums {

struct StoredFont {
  /// In pixels of a screen with 96 to the inch. Below zero it is that of the letters, without the
  /// room between lines.
  int height = 0;
  int weight = 0;
  int isItalic = 0;
  int isUnderlined = 0;
  int pitchAndFamily = 0;
  int escapement = 0;
  int orientation = 0;
  int isStruckOut = 0;
  int characterSet = 0;
  int outputPrecision = 0;
  int clipPrecision = 0;
  int quality = 0;
  std::string face = {};

  bool isValid() const { return height != 0 && !face.empty(); }

  friend bool operator==(const StoredFont&, const StoredFont&) = default;
};

std::string toText(const StoredFont& font);
/// An older form has only the first five numbers. None for what is no valid font.
std::optional<StoredFont> fontFrom(std::string_view text);

}  // namespace albums
