// Takes things apart that are large and no longer needed, in a thread of its own, so that nobody
// waits for it.
#pragma once

#include <memory>

namespace document {

void discardInBackground(std::shared_ptr<void> things);

template <class Things>
void discard(Things&& things) {
  if (things.empty()) return;
  discardInBackground(std::make_shared<std::remove_cvref_t<Things>>(std::move(things)));
}

}  // namespace document
