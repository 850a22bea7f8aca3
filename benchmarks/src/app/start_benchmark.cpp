// How long the program takes to stand, and what it takes from the machine while nothing happens.
// Both run it in a process of its own, as a person starts it.

#include <benchmark/benchmark.h>
#include <fcntl.h>
#include <signal.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <filesystem>
#include <fstream>
#include <string>
#include <thread>

#include "base/Files.h"
#include "harness/RunningProgram.h"
#include "module/frame/CMainFrame.h"
#include "names/commands.h"

namespace {

// Measures the whole program from outside, with one executable in two roles. ProgramProcess starts
// the executable again with one of these arguments; main() then runs the program instead of the
// benchmarks and writes a byte to a pipe once it has settled. The benchmarks take the time until
// that byte arrives, or what the kernel counts for the process while it is left alone.
constexpr auto asProgram = "--as-program";
constexpr auto withAllPanels = "--with-all-panels";
/// The program says here that it is idle.
constexpr int readyPipe = 3;

// Owns one child process: the constructor returns when the child has told that it is ready or has
// ended without doing so, and the destructor ends it and waits for it.
class ProgramProcess {
 public:
  explicit ProgramProcess(const char* start = asProgram) {
    int ends[2];
    if (pipe(ends) != 0) std::abort();
    process_ = fork();
    if (process_ == 0) {
      // The pipe may itself have got number 3. With ends 3 and 4, dup2 replaces the reading end by
      // the writing one, so 3 must stay open and only 4 is closed.
      dup2(ends[1], readyPipe);
      if (ends[0] != readyPipe) close(ends[0]);
      if (ends[1] != readyPipe) close(ends[1]);
      setenv("QT_QPA_PLATFORM", "offscreen", 1);
      setenv("TMPDIR", leftovers_.path().c_str(), 1);
      execl("/proc/self/exe", "pelitrex", start, nullptr);
      // Reached only if execl fails. It leaves without running the exit handlers copied from the
      // parent.
      _exit(1);
    }
    // While the parent kept a writing end open, read() would wait for ever for a child that died
    // early. Now it returns 0 and isReady_ stays false.
    close(ends[1]);
    char ready = 0;
    isReady_ = read(ends[0], &ready, 1) == 1;
    close(ends[0]);
  }
  ~ProgramProcess() {
    kill(process_, SIGTERM);
    // Collects the ended child, so that none is left as a zombie or still running when the next
    // one starts. The folder in leftovers_ is destroyed after this body, when the child no longer
    // uses it.
    waitpid(process_, nullptr, 0);
  }

  bool isReady() const { return isReady_; }

  double processorSeconds() const {
    clockid_t clock;
    timespec time{};
    // The clock covers all threads of the child. If it can't be had, the time stays 0.
    if (clock_getcpuclockid(process_, &clock) == 0) clock_gettime(clock, &time);
    return double(time.tv_sec) + double(time.tv_nsec) / 1e9;
  }
  /// How often any of its threads has gone to sleep.
  long sleeps() const {
    long all = 0;
    const std::string threads = "/proc/" + std::to_string(process_) + "/task";
    for (const auto& thread : std::filesystem::directory_iterator(threads)) {
      std::ifstream status(thread.path() / "status");
      // The count is the word after its label. The label of the involuntary switches is another
      // word and is passed over; a thread that has ended meanwhile has no file to read and adds
      // nothing.
      for (std::string word; status >> word;) {
        long count = 0;
        if (word == "voluntary_ctxt_switches:" && status >> count) all += count;
      }
    }
    return all;
  }

 private:
  /// Of a program that is killed.
  const TemporaryFile leftovers_ = *TemporaryFile::createFolder();
  pid_t process_ = 0;
  bool isReady_ = false;
};

void startup(benchmark::State& state) {
  for (auto _ : state) {
    const auto before = std::chrono::steady_clock::now();
    const ProgramProcess program;
    const std::chrono::duration<double> passed = std::chrono::steady_clock::now() - before;
    // Taken before the child is ended, so that its shutdown is not counted.
    state.SetIterationTime(passed.count());
    if (!program.isReady()) state.SkipWithError("the program did not start");
  }
}
BENCHMARK(startup)->UseManualTime()->Unit(benchmark::kMillisecond)->MinTime(3);

/// The time is what two idle seconds cost the processor.
void idle(benchmark::State& state, const char* start) {
  const ProgramProcess program(start);
  // What the start has put off is done first.
  std::this_thread::sleep_for(std::chrono::seconds(3));
  long wakes = 0;
  for (auto _ : state) {
    const double before = program.processorSeconds();
    const long slept = program.sleeps();
    std::this_thread::sleep_for(std::chrono::seconds(2));
    // Reports the processor time of the child instead of the two seconds waited: 0.004 seconds
    // show as 4 ms.
    state.SetIterationTime(program.processorSeconds() - before);
    wakes += program.sleeps() - slept;
  }
  // Divided by the number of rounds: 30 and 34 wakes show as 32.
  state.counters["wakes"] = benchmark::Counter(double(wakes), benchmark::Counter::kAvgIterations);
}
// The number of rounds is fixed, as the library would otherwise repeat the long waits until their
// tiny costs added up to its minimum time.
BENCHMARK_CAPTURE(idle, , asProgram)
    ->Name("idle")
    ->UseManualTime()
    ->Unit(benchmark::kMillisecond)
    ->Iterations(2);
BENCHMARK_CAPTURE(idle, , withAllPanels)
    ->Name("idle/all_panels")
    ->UseManualTime()
    ->Unit(benchmark::kMillisecond)
    ->Iterations(2);

/// Also the timeline.
void openAllPanels(RunningProgram& program) {
  for (UINT command = cmd::firstPanel; command <= cmd::lastPanel; ++command) {
    // Numbers in the range that belong to no panel give null and are skipped.
    if (const GUID* const panel = program.frame().dockerOfCommand(command))
      program.frame().showDocker(*panel, true);
  }
  program.settle();
}

}  // namespace

int main(int count, char** arguments) {
  // As a string_view, so that == compares the text and not the pointers.
  const std::string_view start = count == 2 ? arguments[1] : "";
  if (start == asProgram || start == withAllPanels) {
    RunningProgram program;
    // Before the byte is written, so that the parent begins its wait with all panels open.
    if (start == withAllPanels) openAllPanels(program);
    // The parent checks only that a byte arrives, not which one.
    if (write(readyPipe, "", 1) != 1) return 1;
    return program.runUntilClosed();
  }
  benchmark::Initialize(&count, arguments);
  benchmark::RunSpecifiedBenchmarks();
}
