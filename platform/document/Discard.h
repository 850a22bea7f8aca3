// Takes things apart that are large and no longer needed, in a thread of its own, so that nobody
// waits for it.
#pragma once

#include <memory>

namespace document {

void discardInBackground(std::shared_ptr<void> things);

/// When a drawing is closed: gives its memory back to the system, as soon as nothing has come to be
/// taken apart for a while. After other work the next step of the user would only ask for it again.
void returnMemoryLater();

template <class Things>
void discard(Things&& things) {
  if (things.empty()) return;
  discardInBackground(std::make_shared<std::remove_cvref_t<Things>>(std::move(things)));
}

}  // namespace document
