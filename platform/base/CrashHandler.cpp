#include "base/CrashHandler.h"

#include <pthread.h>
#include <semaphore.h>
#include <signal.h>
#include <unistd.h>

#include <atomic>
#include <chrono>
#include <memory>
#include <system_error>

namespace {

constexpr int fatalSignals[] = {SIGSEGV, SIGBUS, SIGFPE, SIGILL, SIGABRT};
constexpr auto patience = std::chrono::seconds(20);
constexpr auto moment = std::chrono::milliseconds(5);

struct sigaction usualActions[std::size(fatalSignals)];

pthread_t protectedThread;
sem_t awaited;
std::atomic<bool> hasFailed;
std::atomic<bool> isRescued;
std::atomic<pid_t> attempting;
std::atomic<pid_t> rescuing;
std::atomic<bool> hasAttemptFailed;

void restoreUsualActions() {
  for (std::size_t i = 0; i < std::size(fatalSignals); ++i) {
    ::sigaction(fatalSignals[i], &usualActions[i], nullptr);
  }
}

/// Only what may be done in a signal handler.
void standStillUntilRescued(int signal) {
  const timespec pause{0, std::chrono::nanoseconds(moment).count()};
  if (hasFailed.exchange(true)) {
    if (::gettid() == attempting) hasAttemptFailed = true;
    // More cannot be saved.
    if (::gettid() == rescuing) isRescued = true;
    for (;;) ::nanosleep(&pause, nullptr);
  }
  if (!::pthread_equal(::pthread_self(), protectedThread)) ::pthread_kill(protectedThread, signal);
  ::sem_post(&awaited);
  while (!isRescued) ::nanosleep(&pause, nullptr);
  restoreUsualActions();
  ::raise(signal);
}

}  // namespace

CrashHandler::CrashHandler(std::function<void()> rescue) {
  ::sem_init(&awaited, 0, 0);
  hasFailed = isRescued = false;
  protectedThread = ::pthread_self();
  rescuer_ = std::thread([rescue = std::move(rescue)] {
    rescuing = ::gettid();
    while (::sem_wait(&awaited) != 0) {
    }
    if (hasFailed) rescue();
    isRescued = true;
  });

  struct sigaction action {};
  action.sa_handler = &standStillUntilRescued;
  action.sa_flags = SA_ONSTACK;
  for (std::size_t i = 0; i < std::size(fatalSignals); ++i) {
    ::sigaction(fatalSignals[i], &action, &usualActions[i]);
  }
}

CrashHandler::~CrashHandler() {
  restoreUsualActions();
  ::sem_post(&awaited);
  rescuer_.join();
}

bool CrashHandler::attempt(std::function<void()> work) {
  hasAttemptFailed = false;
  const auto isDone = std::make_shared<std::atomic<bool>>(false);
  try {
    std::thread([isDone, work = std::move(work)] {
      const SignalStack signalStack;
      attempting = ::gettid();
      work();
      *isDone = true;
    }).detach();
  } catch (const std::system_error&) {
    return false;
  }
  const auto end = std::chrono::steady_clock::now() + patience;
  while (!*isDone && !hasAttemptFailed && std::chrono::steady_clock::now() < end) {
    std::this_thread::sleep_for(moment);
  }
  return *isDone;
}
