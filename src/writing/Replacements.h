// What the user types in short, or often wrong, and what it is to become. The list is a file of
// his own; before he has changed it, it holds some signs that keyboards lack.
#pragma once

#include <map>
#include <string>

#include "base/Result.h"

using Replacements = std::map<std::string, std::string>;

const Replacements& replacements();
Result keepReplacements(Replacements all);
/// What is on the disk counts from now on.
void forgetReplacements();
