#include "module/albums/ExportBatch.h"

#include <sys/stat.h>

#include <algorithm>
#include <set>

#include "base/Strings.h"
#include "base/Text.h"
#include "names/texts/albums.h"

namespace albums {

namespace fs = std::filesystem;

namespace {

/// The same for each name and link under which a file can be found; none where there is none.
using Identity = std::pair<dev_t, ino_t>;
std::optional<Identity> identityOf(const fs::path& file) {
  struct stat status {};
  if (::stat(file.c_str(), &status) != 0) return std::nullopt;
  return Identity(status.st_dev, status.st_ino);
}

}  // namespace

ExportBatch::ExportBatch(const std::vector<AlbumFile>& files, ExportTarget target)
    : target_(std::move(target)) {
  for (const AlbumFile& file : files) {
    Item& item = items_.emplace_back(Item{file});
    if (file.content != Content::other) continue;
    item.state = State::failed;
    item.result =
        Result::failure(file.problem.empty() ? loadString(texts::albumNoPicture) : file.problem);
    // One among many is no reason to disturb him; the list at the end has it.
    item.isTold = files.size() > 1;
  }
}

/// No two get the same name, and none gets that of an open drawing or of a file that is yet to be
/// read.
void ExportBatch::nameOutputs() {
  if (std::exchange(isNamed_, true)) return;
  std::vector<fs::path> needed = target_.open;
  for (const Item& item : items_) needed.push_back(item.file.path);
  std::set<Identity> kept;
  for (const fs::path& each : needed) {
    if (const auto there = identityOf(each)) kept.insert(*there);
  }
  std::set<std::string> names;
  for (Item& item : items_) {
    if (item.state != State::waiting) continue;
    const fs::path wanted =
        target_.folder / renamedFor(*target_.format.filter, target_.name.empty()
                                                                ? item.file.place
                                                                : fs::path(target_.name));
    const auto own = identityOf(item.file.path);
    for (int number = 1; item.output.empty(); ++number) {
      const fs::path output = numbered(wanted, number);
      const auto there = identityOf(output);
      if (there && there == own) {
        item.output = output;
        item.state = State::failed;
        item.result = Result::failure(texts::albumIsItself);
      } else if (!(there && kept.contains(*there)) &&
                 names.insert(toLower(output.string())).second) {
        item.output = output;
      }
    }
  }
}

void ExportBatch::convert(Item& item, Progress& progress) {
  {
    const std::lock_guard lock(mutex_);
    present_ = {present_.number + 1, item.file.path, item.output};
  }
  std::error_code error;
  if (!item.mayReplace && fs::exists(fs::symlink_status(item.output, error))) {
    item.state = onTaken_;
    if (onTaken_ == State::taken) mustAsk_ = true;
    if (onTaken_ != State::waiting) return;
  }
  fs::create_directories(item.output.parent_path(), error);
  const Outcome<Converted> converted =
      error ? Result::failure(error.message(), error.value())
            : convertFile(item.file.path, item.output, target_.format, progress);
  item.result = converted.result();
  if (converted) {
    item.pages = converted->pages;
    item.missing = converted->missing;
  }
  if (!item.result && progress.isCancelled()) return;
  item.state = item.result ? State::written : State::failed;
  if (!item.result && tellsFailures_) mustAsk_ = true;
}

void ExportBatch::goOn(Progress& progress) {
  nameOutputs();
  mustAsk_ = std::ranges::any_of(items_, [this](const Item& item) {
    return item.state == State::failed && !item.isTold && tellsFailures_;
  });
  std::vector<Item*> waiting;
  for (Item& item : items_) {
    if (item.state == State::waiting) waiting.push_back(&item);
  }
  {
    const std::lock_guard lock(mutex_);
    present_.number = items_.size() - waiting.size();
  }
  progress.setTotal(items_.size());
  progress.advance(items_.size() - waiting.size());
  Progress steps(&progress);
  // Large pictures take much memory.
  constexpr unsigned mostAtOnce = 4;
  parallelFor(
      waiting.size(),
      [&](std::size_t i) {
        if (mustAsk_ || progress.isCancelled()) return;
        convert(*waiting[i], steps);
        progress.advance();
      },
      std::min(workerCount(), mostAtOnce));
}

std::size_t ExportBatch::count(State state) const {
  return std::size_t(std::ranges::count(items_, state, &Item::state));
}

ExportBatch::Step ExportBatch::present() const {
  const std::lock_guard lock(mutex_);
  return present_;
}

}  // namespace albums
