#include "print/Cups.h"

#include <dlfcn.h>

namespace print {

namespace {

void* library() {
  static void* const loaded = ::dlopen("libcups.so.2", RTLD_NOW | RTLD_LOCAL);
  return loaded;
}

}  // namespace

bool hasCups() {
  // Those that tell the papers of a printer are the youngest ones.
  return library() && findInCups("cupsGetDestMediaDefault");
}

void* findInCups(const char* name) {
  return ::dlsym(library(), name);
}

}  // namespace print
