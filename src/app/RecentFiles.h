// The drawings that were open last, for the menu. All running programs share the list.
#pragma once

#include <filesystem>
#include <string>
#include <vector>

class RecentFiles {
 public:
  static constexpr std::size_t most = 5;

  explicit RecentFiles(std::filesystem::path settings) : settings_(std::move(settings)) {}

  /// The last one first.
  std::vector<std::string> paths() const;
  void add(const std::string& path);
  void remove(const std::string& path);

  /// The path. Of a long one the beginning is left out.
  static std::string captionOf(const std::string& path);

 private:
  void write(const std::vector<std::string>& paths) const;

  std::filesystem::path settings_;
};
