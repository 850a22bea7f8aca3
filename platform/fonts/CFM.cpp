#include "fonts/CFM.h"

#include <deque>
#include <mutex>
#include <unordered_map>

#include "base/Text.h"

using fonts::Library;

namespace {

class Names {
 public:
  int numberOf(std::string_view family) {
    const std::lock_guard lock(mutex_);
    const auto [place, isNew] = numbers_.try_emplace(toLower(family), int(names_.size()));
    if (isNew) names_.emplace_back(family);
    return place->second;
  }
  std::optional<std::string> name(int number) {
    const std::lock_guard lock(mutex_);
    if (number < 0 || number >= int(names_.size())) return std::nullopt;
    return names_[number];
  }

 private:
  std::mutex mutex_;
  std::unordered_map<std::string, int> numbers_;
  std::deque<std::string> names_;
};

Names& names() {
  static Names names;
  return names;
}

CFMFACE faceOf(int number, const fonts::Family& family) {
  return {.number = number,
          .name = family.name,
          .styles = family.styles,
          .isSymbol = family.isSymbol,
          .isFixedPitch = family.isFixedPitch,
          .isEastAsian = family.isEastAsian,
          .isRightToLeft = family.isRightToLeft};
}

/// A character that only fonts for the language have.
char32_t sampleOf(const std::string& language) {
  const std::string code = language.substr(0, language.find('-'));
  if (code == "ja") return U'\u3042';
  if (code == "ko") return U'\uAC00';
  if (code == "zh") return U'\u7684';
  if (code == "ar" || code == "fa" || code == "ur") return U'\u0639';
  if (code == "he" || code == "yi") return U'\u05D0';
  if (code == "ru" || code == "uk" || code == "bg" || code == "sr") return U'\u0436';
  if (code == "el") return U'\u03BB';
  if (code == "th") return U'\u0E01';
  if (code == "hi" || code == "mr" || code == "ne") return U'\u0915';
  return U'a';
}

}  // namespace

int fontNumber(std::string_view family) {
  return names().numberOf(family);
}

std::optional<CFMFACE> faceNumbered(int number) {
  const auto name = names().name(number);
  if (!name) return std::nullopt;
  if (const auto family = Library::installed().family(*name)) return faceOf(number, *family);
  CFMFACE missing;
  missing.number = number;
  missing.name = *name;
  return missing;
}

int installedFontNumber(std::string_view family) {
  return Library::installed().family(family) ? fontNumber(family) : -1;
}

int defaultFontNumber() {
  return fontNumber(Library::installed().defaultFamily());
}

int CFMFindFontForLanguageID(const std::string& language) {
  return familyWith(sampleOf(language), defaultFontNumber(), language);
}

int familyWith(char32_t character, int number, const std::string& language) {
  const auto name = names().name(number);
  const Library& library = Library::installed();
  const auto face =
      library.findFor(character, name.value_or(library.defaultFamily()), {}, language);
  return face ? fontNumber(face->family()) : number;
}

bool lookForNewFonts() {
  return Library::installed().refresh();
}

double CFMAccess::CFMGetCharWidths(char32_t character) const {
  return face_->advance(face_->glyph(character)) * scale_;
}

Rect CFMAccess::CFMGetCharExtents(char32_t character) const {
  return Matrix::scaling(scale_, scale_).mapBox(face_->outline(face_->glyph(character)).box);
}

geometry::Path CFMAccess::CFMGetCharOutline(char32_t character) const {
  geometry::Path path = face_->outline(face_->glyph(character)).path;
  path.transform(Matrix::scaling(scale_, scale_));
  return path;
}

std::optional<CFMAccess> CFMBeginFontAccess(int number, fonts::Style style, std::int32_t size) {
  const Library& library = Library::installed();
  const auto face =
      library.find(names().name(number).value_or(library.defaultFamily()), style).face;
  if (!face) return std::nullopt;
  return CFMAccess(face, size);
}
