#include "transfer/FtpUpload.h"

#include <cerrno>
#include <cstdio>
#include <memory>
#include <random>
#include <system_error>

#include "base/Strings.h"
#include "base/Text.h"
#include "names/texts/transfer.h"
#include "transfer/FtpRequest.h"

namespace transfer {

namespace {

/// Endings that nobody else's files have: of what is on its way, and of what was there before.
struct Endings {
  Endings() {
    std::random_device chance;
    const std::string own = "." + std::to_string(chance());
    part = own + ".part";
    former = own + ".old";
  }
  std::string part;
  std::string former;
};

std::size_t readPart(char* buffer, std::size_t size, std::size_t count, void* file) {
  return std::fread(buffer, size, count, static_cast<std::FILE*>(file));
}

/// One after the other over one connection.
Result send(const FtpServer& server, const std::vector<FileToSend>& files, const Endings& endings,
            Progress& progress) {
  FtpRequest request(server, "", progress);
  request.set(CURLOPT_UPLOAD, 1L);
  request.set(CURLOPT_FTP_CREATE_MISSING_DIRS, long(CURLFTP_CREATE_DIR_RETRY));
  request.set(CURLOPT_READFUNCTION, &readPart);
  for (const FileToSend& file : files) {
    const std::unique_ptr<std::FILE, int (*)(std::FILE*)> content(
        std::fopen(file.file.c_str(), "rb"), &std::fclose);
    if (!content) {
      const int error = errno;
      return Result::failure(filled(loadString(texts::transferNoFile),
                                    {file.file.string(), std::generic_category().message(error)}),
                             error);
    }
    request.goOn(pathOf(server, file.name) + endings.part);
    request.set(CURLOPT_READDATA, content.get());
    if (Result sent = request.perform(); !sent) return sent;
  }
  return {};
}

/// Gives all files their names. Those that had them are set aside until then, since a server may
/// refuse to write over them.
Result finish(const FtpServer& server, const std::vector<FileToSend>& files, const Endings& endings,
              Progress& progress) {
  std::vector<std::string> commands, back, gone;
  for (const FileToSend& file : files) {
    const std::string path = pathOf(server, file.name);
    commands.push_back("*RNFR " + path);
    commands.push_back("*RNTO " + path + endings.former);
    commands.push_back("RNFR " + path + endings.part);
    commands.push_back("RNTO " + path);
    back.push_back("*RNFR " + path + endings.former);
    back.push_back("*RNTO " + path);
    gone.push_back("*DELE " + path + endings.former);
  }
  const Result named = order(server, std::move(commands), progress);
  Progress last;
  (void)order(server, named ? std::move(gone) : std::move(back), last);
  return named;
}

/// As far as they have come, unless the server is what has failed.
void removeParts(const FtpServer& server, const std::vector<FileToSend>& files,
                 const Endings& endings) {
  std::vector<std::string> commands;
  for (const FileToSend& file : files)
    commands.push_back("*DELE " + pathOf(server, file.name) + endings.part);
  Progress progress;
  (void)order(server, std::move(commands), progress);
}

}  // namespace

Result uploadFiles(const FtpServer& server, const std::vector<FileToSend>& files,
                   Progress& progress) {
  std::vector<std::string> names;
  std::uint64_t bytes = 1;
  for (const FileToSend& file : files) {
    std::error_code none;
    const std::uintmax_t size = std::filesystem::file_size(file.file, none);
    if (!none) bytes += size;
    names.push_back(file.name);
  }
  if (Result possible = FtpRequest::check(server, names); !possible) return possible;
  progress.setTotal(bytes);
  const Endings endings;
  if (Result sent = send(server, files, endings, progress); !sent) {
    if (sent.systemError() > 0) removeParts(server, files, endings);
    return sent;
  }
  return finish(server, files, endings, progress);
}

}  // namespace transfer
