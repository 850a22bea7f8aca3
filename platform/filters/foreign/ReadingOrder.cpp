/*
 * Converts between the order in which letters stand on a page and the order in which they are
 * read. On the way in, putInReadingOrder() turns characters seen from left to right into read
 * ones; asOnPage() prepares the characters of one letter for that. On the way out,
 * placedFromLeft() lays out a text, lets Parting cut it where the direction changes, and then
 * checks each part by itself, as its neighbours no longer shape it. Letters are kept from left to
 * right throughout, and each names its character by a byte offset into the UTF-8 text.
 */
#include "filters/foreign/ReadingOrder.h"

#include <unicode/normalizer2.h>
#include <unicode/ubidi.h>
#include <unicode/uchar.h>
#include <unicode/utf8.h>

#include <algorithm>
#include <memory>

#include "base/Text.h"
#include "filters/foreign/Letters.h"

namespace foreign {

namespace {

/// Quick for the texts that have nothing of the kind: the first byte of Hebrew, and of all that
/// runs left.
bool mayRunLeft(std::string_view text) {
  // Later bytes of a UTF-8 character are at most 0xBF and cannot match. A match is only a hint:
  // "€" begins with 0xE2 and matches too, so callers that must be sure test the characters.
  return std::ranges::any_of(text, [](char c) { return static_cast<unsigned char>(c) >= 0xD6; });
}

// Digits, blanks and most signs run neither left nor right, so that "not left" is a weaker test
// than runsRight().
bool runsLeft(char32_t c) {
  const UCharDirection direction = u_charDirection(UChar32(c));
  return direction == U_RIGHT_TO_LEFT || direction == U_RIGHT_TO_LEFT_ARABIC;
}

bool runsRight(char32_t c) {
  return u_charDirection(UChar32(c)) == U_LEFT_TO_RIGHT;
}

/// Some files name the shape that a letter has between its neighbours, and not the letter.
std::u16string withoutShapes(const std::u16string& text) {
  UErrorCode error = U_ZERO_ERROR;
  const icu::Normalizer2* const normalizer = icu::Normalizer2::getNFKCInstance(error);
  if (U_FAILURE(error)) return text;
  std::u16string result;
  for (const char16_t c : text) {
    // Only these ranges are normalized, so that "²" or the Latin ligature "ﬁ" stays as it is. One
    // shape may give several letters: U+FEFB becomes lam and alef.
    const bool isShape = (c >= 0xFB1D && c <= 0xFDFF) || (c >= 0xFE70 && c <= 0xFEFC);
    if (!isShape) {
      result += c;
      continue;
    }
    const icu::UnicodeString letters = normalizer->normalize(icu::UnicodeString(c), error);
    if (U_SUCCESS(error)) result.append(letters.getBuffer(), std::size_t(letters.length()));
  }
  return result;
}

char32_t characterOf(const Text& text, const Letter& letter) {
  UChar32 c = 0;
  // Checks no bounds: the offset must lie within the text, and the text must be valid UTF-8.
  U8_GET_UNSAFE(text.characters.data(), letter.character, c);
  return char32_t(c);
}

using Order = std::unique_ptr<UBiDi, decltype(&ubidi_close)>;

/// Parts a text where its letters change their direction.
class Parting {
 public:
  // Keeps references, so the text must outlive this object and stay unchanged. parts() and words()
  // move their result out, which makes each object good for one call.
  explicit Parting(const Text& text) : text_(text), letters_(text.letters) {}

  // Compares the order of the letters with the one that a program would give the same characters
  // in a line that begins at the left. There must be at least one letter.
  bool isNeeded() const {
    if (!mayRunLeft(text_.characters) && std::ranges::is_sorted(letters_, {}, &Letter::character))
      return isTurnedAlone(0, letters_.size());
    const std::u16string read = toUtf16(text_.characters);
    const Order order(ubidi_open(), ubidi_close);
    UErrorCode error = U_ZERO_ERROR;
    ubidi_setPara(order.get(), read.data(), int(read.size()), UBIDI_LTR, nullptr, &error);
    std::vector<std::int32_t> places(read.size());
    // For each UTF-16 unit, the position at which it would be shown.
    ubidi_getLogicalMap(order.get(), places.data(), &error);
    // The text then stays in one part.
    if (U_FAILURE(error)) return false;
    // By byte, as letters tell their characters.
    std::vector<std::int32_t> placeOf(text_.characters.size() + 1, std::int32_t(read.size()));
    std::size_t unit = 0;
    for (std::size_t byte = 0; byte < text_.characters.size() && unit < places.size();) {
      placeOf[byte] = places[unit];
      const std::size_t size = U8_COUNT_TRAIL_BYTES_UNSAFE(text_.characters[byte]) + 1;
      byte += size;
      // Characters of four bytes take two units in UTF-16, all others one. For a Hebrew letter, a
      // digit and an emoji, bytes 0, 2 and 3 match units 0, 1 and 2.
      unit += size == 4 ? 2 : 1;
    }
    // Equal places are in order, so several shapes of one character do not call for parting.
    return !std::ranges::is_sorted(letters_, {},
                                   [&](const Letter& letter) { return placeOf[letter.character]; });
  }

  // Walks the letters from left to right and gathers stretches whose places in the text only rise
  // or only fall. Falling ones are read leftwards and keep their characters in reading order.
  std::vector<Text> parts() {
    for (std::size_t from = 0, to = 0; from < letters_.size(); from = to) {
      to = behind(from);
      const bool isLeft =
          runsLeft(at(from)) || (to < letters_.size() && place(to) < place(from) && !isRight(to));
      // This may take the first digit of a number along. With places 6, 5, 3, 4, 2, 0, where 3 and
      // 4 are digits, it stops before 4; the step back below then frees 3, and the number becomes
      // a stretch of its own.
      while (to < letters_.size() && (isLeft ? place(to) < place(to - 1) && !isRight(to)
                                             : place(to) > place(to - 1) && !runsLeft(at(to))))
        to = behind(to);
      if (!isLeft) {
        // A bracket drawn turned needs the character that it looks like; addRead() would keep the
        // one from the text.
        isTurnedAlone(from, to) ? addSeen(from, to) : addRead(from, to);
        continue;
      }
      // A number begins with what still seemed to go on to the left.
      if (to < letters_.size() && place(to) > place(to - 1) && !runsLeft(at(to - 1)) &&
          place(to - 1) != place(from))
        for (const std::uint32_t begin = place(to - 1); place(to - 1) == begin;) --to;
      // Signs at the ends would change sides.
      std::size_t first = from, last = to;
      while (first < to && !runsLeft(at(first))) ++first;
      while (last > first && !runsLeft(at(last - 1))) --last;
      // Where no letter of the stretch runs left, `first` and `last` both equal `to`, and all of
      // it goes out as seen.
      addSeen(from, first);
      addRead(first, last);
      addSeen(last, to);
    }
    return std::move(parts_);
  }

  // Cuts wherever blanks begin or end, and leaves the blanks out. The letters must be there
  // already, as nothing is laid out here.
  std::vector<Text> words() {
    const auto isBlank = [&](std::size_t letter) { return at(letter) == U' '; };
    for (std::size_t from = 0, to = 0; from < letters_.size(); from = to) {
      to = behind(from);
      while (to < letters_.size() && isBlank(to) == isBlank(from)) to = behind(to);
      if (!isBlank(from)) addRead(from, to);
    }
    return std::move(parts_);
  }

 private:
  std::uint32_t place(std::size_t letter) const { return letters_[letter].character; }
  char32_t at(std::size_t letter) const { return characterOf(text_, letters_[letter]); }
  bool isRight(std::size_t letter) const { return runsRight(at(letter)); }
  // True for a range that holds one character only, however many shapes it has, and shows it as
  // its mirror image.
  bool isTurnedAlone(std::size_t from, std::size_t to) const {
    return place(from) == place(to - 1) && turnedBracket(text_, letters_[from]) != 0;
  }
  /// Where the letters of other characters begin.
  std::size_t behind(std::size_t letter) const {
    // Steps over all shapes of one character, so that a cut never falls between them.
    std::size_t next = letter + 1;
    while (next < letters_.size() && place(next) == place(letter)) ++next;
    return next;
  }

  /// Those of a letter that have no place of their own.
  std::string_view accents(std::size_t letter) const {
    const std::string_view all = text_.characters;
    std::size_t begin = place(letter);
    U8_FWD_1(all.data(), begin, all.size());
    std::size_t end = begin;
    // `end` moves on only after a mark, so that the first other character is left out: for "e",
    // U+0301 and "x" the result is the two bytes of the accent.
    for (std::size_t next = begin; next < all.size(); end = next) {
      UChar32 c = 0;
      U8_NEXT(all.data(), next, all.size(), c);
      if ((U_GET_GC_MASK(c) & U_GC_M_MASK) == 0) break;
    }
    return all.substr(begin, end - begin);
  }

  Text part(std::size_t from, std::size_t to) const {
    // Letters keep their x as it was in the whole text; only their characters are still to be set
    // by the caller.
    Text part = text_;
    part.letters.assign(letters_.begin() + std::ptrdiff_t(from),
                        letters_.begin() + std::ptrdiff_t(to));
    // In filled lines there is more room behind a word.
    double end = letters_[from].x;
    for (const Letter& letter : part.letters)
      end = std::max(end, letter.x + text_.face->advance(letter.glyph) * text_.size / fonts::em);
    // From the first letter to the farthest right edge: with the first at 10 and another at 30
    // that is 5 wide, this gives 25.
    part.width = end - letters_[from].x;
    // Blank parts are never stored, so the mark passes to the first part that is kept.
    part.beginsNextLine = text_.beginsNextLine && parts_.empty();
    return part;
  }
  void add(Text part) {
    if (part.characters.find_first_not_of(' ') != std::string::npos)
      parts_.push_back(std::move(part));
  }
  // Cuts the characters out as they are read. The places may fall, so the least and the greatest
  // are looked for.
  void addRead(std::size_t from, std::size_t to) {
    if (from == to) return;
    Text part = this->part(from, to);
    const auto [first, last] = std::ranges::minmax(part.letters, {}, &Letter::character);
    std::size_t end = text_.characters.size();
    // The cut reaches to the next character that has a letter, and takes along those without one.
    // Where "fix" has one shape for "fi", the letters are at 0 and 2, and the first gets both
    // characters.
    for (const Letter& letter : letters_)
      if (letter.character > last.character) end = std::min<std::size_t>(end, letter.character);
    part.characters = text_.characters.substr(first.character, end - first.character);
    // `first` is a copy, and so still holds the old offset while the letters are moved.
    for (Letter& letter : part.letters) letter.character -= first.character;
    add(std::move(part));
  }
  // Writes the characters anew in the order of the letters, each once, with its accents behind it.
  // Signs of one byte at 7 and 5 come to be at 0 and 1.
  void addSeen(std::size_t from, std::size_t to) {
    if (from == to) return;
    Text part = this->part(from, to);
    part.characters.clear();
    for (std::size_t i = from, next = 0; i < to; i = next) {
      next = behind(i);
      for (std::size_t k = i; k < next; ++k)
        part.letters[k - from].character = std::uint32_t(part.characters.size());
      const char32_t turned = turnedBracket(text_, letters_[i]);
      part.characters += toUtf8(std::u32string(1, turned != 0 ? turned : at(i)));
      part.characters += accents(i);
    }
    add(std::move(part));
  }

  const Text& text_;
  const std::vector<Letter>& letters_;
  std::vector<Text> parts_;
};

/// Letters of a word may stand in several texts, each by itself on a curve, and have the shapes
/// that join them all the same. Shapes that no characters have leave none.
void joinBeside(Text& text) {
  if (!mayRunLeft(text.characters)) return;
  // Words of both directions are whole ones.
  const std::u32string letters = toUtf32(text.characters);
  // Shapes are compared below without regard to order, which would tell too little here.
  if (std::ranges::any_of(letters, runsLeft) && std::ranges::any_of(letters, runsRight)) return;
  const fonts::GlyphId blank = text.face->glyph(U' ');
  const auto shapesOf = [&](const Text& shaped) {
    std::vector<fonts::GlyphId> shapes;
    for (const Letter& letter : shaped.letters)
      if (letter.glyph != blank) shapes.push_back(letter.glyph);
    // Numbers stand the other way round where all is read as one.
    std::ranges::sort(shapes);
    return shapes;
  };
  const std::vector<fonts::GlyphId> wanted = shapesOf(text);
  constexpr std::string_view none, joiner = "\u200D";
  // The plain text comes first, so that a joiner is added only where the shapes need one.
  for (const auto& [before, behind] : {std::pair(none, none), std::pair(joiner, none),
                                       std::pair(none, joiner), std::pair(joiner, joiner)}) {
    Text tried{.characters = std::string(before) + text.characters + std::string(behind),
               .family = text.family,
               .style = text.style,
               .size = text.size};
    if (shapesOf(withLetters(tried)) != wanted) continue;
    text.characters = std::move(tried.characters);
    // The joiner takes three bytes in UTF-8: with one in front, a letter at 2 moves to 5. One
    // behind moves nothing.
    for (Letter& letter : text.letters) letter.character += std::uint32_t(before.size());
    return;
  }
  // Signs of text that runs down have shapes of their own; a ligature is as good as its letters.
  const Text usual{
      .characters = text.characters, .family = text.family, .style = text.style, .size = text.size};
  // As many shapes, but other ones: without characters the part goes out as curves. Where the
  // number differs, the characters are kept.
  if (shapesOf(withLetters(usual)).size() == wanted.size()) text.characters.clear();
}

}  // namespace

bool hasLettersThatRunLeft(std::string_view text) {
  return mayRunLeft(text) && std::ranges::any_of(toUtf32(std::string(text)), runsLeft);
}

void putInReadingOrder(Text& text) {
  if (!hasLettersThatRunLeft(text.characters)) return;
  // ICU keeps a pointer to these units and does not copy them, so they must last until the text is
  // written out.
  const std::u16string seen = toUtf16(text.characters);
  const Order order(ubidi_open(), ubidi_close);
  UErrorCode error = U_ZERO_ERROR;
  // Mode and options only take effect in ubidi_setPara(), and must be set before it.
  ubidi_setReorderingMode(order.get(), UBIDI_REORDER_INVERSE_LIKE_DIRECT);
  // Else numbers behind a word that runs left would come to stand before it.
  ubidi_setReorderingOptions(order.get(), UBIDI_OPTION_INSERT_MARKS);
  ubidi_setPara(order.get(), seen.data(), int(seen.size()), UBIDI_LTR, nullptr, &error);
  // The inserted marks can make the result longer than what was seen, so its length is asked for.
  std::u16string read(std::size_t(ubidi_getResultLength(order.get())), u'\0');
  const int size =
      ubidi_writeReordered(order.get(), read.data(), int(read.size()), UBIDI_DO_MIRRORING, &error);
  if (U_FAILURE(error)) return;
  read.resize(std::size_t(size));
  // Shapes are replaced only now: the two letters of a ligature come in reading order, and
  // reordering would swap them.
  text.characters = toUtf8(withoutShapes(read));
  // They were told from left to right too.
  text.blanks.clear();
}

std::string asOnPage(std::string_view characters) {
  if (!mayRunLeft(characters)) return std::string(characters);
  std::u32string letters = toUtf32(std::string(characters));
  // putInReadingOrder() turns the whole line round later, which brings these back into the order
  // in which they are read.
  if (letters.size() > 1 && std::ranges::any_of(letters, runsLeft)) std::ranges::reverse(letters);
  return toUtf8(letters);
}

char32_t turnedBracket(const Text& text, const Letter& letter) {
  const char32_t c = characterOf(text, letter), turned = char32_t(u_charMirror(UChar32(c)));
  // The font decides: "(" counts as turned only if its letter has the shape of ")". Characters
  // without a mirror image give 0.
  return turned != c && letter.glyph == text.face->glyph(turned) ? turned : 0;
}

std::vector<Text> placedFromLeft(const Text& text) {
  Text whole = withLetters(text);
  // Parting looks at the first letter without asking whether there is one.
  if (whole.letters.empty()) return {std::move(whole)};
  Parting parting(whole);
  std::vector<Text> parts = parting.isNeeded() ? parting.parts() : std::vector{whole};
  for (Text& part : parts) joinBeside(part);
  return parts;
}

std::vector<Text> wordsOf(const Text& text) {
  return Parting(text).words();
}

}  // namespace foreign
