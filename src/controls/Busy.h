// Work that may take long: the window stays alive, shows how far it is, and lets the user stop it.
#pragma once

#include <functional>
#include <optional>
#include <string>

#include "base/Threads.h"

/// Runs work in a thread of its own and returns when it has ended. What takes less than half a
/// second shows nothing. `work` must not touch windows or documents, only what it holds itself.
void runStoppable(const std::string& what, const std::function<void(Progress&)>& work);

/// The same for work that is under way already. Stopping it cancels `progress`.
void waitStoppable(const std::string& what, Progress& progress,
                   const std::function<bool()>& isDone);

/// Gives such work half a second, and answers whether that was enough.
bool isDoneSoon(const std::function<bool()>& isDone);

template <class Answer>
Answer answerStoppable(const std::string& what, const std::function<Answer(Progress&)>& work) {
  std::optional<Answer> answer;
  runStoppable(what, [&](Progress& progress) { answer.emplace(work(progress)); });
  return *std::move(answer);
}
