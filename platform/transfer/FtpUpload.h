// Brings files onto an FTP server.
#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "base/Result.h"
#include "base/Threads.h"

namespace transfer {

struct FtpServer {
  /// As in "ftp.example.org" or "ftp.example.org:2121".
  std::string name;
  /// Below the one that the server begins with; empty for that.
  std::string folder;
  /// Without a name the login is anonymous.
  std::string user;
  std::string password;
  /// Otherwise nothing is sent, not even the name, unless the way there is encrypted.
  bool mayBePlain = false;
};

struct FileToSend {
  std::filesystem::path file;
  /// Below the folder, with '/' between its parts. Missing folders are made.
  std::string name;
};

/// What uploadFiles() answers as systemError() when the server offers no encryption.
constexpr int notEncrypted = -1;

/// All of them, or none: they take their places there when the last one has arrived. For any
/// thread; ECANCELED when it was cancelled.
Result uploadFiles(const FtpServer& server, const std::vector<FileToSend>& files,
                   Progress& progress);

}  // namespace transfer
