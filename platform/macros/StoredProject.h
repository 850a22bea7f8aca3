// How a project of macros is kept: its text, never what was compiled from it.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "base/Result.h"
#include "com/Storage.h"

namespace macros {

struct StoredModule {
  enum class Kind { standard, classModule, document };

  std::string name;
  Kind kind = Kind::standard;
  std::string text;
  /// Fields of newer versions, which are handed on.
  std::string unknown = {};
};

struct StoredProject {
  std::string name;
  std::string description = {};
  std::vector<StoredModule> modules = {};
  std::string unknown = {};
};

/// Letters and digits, and no other module has the name.
bool canBeCalled(const std::vector<StoredModule>& modules, std::size_t place,
                 std::string_view name);

com::Storage toStorage(const StoredProject& project);
Outcome<StoredProject> fromStorage(const com::Storage& storage);

}  // namespace macros
