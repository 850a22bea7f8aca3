// Brings files onto an FTP server.
#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "base/Result.h"
#include "base/Threads.h"
#include "transfer/FtpServer.h"

namespace transfer {

struct FileToSend {
  std::filesystem::path file;
  /// Below the folder, with '/' between its parts. Missing folders are made.
  std::string name;
};

/// All of them, or none: they take their places there when the last one has arrived. For any
/// thread.
Result uploadFiles(const FtpServer& server, const std::vector<FileToSend>& files,
                   Progress& progress);

}  // namespace transfer
