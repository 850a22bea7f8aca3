#include "base/Programs.h"

#include <unistd.h>

#include <algorithm>
#include <cstdlib>

#include "base/Text.h"

bool isInstalled(const std::string& program) {
  const char* const folders = std::getenv("PATH");
  return folders && std::ranges::any_of(split(folders, ':'), [&program](const std::string& folder) {
           return ::access((folder + '/' + program).c_str(), X_OK) == 0;
         });
}
