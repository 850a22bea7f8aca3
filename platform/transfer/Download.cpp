/*
 * Fetches one address into a file, part by part. libcurl hands each part to write, which checks
 * the limit, tells the progress and passes the bytes on to the sink of replaceFile. download then
 * makes one result of the state in Arriving, the code of libcurl and the status of the server, in
 * that order.
 */
#include "transfer/Download.h"

#include <cerrno>

#include "base/Address.h"
#include "base/Files.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "names/texts/transfer.h"
#include "transfer/Request.h"

namespace transfer {

namespace {

/// A connection that brings next to nothing for so long is broken.
constexpr long secondsOfSilence = 20;
constexpr int firstOfFailures = 300;

struct Arriving {
  const Sink& sink;
  std::uint64_t left;
  Progress& progress;
  Result written = {};
};

std::size_t write(char* part, std::size_t size, std::size_t count, void* into) {
  auto& arriving = *static_cast<Arriving*>(into);
  const std::size_t length = size * count;
  // With 40 bytes left, a part of 50 is refused whole. The 0 makes libcurl stop with
  // CURLE_WRITE_ERROR, and as `written` is still good, download reports the file as too large.
  if (length > arriving.left) return 0;
  arriving.left -= length;
  arriving.progress.advance(length);
  arriving.written = arriving.sink({part, length});
  return arriving.written ? length : 0;
}

}  // namespace

Result download(const std::string& address, const std::filesystem::path& path,
                std::uint64_t largest, Progress& progress) {
  const Curl* const curl = Curl::load();
  if (!curl) return Result::failure(texts::transferMissing);
  const Request request(*curl, address, progress);
  if (!request) return Result::failure(texts::transferMissing);
  return replaceFile(path, 0, [&](const Sink& sink) {
    Arriving arriving{sink, largest, progress};
    curl->set(request.handle(), CURLOPT_WRITEFUNCTION, &write);
    curl->set(request.handle(), CURLOPT_WRITEDATA, &arriving);
    // Large files may take any time; only silence ends the transfer.
    curl->set(request.handle(), CURLOPT_TIMEOUT, 0L);
    curl->set(request.handle(), CURLOPT_LOW_SPEED_LIMIT, 1L);
    curl->set(request.handle(), CURLOPT_LOW_SPEED_TIME, secondsOfSilence);
    const CURLcode code = curl->perform(request.handle());
    // Comes first, as libcurl would call a failed sink only a write error.
    if (!arriving.written) return arriving.written;
    if (code == CURLE_ABORTED_BY_CALLBACK) return Result::cancelled();
    if (code != CURLE_OK) {
      const TextId text =
          code == CURLE_WRITE_ERROR ? texts::transferTooLarge : texts::transferFailed;
      return Result::failure(filled(loadString(text), {withoutLogin(address), curl->reason(code)}));
    }
    long status = 0;
    curl->get(request.handle(), CURLINFO_RESPONSE_CODE, &status);
    // An error page arrives as any body does, so only the status tells it from the file.
    if (status < firstOfFailures) return Result();
    return Result::failure(filled(loadString(texts::transferRefused),
                                  {withoutLogin(address), std::to_string(status)}));
  });
}

}  // namespace transfer
