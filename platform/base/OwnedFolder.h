// A folder that belongs to one running program. A lock tells so, which ends with the program
// however that ends: then another one may take the folder.
#pragma once

#include <filesystem>
#include <string_view>
#include <utility>
#include <vector>

class OwnedFolder {
 public:
  /// A new one below `parent`, whose name begins with `start`. Only its user can look into it.
  /// Where none can be made, its path is one that does not exist, so that whoever writes there is
  /// told why he can't.
  static OwnedFolder create(const std::filesystem::path& parent, std::string_view start);
  /// Takes those that no running program owns any more. Only one of several programs gets each.
  static std::vector<OwnedFolder> takeAbandoned(const std::filesystem::path& parent,
                                                std::string_view start);

  OwnedFolder(OwnedFolder&& other) noexcept
      : path_(std::move(other.path_)), lock_(std::exchange(other.lock_, -1)) {}
  OwnedFolder& operator=(OwnedFolder&&) = delete;
  /// Gives the folder up; it stays where it is.
  ~OwnedFolder();

  const std::filesystem::path& path() const { return path_; }
  /// With all that is in it.
  void remove();

 private:
  OwnedFolder(std::filesystem::path path, int lock) : path_(std::move(path)), lock_(lock) {}

  std::filesystem::path path_;
  int lock_ = -1;
};
