/*
 * Finds out a page's status without keeping its content. A HEAD request goes first, and a GET
 * follows only on 405 or 501; both go through ask(), whose code and status are then judged
 * together.
 */
#include "transfer/WebStatus.h"

#include <cerrno>

#include "base/Address.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "names/texts/transfer.h"
#include "transfer/Request.h"

namespace transfer {

namespace {

/// What the server sends is not wanted.
std::size_t refuse(char*, std::size_t, std::size_t, void*) {
  // Less than what came, so libcurl ends the transfer at the first content with CURLE_WRITE_ERROR.
  return 0;
}

struct Answer {
  // Stays when there is no handle to ask with.
  CURLcode code = CURLE_FAILED_INIT;
  long status = 0;
};

Answer ask(const Curl& curl, const std::string& address, const Progress& progress, bool onlyHead) {
  const Request request(curl, address, progress);
  if (!request) return {};
  CURL* const handle = request.handle();
  curl.set(handle, CURLOPT_NOBODY, long(onlyHead));
  curl.set(handle, CURLOPT_WRITEFUNCTION, &refuse);
  Answer answer{curl.perform(handle)};
  curl.get(handle, CURLINFO_RESPONSE_CODE, &answer.status);
  return answer;
}

}  // namespace

Outcome<int> askForStatus(const std::string& address, const Progress& progress) {
  const Curl* const curl = Curl::load();
  if (!curl) return Result::failure(texts::transferMissing);
  Answer answer = ask(*curl, address, progress, true);
  // Some servers tell about a page only when it is asked for itself.
  constexpr long notAllowed = 405, notImplemented = 501;
  if (answer.status == notAllowed || answer.status == notImplemented)
    answer = ask(*curl, address, progress, false);
  if (answer.code == CURLE_ABORTED_BY_CALLBACK) return Result::cancelled();
  // A write error is how refuse() ends a GET, so it counts as an answer: HEAD with 405, then GET
  // with 200 and a body, gives 200.
  const bool isAnswered = answer.code == CURLE_OK || answer.code == CURLE_WRITE_ERROR;
  if (isAnswered && answer.status != 0) return int(answer.status);
  return Result::failure(filled(loadString(texts::transferFailed),
                                {withoutLogin(address), curl->reason(answer.code)}));
}

}  // namespace transfer
