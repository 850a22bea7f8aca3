// Where a recorded macro goes: a procedure in a module of a drawing's macros, or of those for all
// drawings.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "module/macros/HostedProject.h"

class RecordingTarget {
 public:
  /// The module in which macros are recorded that name no other.
  static constexpr const char* usualModule = "RecordedMacros";

  /// "Macro1", or the first such name that is free.
  static std::string SuggestMacroName(const macros::HostedProject& project);
  /// "Fix_Size", or "Tools.Fix_Size" where there is a module Tools.
  static bool IsValidMacroName(const macros::HostedProject& project, std::string_view name);
  static bool MacroExists(const macros::HostedProject& project, std::string_view name);

  /// False when the project does not take it.
  bool StartMacro(macros::HostedProject& project, std::string_view name, std::string description);
  /// The procedure reads so from now on. False when its project is gone or does not take it.
  bool write(const std::vector<std::string>& lines);
  bool isIn(const macros::HostedProject& project) const { return project.number() == project_; }
  /// Whether this is the one that is being written.
  bool isMacro(const macros::HostedProject& project, std::string_view module,
               std::string_view name) const;
  const std::string& name() const { return name_; }

 private:
  std::size_t project_ = 0;
  std::string module_, name_, description_;
  /// As it stands in the module.
  std::string written_;
};
