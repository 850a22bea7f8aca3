// What FTP servers say about their folders.
#include "fuzz/Fuzz.h"
#include "transfer/FtpListing.h"

std::vector<std::string> fuzz::examples() {
  return {"type=file;size=12;modify=20200112103000; a.svg\r",
          "-rw-r--r--   1 anna users   12 Jan 12 10:30 a  b.svg",
          "lrwxrwxrwx 1 anna users 3 Jan  2  2020 to -> ../x",
          "01-12-20  12:30AM       <DIR>          my parts"};
}

void fuzz::read(std::string_view input) {
  const auto now = std::chrono::system_clock::time_point(std::chrono::hours(500'000));
  for (const auto& entry : {transfer::entryOf(input), transfer::entryOfList(input, now)}) {
    if (entry && !transfer::isPlainName(entry->name)) __builtin_trap();
  }
  if (!transfer::isPlainName(transfer::localNameOf(input))) __builtin_trap();
}
