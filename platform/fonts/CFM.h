// Fonts by number. A number stands for the name of a family, whether that is installed or not, and
// keeps its meaning as long as the program runs. Files and documents have names.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "fonts/Library.h"

struct CFMFACE {
  int number = -1;
  std::string name;
  /// Empty when the family is not installed; texts in it are shown in another one.
  fonts::StyleSet styles;
  bool isSymbol = false;
  bool isFixedPitch = false;
  bool isEastAsian = false;
  bool isRightToLeft = false;

  bool isInstalled() const { return !styles.isEmpty(); }
};

/// Makes a number for a name that has none.
int fontNumber(std::string_view family);
/// Nothing for a number that was never given.
std::optional<CFMFACE> faceNumbered(int number);
/// Only of installed families; -1 for others.
int installedFontNumber(std::string_view family);
int defaultFontNumber();
/// The family that suits a language best; "ja" gives one with Japanese letters.
int CFMFindFontForLanguageID(const std::string& language);
/// A family that has a character, as close as possible to the one given.
int familyWith(char32_t character, int number, const std::string& language);
/// Fonts may have been installed or removed. Whether any were: then lists are to be read again, and
/// texts to be set anew.
bool lookForNewFonts();

/// One font at one size, to measure and draw single letters. All measures are document units.
class CFMAccess {
 public:
  CFMAccess(std::shared_ptr<const fonts::Face> face, std::int32_t size)
      : face_(std::move(face)), scale_(double(size) / fonts::em) {}

  const fonts::Face& face() const { return *face_; }
  double CFMGetCharWidths(char32_t character) const;
  /// Around the ink, with the baseline at y = 0.
  Rect CFMGetCharExtents(char32_t character) const;
  /// Empty for characters without a picture.
  geometry::Path CFMGetCharOutline(char32_t character) const;

 private:
  std::shared_ptr<const fonts::Face> face_;
  double scale_;
};

/// Nothing when no font is installed at all. A missing one is replaced by another.
std::optional<CFMAccess> CFMBeginFontAccess(int number, fonts::Style style, std::int32_t size);
