// Scanners, by way of the program "scanimage" that talks to them.
#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "base/Result.h"
#include "base/Threads.h"

namespace scanning {

struct Scanner {
  /// By which it is called.
  std::string device;
  /// That its maker gave it.
  std::string name;
};

/// What can be chosen for a scan. The words are those of the scanner.
struct Offers {
  std::vector<std::string> modes;
  std::string usualMode;
  /// In dots per inch, sorted.
  std::vector<int> resolutions;
};

struct Settings {
  std::string device;
  std::string mode;
  int resolution = 0;
};

/// Whether the program is installed.
bool isAvailable();

// For any thread. Cancelling stops the scanner; the result says so then.

Outcome<std::vector<Scanner>> findScanners(Progress& progress);
Outcome<Offers> offersOf(const std::string& device, Progress& progress);
/// A picture in the format PNG. A scan that fails or stops half way leaves no file.
Result scan(const Settings& settings, const std::filesystem::path& file, Progress& progress);

/// From what the program says about the options of a device.
Offers readOffers(std::string_view options);

}  // namespace scanning
