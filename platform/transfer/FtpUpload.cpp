#include "transfer/FtpUpload.h"

#include <cerrno>
#include <cstdio>
#include <memory>

#include "transfer/FtpRequest.h"

namespace transfer {

namespace {

constexpr const char* unfinished = ".part";

std::size_t readPart(char* buffer, std::size_t size, std::size_t count, void* file) {
  return std::fread(buffer, size, count, static_cast<std::FILE*>(file));
}

/// One after the other over one connection.
Result send(const FtpServer& server, const std::vector<FileToSend>& files, Progress& progress) {
  FtpRequest request(server, "", progress);
  request.set(CURLOPT_UPLOAD, 1L);
  request.set(CURLOPT_FTP_CREATE_MISSING_DIRS, long(CURLFTP_CREATE_DIR_RETRY));
  request.set(CURLOPT_READFUNCTION, &readPart);
  for (const FileToSend& file : files) {
    const std::unique_ptr<std::FILE, int (*)(std::FILE*)> content(
        std::fopen(file.file.c_str(), "rb"), &std::fclose);
    if (!content) return Result::failure(file.file.string(), errno);
    request.goOn(pathOf(server, file.name) + unfinished);
    request.set(CURLOPT_READDATA, content.get());
    if (Result sent = request.perform(); !sent) return sent;
  }
  return {};
}

/// Gives all files their names. A server may refuse to write over an old one.
Result finish(const FtpServer& server, const std::vector<FileToSend>& files, Progress& progress) {
  std::vector<std::string> commands;
  for (const FileToSend& file : files) {
    const std::string path = pathOf(server, file.name);
    commands.push_back("*DELE " + path);
    commands.push_back("RNFR " + path + unfinished);
    commands.push_back("RNTO " + path);
  }
  return order(server, std::move(commands), progress);
}

/// As far as they have come, unless the server is what has failed.
void removeParts(const FtpServer& server, const std::vector<FileToSend>& files) {
  std::vector<std::string> commands;
  for (const FileToSend& file : files)
    commands.push_back("*DELE " + pathOf(server, file.name) + unfinished);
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
  if (Result sent = send(server, files, progress); !sent) {
    if (sent.systemError() > 0) removeParts(server, files);
    return sent;
  }
  return finish(server, files, progress);
}

}  // namespace transfer
