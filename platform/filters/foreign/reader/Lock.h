// What the processes have in common that read files of others.
#pragma once

#include <string_view>

namespace foreign::apart {

/// From here on the process can compute, read its file and write its answer; no more.
bool lockUp();
/// Ends the process when nobody listens any more.
void sendToOutput(std::string_view bytes);

}  // namespace foreign::apart
