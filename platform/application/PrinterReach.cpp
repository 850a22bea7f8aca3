#include "application/PrinterReach.h"

#include <chrono>
#include <condition_variable>
#include <map>
#include <memory>
#include <mutex>
#include <thread>
#include <vector>

namespace {

/// Outlives the program's other parts: a printer may still be silent when it ends.
struct Answers {
  std::mutex mutex;
  std::condition_variable news;
  std::map<std::pair<std::int32_t, std::int32_t>, std::optional<print::Margins>> margins;
  std::vector<HWND> waiting;
};

const std::shared_ptr<Answers>& allAnswers() {
  static const auto answers = std::make_shared<Answers>();
  return answers;
}

void ask(std::int32_t width, std::int32_t height) {
  std::thread([answers = allAnswers(), width, height] {
    const print::Margins margins = print::marginsOf(width, height);
    const std::lock_guard lock(answers->mutex);
    answers->margins[{width, height}] = margins;
    answers->news.notify_all();
    for (const HWND window : std::exchange(answers->waiting, {})) {
      ::PostMessage(window, printerAnswered);
    }
  }).detach();
}

}  // namespace

std::optional<print::Margins> printerMargins(std::int32_t width, std::int32_t height, HWND asking) {
  Answers& answers = *allAnswers();
  const std::lock_guard lock(answers.mutex);
  const auto [answer, isNew] = answers.margins.try_emplace({width, height});
  if (answer->second) return answer->second;
  answers.waiting.push_back(asking);
  if (isNew) ask(width, height);
  return {};
}

std::optional<print::Margins> awaitPrinterMargins(std::int32_t width, std::int32_t height) {
  constexpr std::chrono::seconds patience(2);
  Answers& answers = *allAnswers();
  std::unique_lock lock(answers.mutex);
  const auto [found, isNew] = answers.margins.try_emplace({width, height});
  const std::optional<print::Margins>& answer = found->second;
  if (isNew) {
    ask(width, height);
    answers.news.wait_for(lock, patience, [&answer] { return answer.has_value(); });
  }
  return answer;
}
