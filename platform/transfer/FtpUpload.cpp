#include "transfer/FtpUpload.h"

#include <algorithm>
#include <cerrno>
#include <cstdio>
#include <memory>

#include "base/Strings.h"
#include "base/Text.h"
#include "names/texts/transfer.h"
#include "transfer/Curl.h"

namespace transfer {

namespace {

constexpr long secondsToConnect = 15;
/// A connection that brings next to nothing for so long is broken.
constexpr long secondsOfSilence = 30;
constexpr const char* unfinished = ".part";

std::size_t readPart(char* buffer, std::size_t size, std::size_t count, void* file) {
  return std::fread(buffer, size, count, static_cast<std::FILE*>(file));
}

std::size_t ignore(char*, std::size_t size, std::size_t count, void*) {
  return size * count;
}

std::string encoded(const std::string& path) {
  std::string all;
  for (const char each : path) {
    const auto byte = static_cast<unsigned char>(each);
    if (std::isalnum(byte) || std::string_view("/-_.~").find(each) != std::string_view::npos) {
      all += each;
    } else {
      char number[4];
      std::snprintf(number, sizeof number, "%%%02X", unsigned(byte));
      all += number;
    }
  }
  return all;
}

/// In lines of commands a break would begin another one.
bool isOneLine(const std::string& text) {
  return std::ranges::none_of(text,
                              [](char each) { return static_cast<unsigned char>(each) < ' '; });
}

class Session {
 public:
  Session(const Curl& curl, const FtpServer& server, Progress& progress)
      : curl_(curl), server_(server), progress_(progress), request_(curl.init(), curl.cleanUp) {}

  Result send(const FileToSend& file) {
    const std::unique_ptr<std::FILE, int (*)(std::FILE*)> content(
        std::fopen(file.file.c_str(), "rb"), &std::fclose);
    if (!content) return Result::failure(file.file.string(), errno);
    prepare(pathOf(file) + unfinished);
    curl_.set(handle(), CURLOPT_UPLOAD, 1L);
    curl_.set(handle(), CURLOPT_FTP_CREATE_MISSING_DIRS, long(CURLFTP_CREATE_DIR_RETRY));
    curl_.set(handle(), CURLOPT_READFUNCTION, &readPart);
    curl_.set(handle(), CURLOPT_READDATA, content.get());
    return answer(curl_.perform(handle()));
  }

  /// Gives all files their names. A server may refuse to write over an old one.
  Result finish(const std::vector<FileToSend>& files) {
    std::vector<std::string> orders;
    for (const FileToSend& file : files) {
      const std::string path = pathOf(file);
      orders.push_back("*DELE " + path);
      orders.push_back("RNFR " + path + unfinished);
      orders.push_back("RNTO " + path);
    }
    std::vector<curl_slist> list(orders.size());
    for (std::size_t i = 0; i < orders.size(); ++i)
      list[i] = {orders[i].data(), i + 1 < orders.size() ? &list[i + 1] : nullptr};
    // The commands count from the folder in which a login begins.
    request_.reset(curl_.init());
    prepare("");
    curl_.set(handle(), CURLOPT_NOBODY, 1L);
    curl_.set(handle(), CURLOPT_QUOTE, list.data());
    return answer(curl_.perform(handle()));
  }

 private:
  CURL* handle() const { return request_.get(); }

  std::string pathOf(const FileToSend& file) const {
    std::string folder = server_.folder;
    std::ranges::replace(folder, '\\', '/');
    folder.erase(0, std::min(folder.find_first_not_of('/'), folder.size()));
    if (!folder.empty() && !folder.ends_with('/')) folder += '/';
    return folder + file.name;
  }

  void prepare(const std::string& path) {
    const std::string address = "ftp://" + server_.name + '/' + encoded(path);
    curl_.set(handle(), CURLOPT_URL, address.c_str());
    curl_.set(handle(), CURLOPT_PROTOCOLS_STR, "ftp");
    curl_.set(handle(), CURLOPT_USE_SSL,
              long(server_.mayBePlain ? CURLUSESSL_TRY : CURLUSESSL_ALL));
    if (!server_.user.empty()) {
      curl_.set(handle(), CURLOPT_USERNAME, server_.user.c_str());
      curl_.set(handle(), CURLOPT_PASSWORD, server_.password.c_str());
    }
    curl_.set(handle(), CURLOPT_WRITEFUNCTION, &ignore);
    curl_.set(handle(), CURLOPT_CONNECTTIMEOUT, secondsToConnect);
    curl_.set(handle(), CURLOPT_LOW_SPEED_LIMIT, 1L);
    curl_.set(handle(), CURLOPT_LOW_SPEED_TIME, secondsOfSilence);
    curl_.set(handle(), CURLOPT_NOSIGNAL, 1L);
    curl_.set(handle(), CURLOPT_NOPROGRESS, 0L);
    curl_.set(handle(), CURLOPT_XFERINFOFUNCTION, &stopWhenCancelled);
    curl_.set(handle(), CURLOPT_XFERINFODATA, &progress_);
  }

  Result answer(CURLcode code) const {
    if (code == CURLE_OK) return {};
    if (code == CURLE_ABORTED_BY_CALLBACK)
      return Result::failure(loadString(texts::transferCancelled), ECANCELED);
    return Result::failure(
        filled(loadString(texts::transferFailed), {server_.name, curl_.reason(code)}),
        code == CURLE_USE_SSL_FAILED ? notEncrypted : 0);
  }

  const Curl& curl_;
  const FtpServer& server_;
  Progress& progress_;
  std::unique_ptr<CURL, decltype(Curl::cleanUp)> request_;
};

}  // namespace

Result uploadFiles(const FtpServer& server, const std::vector<FileToSend>& files,
                   Progress& progress) {
  const Curl* const curl = Curl::load();
  if (!curl) return Result::failure(loadString(texts::transferMissing));
  const bool areNamesFit = isOneLine(server.name + server.folder) &&
                           std::ranges::all_of(files, isOneLine, &FileToSend::name) &&
                           server.name.find_first_of("/@?# ") == std::string::npos;
  if (!areNamesFit)
    return Result::failure(filled(loadString(texts::transferFailed),
                                  {server.name, curl->reason(CURLE_URL_MALFORMAT)}));
  progress.setTotal(files.size() + 1);
  Session session(*curl, server, progress);
  for (const FileToSend& file : files) {
    if (Result sent = session.send(file); !sent) return sent;
    progress.advance();
  }
  return session.finish(files);
}

}  // namespace transfer
