// Folders of other machines may never answer, and whoever asks them hangs with them.
#pragma once

#include <filesystem>

/// For the user's thread, before it touches a file that it has not made. Takes two seconds at most;
/// as long as the answer is still to come, nobody waits for it again.
bool isAnswering(const std::filesystem::path& path);
