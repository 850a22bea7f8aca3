// A library that is no part of the program and extends it: a plug-in, a component, a filter.
//
//   const auto library = com::PluginLibrary::open(file);
//   if (!library) return logWarning(library.reason());
//   if (auto* create = library->find<IThing*()>("CreateThing")) ...
#pragma once

#include <filesystem>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "base/Result.h"
#include "com/Unknown.h"

namespace com {

class PluginLibrary {
 public:
  /// Where all of them lie: in the folder of the program, or in the user's own.
  static std::vector<std::filesystem::path> folders();
  /// Those with an ending, such as ".npg", in these and in all folders below them, in the order of
  /// their folders and names.
  static std::vector<std::filesystem::path> files(std::string_view ending);

  /// Takes the whole path of a file in one of these folders and no other, so that no library that
  /// somebody has put elsewhere is ever run.
  static Outcome<PluginLibrary> open(const std::filesystem::path& file);

  /// What it exports under a name; null when it doesn't.
  template <class Function>
  Function* find(const char* name) const {
    return reinterpret_cast<Function*>(symbol(name));
  }

  /// From now on it stays in memory until the process ends: something of it may be held anywhere.
  /// Without this it goes with the last copy of this object.
  void keep() const;

 private:
  explicit PluginLibrary(void* handle);
  void* symbol(const char* name) const;

  std::shared_ptr<void> handle_;
};

/// Calls into a library. What it throws counts as a failed call, and stands in the log.
HRESULT callPlugin(const std::function<HRESULT()>& call);

}  // namespace com
