// Which macros may run. That is decided before anything is compiled. What the user wrote himself or
// has allowed is known by its SHA-256, which the settings keep.
#pragma once

#include <string>

#include "macros/StoredProject.h"

namespace macros {

enum class Level { everything = 1, askForOthers = 2, onlyKnown = 3 };

Level securityLevel();
void setSecurityLevel(Level level);

/// Without any code there is nothing to forbid.
bool hasCode(const StoredProject& project);

class KnownProjects {
 public:
  bool isKnown(const StoredProject& project);
  /// Answers by what forget() knows this state of the project, and nothing where it was known
  /// already. `before` is the answer for the state that it had.
  std::string add(const StoredProject& project, const std::string& before = {});
  /// Of a project that is being written only the last state is worth remembering.
  void forget(const std::string& state);
};

}  // namespace macros
