// Keeps versions of "part.plx" as files in the folder "part.versions" beside it, counted from 1.
// See src/archive/VersionArchive.h for what each function has to do.
#include <filesystem>

namespace fs = std::filesystem;

namespace {

fs::path folderOf(const fs::path& drawing) {
  return fs::path(drawing).replace_extension(".versions");
}

fs::path fileOf(const fs::path& drawing, int version) {
  return folderOf(drawing) / (std::to_string(version) + drawing.extension().string());
}

int countOf(const fs::path& drawing) {
  int count = 0;
  std::error_code none;
  while (fs::exists(fileOf(drawing, count + 1), none)) ++count;
  return count;
}

}  // namespace

#define EXPORTED extern "C" [[gnu::visibility("default")]] int

EXPORTED HxVersion() {
  return 8;
}

EXPORTED HxInfo(const char* drawing) {
  return countOf(drawing);
}

EXPORTED HxArchive(const char* drawing) {
  std::error_code failed;
  fs::create_directory(folderOf(drawing), failed);
  return fs::copy_file(drawing, fileOf(drawing, countOf(drawing) + 1), failed);
}

EXPORTED HxRetrieveEx(const char* drawing, const char* target) {
  std::error_code failed;
  return fs::copy_file(fileOf(drawing, countOf(drawing)), target, failed);
}
