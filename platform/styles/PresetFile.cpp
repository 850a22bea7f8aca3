/*
 * Turns a preset into bytes and back. Reading goes through a cursor that remembers when it has run
 * short, so that presetFrom() can take all fields in a row and ask just once at the end whether
 * they were there. Whatever follows the last field is the content, which therefore needs no
 * length.
 */
#include "styles/PresetFile.h"

#include <bit>

#include "base/Files.h"
#include "base/LittleEndian.h"
#include "base/Strings.h"
#include "names/texts/styles.h"

namespace {

// Stored as the eight bytes of a double; reading steps over it without comparing.
constexpr double version = 1;
/// Fills may be photographs, which are kept whole.
constexpr std::uint64_t largestFile = 1 << 30;

/// Takes bytes from the front; past the end they are empty, and isWhole() false.
class Bytes {
 public:
  explicit Bytes(std::string_view bytes) : rest_(bytes) {}

  std::string_view next(std::size_t size) {
    // Once short, it stays short: with 3 bytes left, next(4) gives nothing, and neither does a
    // next(2) after it.
    isWhole_ = isWhole_ && rest_.size() >= size;
    if (!isWhole_) return {};
    const std::string_view taken = rest_.substr(0, size);
    rest_.remove_prefix(size);
    return taken;
  }
  template <class Number>
  Number number() {
    const std::string_view bytes = next(sizeof(Number));
    // Past the end a number is 0, so a length read there asks for no bytes.
    return bytes.empty() ? Number() : numberAt<Number>(bytes, 0);
  }
  bool isWhole() const { return isWhole_; }
  std::string_view rest() const { return rest_; }

 private:
  std::string_view rest_;
  bool isWhole_ = true;
};

}  // namespace

std::string toBytes(const PresetFile& preset) {
  std::string bytes;
  appendNumber<std::uint16_t>(bytes, 0xFFFF);
  appendNumber<std::uint16_t>(bytes, 1);
  // The length has two bytes, so a class name may be at most 65535 bytes long.
  appendNumber<std::uint16_t>(bytes, static_cast<std::uint16_t>(preset.className.size()));
  bytes += preset.className;
  appendNumber(bytes, preset.type);
  appendNumber(bytes, std::bit_cast<std::uint64_t>(version));
  appendNumber(bytes, static_cast<std::uint32_t>(preset.picture.size()));
  if (!preset.picture.empty()) {
    appendNumber<std::uint32_t>(bytes, 1);
    bytes += preset.picture;
  }
  return bytes + preset.content;
}

Outcome<PresetFile> presetFrom(std::string_view all) {
  Bytes bytes(all);
  // If the first mark is wrong the second is not read and the fields below are out of place; they
  // are thrown away with the failure.
  const bool isPreset =
      bytes.number<std::uint16_t>() == 0xFFFF && bytes.number<std::uint16_t>() == 1;
  PresetFile preset;
  preset.className = bytes.next(bytes.number<std::uint16_t>());
  preset.type = bytes.number<std::uint32_t>();
  bytes.number<std::uint64_t>();  // the version
  if (const auto size = bytes.number<std::uint32_t>()) {
    bytes.number<std::uint32_t>();
    preset.picture = bytes.next(size);
  }
  if (!isPreset || !bytes.isWhole()) return Result::failure(texts::presetDamaged);
  preset.content = bytes.rest();
  return preset;
}

Outcome<PresetFile> readPreset(const std::filesystem::path& path) {
  const auto bytes = readFile(path, largestFile);
  return bytes ? presetFrom(*bytes) : Outcome<PresetFile>(bytes.result());
}
