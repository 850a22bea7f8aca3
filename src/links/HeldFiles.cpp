#include "module/links/HeldFiles.h"

#include <cctype>
#include <fstream>
#include <sstream>
#include <string>

namespace links {

namespace {

namespace fs = std::filesystem;

bool isArgumentOfProgram(const fs::path& file) {
  // Each argument ends with a zero.
  const std::string wanted = '\0' + file.string() + '\0';
  std::error_code none;
  for (const auto& process : fs::directory_iterator("/proc", none)) {
    if (!std::isdigit(static_cast<unsigned char>(process.path().filename().native().front())))
      continue;
    // A program may end while its arguments are read, which only an iterator would throw on.
    std::ostringstream arguments;
    arguments << std::ifstream(process.path() / "cmdline", std::ios::binary).rdbuf();
    if (arguments.str().find(wanted) != std::string::npos) return true;
  }
  return false;
}

}  // namespace

bool isHeldByProgram(const fs::path& file) {
  std::error_code none;
  return fs::exists(file.parent_path() / (".~lock." + file.filename().string() + '#'), none) ||
         isArgumentOfProgram(file);
}

}  // namespace links
