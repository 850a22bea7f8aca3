#include "base/Settings.h"

#include <algorithm>
#include <charconv>
#include <stdexcept>

#include "base/Text.h"

namespace {

constexpr std::string_view plainSigns =
    "0123456789abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ-_ .:<>\\/()[]!$";

/// Names of files need not be UTF-8. Their bytes become halves of pairs that stand alone, which no
/// text has.
constexpr char16_t loneByte = 0xDC00;

bool isLoneByte(char16_t unit) {
  return (unit & 0xFF80) == (loneByte | 0x80);
}

std::u16string unitsOf(std::string_view text) {
  if (isUtf8(text)) return toUtf16(text);
  std::u16string units;
  for (const char c : text) {
    const auto byte = static_cast<unsigned char>(c);
    units += static_cast<char16_t>(byte < 0x80 ? byte : loneByte | byte);
  }
  return units;
}

std::string textOf(const std::u16string& units) {
  const bool isBytes =
      std::ranges::any_of(units, &isLoneByte) &&
      std::ranges::all_of(units, [](char16_t unit) { return unit < 0x80 || isLoneByte(unit); });
  return isBytes ? std::string(units.begin(), units.end()) : toUtf8(units);
}

std::string encoded(std::string_view text) {
  constexpr char digits[] = "0123456789abcdef";
  std::string code = ">";
  for (const char16_t unit : unitsOf(text)) {
    for (const int shift : {12, 8, 4, 0}) code += digits[unit >> shift & 15];
  }
  return code;
}

template <class Number>
std::optional<Number> numberIn(std::string_view text) {
  Number number{};
  const char* const end = text.data() + text.size();
  const auto [stop, error] = std::from_chars(text.data(), end, number);
  if (error != std::errc() || stop != end) return std::nullopt;
  return number;
}

/// Key names must not look like a section's heading or a comment.
std::string encodeName(std::string_view name) {
  return name.starts_with('[') ? encoded(name) : encodeSetting(name);
}

/// The section of a key: its parts, each encoded, with '/' between them.
std::string sectionOf(std::string_view key) {
  std::string path(key);
  std::ranges::replace(path, '\\', '/');
  std::string section;
  for (const std::string& part : split(path, '/')) {
    if (part.empty()) continue;
    if (!section.empty()) section += '/';
    section += encodeSetting(part);
  }
  return section;
}

bool isBelow(std::string_view section, std::string_view key) {
  return key.empty() || (section.size() > key.size() && section[key.size()] == '/' &&
                         startsWithIgnoringCase(section, key));
}

}  // namespace

std::string encodeSetting(std::string_view text) {
  // A plain text that begins like an encoded one could not be told from it.
  const bool isPlain = text.find_first_not_of(plainSigns) == std::string_view::npos &&
                       trimmed(text).size() == text.size() && !text.starts_with('>');
  return isPlain ? std::string(text) : encoded(text);
}

std::string decodeSetting(std::string_view text) {
  if (!text.starts_with('>')) return std::string(text);
  std::u16string units;
  for (std::size_t at = 1; at + 4 <= text.size(); at += 4) {
    std::uint16_t unit = 0;
    const char* const end = text.data() + at + 4;
    // What somebody typed by hand is no code and stays as it is.
    if (std::from_chars(text.data() + at, end, unit, 16).ptr != end) return std::string(text);
    units += static_cast<char16_t>(unit);
  }
  return text.size() % 4 == 1 ? textOf(units) : std::string(text);
}

Settings::Settings(std::filesystem::path file) : file_(std::move(file)) {}

std::optional<std::string> Settings::text(std::string_view key, std::string_view name) const {
  const auto value = file_.value(sectionOf(key), encodeName(name));
  if (!value) return std::nullopt;
  return decodeSetting(*value);
}

std::optional<std::int64_t> Settings::number(std::string_view key, std::string_view name) const {
  return numberIn<std::int64_t>(text(key, name).value_or(""));
}

void Settings::set(std::string_view key, std::string_view name, std::string_view text) {
  file_.set(sectionOf(key), encodeName(name), encodeSetting(text));
}

void Settings::set(std::string_view key, std::string_view name, std::int64_t number) {
  set(key, name, std::string_view(std::to_string(number)));
}

void Settings::remove(std::string_view key, std::string_view name) {
  file_.remove(sectionOf(key), encodeName(name));
}

void Settings::removeKey(std::string_view key) {
  const std::string removed = sectionOf(key);
  for (const std::string& section : file_.sections()) {
    if (equalsIgnoringCase(section, removed) || isBelow(section, removed)) {
      file_.removeSection(section);
    }
  }
}

std::vector<std::string> Settings::names(std::string_view key) const {
  std::vector<std::string> names = file_.keys(sectionOf(key));
  std::ranges::transform(names, names.begin(),
                         [](const auto& name) { return decodeSetting(name); });
  return names;
}

std::vector<std::string> Settings::keysBelow(std::string_view key) const {
  const std::string parent = sectionOf(key);
  const std::size_t start = parent.empty() ? 0 : parent.size() + 1;
  std::vector<std::string> names;
  for (const std::string& section : file_.sections()) {
    if (!isBelow(section, parent)) continue;
    const std::string name = decodeSetting(split(section.substr(start), '/').front());
    if (std::ranges::find(names, name) == names.end()) names.push_back(name);
  }
  return names;
}

namespace JnxPref {

namespace {

std::string toText(const Value& value) {
  if (const auto* text = std::get_if<std::string>(&value)) return *text;
  if (const auto* real = std::get_if<double>(&value)) {
    char digits[32];
    return {digits, std::to_chars(digits, std::end(digits), *real).ptr};
  }
  if (const auto* flag = std::get_if<bool>(&value)) return *flag ? "1" : "0";
  return std::to_string(std::get<std::int64_t>(value));
}

/// A value of the same type as the default.
std::optional<Value> fromText(const std::string& text, const Value& fallback) {
  if (std::holds_alternative<std::string>(fallback)) return text;
  if (std::holds_alternative<double>(fallback)) return numberIn<double>(text);
  const auto number = numberIn<std::int64_t>(text);
  if (number && std::holds_alternative<bool>(fallback)) return *number != 0;
  return number;
}

}  // namespace

IniIoPolicy::IniIoPolicy(std::filesystem::path file, std::string baseSection)
    : file_(std::move(file)), baseSection_(std::move(baseSection)) {}

IniIoPolicy::Place IniIoPolicy::placeOf(std::string_view keyPath) const {
  const std::size_t slash = keyPath.rfind('/');
  if (slash == std::string_view::npos) return {baseSection_, std::string(keyPath)};
  const std::string_view between = baseSection_.empty() || slash == 0 ? "" : "/";
  return {std::string(baseSection_).append(between).append(keyPath.substr(0, slash)),
          std::string(keyPath.substr(slash + 1))};
}

std::optional<std::string> IniIoPolicy::readRaw(std::string_view keyPath) const {
  const auto [section, key] = placeOf(keyPath);
  const auto value = file_.value(section, key);
  if (!value) return std::nullopt;
  return decodeSetting(*value);
}

void IniIoPolicy::writeRaw(std::string_view keyPath, std::string_view text) {
  const auto [section, key] = placeOf(keyPath);
  file_.set(section, key, encodeSetting(text));
}

Result IniIoPolicy::finish() {
  return file_.save();
}

Validation within(double lowest, double highest) {
  return [=](const Value& read, const Value& fallback) {
    const auto* whole = std::get_if<std::int64_t>(&read);
    const auto* real = std::get_if<double>(&read);
    const double number = whole ? double(*whole) : real ? *real : lowest;
    return number >= lowest && number <= highest ? read : fallback;
  };
}

void GenericPrefs::add(std::string keyPath, Value fallback, Validation validation) {
  entries_.try_emplace(std::move(keyPath), Entry{fallback, fallback, std::move(validation)});
}

const Value& GenericPrefs::value(std::string_view keyPath) const {
  const auto entry = entries_.find(keyPath);
  if (entry == entries_.end()) {
    throw std::out_of_range("no preference " + std::string(keyPath));
  }
  return entry->second.value;
}

bool GenericPrefs::set(std::string_view keyPath, Value value) {
  const auto found = entries_.find(keyPath);
  if (found == entries_.end()) return false;
  Entry& entry = found->second;
  if (value.index() != entry.fallback.index()) return false;
  if (entry.validation && entry.validation(value, entry.value) != value) return false;
  entry.value = std::move(value);
  return true;
}

void GenericPrefs::read(const IoPolicy& from) {
  for (auto& [keyPath, entry] : entries_) {
    const auto text = from.readRaw(keyPath);
    const auto value = text ? fromText(*text, entry.fallback) : std::nullopt;
    entry.value = value && entry.validation ? entry.validation(*value, entry.fallback)
                                            : value.value_or(entry.fallback);
  }
}

Result GenericPrefs::write(IoPolicy& to) const {
  for (const auto& [keyPath, entry] : entries_) to.writeRaw(keyPath, toText(entry.value));
  for (const auto& [keyPath, text] : raw_) to.writeRaw(keyPath, text);
  return to.finish();
}

}  // namespace JnxPref
