// A question to a web server, with what holds for all of them: no other protocols, an end to
// redirections and to waiting, and the user can stop it.
#pragma once

#include <memory>
#include <string>

#include "base/Threads.h"
#include "transfer/Curl.h"

namespace transfer {

class Request {
 public:
  Request(const Curl& curl, const std::string& address, const Progress& progress);

  explicit operator bool() const { return handle_ != nullptr; }
  CURL* handle() const { return handle_.get(); }

 private:
  std::unique_ptr<CURL, decltype(Curl::cleanUp)> handle_;
};

}  // namespace transfer
