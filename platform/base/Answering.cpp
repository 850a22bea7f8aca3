#include "base/Answering.h"

#include <chrono>
#include <condition_variable>
#include <map>
#include <mutex>
#include <string>
#include <thread>

namespace {

using Clock = std::chrono::steady_clock;
constexpr std::chrono::seconds patience{2};

/// What is still to be answered, and since when it has been asked.
struct Questions {
  std::mutex lock;
  std::condition_variable answered;
  std::map<std::string, Clock::time_point> open;
};

/// An answer may come when the program has ended.
Questions& questions() {
  static Questions& all = *new Questions;
  return all;
}

void ask(const std::filesystem::path& path, const std::string& folder) {
  std::error_code none;
  (void)std::filesystem::status(path, none);
  const std::scoped_lock locked(questions().lock);
  questions().open.erase(folder);
  questions().answered.notify_all();
}

}  // namespace

bool isAnswering(const std::filesystem::path& path) {
  // One file speaks for all beside it.
  const std::string folder = (path.has_extension() ? path.parent_path() : path).string();
  Questions& all = questions();
  std::unique_lock locked(all.lock);
  const auto [question, isNew] = all.open.try_emplace(folder, Clock::now());
  const Clock::time_point end = question->second + patience;
  if (isNew) std::thread(&ask, path, folder).detach();
  return all.answered.wait_until(locked, end, [&] { return !all.open.contains(folder); });
}
