#include "application/PrinterReach.h"

#include <map>
#include <memory>
#include <mutex>
#include <thread>
#include <vector>

namespace {

/// Outlives the program's other parts: a printer may still be silent when it ends.
struct Answers {
  std::mutex mutex;
  std::map<std::pair<std::int32_t, std::int32_t>, std::optional<print::Margins>> margins;
  std::vector<HWND> waiting;
};

}  // namespace

std::optional<print::Margins> printerMargins(std::int32_t width, std::int32_t height, HWND asking) {
  static const auto answers = std::make_shared<Answers>();
  const std::lock_guard lock(answers->mutex);
  const std::pair sheet{width, height};
  const auto [answer, isNew] = answers->margins.try_emplace(sheet);
  if (answer->second) return answer->second;
  answers->waiting.push_back(asking);
  if (!isNew) return {};
  std::thread([answers = answers, sheet] {
    const print::Margins margins = print::marginsOf(sheet.first, sheet.second);
    const std::lock_guard lock(answers->mutex);
    answers->margins[sheet] = margins;
    for (const HWND window : std::exchange(answers->waiting, {})) {
      ::PostMessage(window, printerAnswered);
    }
  }).detach();
  return {};
}
