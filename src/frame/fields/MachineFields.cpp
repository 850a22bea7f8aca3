#include "module/frame/fields/MachineFields.h"

#include "base/Memory.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "base/UserText.h"
#include "names/commands.h"
#include "names/texts/status.h"
#include "windows/CWinApp.h"
#include "windows/HeldKeys.h"

using framework::Choice;
using framework::Display;

namespace {

using std::chrono::system_clock;

/// Has the status bar painted when the next minute begins: no message tells of it.
class Clock : public CWnd {
 public:
  void waitForMinute() {
    if (isWaiting_ && *this) return;
    if (!*this && !Create(AfxGetMainWnd(), {0, 0, 1, 1})) return;
    const auto now = system_clock::now();
    const auto rest = std::chrono::ceil<std::chrono::minutes>(now) - now;
    isWaiting_ = true;
    SetTimer(1, int(std::chrono::ceil<std::chrono::milliseconds>(rest).count()) + 1);
  }
  LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override {
    if (message == WM_TIMER) {
      KillTimer(1);
      isWaiting_ = false;
      if (auto* shown = dynamic_cast<WCmnUI_FrameWrkMgr*>(AfxGetMainWnd())) shown->paintStatusBar();
    }
    return CWnd::WindowProc(message, wParam, lParam);
  }

 private:
  bool isWaiting_ = false;
};

std::string ofThisMinute(std::string (*text)(system_clock::time_point)) {
  static Clock clock;
  clock.waitForMinute();
  return text(system_clock::now());
}

std::function<Choice()> whileOn(KeyLock lock, TextId name) {
  return [=] { return Choice{isOn(lock) ? loadString(name) : std::string(), ""}; };
}

Choice memoryShown() {
  const auto used = usedMemory();
  return {used ? filled(loadString(texts::memoryInUse), {fileSizeText(*used)}) : std::string(), ""};
}

Choice swapShown() {
  const auto swap = swapSpace();
  if (!swap) return {};
  if (swap->size == 0) return {loadString(texts::noSwapSpace), ""};
  return {filled(loadString(texts::swapInUse),
                 {fileSizeText(swap->size - swap->free), fileSizeText(swap->size)}),
          ""};
}

}  // namespace

void registerMachineFields(WCmnUI_FrameWrkMgr& frame) {
  const auto add = [&frame](UINT command, std::function<Choice()> shown) {
    frame.registerFields(command, {Display{std::move(shown)}});
  };
  add(cmd::timeOfDay, [] { return Choice{ofThisMinute(&clockText), ""}; });
  add(cmd::dateOfToday, [] { return Choice{ofThisMinute(&dateText), ""}; });
  add(cmd::capsLock, whileOn(KeyLock::caps, texts::capsLocked));
  add(cmd::numLock, whileOn(KeyLock::num, texts::numLocked));
  add(cmd::scrollLock, whileOn(KeyLock::scroll, texts::scrollLocked));
  add(cmd::memoryUsed, &memoryShown);
  add(cmd::swapSpace, &swapShown);
}
