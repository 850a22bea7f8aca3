/*
 * Gathers what is wrong at the start and warns of it later, and reports short memory and failed
 * commands while the program runs. checkStart fills a list and logs it, and tellOfStart empties
 * that list into a single box. The memory check and the failure report filter first, so that the
 * same trouble does not bring up box after box.
 */
#include "module/app/Troubles.h"

#include <unistd.h>

#include <chrono>

#include "base/IniFile.h"
#include "base/Log.h"
#include "base/Memory.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "module/app/Messages.h"
#include "names/texts/start.h"
#include "windows/CWinApp.h"

namespace {

constexpr std::uint64_t leastMegabytes = 25;

// A missing file counts as writable, since it can still be created. Its folder is tested too,
// because a new file needs that.
bool canBeWritten(const std::filesystem::path& file) {
  const auto allows = [](const std::filesystem::path& path) {
    return ::access(path.c_str(), W_OK) == 0 || errno == ENOENT;
  };
  return allows(file) && allows(file.parent_path());
}

bool isAskedFor(UINT message) {
  constexpr UINT deeds[] = {WM_COMMAND,   WM_CLOSE,       WM_KEYDOWN,   WM_CHAR,
                            WM_LBUTTONUP, WM_LBUTTONDOWN, WM_RBUTTONUP, WM_LBUTTONDBLCLK};
  return std::ranges::find(deeds, message) != std::end(deeds);
}

}  // namespace

void Troubles::checkStart(const CommandLine& line, const std::filesystem::path& settings) {
  for (const std::string& unknown : line.unknown) {
    ofStart_.push_back(filled(loadString(texts::startUnknownSwitch), {unknown}));
  }
  if (const IniFile file(settings); !file.setAsideAs().empty()) {
    ofStart_.push_back(
        filled(loadString(texts::startDamagedSettings), {file.setAsideAs().string()}));
  }
  if (!canBeWritten(settings)) {
    ofStart_.push_back(filled(loadString(texts::settingsNotWritable), {AfxGetApp()->m_pszAppName}));
  }
  for (const std::string& trouble : ofStart_) logWarning(trouble);
}

void Troubles::tellOfStart() {
  std::string text;
  // The exchange empties the list, so a second call shows nothing.
  for (const std::string& trouble : std::exchange(ofStart_, {})) {
    text += (text.empty() ? "" : "\n\n") + trouble;
  }
  if (!text.empty()) ShowWarningText(text);
}

void Troubles::CheckLowMemory() {
  // Every typed letter is a step, and asking the system takes a tenth of its time.
  static std::chrono::steady_clock::time_point next;
  const auto now = std::chrono::steady_clock::now();
  if (now < next) return;
  next = now + std::chrono::seconds(1);
  const std::optional<std::uint64_t> free = freeMemory();
  // The shift by 20 gives whole megabytes, rounded down: 25.9 becomes 25 and is enough, 24.9
  // becomes 24 and is short. An unknown amount does not count as short.
  const std::uint64_t megabytes = free.value_or(0) >> 20;
  const bool isShort = free && megabytes < leastMegabytes;
  // The flag takes the new state at each check that gets here, so a recovery to 25 arms the
  // warning again.
  if (std::exchange(hasWarnedOfMemory_, isShort) || !isShort) return;
  ShowWarningText(filled(loadString(texts::littleMemory),
                         {std::to_string(megabytes), std::to_string(leastMegabytes)}));
}

void Troubles::tellOfFailure(const std::exception& error, UINT message) {
  if (!isAskedFor(message)) return;
  const bool lacksMemory = dynamic_cast<const std::bad_alloc*>(&error) != nullptr;
  AfxMessageBox(lacksMemory ? loadString(texts::startOutOfMemory)
                            : filled(loadString(texts::startFailure), {error.what()}),
                MB_ICONHAND);
}
