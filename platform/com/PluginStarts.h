// A library that ends the program when it starts would end it at every start. From then on it is
// left out, until its file has changed.
//
//   com::PluginStarts starts;
//   for (const fs::path& file : files)
//     if (starts.begin(file)) load(file);
#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <vector>

#include "base/OwnedFolder.h"

namespace com {

class PluginStarts {
 public:
  PluginStarts();
  PluginStarts(const PluginStarts&) = delete;
  /// The last one has started.
  ~PluginStarts();

  /// Before anything of the library runs; the one before has started then. False for one that has
  /// ended the program.
  bool begin(const std::filesystem::path& library);

 private:
  /// What earlier runs were busy with when they ended.
  std::vector<std::string> fatal_;
  std::optional<OwnedFolder> now_;
};

}  // namespace com
