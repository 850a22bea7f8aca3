#include "document/DrawingProfilePreset.h"

#include <bit>

#include "base/Files.h"
#include "base/LittleEndian.h"
#include "base/Strings.h"
#include "names/texts/technical.h"
#include "styles/PresetFile.h"

namespace {

constexpr std::string_view className = "CDrawingProfilePresetInfo";
constexpr std::uint32_t presetType = 4111;

}  // namespace

Outcome<DrawingProfileParams> LoadDrawingProfilePreset(const std::filesystem::path& path) {
  const auto preset = readPreset(path);
  if (!preset) return preset.result();
  CDrawingProfile profile;
  constexpr std::size_t size = 3 * sizeof(std::int32_t) + 3 * sizeof(double);
  const std::string_view bytes = preset->content;
  const bool isProfile = preset->className == className && bytes.size() >= size;
  if (isProfile) {
    std::size_t at = 0;
    for (Angle* angle : {&profile.xAxis, &profile.yAxis, &profile.zAxis}) {
      *angle = numberAt<std::int32_t>(bytes, at);
      at += sizeof(std::int32_t);
    }
    for (double* scale : {&profile.xScale, &profile.yScale, &profile.zScale}) {
      *scale = std::bit_cast<double>(numberAt<std::uint64_t>(bytes, at));
      at += sizeof(double);
    }
  }
  if (!isProfile || !profile.isValid()) return Result::failure(texts::profileDamaged);
  profile.SetName(path.stem().string());
  return profile;
}

Result SaveDrawingProfilePreset(const std::filesystem::path& path,
                                const DrawingProfileParams& profile) {
  std::string bytes;
  for (const Angle angle : {profile.xAxis, profile.yAxis, profile.zAxis})
    appendNumber<std::uint32_t>(bytes, static_cast<std::uint32_t>(angle));
  for (const double scale : {profile.xScale, profile.yScale, profile.zScale})
    appendNumber(bytes, std::bit_cast<std::uint64_t>(scale));
  return replaceFile(path, toBytes(PresetFile{.className = std::string(className),
                                              .type = presetType,
                                              .content = std::move(bytes)}));
}
