// Telling interested parties that something happened, without knowing them.
#pragma once

#include <functional>
#include <memory>
#include <utility>
#include <vector>

/// Keeps a listener registered for as long as it lives.
using Subscription = std::shared_ptr<void>;

/// An event that any number of listeners hear. For one thread. Listeners may come and go while it
/// is being told; one that went is no longer called.
template <class... Arguments>
class Event {
 public:
  using Listener = std::function<void(Arguments...)>;

  [[nodiscard]] Subscription listen(Listener listener) {
    auto entry = std::make_shared<Listener>(std::move(listener));
    listeners_.push_back(entry);
    return entry;
  }

  void tell(Arguments... arguments) {
    std::erase_if(listeners_, [](const auto& listener) { return listener.expired(); });
    const auto present = listeners_;
    for (const auto& listener : present) {
      if (const auto living = listener.lock()) (*living)(arguments...);
    }
  }

 private:
  std::vector<std::weak_ptr<Listener>> listeners_;
};
