// Keeps versions of "part.plx" as files in the folder "part.versions" beside it, counted from 1.
#include <com/plugins/VersionArchive.h>

#include <filesystem>

namespace fs = std::filesystem;

namespace {

fs::path folderOf(const fs::path& drawing) {
  return fs::path(drawing).replace_extension(".versions");
}

fs::path fileOf(const fs::path& drawing, int version) {
  return folderOf(drawing) / (std::to_string(version) + drawing.extension().string());
}

// Counts up from 1 until a number is missing, so a gap hides what follows: with 1, 2 and 4 there,
// the count is 2.
int countOf(const fs::path& drawing) {
  int count = 0;
  std::error_code none;
  while (fs::exists(fileOf(drawing, count + 1), none)) ++count;
  return count;
}

}  // namespace

int HxVersion() {
  return 8;
}

int HxInfo(const char* drawing) {
  return countOf(drawing);
}

int HxArchive(const char* drawing) {
  std::error_code failed;
  // A folder that already exists is no error.
  fs::create_directory(folderOf(drawing), failed);
  return fs::copy_file(drawing, fileOf(drawing, countOf(drawing) + 1), failed);
}

int HxRetrieveEx(const char* drawing, const char* target) {
  std::error_code failed;
  // Gives 1 for success and 0 for failure. Without versions it asks for number 0, which HxArchive
  // never writes.
  return fs::copy_file(fileOf(drawing, countOf(drawing)), target, failed);
}
