/*
 * Lists the folder of an FTP server and fetches single files from it. Both first let
 * FtpRequest::check judge the server, then make a request whose data goes to a callback: takeText
 * gathers a listing, Arriving::take passes a file on to the sink of replaceFile. listFolder asks
 * in the newer way first and in the older one if that is refused, then has each line read by the
 * parser that fits.
 */
#include "transfer/FtpFolder.h"

#include <algorithm>
#include <cerrno>

#include "base/Files.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "names/texts/transfer.h"
#include "transfer/FtpRequest.h"

namespace transfer {

namespace {

/// Of a folder; more is no answer to the question.
constexpr std::size_t longestList = std::size_t(64) << 20;

std::size_t takeText(char* bytes, std::size_t size, std::size_t count, void* all) {
  auto& text = *static_cast<std::string*>(all);
  // Taking less than was given makes libcurl stop with CURLE_WRITE_ERROR.
  if (text.size() + size * count > longestList) return 0;
  text.append(bytes, size * count);
  return size * count;
}

/// Some servers call a folder empty that they can't open, and tell so only in words.
bool saysItIsClosed(const std::string& reply) {
  const std::string words = toLower(reply);
  return words.find("failed to open") != words.npos || words.find("denied") != words.npos;
}

// `code` is handed out beside the result, as listFolder decides by it whether to ask again.
Result ask(const FtpServer& server, const char* question, std::string& answer, CURLcode& code,
           Progress& progress) {
  // Without a name the path is that of the folder, empty or ending in a slash, for which libcurl
  // asks for a list.
  FtpRequest request(server, pathOf(server, ""), progress);
  request.set(CURLOPT_CUSTOMREQUEST, question);
  request.set(CURLOPT_WRITEFUNCTION, &takeText);
  request.set(CURLOPT_WRITEDATA, &answer);
  const Result listed = request.perform();
  code = request.code();
  const bool isClosed = listed && answer.empty() && saysItIsClosed(request.reply());
  return isClosed
             ? Result::failure(filled(loadString(texts::transferClosed), {server.name}), notListed)
             : listed;
}

struct Arriving {
  const Sink& sink;
  Result kept = {};

  static std::size_t take(char* bytes, std::size_t size, std::size_t count, void* self) {
    auto& file = *static_cast<Arriving*>(self);
    file.kept = file.sink({bytes, size * count});
    return file.kept ? size * count : 0;
  }
};

}  // namespace

Outcome<std::vector<FtpEntry>> listFolder(const FtpServer& server, Progress& progress) {
  // Must come first: the constructor of FtpRequest takes it for granted that the library is
  // loaded.
  if (Result possible = FtpRequest::check(server); !possible) return possible;
  std::string text;
  CURLcode code = CURLE_OK;
  Result listed = ask(server, "MLSD", text, code, progress);
  // Kept here because the second call of ask overwrites `code`.
  const bool isOld = code == CURLE_FTP_COULDNT_RETR_FILE;
  // These know only the list that is made for people. The option shows hidden files too.
  if (isOld) listed = ask(server, "LIST -a", text, code, progress);
  if (code == CURLE_FTP_COULDNT_RETR_FILE) return Result::failure(listed.reason(), notListed);
  if (!listed) return listed;
  const auto now = std::chrono::system_clock::now();
  std::vector<FtpEntry> entries;
  for (std::size_t at = 0; at < text.size();) {
    // A last line without a break ends with the text.
    const std::size_t end = std::min(text.find('\n', at), text.size());
    const std::string_view line = std::string_view(text).substr(at, end - at);
    // Lines that make no entry, such as "total 12", are left out without an error.
    if (auto entry = isOld ? entryOfList(line, now) : entryOf(line))
      entries.push_back(std::move(*entry));
    at = end + 1;
  }
  return entries;
}

Result fetchFile(const FtpServer& server, const std::string& name,
                 const std::filesystem::path& target, Progress& progress) {
  if (Result possible = FtpRequest::check(server, {name}); !possible) return possible;
  return replaceFile(target, 0, [&](const Sink& sink) {
    Arriving file{sink};
    FtpRequest request(server, pathOf(server, name), progress);
    request.set(CURLOPT_WRITEFUNCTION, &Arriving::take);
    request.set(CURLOPT_WRITEDATA, &file);
    const Result fetched = request.perform();
    // The sink's own failure tells more than the write error that libcurl makes of it.
    return file.kept ? fetched : file.kept;
  });
}

}  // namespace transfer
