// What FTP servers answer when they are asked what is in a folder.
#pragma once

#include <chrono>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace transfer {

struct FtpEntry {
  /// As the server has it, in whichever encoding.
  std::string name;
  bool isFolder = false;
  bool isLink = false;
  std::optional<std::uint64_t> size = {};
  std::optional<std::chrono::system_clock::time_point> changed = {};

  friend bool operator==(const FtpEntry&, const FtpEntry&) = default;
};

/// One line of the answer that newer servers give. None for the folder itself and the one above it,
/// and for names that would lead out of the folder.
std::optional<FtpEntry> entryOf(std::string_view line);

/// Whether a name is that of something in a folder, and nothing else.
bool isPlainName(std::string_view name);

/// The same of older servers, as "-rw-r--r-- 1 anna users 12 Jan 12 10:30 a.svg" or as
/// "01-12-20 10:30AM <DIR> parts". What is less than a year old has no year.
std::optional<FtpEntry> entryOfList(std::string_view line,
                                    std::chrono::system_clock::time_point now);

/// What a server calls a file, as the name of one on this machine. It always stays in the folder
/// that it is put into.
std::string localNameOf(std::string_view name);

}  // namespace transfer
