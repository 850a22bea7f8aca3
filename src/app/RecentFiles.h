// Files that were used last, for menus. All running programs share the list.
#pragma once

#include <filesystem>
#include <string>
#include <vector>

class RecentFiles {
 public:
  /// Of drawings.
  static constexpr std::size_t most = 5;

  /// Where a list stands in the settings, and how long it grows.
  struct Kept {
    const char* section = "Recent File List";
    const char* key = "File";
    std::size_t most = RecentFiles::most;
  };

  /// Without another word the drawings.
  explicit RecentFiles(std::filesystem::path settings) : RecentFiles(std::move(settings), Kept()) {}
  RecentFiles(std::filesystem::path settings, const Kept& kept)
      : settings_(std::move(settings)), kept_(kept) {}

  /// The last one first.
  std::vector<std::string> paths() const;
  void add(const std::string& path);
  void remove(const std::string& path);

  /// The path. Of a long one the beginning is left out.
  static std::string captionOf(const std::string& path);

 private:
  std::string nameOf(std::size_t place) const;
  void write(const std::vector<std::string>& paths) const;

  std::filesystem::path settings_;
  Kept kept_;
};
