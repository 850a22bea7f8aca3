// What the editor of macros works on. The program that hosts it keeps the projects.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "macros/Completion.h"
#include "macros/Fault.h"
#include "macros/StoredProject.h"

namespace macros::editor {

class Workbench {
 public:
  struct Project {
    std::string name;
    bool isLocked = false;  // it can be read, but not changed
    std::vector<StoredModule> modules = {};
    /// The same as long as it is open, whatever else opens or closes.
    std::size_t id = 0;
  };

  virtual std::vector<Project> projects() const = 0;
  // Projects are told by their id.

  /// The modules as they are now: after each pause in typing, and before anything runs.
  virtual void change(std::size_t project, const std::vector<StoredModule>& modules) = 0;
  struct Outcome {
    std::optional<Fault> fault = {};
    bool isStopped = false;  // by the user
    bool hasRun = true;      // else it was not permitted
  };
  /// Compiles the project and runs a procedure to its end. The editor shows the fault at its line.
  virtual Outcome run(std::size_t project, const std::string& module,
                      const std::string& procedure) = 0;
  virtual void stop() = 0;
  /// Writes the file that the project stands in. False when that did not happen, and the user knows
  /// why.
  virtual bool save(std::size_t project) = 0;
  /// The editor is closed while this line is in front.
  virtual void leave(std::size_t /*project*/, const std::string& /*module*/, int /*line*/) {}
  /// Shows what there is to write with, at the word that a text ends with.
  virtual void help(const std::string& /*text*/) {}
  /// For a text that ends at the caret.
  virtual Completions complete(const std::string& /*text*/) { return {}; }

 protected:
  ~Workbench() = default;
};

}  // namespace macros::editor
