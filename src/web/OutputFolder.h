// The files of an export on their way to their folder. They gather beside their places and go there
// together, so that whatever fails before leaves an earlier export as it was.
#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "base/Result.h"

namespace web {

class OutputFolder {
 public:
  /// The folder must be there.
  static Outcome<OutputFolder> open(const std::filesystem::path& folder);
  OutputFolder(OutputFolder&& other) noexcept;
  OutputFolder& operator=(OutputFolder&&) = delete;
  /// Without finish() nothing has happened.
  ~OutputFolder();

  /// `name` is a path below the folder, with '/' between its parts; one that would lead out of it
  /// is refused. A second file of the same name takes the place of the first.
  Result add(const std::string& name, std::string_view bytes);
  /// A copy of a file, below `folder` (which is empty or ends with '/'). It keeps its name unless
  /// another file has that already; answers the name. The same file comes once.
  Outcome<std::string> addCopy(const std::string& folder, const std::filesystem::path& file,
                               std::string_view bytes);
  /// Whether a file of that name is there, from now or from before.
  bool has(const std::string& name) const;
  /// From now.
  bool hasNew(const std::string& name) const;
  /// Puts all files in their places.
  Result finish();

  const std::vector<std::string>& names() const { return names_; }
  const std::filesystem::path& folder() const { return folder_; }

 private:
  OutputFolder(std::filesystem::path folder, std::filesystem::path gathering)
      : folder_(std::move(folder)), gathering_(std::move(gathering)) {}

  std::filesystem::path folder_;
  std::filesystem::path gathering_;
  std::vector<std::string> names_;
  /// Names by the folders and files from which they were copied.
  std::map<std::pair<std::string, std::filesystem::path>, std::string> copies_;
};

/// Whether a path leads to something below the folder in which it is looked up.
bool staysInside(const std::filesystem::path& path);

}  // namespace web
