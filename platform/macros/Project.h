// Macros for the program that hosts them.
//
//   macros::Runtime runtime({.print = ..., .messageBox = ..., .poll = ...});
//   runtime.surroundings().addGlobal(application);  // its members are known everywhere
//   macros::Project project(runtime);
//   if (const auto fault = project.compile({{.name = "Module1", .text = text}})) show(*fault);
//   const auto outcome = project.run("Module1", "Main");
//
// All of this belongs to one thread, but for Runtime::stop.
#pragma once

#include <memory>
#include <optional>
#include <string_view>
#include <vector>

#include "macros/Compiler.h"
#include "macros/Fault.h"
#include "macros/library/Library.h"

namespace macros {

class RunningProject;

/// What all projects share: the library, open files, the stack.
class Runtime {
 public:
  explicit Runtime(Host host);
  ~Runtime();
  Runtime(const Runtime&) = delete;

  /// Add what the program offers before compiling.
  Surroundings& surroundings() { return surroundings_; }
  bool isRunning() const;
  /// Ends what runs, with its next jump or call.
  void stop();
  /// Does what may call macros without running one itself, such as telling an event. An error that
  /// none of them handles is the answer.
  std::optional<Fault> attempt(const std::function<void()>& work);

 private:
  friend class Project;

  Host host_;
  std::unique_ptr<Machine> machine_;
  Surroundings surroundings_;
  library::Context context_;
};

class Project {
 public:
  explicit Project(Runtime& runtime);
  ~Project();

  /// Replaces what was compiled before, with the values of its variables. Refused while one of its
  /// own macros runs. Answers the first fault; what has none can run all the same.
  std::optional<Fault> compile(const std::vector<Source>& sources,
                               std::string_view name = "VBAProject");
  /// Whether the last text that was compiled has anything to run.
  bool canRun() const { return canRun_; }

  struct Outcome {
    VARIANT result = {};
    std::optional<Fault> fault = {};
    bool isStopped = false;  // by the user
  };
  Outcome run(std::string_view module, std::string_view procedure,
              std::vector<VARIANT> arguments = {});

  /// All variables as they were at first; objects that macros have left end.
  void reset();

 private:
  Runtime& runtime_;
  std::shared_ptr<RunningProject> running_;
  bool canRun_ = false;
};

}  // namespace macros
