#include "application/PrinterReach.h"

#include <chrono>
#include <condition_variable>
#include <map>
#include <memory>
#include <mutex>
#include <thread>
#include <tuple>
#include <vector>

namespace {

std::function<std::string(CZozivorDoc&)> knowsPrinter;

/// A printer, and the width and height of a sheet in it.
using Sheet = std::tuple<std::string, std::int32_t, std::int32_t>;

/// Outlives the program's other parts: a printer may still be silent when it ends.
struct Answers {
  std::mutex mutex;
  std::condition_variable news;
  std::map<Sheet, std::optional<print::Margins>> margins;
  std::vector<HWND> waiting;
};

const std::shared_ptr<Answers>& allAnswers() {
  static const auto answers = std::make_shared<Answers>();
  return answers;
}

print::Margins marginsOf(const Sheet& sheet) {
  const auto& [printer, width, height] = sheet;
  const auto abilities = print::abilitiesOf(printer);
  const auto paper = abilities && !abilities->stock.papers.empty()
                         ? abilities->stock.holding(width, height)
                         : std::nullopt;
  return paper ? paper->margins : print::marginsOf(width, height);
}

void ask(const Sheet& sheet) {
  std::thread([answers = allAnswers(), sheet] {
    const print::Margins margins = marginsOf(sheet);
    const std::lock_guard lock(answers->mutex);
    answers->margins[sheet] = margins;
    answers->news.notify_all();
    for (const HWND window : std::exchange(answers->waiting, {})) {
      ::PostMessage(window, printerAnswered);
    }
  }).detach();
}

}  // namespace

std::string printerOf(CZozivorDoc& document) {
  return knowsPrinter ? knowsPrinter(document) : std::string();
}

void answerPrinterOf(std::function<std::string(CZozivorDoc&)> answer) {
  knowsPrinter = std::move(answer);
}

std::optional<print::Margins> printerMargins(const std::string& printer, std::int32_t width,
                                             std::int32_t height, HWND asking) {
  const Sheet sheet(printer, width, height);
  Answers& answers = *allAnswers();
  const std::lock_guard lock(answers.mutex);
  const auto [answer, isNew] = answers.margins.try_emplace(sheet);
  if (answer->second) return answer->second;
  answers.waiting.push_back(asking);
  if (isNew) ask(sheet);
  return {};
}

std::optional<print::Margins> awaitPrinterMargins(const std::string& printer, std::int32_t width,
                                                  std::int32_t height) {
  const Sheet sheet(printer, width, height);
  constexpr std::chrono::seconds patience(2);
  Answers& answers = *allAnswers();
  std::unique_lock lock(answers.mutex);
  const auto [found, isNew] = answers.margins.try_emplace(sheet);
  const std::optional<print::Margins>& answer = found->second;
  if (isNew) {
    ask(sheet);
    answers.news.wait_for(lock, patience, [&answer] { return answer.has_value(); });
  }
  return answer;
}
