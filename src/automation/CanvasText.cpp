// A canvas is written as its size and its rows, or in their place the lengths of runs of equal
// dots, whichever is shorter. Repetitions in these bytes are packed; then each byte becomes a
// letter, or two digits where it is none.
#include "module/automation/CanvasText.h"

#include <algorithm>
#include <utility>

using fills::DotPattern;

namespace {

using Bytes = std::basic_string<std::uint8_t>;

constexpr std::size_t sizeBytes = 4;
// The size and the rows of the widest canvas: 4 + 256 * 256 / 8 = 8196. unpacked() lets nothing
// grow beyond it.
constexpr std::size_t mostBytes = sizeBytes + widestCanvas * widestCanvas / 8;
constexpr std::uint8_t isRaw = 0x80;

// Each item begins with its kind and a count, which stands in the next byte when it is large.
enum Kind : std::uint8_t { block = 0x00, literal = 0x40, ones = 0x80, run = 0xC0 };
constexpr std::uint8_t countBits = 0x3F;
constexpr std::size_t mostInItem = 255;

/// Rows end with whole pairs of bytes, and a dot is white.
Bytes rowsOf(const DotPattern::Dots& dots) {
  // A width of 17 gives 32 / 16 * 2 = 4 bytes to a row. The leftmost dot is the highest bit, and
  // the bits past the width stay 0.
  const std::size_t rowBytes = std::size_t(dots.width + 15) / 16 * 2;
  Bytes rows(rowBytes * dots.height, 0);
  for (int y = 0; y < dots.height; ++y)
    for (int x = 0; x < dots.width; ++x)
      if (!dots.at(x, y)) rows[y * rowBytes + x / 8] |= 0x80 >> x % 8;
  return rows;
}

Bytes sizeOf(const DotPattern::Dots& dots) {
  return {std::uint8_t(dots.width), std::uint8_t(dots.width >> 8), std::uint8_t(dots.height),
          std::uint8_t(dots.height >> 8)};
}

// A 0 in the low six bits tells unpacked() that the count follows, so a run of 5 begins with C5
// and one of 70 with C0 46. The count has to lie between 1 and mostInItem.
void addItem(Bytes& packed, Kind kind, std::size_t count) {
  if (count <= countBits) {
    packed += std::uint8_t(kind | count);
  } else {
    packed += {std::uint8_t(kind), std::uint8_t(count)};
  }
}

/// How often the bytes at a place repeat, and over which distance; the pair that saves most.
struct Repetition {
  std::size_t period = 0;
  std::size_t count = 0;

  std::size_t saved() const {
    // What an item takes when its count needs a byte of its own. Four equal bytes save 4 - 3 = 1,
    // while three save nothing; the test below keeps the unsigned difference from wrapping.
    const std::size_t cost = period == 1 ? 3 : period + 3;
    return period * count > cost ? period * count - cost : 0;
  }
};
Repetition repetitionAt(const Bytes& bytes, std::size_t at) {
  Repetition best;
  // A period has to fit in one byte and have room to occur twice. In ABABABA, period 2 matches up
  // to the end, and 7 / 2 = 3 whole repetitions save 6 - 5 = 1. Only a larger saving replaces the
  // best, so ties go to the shorter period, and a count of 0 means that nothing saves.
  for (std::size_t period = 1; period <= mostInItem && at + 2 * period <= bytes.size(); ++period) {
    std::size_t end = at + period;
    while (end < bytes.size() && bytes[end] == bytes[end - period]) ++end;
    const Repetition found{period, std::min((end - at) / period, mostInItem)};
    if (found.count > 1 && found.saved() > best.saved()) best = found;
  }
  return best;
}

// Bytes from pending up to at belong to no repetition, and are written as literals before the next
// one is. 1 1 1 1 1 7 becomes 85 for five ones, then 41 07 for one literal.
Bytes packed(const Bytes& bytes) {
  Bytes packed;
  std::size_t pending = 0;
  const auto flush = [&](std::size_t end) {
    while (pending < end) {
      const std::size_t count = std::min(end - pending, mostInItem);
      addItem(packed, literal, count);
      packed += bytes.substr(pending, count);
      pending += count;
    }
  };
  for (std::size_t at = 0; at < bytes.size();) {
    const Repetition found = repetitionAt(bytes, at);
    if (found.count == 0) {
      ++at;
      continue;
    }
    flush(at);
    const bool isOnes = found.period == 1 && bytes[at] == 1;
    addItem(packed, isOnes ? ones : found.period == 1 ? run : block, found.count);
    if (found.period > 1) packed += std::uint8_t(found.period);
    if (!isOnes) packed += bytes.substr(at, found.period);
    pending = at += found.period * found.count;
  }
  flush(bytes.size());
  return packed;
}

/// None for what is cut off, or grows beyond what a canvas can need.
std::optional<Bytes> unpacked(const Bytes& packed) {
  Bytes bytes;
  for (std::size_t at = 0; at < packed.size();) {
    const std::uint8_t code = packed[at++];
    std::size_t count = code & countBits;
    if (count == 0 && at < packed.size()) count = packed[at++];
    std::size_t length = 1;
    const auto kind = Kind(code & ~countBits);
    if (kind == literal) length = std::exchange(count, 1);
    if (kind == block && at < packed.size()) length = packed[at++];
    // Tested before anything is appended, so bytes stays within mostBytes and the subtraction
    // can't wrap. A count that was cut off is still 0 here.
    if (count == 0 || length == 0 || length * count > mostBytes - bytes.size()) return {};
    if (kind == ones) {
      bytes.append(count, 1);
      continue;
    }
    if (length > packed.size() - at) return {};
    for (std::size_t i = 0; i < count; ++i) bytes += packed.substr(at, length);
    at += length;
  }
  return bytes;
}

// The first byte is the value of the first bit; after it, lengths alternate between the two
// values. A length of 255 is followed by an empty run of the other value, so 300 equal bits become
// 255, 0, 45. The rows must not be empty.
Bytes runsOf(const Bytes& rows) {
  constexpr std::uint8_t longest = 255;
  bool value = rows.front() & 0x80;
  Bytes runs{std::uint8_t(value)};
  std::uint8_t length = 0;
  for (std::size_t i = 0; i < rows.size() * 8; ++i) {
    const bool bit = rows[i / 8] & (0x80 >> i % 8);
    if (bit != value) {
      runs += length;
      length = 0;
      value = bit;
    }
    if (++length == longest) {
      runs += {longest, 0};
      length = 0;
    }
  }
  if (length > 0) runs += length;
  return runs;
}
std::optional<Bytes> rowsOfRuns(const Bytes& runs) {
  Bytes rows;
  std::size_t bits = 0;
  bool value = runs.front() & 1;
  for (const std::uint8_t length : runs.substr(1)) {
    if (bits + length > mostBytes * 8) return {};
    for (std::size_t i = 0; i < length; ++i, ++bits) {
      if (bits % 8 == 0) rows += std::uint8_t(0);
      if (value) rows.back() |= 0x80 >> bits % 8;
    }
    value = !value;
  }
  return bits % 8 == 0 ? std::optional(rows) : std::nullopt;
}

constexpr std::string_view digits = "0123456789ABCDEF";
// Hexadecimal digits are left out, so that bytesOf() can take each one it meets as the start of a
// pair: the byte 0x41, an A, is written as 41, but 0x61 as a.
bool isLetter(std::uint8_t byte) {
  return byte >= ' ' && byte <= '~' && byte != '"' && digits.find(char(byte)) == digits.npos;
}
std::string lettersOf(const Bytes& bytes) {
  std::string text;
  for (const std::uint8_t byte : bytes) {
    if (isLetter(byte)) {
      text += char(byte);
    } else {
      text += {digits[byte >> 4], digits[byte & 15]};
    }
  }
  return text;
}
std::optional<Bytes> bytesOf(std::string_view text) {
  Bytes bytes;
  for (std::size_t i = 0; i < text.size(); ++i) {
    const std::size_t high = digits.find(text[i]);
    if (high == digits.npos) {
      if (text[i] < ' ' || text[i] > '~') return {};
      bytes += std::uint8_t(text[i]);
    } else {
      const std::size_t low = ++i < text.size() ? digits.find(text[i]) : digits.npos;
      if (low == digits.npos) return {};
      bytes += std::uint8_t(high << 4 | low);
    }
  }
  return bytes;
}

}  // namespace

std::string textOfCanvas(const DotPattern::Dots& dots) {
  const Bytes rows = rowsOf(dots);
  const std::string runs = lettersOf(packed(sizeOf(dots) + runsOf(rows)));
  // The rows are packed by themselves and then again with the size, which canvasOfText() undoes in
  // reverse. Lengths are compared as letters, where a byte may take two; a tie goes to the runs.
  const std::string raw = lettersOf(packed(sizeOf(dots) + isRaw + packed(rows)));
  return raw.size() < runs.size() ? raw : runs;
}

std::optional<DotPattern::Dots> canvasOfText(std::string_view text) {
  const auto letters = bytesOf(text);
  const auto content = letters ? unpacked(*letters) : std::nullopt;
  if (!content || content->size() <= sizeBytes) return {};
  const Bytes rest = content->substr(sizeBytes);
  if (rest.front() > isRaw) return {};
  const auto rows = rest.front() == isRaw ? unpacked(rest.substr(1)) : rowsOfRuns(rest);
  const int width = (*content)[0] | (*content)[1] << 8, height = (*content)[2] | (*content)[3] << 8;
  const std::size_t rowBytes = std::size_t(width + 15) / 16 * 2;
  // Both dimensions are known to be 1 to 256 before the bytes they need are compared. Spare bytes
  // after the rows are accepted.
  if (!rows || width < 1 || height < 1 || width > widestCanvas || height > widestCanvas ||
      rows->size() < rowBytes * height) {
    return {};
  }
  DotPattern::Dots dots(width, height);
  for (int y = 0; y < height; ++y)
    for (int x = 0; x < width; ++x)
      dots.set(x, y, !((*rows)[y * rowBytes + x / 8] & (0x80 >> x % 8)));
  return dots;
}
