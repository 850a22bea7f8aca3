// The sites that the user has entered last, in a ring: a new one takes the place of the oldest.
#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "base/IniFile.h"

namespace sites {

class CBookMrkFile {
 public:
  explicit CBookMrkFile(const std::filesystem::path& file = usualFile());
  static std::filesystem::path usualFile();

  /// Up to the first gap.
  std::vector<std::string> entries() const;
  bool Contains(const std::string& host) const;
  Result Add(const std::string& host);
  /// The place of the one that was added last among the entries; -1 for none.
  int last() const { return last_; }

 private:
  IniFile file_;
  int most_;
  int last_;
};

}  // namespace sites
