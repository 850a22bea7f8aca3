#include "panels/UserLibrary.h"

#include "base/Folders.h"
#include "base/Log.h"
#include "fills/Library.h"

namespace panels {

namespace {

std::filesystem::path file() {
  return folders::userData() / "fills and outlines.library";
}

/// As the file was when this program has read or written it last.
fills::Library& before() {
  static fills::Library library;
  return library;
}

}  // namespace

void loadUserLibrary() {
  fills::Library& library = fills::Library::ofProgram();
  before() = library = {};
  std::error_code none;
  if (!std::filesystem::exists(file(), none)) return;
  if (const Result read = library.load(file()); !read) {
    logError(read.reason());
    std::filesystem::rename(file(), file().string() + ".damaged", none);
  }
  before() = library;
}

Result saveUserLibrary() {
  fills::Library& library = fills::Library::ofProgram();
  // The program may run twice.
  if (fills::Library theirs; theirs.load(file())) library.addNewOf(std::move(theirs), before());
  Result saved = library.save(file());
  if (saved) before() = library;
  return saved;
}

}  // namespace panels
