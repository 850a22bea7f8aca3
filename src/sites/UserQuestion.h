// Work in another thread that can't go on without the user.
#pragma once

#include <functional>

#include "base/Threads.h"

namespace sites {

/// Runs `question` in the user's own thread and waits for its end. False when nobody wants the work
/// any more, or the program ends: then the question is not asked, or nobody is there who hears the
/// answer. It keeps all that it needs.
bool askUser(std::function<void()> question, const Progress& progress);

/// The same without waiting.
void inUserThread(std::function<void()> work);

/// Once, in the user's own thread.
void listenToQuestions();

}  // namespace sites
