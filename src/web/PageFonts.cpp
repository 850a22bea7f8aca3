/*
 * Collects the letters that texts use in each combination of family, weight and slant, and makes a
 * web font with its @font-face rule from each set. use() merely appends, so files() has to sort
 * the letters and drop repeats.
 */
#include "module/web/PageFonts.h"

#include <algorithm>

#include "fonts/Library.h"
#include "fonts/WebFont.h"
#include "module/web/Markup.h"

namespace web {

void PageFonts::use(const std::string& family, fonts::Style style, std::u32string_view letters) {
  letters_[{family, style.weight, style.italic}] += letters;
}

std::vector<PageFonts::File> PageFonts::files() const {
  std::vector<File> files;
  for (const auto& [key, used] : letters_) {
    const fonts::Found found =
        fonts::Library::installed().find(key.family, {.weight = key.weight, .italic = key.italic});
    // A substitute would reach the browser under the name of the missing family, so such a font is
    // left out.
    if (!found.face || found.isSubstitute) continue;
    // Several blanks become those that don't break.
    std::u32string letters = used + U"\u00A0 ";
    std::ranges::sort(letters);
    // unique() drops only neighbouring repeats, which is why the letters are sorted first: "abca"
    // becomes "aabc", then "abc".
    letters.erase(std::unique(letters.begin(), letters.end()), letters.end());
    auto font = fonts::webFont(*found.face, letters);
    if (!font) continue;
    files.push_back({*std::move(font), "\t@font-face { font-family: '" +
                                           escapedInStyle(key.family) +
                                           "'; font-weight: " + std::to_string(key.weight) +
                                           "; font-style: " + (key.italic ? "italic" : "normal") +
                                           "; src: url('%1') format('woff2') }\r\n"});
  }
  return files;
}

}  // namespace web
