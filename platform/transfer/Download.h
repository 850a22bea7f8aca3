// Fetches files of any size from web servers.
#pragma once

#include <cstdint>
#include <filesystem>
#include <string>

#include "base/Result.h"
#include "base/Threads.h"

namespace transfer {

/// The file takes its place when all of it has arrived: on failure an old one is as it was. More
/// than `largest` bytes are refused. Each byte is a step of
/// the progress. For any thread.
Result download(const std::string& address, const std::filesystem::path& path,
                std::uint64_t largest, Progress& progress);

}  // namespace transfer
