#include "transfer/WebStatus.h"

#include <cerrno>
#include <memory>

#include "base/Strings.h"
#include "base/Text.h"
#include "names/texts/transfer.h"
#include "transfer/Curl.h"

namespace transfer {

namespace {

constexpr long mostRedirections = 5;
constexpr long secondsToConnect = 10;
constexpr long secondsInAll = 20;

int stopWhenCancelled(void* progress, curl_off_t, curl_off_t, curl_off_t, curl_off_t) {
  return static_cast<const Progress*>(progress)->isCancelled();
}

/// What the server sends is not wanted.
std::size_t refuse(char*, std::size_t, std::size_t, void*) {
  return 0;
}

struct Answer {
  CURLcode code = CURLE_FAILED_INIT;
  long status = 0;
};

Answer ask(const Curl& curl, const std::string& address, const Progress& progress, bool onlyHead) {
  const std::unique_ptr<CURL, decltype(curl.cleanUp)> request(curl.init(), curl.cleanUp);
  if (!request) return {};
  CURL* const handle = request.get();
  curl.set(handle, CURLOPT_URL, address.c_str());
  curl.set(handle, CURLOPT_NOBODY, long(onlyHead));
  curl.set(handle, CURLOPT_WRITEFUNCTION, &refuse);
  curl.set(handle, CURLOPT_PROTOCOLS_STR, "http,https");
  curl.set(handle, CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
  curl.set(handle, CURLOPT_FOLLOWLOCATION, 1L);
  curl.set(handle, CURLOPT_MAXREDIRS, mostRedirections);
  curl.set(handle, CURLOPT_CONNECTTIMEOUT, secondsToConnect);
  curl.set(handle, CURLOPT_TIMEOUT, secondsInAll);
  curl.set(handle, CURLOPT_NOSIGNAL, 1L);
  // Nobody waits for a name server that does not answer.
  curl.set(handle, CURLOPT_QUICK_EXIT, 1L);
  curl.set(handle, CURLOPT_NOPROGRESS, 0L);
  curl.set(handle, CURLOPT_XFERINFOFUNCTION, &stopWhenCancelled);
  curl.set(handle, CURLOPT_XFERINFODATA, const_cast<Progress*>(&progress));
  Answer answer{curl.perform(handle)};
  curl.get(handle, CURLINFO_RESPONSE_CODE, &answer.status);
  return answer;
}

}  // namespace

Outcome<int> askForStatus(const std::string& address, const Progress& progress) {
  const Curl* const curl = Curl::load();
  if (!curl) return Result::failure(loadString(texts::transferMissing));
  Answer answer = ask(*curl, address, progress, true);
  // Some servers tell about a page only when it is asked for itself.
  constexpr long notAllowed = 405, notImplemented = 501;
  if (answer.status == notAllowed || answer.status == notImplemented)
    answer = ask(*curl, address, progress, false);
  if (answer.code == CURLE_ABORTED_BY_CALLBACK)
    return Result::failure(loadString(texts::transferCancelled), ECANCELED);
  const bool isAnswered = answer.code == CURLE_OK || answer.code == CURLE_WRITE_ERROR;
  if (isAnswered && answer.status != 0) return int(answer.status);
  return Result::failure(
      filled(loadString(texts::transferFailed), {address, curl->reason(answer.code)}));
}

}  // namespace transfer
