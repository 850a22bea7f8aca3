/*
 * Draws a line of text in a given font into a small bitmap, or returns an empty one if the library
 * finds only a substitute. The words are settled first, then laid out and scaled to the picture's
 * height. The painting's pixels are copied into the bitmap at the end.
 */
#include "panels/FontSample.h"

#include <algorithm>

#include "base/Strings.h"
#include "base/Text.h"
#include "display/Painting.h"
#include "fills/Fill.h"
#include "names/texts/text.h"
#include "text/Layout.h"

namespace panels {

namespace {

constexpr std::size_t ownLetters = 12;
// Of the picture's height.
constexpr double typeSize = 0.64;
constexpr double baseline = 0.72;

// Tries the wanted words, then the program's own sample text; one missing letter rules a text out,
// and so does emptiness. Spaces need no glyph.
std::string wordsFor(const fonts::Face& face, const std::string& wanted) {
  for (const std::string& words : {wanted, loadString(texts::fontSample)}) {
    const std::u32string characters = toUtf32(words);
    const auto isThere = [&](char32_t c) { return c == U' ' || face.has(c); };
    if (!characters.empty() && std::ranges::all_of(characters, isThere)) return words;
  }
  return toUtf8(face.someCharacters(ownLetters));
}

}  // namespace

CBitmap fontSample(const std::string& family, const std::string& words, PixelSize size,
                   double scale) {
  const fonts::Found found = fonts::Library::installed().find(family, {});
  if (found.isSubstitute) return {};
  text::CharacterFormat look;
  for (text::Type& type : look.types) type.family = family;
  const auto layout =
      text::Layout::of(text::Story::of(wordsFor(*found.face, words), look), {text::Frame()});

  CBitmap sample(size, scale);
  const PixelSize all = sample.picture().size();
  const double zoom = all.height * typeSize / look.types[0].size;
  // Letters count upwards and pixels downwards, hence the minus. At 50 pixels high, the type is 32
  // pixels and its baseline lies at 36; the 1 moves it in from the left edge.
  display::Painting painting(all, {zoom, 0, 1, 0, -zoom, std::round(all.height * baseline)});
  const text::Contents contents = layout->contents(0);
  painting.port().text({.glyphs = contents.glyphs,
                        .layout = layout,
                        .fill = std::make_shared<const fills::Fill>(colour::Colour::rgb(0, 0, 0))});
  sample.picture().put({0, 0, all.width, all.height}, painting.finish().pixels);
  return sample;
}

}  // namespace panels
