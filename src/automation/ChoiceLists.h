// Names and numbers that macros choose by and no class tells: chapters of the manual, made from the
// tables that the program itself uses.
#pragma once

#include <string>

/// In Markdown.
std::string choiceLists();
