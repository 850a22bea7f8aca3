// Settings that users keep under a name and pass on, one set to a file. The name of the file is
// that of the preset.
//
//   FF FF, 1, length and name of the class       what kind of settings it holds
//   type (4 bytes), version (8), size of the picture (4)
//   if there is one: 1 (4 bytes), the picture
//   the settings themselves
//
// All numbers have their lowest byte first.
#pragma once

#include <cstdint>
#include <filesystem>
#include <string>
#include <string_view>

#include "base/Result.h"

struct PresetFile {
  std::string className;
  std::uint32_t type = 0;
  /// A small PNG file; may be empty.
  std::string picture = {};
  std::string content = {};
};

std::string toBytes(const PresetFile& preset);
/// Fails for bytes that end too soon, or hold something else.
Outcome<PresetFile> presetFrom(std::string_view bytes);
Outcome<PresetFile> readPreset(const std::filesystem::path& path);
