#include "filters/foreign/apart/Child.h"

#include <fcntl.h>
#include <signal.h>
#include <spawn.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cerrno>

extern char** environ;

namespace foreign::apart {

namespace {

std::vector<char*> listOf(const std::vector<std::string>& texts) {
  std::vector<char*> list;
  for (const std::string& text : texts) list.push_back(const_cast<char*>(text.c_str()));
  list.push_back(nullptr);
  return list;
}

}  // namespace

Child::Child(const std::vector<std::string>& command, int input, int output,
             const std::vector<std::string>& settings, int complaints) {
  const std::vector<char*> arguments = listOf(command);
  const std::vector<char*> own = listOf(settings);
  char* const* const environment = settings.empty() ? environ : own.data();
  posix_spawn_file_actions_t files;
  posix_spawn_file_actions_init(&files);
  posix_spawn_file_actions_adddup2(&files, input, STDIN_FILENO);
  posix_spawn_file_actions_adddup2(&files, output, STDOUT_FILENO);
  if (complaints >= 0) {
    posix_spawn_file_actions_adddup2(&files, complaints, STDERR_FILENO);
  } else {
    posix_spawn_file_actions_addopen(&files, STDERR_FILENO, "/dev/null", O_WRONLY, 0);
  }
  if (posix_spawnp(&id_, arguments[0], &files, nullptr, arguments.data(), environment) != 0)
    id_ = 0;
  posix_spawn_file_actions_destroy(&files);
}

Child::~Child() {
  if (id_ == 0) return;
  kill(id_, SIGKILL);
  while (waitpid(id_, nullptr, 0) < 0 && errno == EINTR) {
  }
}

std::optional<bool> Child::end() {
  int state = 0;
  if (id_ == 0) return false;
  if (waitpid(id_, &state, WNOHANG) != id_) return std::nullopt;
  id_ = 0;
  return WIFEXITED(state) && WEXITSTATUS(state) == 0;
}

void Child::askToEnd() {
  if (id_ == 0) return;
  kill(id_, SIGTERM);
  for (int i = 0; i < 100 && !end(); ++i) usleep(20'000);
}

void Child::limit(std::uint64_t bytes, std::uint64_t seconds) const {
  const rlimit memory{bytes, bytes};
  const rlimit time{seconds, seconds};
  prlimit(id_, RLIMIT_AS, &memory, nullptr);
  prlimit(id_, RLIMIT_FSIZE, &memory, nullptr);
  prlimit(id_, RLIMIT_CPU, &time, nullptr);
}

}  // namespace foreign::apart
