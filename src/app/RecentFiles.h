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

  /// The name of the file; with its folder where another of the list has the same.
  static std::string captionOf(const std::string& path, const std::vector<std::string>& all);

 private:
  void write(const std::vector<std::string>& paths) const;

  std::filesystem::path settings_;
};
