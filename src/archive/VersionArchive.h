// Earlier versions of drawings, kept by a library that a company may install: see
// com/plugins/VersionArchive.h.
#pragma once

#include <optional>
#include <string>

#include "base/Result.h"
#include "com/PluginLibrary.h"
#include "com/plugins/VersionArchive.h"

class VersionArchive {
 public:
  static VersionArchive& instance();

  /// Whether the settings name a library. It is loaded when something is first asked of it.
  static bool isListed();

  bool isLoaded();
  bool canArchive() { return isLoaded() && archive_; }
  int versionsOf(const std::string& drawing);
  Result archive(const std::string& drawing);
  /// The path of a new file beside the drawing that holds an earlier version.
  Outcome<std::string> RetrieveDocumentVersion(const std::string& drawing);

 private:
  void load();

  bool wasTried_ = false;
  std::optional<com::PluginLibrary> library_;
  decltype(&HxInfo) info_ = nullptr;
  decltype(&HxArchive) archive_ = nullptr;
  decltype(&HxRetrieveEx) retrieve_ = nullptr;
};
