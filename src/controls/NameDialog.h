// Asks for the name of something that the user keeps, until the name does.
#pragma once

#include <functional>
#include <string>

#include "base/Result.h"
#include "base/TextId.h"

/// Empty when the user thinks better of it.
std::string askForName(TextId title, const std::string& now,
                       const std::function<Result(const std::string& name)>& check);
