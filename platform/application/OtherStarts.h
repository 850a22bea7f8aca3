// A start of the program that only wants a file opened hands it to the program that runs already.
// Both must belong to the same user, and show him their windows on the same screen.
#pragma once

#include <chrono>
#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "base/Result.h"

/// False for a start without a screen, as a batch job makes it.
bool isOnScreen();

/// Longer requests are refused.
constexpr std::size_t longestRequest = 64 * 1024;

/// Waits for the answer of the running program; none when no program runs that would listen.
std::optional<Result> sendToRunningProgram(
    const std::string& request, std::chrono::milliseconds patience = std::chrono::minutes(1));

/// Takes the requests of later starts, one after the other.
class OtherStarts {
 public:
  /// `answerAtOnce` has the first word, also while a dialog is open. What it leaves without an
  /// answer waits for carryOut().
  explicit OtherStarts(
      std::function<std::optional<Result>(const std::string& request)> answerAtOnce);
  ~OtherStarts();

  /// Does what has come in meanwhile. Called when the user has no other window to answer.
  void carryOut(const std::function<Result(const std::string& request)>& work);

 private:
  class Inside;
  std::unique_ptr<Inside> inside_;
};
