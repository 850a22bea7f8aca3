// Messages that the user finishes and sends in his own mail program.
#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "base/Result.h"

/// Whether the desktop has a way to begin one.
bool isMailAvailable();

/// Opens a new message. The files must stay until it is sent, which nobody tells. Waits a moment to
/// hear of a failure; for any thread.
Result SendMailWithAttachments(const std::string& subject,
                               const std::vector<std::filesystem::path>& files);

/// Without the signs that mail programs take for the end of a subject or a file's name.
std::string fitForMail(std::string text);
