#include "filters/foreign/svg/Shortened.h"

#include <charconv>
#include <cstdint>

#include "base/Memory.h"

namespace foreign::svg {

namespace {

/// A sign that means nothing, and is in no file that gets it here.
constexpr std::string_view mark = "\xEE\x80\x80";
constexpr std::size_t longEnough = 100;

bool isUtf8File(std::string_view file) {
  const std::string_view start = file.substr(0, file.find('>'));
  if (!start.starts_with("<?xml")) return start.starts_with('<');
  return start.find("encoding") == start.npos || start.find("UTF-8") != start.npos ||
         start.find("utf-8") != start.npos;
}

/// The parser would change some signs, and look for the ends of lines.
bool isPlain(std::string_view value) {
  // Many are compared at once, since it neither branches nor ends early.
  std::uint8_t others = 0;
  for (const char c : value)
    for (const char other : {'&', '<', '\n', '\r', '\t'}) others |= std::uint8_t(c == other);
  return others == 0;
}

}  // namespace

Shortened::Shortened(std::string_view file) : file_(file) {
  if (!isUtf8File(file) || file.find(mark) != file.npos || !shorten()) {
    text_.clear();
    values_.clear();
  }
}

/// False where the file has definitions or raw texts, or is damaged.
bool Shortened::shorten() {
  constexpr std::size_t none = std::string_view::npos;
  constexpr std::size_t large = std::size_t(4) << 20;
  if (file_.size() > large) reserveMuch(text_);
  std::size_t copied = 0;
  for (std::size_t at = file_.find('<'); at != none; at = file_.find('<', at)) {
    if (file_.substr(at, 4) == "<!--") {
      at = file_.find("-->", at + 4);
    } else if (file_.substr(at, 2) == "<?") {
      at = file_.find("?>", at);
    } else if (file_.substr(at, 2) == "<!") {
      return false;
    } else {
      while ((at = file_.find_first_of("\"'>", at)) != none && file_[at] != '>') {
        const std::size_t end = file_.find(file_[at], at + 1);
        if (end == none) return false;
        const std::string_view value = file_.substr(at + 1, end - at - 1);
        if (value.size() >= longEnough && file_.substr(0, at).ends_with(" d=") && isPlain(value)) {
          text_.append(file_.substr(copied, at + 1 - copied)).append(mark);
          text_ += std::to_string(values_.size());
          values_.push_back(value);
          copied = end;
        }
        at = end + 1;
      }
    }
    if (at == none) return false;
  }
  if (!values_.empty()) text_.append(file_.substr(copied));
  return true;
}

std::string_view Shortened::whole(std::string_view value) const {
  if (!value.starts_with(mark)) return value;
  std::size_t number = 0;
  std::from_chars(value.data() + mark.size(), value.data() + value.size(), number);
  return number < values_.size() ? values_[number] : value;
}

}  // namespace foreign::svg
