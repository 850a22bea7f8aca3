// Asks what is to be replaced, and by what.
#pragma once

#include <optional>

#include "module/finding/Replacement.h"

namespace finding {

struct WantedReplacement {
  Replacement what;
  bool inSelection = false;
};
/// Begins with what was replaced last. Nothing when the user thinks better of it.
std::optional<WantedReplacement> RunReplaceWizard(const std::optional<Replacement>& last);

}  // namespace finding
