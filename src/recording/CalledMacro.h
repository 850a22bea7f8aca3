// A macro that the user starts while he records another one: a line calls it again.
#pragma once

#include <optional>

#include "module/recording/CommandLines.h"
#include "module/recording/RecordingTarget.h"

struct CalledMacro {
  /// Nothing for those that no other macro can call, which stand in a drawing, and for the one that
  /// is being recorded.
  static std::optional<CalledMacro> of(const RecordingTarget& target,
                                       const macros::HostedProject& project,
                                       const std::string& module, const std::string& procedure);

  /// Asked for when it has ended: the drawing is as it has left it.
  WriteLines lines() const;

  std::string call, name;
  /// The one in front when it began; none at all too.
  const document::DocumentKey* drawing = nullptr;
  document::Version version = {};
  MacroSettings found = {};
};
