// Shows in the status bar how far work in another thread is, while the user goes on.
#pragma once

#include <functional>
#include <string>

#include "base/Threads.h"
#include "windows/CWnd.h"

class WorkMeter : public CWnd {
 public:
  /// `ended` is called in the user's thread.
  explicit WorkMeter(std::function<void()> ended);
  ~WorkMeter() override { stop(); }

  /// While another meter is shown, this one waits.
  void start(Progress& progress, std::string text);
  void stop();
  /// For the thread that works to call when it has finished.
  std::function<void()> end() const;

 protected:
  const MessageMap& GetMessageMap() const override;

 private:
  void OnTimer();

  std::function<void()> ended_;
  Progress* progress_ = nullptr;
  std::string text_;
  bool ownsMeter_ = false;
};
