// The program's texts, in the user's language. They stand in resources/texts.
#pragma once

#include <string>
#include <string_view>

#include "base/TextId.h"

std::string loadString(TextId text);
/// For ids that are put together, such as "undo.8"; empty when there is no such text.
std::string loadString(std::string_view id);
std::string loadString(int id);

/// Makes the texts known to Qt, for dialogs from files. Call it once the application object stands.
void installStrings();
