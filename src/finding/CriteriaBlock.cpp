/*
 * Moves single values between variables and little-endian bytes, with the same calls for both
 * directions: a block built from bytes reads them, a default one appends to its output. Reading
 * goes through take(), which advances one shared place and sets a lasting damage mark when bytes
 * run out. Callers can therefore run through a whole layout and ask ok() once at the end. Ranges
 * are checked on reading, not on writing.
 */
#include "module/finding/CriteriaBlock.h"

#include <algorithm>
#include <bit>
#include <cmath>

#include "base/LittleEndian.h"
#include "base/Text.h"
#include "filters/exchange/CodePages.h"

namespace finding {

namespace {

/// In which texts were kept, and the one whose bytes are the first characters of Unicode.
constexpr int westernCodePage = 1252;
constexpr int byteCodePage = 819;

bool hasHue(colour::Model model) {
  return model == colour::Model::hsb || model == colour::Model::hls;
}

}  // namespace

bool CriteriaBlock::isPresent() {
  bool is = true;
  if (isBefore(Format::v8)) return is;
  flag(is);
  return is;
}

std::string_view CriteriaBlock::take(std::size_t size) {
  // After the first failure each further call comes back empty, so no later value is taken from a
  // wrong place. moveTo() can leave `at_` beyond the end, and min() keeps the subtraction from
  // wrapping.
  if (isDamaged_ || size > in_.size() - std::min(at_, in_.size())) {
    fail();
    return {};
  }
  at_ += size;
  return in_.substr(at_ - size, size);
}

void CriteriaBlock::moveTo(std::size_t end) {
  if (isReading()) {
    if (end > in_.size()) fail();
    at_ = end;
  } else {
    out_.resize(end);
  }
}

void CriteriaBlock::word(std::int64_t& value, std::int64_t lowest, std::int64_t highest) {
  if (!isReading()) return appendNumber(out_, std::uint32_t(value));
  const std::string_view bytes = take(4);
  if (bytes.empty()) return;
  // Counts of nodes use the whole range of a word.
  const auto stored = numberAt<std::uint32_t>(bytes, 0);
  // A range of 0 to 999 reads FFFFFFFF as -1 and fails; one that goes beyond 2147483647 reads it
  // as 4294967295.
  const std::int64_t number = lowest < 0 || highest <= std::numeric_limits<std::int32_t>::max()
                                  ? std::int64_t(std::int32_t(stored))
                                  : std::int64_t(stored);
  if (number < lowest || number > highest) return fail();
  value = number;
}

void CriteriaBlock::flag(bool& value) {
  std::int64_t number = value;
  word(number, std::numeric_limits<std::int32_t>::min(), std::numeric_limits<std::int32_t>::max());
  value = number != 0;
}

void CriteriaBlock::yesNo(bool& value) {
  std::int64_t number = value ? 0 : 1;
  word(number, 0, 1);
  value = number == 0;
}

void CriteriaBlock::real(double& value, double lowest, double highest) {
  if (!isReading()) return appendNumber(out_, std::bit_cast<std::uint64_t>(value));
  const std::string_view bytes = take(8);
  if (bytes.empty()) return;
  const auto number = std::bit_cast<double>(numberAt<std::uint64_t>(bytes, 0));
  // Written as a negation because a NaN fails both comparisons and has to count as damage too.
  if (!(number >= lowest && number <= highest)) return fail();
  value = number;
}

void CriteriaBlock::text(std::string& value, std::size_t capacity) {
  if (!isReading()) {
    std::u16string letters = toUtf16(value);
    if (letters.size() >= capacity) letters.resize(capacity - 1);
    // The cut can part a surrogate pair, and then its leading half has to go as well. With a
    // capacity of 256, at most 255 units stay, so that a zero ends the text.
    const bool isTorn = !letters.empty() && letters.back() >= 0xD800 && letters.back() < 0xDC00;
    if (isTorn) letters.pop_back();
    letters.resize(capacity);
    for (const char16_t letter : letters) appendNumber(out_, std::uint16_t(letter));
    return;
  }
  const bool isWide = !isBefore(Format::v12);
  const std::string_view bytes = take(capacity * (isWide ? 2 : 1));
  std::u16string letters;
  for (std::size_t i = 0; i < bytes.size(); i += isWide ? 2 : 1) {
    const char16_t letter =
        isWide ? numberAt<std::uint16_t>(bytes, i) : numberAt<std::uint8_t>(bytes, i);
    if (letter == 0) break;
    letters += letter;
  }
  value = toUtf8(letters);
  // Up to here each byte stands as the character of its own number: 0x80 is U+0080 until code page
  // 1252 makes it the euro sign.
  if (!isWide) value = filters::readAnew(value, byteCodePage, westernCodePage);
}

void CriteriaBlock::colour(colour::Colour& value) {
  using colour::Colour;
  if (!isReading()) {
    appendNumber(out_, std::uint16_t(value.model()));
    appendNumber(out_, value.palette());
    appendNumber(out_, std::uint16_t(0));
    // Hues and numbers of inks need more than a byte.
    appendNumber(out_, std::uint16_t(value[0]));
    for (std::size_t i = 0; i < 4; ++i) appendNumber(out_, std::uint8_t(value[i]));
    return;
  }
  const std::string_view bytes = take(12);
  if (bytes.empty()) return;
  const auto model = colour::Model(numberAt<std::uint16_t>(bytes, 0));
  const auto palette = numberAt<std::uint16_t>(bytes, 2);
  std::array<std::int32_t, 4> parts{};
  for (std::size_t i = 0; i < 4; ++i) {
    const auto part = numberAt<std::uint8_t>(bytes, 8 + i);
    // Lab parts after the first are signed: a byte of 246 is -10.
    parts[i] = model == colour::Model::lab && i > 0 ? std::int8_t(part) : part;
  }
  const Colour read(model, parts, palette);
  // A hue of 300 leaves 44 in its byte, so the full number comes from the word at 6.
  const std::int32_t first = numberAt<std::uint16_t>(bytes, 6);
  value = hasHue(model) || read.isSpot() ? read.with(0, first) : read;
}

void CriteriaBlock::counted(std::string& value) {
  std::int64_t size = std::int64_t(value.size());
  // The upper limit matters for reading alone; take() then checks the size against what is left.
  word(size, 0, std::int64_t(in_.size()));
  raw(value, std::size_t(size));
}

void CriteriaBlock::raw(std::string& value, std::size_t size) {
  if (isReading()) {
    value = take(size);
  } else {
    out_ += value;
    out_.resize(out_.size() + size - value.size());
  }
}

}  // namespace finding
