#include "import3d/Apart.h"

#include <fcntl.h>
#include <poll.h>
#include <signal.h>
#include <sys/prctl.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cerrno>
#include <string_view>

#include "base/Strings.h"

namespace import3d {

namespace {

using Clock = std::chrono::steady_clock;

constexpr rlim_t mostMemory = rlim_t(8) << 30;
/// Begins the answer, and says what it is.
constexpr char worked = '+', failed = '-';

[[noreturn]] void workAndAnswer(const std::function<Outcome<std::string>()>& work, int answer) {
  prctl(PR_SET_PDEATHSIG, SIGKILL);
#ifndef SANITIZED  // which takes much more room than it uses
  const rlimit memory{mostMemory, mostMemory};
  setrlimit(RLIMIT_AS, &memory);
#endif
  const rlimit nothing{0, 0};
  setrlimit(RLIMIT_CORE, &nothing);
  // Libraries that talk while they read would disturb what the answer is written to.
  const int silence = open("/dev/null", O_WRONLY | O_CLOEXEC);
  dup2(silence, STDOUT_FILENO);
  dup2(silence, STDERR_FILENO);

  std::string bytes;
  try {
    const auto result = work();
    bytes = result ? worked + *result : failed + result.reason();
  } catch (const std::bad_alloc&) {
    bytes = failed + loadString("model.too-large");
  } catch (...) {
    _exit(EXIT_FAILURE);
  }
  for (std::string_view rest = bytes; !rest.empty();) {
    const auto sent = write(answer, rest.data(), rest.size());
    if (sent < 0 && errno != EINTR) _exit(EXIT_FAILURE);
    rest.remove_prefix(static_cast<std::size_t>(std::max<ssize_t>(sent, 0)));
  }
  // Nothing is left to be cleaned up, and large models take their time.
  _exit(EXIT_SUCCESS);
}

/// Everything up to its end; none when that takes too long.
std::optional<std::string> readAll(int file, std::optional<Clock::time_point> end) {
  std::string bytes, part(1 << 16, '\0');
  for (;;) {
    pollfd wait{file, POLLIN, 0};
    if (end && *end <= Clock::now()) return std::nullopt;
    if (poll(&wait, 1, end ? 50 : -1) <= 0) continue;
    const auto got = read(file, part.data(), part.size());
    if (got < 0 && errno == EINTR) continue;
    if (got <= 0) return bytes;
    bytes.append(part, 0, static_cast<std::size_t>(got));
  }
}

}  // namespace

std::optional<Outcome<std::string>> workApart(const std::function<Outcome<std::string>()>& work,
                                              std::optional<std::chrono::seconds> patience) {
  int ends[2];
  if (pipe2(ends, O_CLOEXEC) != 0) return std::nullopt;
  const pid_t process = fork();
  if (process == 0) workAndAnswer(work, ends[1]);
  close(ends[1]);
  const auto answer =
      process < 0
          ? std::nullopt
          : readAll(ends[0], patience ? std::optional(Clock::now() + *patience) : std::nullopt);
  close(ends[0]);
  if (process > 0) {
    kill(process, SIGKILL);
    while (waitpid(process, nullptr, 0) < 0 && errno == EINTR) {
    }
  }
  if (!answer || answer->empty()) return std::nullopt;
  if (answer->front() == failed) return Outcome<std::string>(Result::failure(answer->substr(1)));
  return Outcome<std::string>(answer->substr(1));
}

}  // namespace import3d
