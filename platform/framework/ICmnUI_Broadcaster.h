// Events by name, for those who know each other only by the words: "SelectionChange",
// "NewDocument".
#pragma once

#include <map>
#include <string>

#include "base/Event.h"

class ICmnUI_Broadcaster {
 public:
  virtual ~ICmnUI_Broadcaster() = default;

  /// The listener hears the event for as long as the answer is kept.
  [[nodiscard]] Subscription Register(const std::string& event, std::function<void()> listener) {
    return events_[event].listen(std::move(listener));
  }

  void UpdateListeners(const std::string& event) {
    if (const auto found = events_.find(event); found != events_.end()) found->second.tell();
  }

 private:
  std::map<std::string, Event<>> events_;
};
