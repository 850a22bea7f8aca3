// With which files the desktop starts this program. It keeps that in the user's mimeapps.list.
#pragma once

#include <string>

#include "base/Result.h"

namespace options {

/// Only an installed program can be started by the desktop.
bool isKnownToDesktop();

/// By the kind's name, such as "image/svg+xml".
bool isOpenedByUs(const std::string& kind);
/// Other programs keep their places in the list.
Result openByUs(const std::string& kind, bool on);

}  // namespace options
