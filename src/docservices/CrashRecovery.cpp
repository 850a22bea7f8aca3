#include "module/docservices/CrashRecovery.h"

#include <fcntl.h>
#include <spawn.h>
#include <unistd.h>

#include "module/docservices/AutoBackup.h"

namespace {

/// Starts the program again as soon as this process is gone.
void startAgain() {
  int end[2];
  char program[4096] = {};
  if (::readlink("/proc/self/exe", program, sizeof program - 1) < 0 ||
      ::pipe2(end, O_CLOEXEC) != 0) {
    return;
  }
  char shell[] = "sh", option[] = "-c", script[] = "read -r end; exec \"$0\" </dev/null";
  char* const arguments[] = {shell, option, script, program, nullptr};
  posix_spawn_file_actions_t files;
  ::posix_spawn_file_actions_init(&files);
  // The other end closes with this process.
  ::posix_spawn_file_actions_adddup2(&files, end[0], STDIN_FILENO);
  pid_t started = 0;
  ::posix_spawn(&started, "/bin/sh", &files, nullptr, arguments, environ);
}

}  // namespace

void RescueDrawings() {
  if (SaveModifiedDocumentsForRecovery() > 0) startAgain();
}
