// Fetches pages and pictures from web servers.
#pragma once

#include <string>

#include "base/Result.h"
#include "base/Threads.h"

namespace transfer {

struct WebPage {
  /// At the end of all redirections.
  std::string address;
  /// Such as 200 or 404; a page may come along with either.
  int status = 0;
  /// As in "text/html; charset=utf-8".
  std::string type;
  std::string content;
};

/// Fails for servers that can't be reached, and for more than `largest` bytes. For any thread.
Outcome<WebPage> fetch(const std::string& address, std::size_t largest, const Progress& progress);

}  // namespace transfer
