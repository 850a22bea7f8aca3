#include "display/Workers.h"

#include <gtest/gtest.h>

#include <atomic>
#include <chrono>
#include <thread>

namespace {

class Pieces : public display::Job {
 public:
  bool doPiece() override {
    if (left_.fetch_sub(1) > 0) return true;
    isDone_ = true;
    isDone_.notify_all();
    return false;
  }
  void waitUntilDone() { isDone_.wait(false); }

 private:
  std::atomic<int> left_ = 100;
  std::atomic<bool> isDone_ = false;
};

TEST(Workers, DrawForTheNextViewAlsoAfterARest) {
  using std::chrono::milliseconds;
  display::Workers workers(3);
  for (const milliseconds rest : {milliseconds(0), milliseconds(700), milliseconds(0)}) {
    Pieces pieces;
    workers.add(pieces);
    workers.wake(pieces);
    pieces.waitUntilDone();
    workers.remove(pieces);
    std::this_thread::sleep_for(rest);
  }
}

}  // namespace
