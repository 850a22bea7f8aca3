/*
 * Lets slow work on folders run apart while the user waits and may stop it. Work and waiting side
 * share their results through shared pointers, because after a stop the work can go on longer than
 * the call that began it. Fetching builds on this to bring files to local paths, and asks the
 * folder directly when they are there already.
 */
#include "module/scrapbook/Fetching.h"

#include <cerrno>
#include <thread>

#include "base/Strings.h"
#include "module/controls/Busy.h"
#include "module/docview/tasks/LastingTasks.h"
#include "names/texts/scrapbook.h"
#include "tools/base/Creation.h"

namespace scrapbook {
namespace {

bool wait(const std::string& what, const Errand& errand) {
  waitStoppable(what, *errand.progress(),
                [&] { return errand.isDone() || errand.progress()->isCancelled(); });
  // Work that got done counts as done, even if a stop came at the last moment.
  return errand.isDone();
}

}  // namespace

Result waitFor(const std::string& what, std::function<Result(Progress&)> work) {
  const auto answer = std::make_shared<Result>();
  const Errand errand([=](Progress& progress) { *answer = work(progress); });
  return wait(what, errand) ? *answer : Result::cancelled();
}

Result waitForChange(const std::string& what, std::function<Result(Progress&)> work,
                     std::function<void()> ended) {
  const auto answer = std::make_shared<Result>();
  const auto errand =
      std::make_shared<Errand>([=](Progress& progress) { *answer = work(progress); });
  if (wait(what, *errand)) {
    ended();
    return *answer;
  }
  // A change the user no longer waits for may still take effect. A lasting task therefore watches
  // it to its end, reports the result and calls ended, while the caller is told at once that it
  // was cancelled.
  const auto toItsEnd = [=](Progress& progress) {
    while (!errand->isDone() && !progress.isCancelled())
      std::this_thread::sleep_for(std::chrono::milliseconds(10));
    return errand->isDone() ? *answer : Result::cancelled();
  };
  LastingTask::start({}, {.name = what, .work = toItsEnd},
                     [ended = std::move(ended)](const Result& result) {
                       tools::report(result);
                       ended();
                     });
  return Result::cancelled();
}

bool areHere(const FolderChoice& files) {
  return std::ranges::all_of(
      files.items, [&](const folders::Item& item) { return !files.folder->pathOf(item).empty(); });
}

void Fetching::begin() {
  load_ = std::make_shared<Load>();
  errand_ = Errand([files = files_, load = load_](Progress& progress) {
    std::uint64_t bytes = 0;
    // Items of unknown size add nothing to the total.
    for (const folders::Item& item : files.items) bytes += item.size.value_or(0);
    progress.setTotal(bytes);
    for (const folders::Item& item : files.items) {
      auto file = files.folder->fetch(item, progress);
      // Stored before the test, so the reason survives; the first failure ends the fetching.
      load->result = file.result();
      if (!file) return;
      load->files.push_back(*std::move(file));
    }
  });
}

Outcome<std::vector<std::string>> Fetching::paths() {
  // Begins anew after a failure or a stop, while a fetch that runs or went well is used again. A
  // new Load each time keeps an old errand from writing into the new list.
  const bool hasFailed =
      load_ && (errand_.isDone() ? !load_->result : errand_.progress()->isCancelled());
  if (!load_ || hasFailed) begin();
  // Who asks while it is under way waits for the same files.
  const std::shared_ptr<const Load> load = load_;
  if (!wait(loadString(texts::browseFetching), errand_)) return Result::cancelled();
  if (!load->result) return load->result;
  // Callers get mere strings, which hold nothing. The fetched files are therefore held until the
  // program ends.
  static std::vector<std::shared_ptr<const Load>> kept;
  kept.push_back(load);
  std::vector<std::string> paths;
  for (const folders::LocalFile& file : load->files) paths.push_back(file.path.string());
  return paths;
}

Outcome<std::vector<std::string>> pathsOf(const FolderChoice& files) {
  // One item without a local path sends the whole choice through fetching.
  if (!areHere(files)) return Fetching(files).paths();
  std::vector<std::string> paths;
  for (const folders::Item& item : files.items)
    paths.push_back(files.folder->pathOf(item).string());
  return paths;
}

}  // namespace scrapbook
