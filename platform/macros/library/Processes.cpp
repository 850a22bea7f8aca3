/*
 * Starts other programs and keeps their exit codes for later questions. Each program gets a
 * detached thread that waits for its end and replaces the entry `stillRunning` by the code; the
 * map of codes is shared under one mutex.
 */
#include "macros/library/Processes.h"

#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <map>
#include <mutex>
#include <thread>

#include "macros/library/OpenFiles.h"

namespace macros::library {
namespace {

struct Started {
  std::mutex access;
  std::map<pid_t, int> codes;
};

/// Lives as long as the threads that wait.
Started& started() {
  static Started& all = *new Started;
  return all;
}

/// A dead process that nobody waits for would stay.
void waitFor(pid_t process) {
  int status = 0;
  while (::waitpid(process, &status, 0) < 0 && errno == EINTR) {
  }
  const std::scoped_lock lock(started().access);
  // A program ended by a signal gets 128 and its number, so signal 9 gives 137. An exit status is
  // at most 255 and cannot be taken for `stillRunning`.
  started().codes[process] = WIFEXITED(status) ? WEXITSTATUS(status) : 128 + WTERMSIG(status);
}

}  // namespace

int startProgram(const std::vector<std::string>& words) {
  std::vector<char*> arguments;
  for (const std::string& word : words) arguments.push_back(const_cast<char*>(word.c_str()));
  arguments.push_back(nullptr);
  pid_t process = 0;
  const int error =
      ::posix_spawnp(&process, arguments[0], nullptr, nullptr, arguments.data(), environ);
  // posix_spawnp returns its error and does not report it through errno.
  if (error) failWith(error);
  {
    const std::scoped_lock lock(started().access);
    // Entered before the thread starts; later it could overwrite the code of a program that has
    // already ended.
    started().codes[process] = stillRunning;
  }
  std::thread(waitFor, process).detach();
  return process;
}

int exitCodeOf(int process) {
  const std::scoped_lock lock(started().access);
  const auto known = started().codes.find(process);
  return known == started().codes.end() ? 0 : known->second;
}

}  // namespace macros::library
