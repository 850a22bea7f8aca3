#include "filters/exchange/CodePages.h"

#include <iconv.h>

#include <algorithm>
#include <cerrno>

#include "base/Strings.h"
#include "base/Text.h"
#include "names/texts/drawing.h"
#include "names/texts/exchange.h"

namespace filters {

namespace {

constexpr std::uint64_t largestText = std::uint64_t(512) << 20;

constexpr std::string_view replacement = "\uFFFD";

iconv_t opened(int codePage) {
  return iconv_open("UTF-8", ("CP" + std::to_string(codePage)).c_str());
}

std::string converted(iconv_t conversion, std::string bytes) {
  std::string text;
  char* next = bytes.data();
  std::size_t left = bytes.size();
  while (left > 0) {
    char piece[1 << 14];
    char* end = piece;
    std::size_t room = sizeof piece;
    const bool isStuck =
        iconv(conversion, &next, &left, &end, &room) == std::size_t(-1) && errno != E2BIG;
    text.append(piece, end);
    if (isStuck) {
      text += replacement;
      ++next;
      --left;
    }
  }
  return text;
}

}  // namespace

std::string readAnew(std::string_view text, int taken, int written) {
  if (taken == written) return std::string(text);
  std::string anew;
  std::string bytes;
  const auto isRead = [&] {
    const iconv_t reading = written == 0 ? iconv_t(-1) : opened(written);
    const bool isUnicode = written == 0 && isUtf8(bytes);
    anew += reading != iconv_t(-1) ? converted(reading, bytes) : isUnicode ? bytes : "";
    if (reading != iconv_t(-1)) iconv_close(reading);
    bytes.clear();
    return written != 0 || isUnicode;
  };
  if (taken == 0) {
    bytes = text;
    isRead();
    return anew;
  }
  const iconv_t back = iconv_open(("CP" + std::to_string(taken)).c_str(), "UTF-8");
  if (back == iconv_t(-1)) return std::string(text);
  for (const char32_t character : toUtf32(text)) {
    std::string letter = toUtf8(std::u32string_view(&character, 1));
    char piece[8];
    char *from = letter.data(), *to = piece;
    std::size_t left = letter.size(), room = sizeof piece;
    if (iconv(back, &from, &left, &to, &room) == 0) {
      bytes.append(piece, to);
      continue;
    }
    isRead();
    anew += letter;
  }
  iconv_close(back);
  const bool isWhole = isRead();
  return isWhole ? anew : std::string(text);
}

std::u32string charactersOf(int codePage) {
  const iconv_t conversion = opened(codePage);
  if (conversion == iconv_t(-1)) return {};
  std::u32string characters;
  // In all of them one or two bytes make a character.
  for (int first = 0x20; first < 0x100; ++first) {
    std::string single = converted(conversion, std::string(1, char(first)));
    if (single != replacement) {
      characters += toUtf32(single);
      continue;
    }
    for (int second = 0x40; second < 0xFF; ++second) {
      const std::string pair = converted(conversion, {char(first), char(second)});
      if (pair.find(replacement) == std::string::npos) characters += toUtf32(pair);
    }
  }
  iconv_close(conversion);
  std::ranges::sort(characters);
  characters.erase(std::unique(characters.begin(), characters.end()), characters.end());
  return characters;
}

Outcome<TemporaryFile> inUtf8(const InputFile& file, int codePage) {
  if (file.size() > largestText) return Result::failure(texts::importTooLarge);
  auto bytes = file.read(0, file.size());
  if (!bytes) return bytes.result();
  auto copy = TemporaryFile::create();
  if (!copy) return copy;
  const iconv_t conversion = opened(codePage);
  if (conversion == iconv_t(-1)) return Result::failure(texts::importCodePageUnknown);
  const std::string text = converted(conversion, std::move(*bytes));
  iconv_close(conversion);
  if (Result written = replaceFile(copy->path(), text); !written) return written;
  return copy;
}

}  // namespace filters
