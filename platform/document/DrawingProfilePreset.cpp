#include "document/DrawingProfilePreset.h"

#include <bit>

#include "base/Files.h"
#include "base/LittleEndian.h"
#include "base/Strings.h"
#include "names/texts/technical.h"

namespace {

constexpr std::string_view className = "CDrawingProfilePresetInfo";
constexpr std::uint32_t presetType = 4111;
constexpr double version = 1;
/// Thumbnails are small; the rest is a few dozen bytes.
constexpr std::uint64_t largestFile = 16 << 20;

std::string head() {
  std::string bytes;
  appendNumber<std::uint16_t>(bytes, 0xFFFF);  // an object of a class that is named here
  appendNumber<std::uint16_t>(bytes, 1);
  appendNumber<std::uint16_t>(bytes, className.size());
  bytes += className;
  appendNumber<std::uint32_t>(bytes, presetType);
  return bytes;
}

std::uint64_t bitsOf(double number) {
  return std::bit_cast<std::uint64_t>(number);
}

/// Takes numbers from the front; past the end they are 0, and isWhole() false.
class Numbers {
 public:
  explicit Numbers(std::string_view bytes) : rest_(bytes) {}

  template <class Number>
  Number next() {
    const std::string_view bytes = skip(sizeof(Number));
    return bytes.empty() ? Number() : numberAt<Number>(bytes, 0);
  }
  double real() { return std::bit_cast<double>(next<std::uint64_t>()); }
  std::string_view skip(std::size_t size) {
    isWhole_ = isWhole_ && rest_.size() >= size;
    if (!isWhole_) return {};
    const std::string_view skipped = rest_.substr(0, size);
    rest_.remove_prefix(size);
    return skipped;
  }
  bool isWhole() const { return isWhole_; }

 private:
  std::string_view rest_;
  bool isWhole_ = true;
};

}  // namespace

Outcome<DrawingProfileParams> LoadDrawingProfilePreset(const std::filesystem::path& path) {
  const auto bytes = readFile(path, largestFile);
  if (!bytes) return bytes.result();
  Numbers numbers(*bytes);
  const std::string start = head();
  const bool isProfile = numbers.skip(start.size()) == start;
  numbers.real();  // the version
  if (const auto thumbnail = numbers.next<std::uint32_t>()) {
    numbers.next<std::uint32_t>();  // whether it is compressed
    numbers.skip(thumbnail);
  }
  CDrawingProfile profile;
  for (Angle* angle : {&profile.xAxis, &profile.yAxis, &profile.zAxis})
    *angle = numbers.next<std::int32_t>();
  for (double* scale : {&profile.xScale, &profile.yScale, &profile.zScale}) *scale = numbers.real();
  if (!isProfile || !numbers.isWhole() || !profile.isValid())
    return Result::failure(loadString(texts::profileDamaged));
  profile.SetName(path.stem().string());
  return profile;
}

Result SaveDrawingProfilePreset(const std::filesystem::path& path,
                                const DrawingProfileParams& profile) {
  std::string bytes = head();
  appendNumber(bytes, bitsOf(version));
  appendNumber<std::uint32_t>(bytes, 0);  // no thumbnail
  for (const Angle angle : {profile.xAxis, profile.yAxis, profile.zAxis})
    appendNumber<std::uint32_t>(bytes, static_cast<std::uint32_t>(angle));
  for (const double scale : {profile.xScale, profile.yScale, profile.zScale})
    appendNumber(bytes, bitsOf(scale));
  return replaceFile(path, bytes);
}
