// What is in the folders of an FTP server. All of these wait for the server, and are for any
// thread.
#pragma once

#include <filesystem>
#include <vector>

#include "base/Result.h"
#include "base/Threads.h"
#include "transfer/FtpListing.h"
#include "transfer/FtpServer.h"

namespace transfer {

/// In the order of the server.
Outcome<std::vector<FtpEntry>> listFolder(const FtpServer& server, Progress& progress);

/// `name` lies in the server's folder. An old file at `target` stays as it is until the new one has
/// arrived whole.
Result fetchFile(const FtpServer& server, const std::string& name,
                 const std::filesystem::path& target, Progress& progress);

}  // namespace transfer
