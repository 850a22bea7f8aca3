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

/// What happens in a folder that the server shows nobody: nothing is sent, or files of the same
/// names are replaced.
enum class Unseen { stays, isReplaced };

/// They take their places there when the last one has arrived; on failure whatever was there before
/// is there again. Where nobody may give files other names, each is written straight into its
/// place, and read again; what is not whole then is told. `folders` are new ones, each after the
/// one that it lies in, and go again with what is in them when something fails. For any thread.
Result uploadFiles(const FtpServer& server, const std::vector<FileToSend>& files,
                   Progress& progress, const std::vector<std::string>& folders = {},
                   Unseen unseen = Unseen::stays);

}  // namespace transfer
