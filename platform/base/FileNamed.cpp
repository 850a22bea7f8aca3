#include "base/FileNamed.h"

#include "base/Text.h"

namespace fs = std::filesystem;

fs::path fileNamed(const fs::path& folder, const std::string& name, std::string_view ending) {
  const fs::path usual = folder / (name + std::string(ending));
  std::error_code none;
  if (fs::exists(usual, none)) return usual;
  for (const auto& entry : fs::directory_iterator(folder, none)) {
    const fs::path& file = entry.path();
    if (file.stem() == name && equalsIgnoringCase(file.extension().native(), ending)) return file;
  }
  return usual;
}
