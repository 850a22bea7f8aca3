// The program's texts, in the user's language. They stand in resources/texts.
#pragma once

#include <string>
#include <string_view>

/// The text of a number; empty when there is none.
std::string loadString(int id);
/// Texts that have no number go by a name, such as "file.full".
std::string loadString(std::string_view name);

/// Makes the texts known to Qt, for dialogs from files. Call it once the application object stands.
void installStrings();
