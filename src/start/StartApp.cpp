#include "module/start/StartApp.h"

#include <fcntl.h>
#include <spawn.h>
#include <unistd.h>

#include "base/CrashHandler.h"
#include "module/app/IAppHost.h"
#include "module/app/WPelitrexApp.h"
#include "module/docservices/AutoBackup.h"
#include "windows/MessageLoop.h"
#include "windows/SessionEnd.h"

/// Written by the build from the list of features.
void installFeatures();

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

/// A program that has crashed can tell the user nothing. The next one does, and offers the copies.
void rescueDrawings() {
  if (SaveModifiedDocumentsForRecovery() > 0) startAgain();
}

}  // namespace

Program::Program(IAppHost& host) : host_(host), app_(std::make_unique<WPelitrexApp>(host)) {
  app_->m_nCmdShow = host.GetShowCommand();
  [[maybe_unused]] static const bool areInstalled = (installFeatures(), true);
}

Program::~Program() {
  // Windows end while the application still stands; they ask it.
  AfxWinTerm();
}

bool Program::start() {
  if (!AfxWinInit("pelitrex", host_.GetCommandLine()) || !app_->InitApplication()) return false;
  host_.OnApplicationInitialised();
  // Only the low byte counts.
  app_->setHostStartFlag(host_.GetStartFlag() & 0xFF);
  if (app_->InitInstance()) {
    host_.SetApplication(app_.get());
    return true;
  }
  if (CWnd* window = app_->GetMainWnd()) window->DestroyWindow();
  exitCode_ = app_->ExitInstance();
  return false;
}

int Program::run() {
  return exitCode_ = app_->Run();
}

int StartApp(IAppHost& host) {
  Program program(host);
  if (!program.start()) return program.exitCode();
  const SessionEnd sessionEnd;
  const CrashHandler crashHandler(&rescueDrawings);
  return program.run();
}
