/*
 * Runs a helper program of the desktop and learns whether it failed, without waiting for it to
 * end. The child is spawned first, then a detached thread waits for it, and the caller listens to
 * that thread for at most three seconds. Opening a target builds on this with xdg-open and turns
 * both kinds of failure into one message.
 */
#include "application/DesktopOpener.h"

#include <fcntl.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <future>
#include <thread>

#include "base/Strings.h"
#include "base/Text.h"
#include "names/texts/exchange.h"

namespace {

/// It may run for as long as the program that it starts, but it fails at once.
constexpr std::chrono::seconds timeToFail(3);

/// 0 when it could not be started. It goes on when this program ends.
pid_t start(const std::vector<std::string>& command) {
  std::vector<char*> arguments;
  for (const std::string& part : command) arguments.push_back(const_cast<char*>(part.c_str()));
  arguments.push_back(nullptr);
  posix_spawn_file_actions_t files;
  posix_spawn_file_actions_init(&files);
  posix_spawn_file_actions_addopen(&files, STDIN_FILENO, "/dev/null", O_RDONLY, 0);
  // Files and sockets of this program would otherwise stay open in a child that may outlive it.
  // Descriptors 0 to 2 are kept.
  posix_spawn_file_actions_addclosefrom_np(&files, STDERR_FILENO + 1);
  pid_t process = 0;
  if (posix_spawnp(&process, arguments.front(), &files, nullptr, arguments.data(), environ) != 0)
    process = 0;
  posix_spawn_file_actions_destroy(&files);
  return process;
}

}  // namespace

Handed handToDesktop(const std::vector<std::string>& command) {
  const pid_t process = start(command);
  if (process == 0) return Handed::notInstalled;
  // waitpid also reaps the child, so the thread stays until the child ends, even when nobody
  // listens any more. The future of a packaged_task does not block when it is destroyed, as one
  // from std::async would.
  std::packaged_task<bool()> wait([process] {
    int state = 0;
    while (waitpid(process, &state, 0) < 0 && errno == EINTR) {
    }
    return WIFEXITED(state) && WEXITSTATUS(state) == 0;
  });
  std::future<bool> hasWorked = wait.get_future();
  std::thread(std::move(wait)).detach();
  const bool goesOn = hasWorked.wait_for(timeToFail) == std::future_status::timeout;
  // A helper that still runs after three seconds counts as started well. get() is skipped then,
  // because it would block until the helper ends.
  return goesOn || hasWorked.get() ? Handed::yes : Handed::failed;
}

Result openWithDesktop(const std::string& target) {
  if (handToDesktop({"xdg-open", target}) == Handed::yes) return {};
  return Result::failure(filled(loadString(texts::exchangeNoProgramFor), {target}));
}
