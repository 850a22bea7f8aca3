/*
 * Fetches one address into memory within a size limit. The write callback collects the parts in a
 * Taken as they arrive, and fetch() then turns libcurl's code into a cancellation, a failure or a
 * page. A status such as 404 still gives a page, since the status is passed on and not judged.
 */
#include "transfer/WebPage.h"

#include <cerrno>

#include "base/Address.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "names/texts/transfer.h"
#include "transfer/Request.h"

namespace transfer {

namespace {

struct Taken {
  std::string content;
  std::size_t largest;
};

std::size_t take(char* part, std::size_t size, std::size_t count, void* into) {
  auto& taken = *static_cast<Taken*>(into);
  const std::size_t length = size * count;
  // A count other than the length makes libcurl stop with CURLE_WRITE_ERROR, which fetch() reports
  // as too large. With a limit of 100 and 80 bytes held, 20 more fit, but 30 end the transfer.
  if (taken.content.size() + length > taken.largest) return 0;
  taken.content.append(part, length);
  return length;
}

}  // namespace

Outcome<WebPage> fetch(const std::string& address, std::size_t largest, const Progress& progress) {
  const Curl* const curl = Curl::load();
  if (!curl) return Result::failure(texts::transferMissing);
  const Request request(*curl, address, progress);
  if (!request) return Result::failure(texts::transferMissing);
  Taken taken{{}, largest};
  curl->set(request.handle(), CURLOPT_WRITEFUNCTION, &take);
  curl->set(request.handle(), CURLOPT_WRITEDATA, &taken);
  curl->set(request.handle(), CURLOPT_ACCEPT_ENCODING, "");
  const CURLcode code = curl->perform(request.handle());
  if (code == CURLE_ABORTED_BY_CALLBACK) return Result::cancelled();
  if (code != CURLE_OK) {
    return Result::failure(filled(
        loadString(code == CURLE_WRITE_ERROR ? texts::transferTooLarge : texts::transferFailed),
        {withoutLogin(address), curl->reason(code)}));
  }
  WebPage page{.content = std::move(taken.content)};
  long status = 0;
  const char *at = nullptr, *type = nullptr;
  curl->get(request.handle(), CURLINFO_RESPONSE_CODE, &status);
  curl->get(request.handle(), CURLINFO_EFFECTIVE_URL, &at);
  curl->get(request.handle(), CURLINFO_CONTENT_TYPE, &type);
  page.status = int(status);
  // Both pointers belong to the handle, so the text is copied while the request still exists.
  page.address = at ? at : address;
  page.type = type ? type : "";
  return page;
}

}  // namespace transfer
