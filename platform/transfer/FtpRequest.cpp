#include "transfer/FtpRequest.h"

#include <algorithm>
#include <cerrno>
#include <string_view>
#include <utility>

#include "base/Address.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "names/texts/transfer.h"

namespace transfer {

namespace {

constexpr long secondsToConnect = 15;
/// A connection that brings next to nothing for so long is broken.
constexpr long secondsOfSilence = 30;

std::size_t ignore(char*, std::size_t size, std::size_t count, void*) {
  return size * count;
}

/// In lines of commands a break would begin another one.
bool isOneLine(const std::string& text) {
  return std::ranges::none_of(text,
                              [](char each) { return static_cast<unsigned char>(each) < ' '; });
}

Result failure(const std::string& server, const std::string& reason, int systemError = 0) {
  return Result::failure(filled(loadString(texts::transferFailed), {server, reason}), systemError);
}

}  // namespace

struct FtpRequest::Meter {
  Progress& progress;
  std::uint64_t told = 0;
  /// As in "Permission denied"; empty while it has refused nothing.
  std::string refusal = {};
  std::string reply = {};

  static std::size_t listen(char* text, std::size_t size, std::size_t count, void* meter) {
    constexpr std::size_t numberSize = 3, longest = 200;
    const std::string_view line(text, size * count);
    const bool isLast = line.size() > numberSize && line[numberSize] == ' ';
    if (isLast) static_cast<Meter*>(meter)->reply = line.substr(0, longest);
    if (isLast && (line[0] == '4' || line[0] == '5')) {
      std::string_view reason = trimmed(line.substr(numberSize + 1, longest));
      while (reason.ends_with('.')) reason.remove_suffix(1);
      static_cast<Meter*>(meter)->refusal = toUtf8(toUtf32(reason));
    }
    return line.size();
  }

  static int step(void* meter, curl_off_t, curl_off_t come, curl_off_t, curl_off_t gone) {
    auto& self = *static_cast<Meter*>(meter);
    const auto bytes = std::uint64_t(come + gone);
    if (bytes > self.told) self.progress.advance(bytes - std::exchange(self.told, bytes));
    return self.progress.isCancelled();
  }
};

Result FtpRequest::check(const FtpServer& server, const std::vector<std::string>& names) {
  const Curl* const curl = Curl::load();
  if (!curl) return Result::failure(texts::transferMissing);
  const bool isFit = !server.name.empty() && isOneLine(server.name + server.folder) &&
                     std::ranges::all_of(names, isOneLine) &&
                     server.name.find_first_of("/@?# ") == std::string::npos;
  return isFit ? Result() : failure(server.name, curl->reason(CURLE_URL_MALFORMAT));
}

FtpRequest::FtpRequest(const FtpServer& server, const std::string& path, Progress& progress)
    : curl_(*Curl::load()),
      server_(server.name),
      meter_(new Meter{progress}),
      request_(curl_.init(), curl_.cleanUp) {
  goOn(path);
  set(CURLOPT_PROTOCOLS_STR, "ftp");
  set(CURLOPT_USE_SSL, long(server.mayBePlain ? CURLUSESSL_TRY : CURLUSESSL_ALL));
  // Many servers send files only to the session that has asked for them. With TLS 1.3 the library
  // loses that after the first upload.
  set(CURLOPT_SSLVERSION, long(CURL_SSLVERSION_MAX_TLSv1_2));
  // Who accepts that others can listen gains nothing from a proof.
  set(CURLOPT_SSL_VERIFYPEER, long(!server.mayBePlain));
  set(CURLOPT_SSL_VERIFYHOST, server.mayBePlain ? 0L : 2L);
  // A proxy would else be asked for the files itself, with the name and the password in clear text.
  set(CURLOPT_HTTPPROXYTUNNEL, 1L);
  if (!server.user.empty()) {
    set(CURLOPT_USERNAME, server.user.c_str());
    set(CURLOPT_PASSWORD, server.password.c_str());
  }
  set(CURLOPT_WRITEFUNCTION, &ignore);
  set(CURLOPT_CONNECTTIMEOUT, secondsToConnect);
  set(CURLOPT_LOW_SPEED_LIMIT, 1L);
  set(CURLOPT_LOW_SPEED_TIME, secondsOfSilence);
  set(CURLOPT_NOSIGNAL, 1L);
  set(CURLOPT_NOPROGRESS, 0L);
  set(CURLOPT_XFERINFOFUNCTION, &Meter::step);
  set(CURLOPT_XFERINFODATA, meter_.get());
  set(CURLOPT_HEADERFUNCTION, &Meter::listen);
  set(CURLOPT_HEADERDATA, meter_.get());
}

FtpRequest::~FtpRequest() = default;

void FtpRequest::goOn(const std::string& path) {
  const std::string address = "ftp://" + server_ + '/' + encodedPath(path);
  set(CURLOPT_URL, address.c_str());
  meter_->told = 0;
}

const std::string& FtpRequest::reply() const {
  return meter_->reply;
}

Result FtpRequest::perform() {
  meter_->refusal.clear();
  code_ = curl_.perform(request_.get());
  if (code_ == CURLE_OK) return {};
  if (code_ == CURLE_ABORTED_BY_CALLBACK) return Result::cancelled();
  // Without a list of who may vouch for servers none has a proof.
  const bool isOpen = code_ == CURLE_USE_SSL_FAILED || code_ == CURLE_PEER_FAILED_VERIFICATION ||
                      code_ == CURLE_SSL_CACERT_BADFILE;
  const int kind = isOpen                                ? notEncrypted
                   : code_ == CURLE_LOGIN_DENIED         ? loginRefused
                   : code_ == CURLE_REMOTE_ACCESS_DENIED ? ENOENT
                                                         : 0;
  // The library's words for it would tell nobody what is wrong.
  const bool isRefused = code_ == CURLE_QUOTE_ERROR || code_ == CURLE_UPLOAD_FAILED ||
                         code_ == CURLE_FTP_COULDNT_RETR_FILE || kind == ENOENT;
  return isRefused && !meter_->refusal.empty()
             ? Result::failure(
                   filled(loadString(texts::transferRefuses), {server_, meter_->refusal}), kind)
             : failure(server_, curl_.reason(code_), kind);
}

std::string pathOf(const FtpServer& server, const std::string& name) {
  std::string folder = server.folder;
  std::ranges::replace(folder, '\\', '/');
  folder.erase(0, std::min(folder.find_first_not_of('/'), folder.size()));
  if (!folder.empty() && !folder.ends_with('/')) folder += '/';
  return folder + name;
}

FtpOrders::FtpOrders(const FtpServer& server, Progress& progress)
    // They count from the folder in which a login begins.
    : request_(server, "", progress) {
  request_.set(CURLOPT_NOBODY, 1L);
}

Result FtpOrders::give(std::vector<std::string> commands) {
  if (commands.empty()) return {};
  std::vector<curl_slist> list(commands.size());
  for (std::size_t i = 0; i < commands.size(); ++i)
    list[i] = {commands[i].data(), i + 1 < commands.size() ? &list[i + 1] : nullptr};
  request_.set(CURLOPT_QUOTE, list.data());
  return request_.perform();
}

}  // namespace transfer
