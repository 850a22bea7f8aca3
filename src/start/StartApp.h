// The entry into the program.
#pragma once

#include <memory>

class IAppHost;
class WPelitrexApp;

/// The running program, step by step.
class Program {
 public:
  explicit Program(IAppHost& host);
  ~Program();

  /// Brings up everything until the main window stands. False: only the exit code is left.
  bool start();
  /// Runs until the user quits.
  int run();

  int exitCode() const { return exitCode_; }
  WPelitrexApp& app() { return *app_; }

 private:
  IAppHost& host_;
  std::unique_ptr<WPelitrexApp> app_;
  int exitCode_ = -1;
};

/// Runs the program from its start until the user quits, and answers the exit code. Once a process.
int StartApp(IAppHost& host);
