// Lets the user click the object that the selected text is to run along.
#pragma once

namespace tools {

void registerPathPick();

}  // namespace tools
