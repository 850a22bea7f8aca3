// The library that speaks to servers. It is loaded when it is first wanted, and stays.
#pragma once

#include <curl/curl.h>

namespace transfer {

struct Curl {
  /// Null where it is not installed. For any thread.
  static const Curl* load();

  decltype(&::curl_easy_init) init = nullptr;
  decltype(&::curl_easy_setopt) set = nullptr;
  decltype(&::curl_easy_perform) perform = nullptr;
  decltype(&::curl_easy_getinfo) get = nullptr;
  decltype(&::curl_easy_cleanup) cleanUp = nullptr;
  decltype(&::curl_easy_strerror) reason = nullptr;
};

/// For CURLOPT_XFERINFOFUNCTION, with a Progress as its data.
int stopWhenCancelled(void* progress, curl_off_t, curl_off_t, curl_off_t, curl_off_t);

}  // namespace transfer
