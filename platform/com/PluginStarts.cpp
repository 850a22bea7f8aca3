#include "com/PluginStarts.h"

#include <fstream>

#include "base/Files.h"
#include "base/Folders.h"

namespace fs = std::filesystem;

namespace com {

namespace {

constexpr auto folderStart = "starting-";
constexpr auto fileName = "library";

/// The file as it is now. Empty for none.
std::string stateOf(const fs::path& library) {
  std::error_code failed;
  const auto changed = fs::last_write_time(library, failed);
  return failed ? "" : library.string() + '\n' + std::to_string(changed.time_since_epoch().count());
}

}  // namespace

PluginStarts::PluginStarts() {
  constexpr std::uint64_t longest = 64 * 1024;
  for (OwnedFolder& each : OwnedFolder::takeAbandoned(folders::state(), folderStart)) {
    const auto state = readFile(each.path() / fileName, longest);
    const bool isStill =
        state && !state->empty() && *state == stateOf(state->substr(0, state->find('\n')));
    isStill ? fatal_.push_back(*state) : each.remove();
  }
}

PluginStarts::~PluginStarts() {
  if (now_) now_->remove();
}

bool PluginStarts::begin(const fs::path& library) {
  const std::string state = stateOf(library);
  if (std::ranges::find(fatal_, state) != fatal_.end()) return false;
  if (!now_) now_.emplace(OwnedFolder::create(folders::state(), folderStart));
  std::ofstream(now_->path() / fileName, std::ios::trunc) << state;
  return true;
}

}  // namespace com
