// A program that was started without a screen, as batch jobs do it: nobody can answer it.
#pragma once

#include <optional>

#include "windows/CWinApp.h"

/// The safe answer, where there is no user who could give one. Who has started the program reads
/// the message among its errors.
std::optional<int> answerWithoutUser(const MessageToUser& message);

/// Something went wrong that only a user could put right. Without one the program ends, and who has
/// started it learns of the failure.
void endWithoutUser();
