// Hands on what is written in a thread of its own, while more is written.
#pragma once

#include <functional>
#include <semaphore>
#include <string>
#include <string_view>
#include <thread>

/// The bytes arrive in their order. Its end waits for the last ones.
class Relay {
 public:
  explicit Relay(std::function<void(std::string_view)> handOn) : handOn_(std::move(handOn)) {}
  ~Relay();

  /// Leaves the text empty, with room for as much again. Waits for what was sent before.
  void send(std::string& bytes);
  /// Until all has been handed on.
  void wait();

 private:
  const std::function<void(std::string_view)> handOn_;
  /// Empty but for what is being handed on; at the end it tells the thread that no more will come.
  std::string leaving_;
  std::binary_semaphore isFilled_{0};
  std::binary_semaphore isFree_{1};
  /// Begins with the first bytes.
  std::thread thread_;
};
