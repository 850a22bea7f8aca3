/*
 * Answers link questions on a background task and posts the results to the window that asked.
 * Files on disk and followed files are looked at first and told in one batch; web links are then
 * asked in parallel, each told by itself. Answers from servers are kept in a memory that all
 * checks in the program share, which is why each access to it takes memoryLock.
 */
#include "module/links/LinkCheck.h"

#include <algorithm>
#include <filesystem>
#include <map>
#include <mutex>

#include "base/Answering.h"
#include "filters/LinkedPictures.h"
#include "transfer/WebStatus.h"
#include "windows/MessageLoop.h"

namespace links {

namespace {

using Clock = std::chrono::steady_clock;

/// Servers that don't answer must not keep the others waiting.
constexpr unsigned questionsAtOnce = 6;

struct Remembered {
  LinkState state;
  Clock::time_point time;
};
std::mutex memoryLock;
std::map<std::string, Remembered> memory;

std::optional<LinkState> rememberedState(const std::string& address,
                                         std::chrono::minutes interval) {
  const std::lock_guard lock(memoryLock);
  const auto known = memory.find(address);
  // An answer 12 minutes old is no use with an interval of 10, and the server is asked again. The
  // steady clock keeps this right when the system time is changed.
  if (known == memory.end() || Clock::now() - known->second.time > interval) return std::nullopt;
  return known->second.state;
}

// Only what a server really said is remembered: a status of 204 as valid, 404 as broken. Cancelled
// and unreachable ones return earlier, so that the next check tries them again. The lock is not
// held while waiting for the server.
LinkState askServer(const std::string& address, const ServerQuestions& servers,
                    const Progress& progress) {
  if (const auto known = rememberedState(address, servers.interval)) return *known;
  const Outcome<int> status = transfer::askForStatus(address, progress);
  if (!status && status.result().isCancelled()) return LinkState::unchecked;
  if (!status) return LinkState::notReached;
  const bool isThere = *status >= 200 && *status < 300;
  const LinkState state = isThere ? LinkState::valid : LinkState::broken;
  const std::lock_guard lock(memoryLock);
  memory[address] = {state, Clock::now()};
  return state;
}

// No value means that the disk can't tell. A web link then goes to the servers, if they are asked;
// other kinds get no answer at all.
std::optional<LinkState> stateOnDisk(const LinkQuestion& question) {
  if (question.known) return stateOfFollower(*question.known);
  return question.link.kind == LinkKind::file ? std::optional(stateOfFile(fileOf(question.link)))
                                              : std::nullopt;
}

}  // namespace

LinkState stateOfFile(const std::string& path) {
  std::error_code none;
  // With the error code exists doesn't throw, and a path that can't be examined counts as broken.
  return isAnswering(path) && std::filesystem::exists(path, none) ? LinkState::valid
                                                                  : LinkState::broken;
}

LinkState stateOfFollower(const document::PictureLink& known) {
  const auto now = filters::linkWithinReach(known);
  if (!now) return LinkState::broken;
  return *now == known ? LinkState::valid : LinkState::changed;
}

void LinkCheck::start(HWND asker, std::vector<LinkQuestion> questions,
                      const ServerQuestions& servers) {
  std::erase_if(tasks_, [](const Task<bool>& task) { return task.isDone(); });
  // Everything is captured by value, since the work outlives this call. The pointers in forServers
  // lead into this captured copy of the questions.
  const auto work = [asker, questions = std::move(questions), servers](Progress& progress) {
    const auto tell = [asker](std::vector<LinkAnswer> answers) {
      ::PostMessage(asker, linksAnswered, std::move(answers));
    };
    std::vector<LinkAnswer> onDisk;
    std::vector<const LinkQuestion*> forServers;
    for (const LinkQuestion& question : questions) {
      // A cancel at this point returns before the batch is told, so the rows keep the state they
      // had.
      if (progress.isCancelled()) return false;
      if (const auto state = stateOnDisk(question)) {
        onDisk.push_back({question, *state});
      } else if (question.link.kind == LinkKind::web && servers.areAsked) {
        forServers.push_back(&question);
      }
    }
    if (!onDisk.empty()) tell(std::move(onDisk));
    parallelFor(
        forServers.size(),
        [&](std::size_t i) {
          if (progress.isCancelled()) return;
          const LinkQuestion& question = *forServers[i];
          // The row shows that it is being checked until the second message brings the result,
          // which is unchecked again if the request was cancelled.
          tell({{question, LinkState::checking}});
          tell({{question, askServer(fullAddress(question.link), servers, progress)}});
        },
        questionsAtOnce);
    return true;
  };
  tasks_.emplace_back(work, [asker] { ::PostMessage(asker, WM_LINKCHECKDONE); });
}

void LinkCheck::cancel() {
  for (Task<bool>& task : tasks_) task.progress().cancel();
}

bool LinkCheck::isRunning() const {
  return !std::ranges::all_of(tasks_, [](const Task<bool>& task) { return task.isDone(); });
}

}  // namespace links
