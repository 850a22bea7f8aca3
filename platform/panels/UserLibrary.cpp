#include "panels/UserLibrary.h"

#include "base/Folders.h"
#include "base/Log.h"
#include "fills/Library.h"

namespace panels {

namespace {

std::filesystem::path file() {
  return folders::userData() / "fills and outlines.library";
}

}  // namespace

void loadUserLibrary() {
  fills::Library& library = fills::Library::ofProgram();
  library = {};
  std::error_code none;
  if (!std::filesystem::exists(file(), none)) return;
  if (const Result read = library.load(file()); !read) {
    logError(read.reason());
    std::filesystem::rename(file(), file().string() + ".damaged", none);
  }
}

Result saveUserLibrary() {
  return fills::Library::ofProgram().save(file());
}

}  // namespace panels
