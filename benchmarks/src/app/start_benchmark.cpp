// How long the program takes to stand, and what it takes from the machine while nothing happens.
// Both run it in a process of its own, as a person starts it.

#include <benchmark/benchmark.h>
#include <fcntl.h>
#include <signal.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <cstring>
#include <string>
#include <thread>

#include "harness/RunningProgram.h"

namespace {

constexpr auto asProgram = "--as-program";
/// The program says here that it is idle.
constexpr int readyPipe = 3;

class ProgramProcess {
 public:
  ProgramProcess() {
    int ends[2];
    if (pipe(ends) != 0) std::abort();
    process_ = fork();
    if (process_ == 0) {
      dup2(ends[1], readyPipe);
      if (ends[0] != readyPipe) close(ends[0]);
      if (ends[1] != readyPipe) close(ends[1]);
      setenv("QT_QPA_PLATFORM", "offscreen", 1);
      execl("/proc/self/exe", "pelitrex", asProgram, nullptr);
      _exit(1);
    }
    close(ends[1]);
    char ready = 0;
    isReady_ = read(ends[0], &ready, 1) == 1;
    close(ends[0]);
  }
  ~ProgramProcess() {
    kill(process_, SIGTERM);
    waitpid(process_, nullptr, 0);
  }

  bool isReady() const { return isReady_; }

  double processorSeconds() const {
    clockid_t clock;
    timespec time{};
    if (clock_getcpuclockid(process_, &clock) == 0) clock_gettime(clock, &time);
    return double(time.tv_sec) + double(time.tv_nsec) / 1e9;
  }

 private:
  pid_t process_ = 0;
  bool isReady_ = false;
};

void startup(benchmark::State& state) {
  for (auto _ : state) {
    const auto before = std::chrono::steady_clock::now();
    const ProgramProcess program;
    const std::chrono::duration<double> passed = std::chrono::steady_clock::now() - before;
    state.SetIterationTime(passed.count());
    if (!program.isReady()) state.SkipWithError("the program did not start");
  }
}
BENCHMARK(startup)->UseManualTime()->Unit(benchmark::kMillisecond)->MinTime(3);

/// The time is what two idle seconds cost the processor.
void idle(benchmark::State& state) {
  const ProgramProcess program;
  for (auto _ : state) {
    const double before = program.processorSeconds();
    std::this_thread::sleep_for(std::chrono::seconds(2));
    state.SetIterationTime(program.processorSeconds() - before);
  }
}
BENCHMARK(idle)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(2);

}  // namespace

int main(int count, char** arguments) {
  if (count == 2 && std::strcmp(arguments[1], asProgram) == 0) {
    RunningProgram program;
    if (write(readyPipe, "", 1) != 1) return 1;
    return program.runUntilClosed();
  }
  benchmark::Initialize(&count, arguments);
  benchmark::RunSpecifiedBenchmarks();
}
