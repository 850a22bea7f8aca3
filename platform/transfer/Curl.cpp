/*
 * Loads libcurl at run time and looks up the functions that transfers use, so that the program can
 * do without it where it is missing.
 */
#include "transfer/Curl.h"

#include <dlfcn.h>

#include "base/Threads.h"

namespace transfer {

const Curl* Curl::load() {
  // Runs once, even with several threads. A failure is remembered too, and no later call tries
  // again.
  static const Curl* const loaded = []() -> const Curl* {
    void* const library = ::dlopen("libcurl.so.4", RTLD_NOW | RTLD_LOCAL);
    if (!library) return nullptr;
    static Curl curl;
    const auto find = [library](auto& function, const char* name) {
      function =
          reinterpret_cast<std::remove_reference_t<decltype(function)>>(::dlsym(library, name));
      return function != nullptr;
    };
    decltype(&::curl_global_init) start = nullptr;
    const bool isWhole =
        find(start, "curl_global_init") && find(curl.init, "curl_easy_init") &&
        find(curl.set, "curl_easy_setopt") && find(curl.perform, "curl_easy_perform") &&
        find(curl.get, "curl_easy_getinfo") && find(curl.cleanUp, "curl_easy_cleanup") &&
        find(curl.reason, "curl_easy_strerror");
    // The global start has to come before the other functions are used.
    return isWhole && start(CURL_GLOBAL_DEFAULT) == CURLE_OK ? &curl : nullptr;
  }();
  return loaded;
}

// Anything but zero makes libcurl stop with CURLE_ABORTED_BY_CALLBACK.
int stopWhenCancelled(void* progress, curl_off_t, curl_off_t, curl_off_t, curl_off_t) {
  return static_cast<const Progress*>(progress)->isCancelled();
}

}  // namespace transfer
