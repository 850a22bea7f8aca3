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
  void add(const StoredProject& project) { replace({}, project); }
  /// For a project that is being written: only its last state is worth remembering. Takes what the
  /// last call has answered, or nothing to begin with.
  std::string replace(const std::string& before, const StoredProject& project);
};

}  // namespace macros
