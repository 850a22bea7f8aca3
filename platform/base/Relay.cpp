#include "base/Relay.h"

#include <utility>

Relay::~Relay() {
  if (!thread_.joinable()) return;
  wait();
  isFilled_.release();
  thread_.join();
}

void Relay::send(std::string& bytes) {
  if (bytes.empty()) return;
  isFree_.acquire();
  std::swap(bytes, leaving_);
  bytes.reserve(leaving_.size());
  isFilled_.release();
  if (thread_.joinable()) return;
  thread_ = std::thread([this] {
    for (isFilled_.acquire(); !leaving_.empty(); isFilled_.acquire()) {
      handOn_(leaving_);
      leaving_.clear();
      isFree_.release();
    }
  });
}

void Relay::wait() {
  isFree_.acquire();
  isFree_.release();
}
