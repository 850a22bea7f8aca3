// Earlier versions of drawings, kept by a library that a company may install in a folder "Plugins"
// of the program or of the user. The settings name it:
//
//   [Version archive]
//   InprocServer32=/home/me/.local/share/pelitrex/Plugins/folderarchive.so
//
// It exports the functions below. Paths are UTF-8. See samples/archive.
//
//   /// The first that this program works with is 8.
//   extern "C" int HxVersion();
//   /// How many versions of a drawing there are.
//   extern "C" int HxInfo(const char* drawing);
//   /// Keeps the file as it is now. 1 when that has happened.
//   extern "C" int HxArchive(const char* drawing);
//   /// Writes a version, the one before the file or one that the library lets the user choose,
//   into
//   /// a new file. 1 when that has happened.
//   extern "C" int HxRetrieveEx(const char* drawing, const char* target);
#pragma once

#include <optional>
#include <string>

#include "base/Result.h"
#include "com/PluginLibrary.h"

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
  int (*info_)(const char*) = nullptr;
  int (*archive_)(const char*) = nullptr;
  int (*retrieve_)(const char*, const char*) = nullptr;
};
