// Files with macros for all drawings: a short header before the project in its storage.
#pragma once

#include <cstdint>
#include <filesystem>
#include <string>

#include "macros/StoredProject.h"

namespace macros {

struct MacroFile {
  /// Files up to this version are understood. What a newer one holds may be lost.
  static constexpr std::int32_t newestVersion = 2561;

  std::int32_t version = newestVersion;
  bool isLocked = false;
  bool isReadOnly = false;
  /// Stored with inverted bytes, as older programs did. That hides nothing from anybody.
  bool isInverted = false;
  std::uint32_t protectionWord = 0;
  std::int32_t hostItem = -1;
  StoredProject project = {};
};

/// An empty file holds an empty project; one without the header is an older one.
Outcome<MacroFile> readMacroFile(std::string bytes);
std::string toBytes(const MacroFile& file);
/// The old file stays until the new one is complete.
Result writeMacroFile(const std::filesystem::path& path, const MacroFile& file);

}  // namespace macros
