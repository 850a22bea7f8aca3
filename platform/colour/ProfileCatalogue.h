// The colour profiles that are installed on this machine, sorted by what they can serve for.
#pragma once

#include <array>
#include <filesystem>
#include <string>
#include <vector>

#include "base/Result.h"
#include "colour/Profile.h"

namespace colour {

/// The numbers stand in macros.
enum class Device { screen = 0, press = 1, printer = 2, scanner = 3, drawing = 4 };

constexpr std::size_t deviceCount = 5;

class ProfileCatalogue {
 public:
  struct Entry {
    std::string name;
    std::string maker;
    /// Settings keep a profile by its file.
    std::filesystem::path file;
  };
  using Group = std::vector<Entry>;

  /// Each folder is a group; the first is the user's own, where profiles are installed.
  explicit ProfileCatalogue(std::vector<std::filesystem::path> folders);
  /// The user's folder and those where Linux keeps profiles.
  static ProfileCatalogue ofThisMachine();

  const std::filesystem::path& ownFolder() const { return folders_.front(); }
  /// In alphabetical order within a group. The folders are read when this is first asked.
  const std::vector<Group>& groups(Device device) const;
  const Entry* find(Device device, const std::filesystem::path& file) const;

  /// Copies a profile into the user's folder, after a look at whether it is one, and tells where it
  /// is now.
  Outcome<std::filesystem::path> install(const std::filesystem::path& file);

  /// Reads the folders again when next asked.
  void refresh() { isRead_ = false; }

 private:
  void read() const;

  std::vector<std::filesystem::path> folders_;
  mutable bool isRead_ = false;
  mutable std::array<std::vector<Group>, deviceCount> groups_;
};

}  // namespace colour
