/*
 * Prepares one libcurl handle for a web address, with limits on protocols, redirections and time,
 * and a progress callback through which the transfer can be cancelled.
 */
#include "transfer/Request.h"

namespace transfer {

namespace {

constexpr long mostRedirections = 5;
constexpr long secondsToConnect = 10;
constexpr long secondsInAll = 20;

}  // namespace

Request::Request(const Curl& curl, const std::string& address, const Progress& progress)
    : handle_(curl.init(), curl.cleanUp) {
  CURL* const handle = handle_.get();
  // Without a handle no option is set, and the object tests false.
  if (!handle) return;
  curl.set(handle, CURLOPT_URL, address.c_str());
  curl.set(handle, CURLOPT_PROTOCOLS_STR, "http,https");
  curl.set(handle, CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
  curl.set(handle, CURLOPT_FOLLOWLOCATION, 1L);
  curl.set(handle, CURLOPT_MAXREDIRS, mostRedirections);
  curl.set(handle, CURLOPT_CONNECTTIMEOUT, secondsToConnect);
  curl.set(handle, CURLOPT_TIMEOUT, secondsInAll);
  curl.set(handle, CURLOPT_NOSIGNAL, 1L);
  // Nobody waits for a name server that does not answer.
  curl.set(handle, CURLOPT_QUICK_EXIT, 1L);
  // libcurl calls the progress function only while this is 0.
  curl.set(handle, CURLOPT_NOPROGRESS, 0L);
  curl.set(handle, CURLOPT_XFERINFOFUNCTION, &stopWhenCancelled);
  // libcurl keeps this pointer, so the progress must outlive the transfer.
  curl.set(handle, CURLOPT_XFERINFODATA, const_cast<Progress*>(&progress));
}

}  // namespace transfer
