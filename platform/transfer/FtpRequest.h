// A question to an FTP server, with what holds for all of them: encrypted unless it may be plain,
// an end to waiting, and the user can stop it.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "base/Result.h"
#include "base/Threads.h"
#include "transfer/Curl.h"
#include "transfer/FtpServer.h"

namespace transfer {

class FtpRequest {
 public:
  /// Fails for names that would say more than a name, and where the library is missing.
  static Result check(const FtpServer& server, const std::vector<std::string>& names = {});

  /// After a successful check. The path counts from the folder in which a login begins; that of a
  /// folder ends with a slash. Bytes that come and go are steps of the progress.
  FtpRequest(const FtpServer& server, const std::string& path, Progress& progress);
  ~FtpRequest();
  FtpRequest(const FtpRequest&) = delete;

  template <class Value>
  void set(CURLoption option, Value value) {
    curl_.set(request_.get(), option, value);
  }
  /// The next question, with the same options and over the same connection.
  void goOn(const std::string& path);
  Result perform();
  /// Of the last one.
  CURLcode code() const { return code_; }
  /// What the server has said last, as in "226 Transfer complete.".
  const std::string& reply() const;

 private:
  struct Meter;

  const Curl& curl_;
  const std::string server_;
  const std::unique_ptr<Meter> meter_;
  const std::unique_ptr<CURL, decltype(Curl::cleanUp)> request_;
  CURLcode code_ = CURLE_OK;
};

/// Of something in the server's folder.
std::string pathOf(const FtpServer& server, const std::string& name);

/// Commands that change something there, over one connection.
class FtpOrders {
 public:
  FtpOrders(const FtpServer& server, Progress& progress);
  /// One after the other, up to the first that fails. A star before one lets it fail.
  Result give(std::vector<std::string> commands);
  /// Whether the last failure was the server's answer, and not that of a broken line.
  bool isRefused() const { return request_.code() == CURLE_QUOTE_ERROR; }

 private:
  FtpRequest request_;
};

}  // namespace transfer
