#include "base/Log.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <chrono>
#include <ctime>
#include <mutex>
#include <string>

#include "base/Folders.h"

namespace fs = std::filesystem;

namespace {

constexpr off_t largest = 1 << 20;

std::mutex mutex;
fs::path chosen;
int file = -1;

void close() {
  if (file >= 0) ::close(file);
  file = -1;
}

void open() {
  if (chosen.empty()) chosen = folders::state() / "log.txt";
  struct stat state {};
  // One older file is kept. Other running programs notice below that theirs has been moved.
  if (::stat(chosen.c_str(), &state) == 0 && state.st_size > largest) {
    ::rename(chosen.c_str(), (chosen.string() + ".old").c_str());
  }
  file = ::open(chosen.c_str(), O_WRONLY | O_APPEND | O_CREAT | O_CLOEXEC, 0600);
}

bool isFullOrMoved() {
  struct stat open = {};
  struct stat there = {};
  return ::fstat(file, &open) != 0 || open.st_size > largest ||
         ::stat(chosen.c_str(), &there) != 0 || there.st_ino != open.st_ino;
}

/// "ftp://me:secret@host" becomes "ftp://me:***@host".
std::string withoutPasswords(std::string text) {
  for (std::size_t at = 0; (at = text.find("://", at)) != std::string::npos;) {
    at += 3;
    const std::size_t end = std::min(text.find_first_of("/ \t", at), text.size());
    const std::size_t host = text.rfind('@', end);
    const std::size_t password = text.find(':', at);
    if (host == std::string::npos || host < at || password > host) continue;
    text.replace(password + 1, host - password - 1, "***");
  }
  return text;
}

std::string now() {
  const std::time_t time = std::chrono::system_clock::to_time_t(std::chrono::system_clock::now());
  std::tm parts{};
  ::localtime_r(&time, &parts);
  char text[32];
  return {text, std::strftime(text, sizeof text, "%F %T ", &parts)};
}

}  // namespace

void log(LogLevel level, std::string_view text) {
  constexpr const char* names[] = {"", "warning: ", "error: "};
  std::string line = now() + names[static_cast<int>(level)] + withoutPasswords(std::string(text));
  for (char& c : line) {
    if (static_cast<unsigned char>(c) < ' ') c = ' ';
  }
  line += '\n';

  const std::lock_guard lock(mutex);
  if (file >= 0 && isFullOrMoved()) close();
  if (file < 0) open();
  // Nobody can be told that the log itself fails.
  if (file >= 0) (void)!::write(file, line.data(), line.size());
}

void setLogFile(fs::path path) {
  const std::lock_guard lock(mutex);
  close();
  chosen = std::move(path);
}
