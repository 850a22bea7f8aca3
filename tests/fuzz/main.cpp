// Feeds a reader with changed examples. Inputs that reach code which none before has reached are
// kept and changed further.
#include <sanitizer/common_interface_defs.h>
#include <signal.h>
#include <sys/time.h>
#include <unistd.h>

#include <array>
#include <atomic>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <iterator>

#include "fuzz/Fuzz.h"
#include "fuzz/Mutation.h"

namespace fs = std::filesystem;

namespace {

/// How often each place in the code was passed by the present input, up to 255. Places are told
/// apart by their address, well enough.
std::array<std::atomic<std::uint8_t>, 1 << 16> passes;

/// What was ever reached: for each place, one bit for each order of magnitude.
class Ground {
 public:
  /// Whether the last input has come further than all before.
  bool grows() {
    bool isNew = false;
    for (std::size_t i = 0; i < passes.size(); ++i) {
      const std::uint8_t count = passes[i].load(std::memory_order_relaxed);
      if (count == 0) continue;
      passes[i].store(0, std::memory_order_relaxed);
      const auto bit = static_cast<std::uint8_t>(1 << std::min(7, std::bit_width(count) - 1));
      isNew |= (reached_[i] & bit) == 0;
      reached_[i] |= bit;
    }
    return isNew;
  }

 private:
  std::array<std::uint8_t, 1 << 16> reached_{};
};

std::string_view present;

void keepPresent() {
  const std::string name = "/tmp/fuzz-" + std::to_string(::getpid());
  std::ofstream(name, std::ios::binary) << present;
  std::fprintf(stderr, "The input that did this: %s (%zu bytes)\n", name.c_str(), present.size());
}

// Of work, so that a machine that stands still for a while is no fault.
constexpr int mostSeconds = 30;

void tooSlow(int) {
  static constexpr std::string_view told = "An input takes too long.\n";
  (void)!::write(2, told.data(), told.size());
  std::abort();
}

std::string contentOf(const fs::path& path) {
  std::ifstream in(path, std::ios::binary);
  return {std::istreambuf_iterator<char>(in), {}};
}

void feed(std::string_view input) {
  present = input;
  const itimerval limit{{}, {mostSeconds, 0}};
  const itimerval none{};
  ::setitimer(ITIMER_PROF, &limit, nullptr);
  fuzz::read(input);
  ::setitimer(ITIMER_PROF, &none, nullptr);
}

}  // namespace

extern "C" {

// Called by the compiler's own code at each place.
void __sanitizer_cov_trace_pc() {
  const auto place = reinterpret_cast<std::uintptr_t>(__builtin_return_address(0));
  auto& count = passes[(place ^ place >> 16) & 0xFFFF];
  const std::uint8_t now = count.load(std::memory_order_relaxed);
  if (now < 255) count.store(now + 1, std::memory_order_relaxed);
}

const char* __asan_default_options() {
  return "handle_abort=1:handle_sigill=1:allocator_may_return_null=1:hard_rss_limit_mb=3000:"
         "detect_leaks=0:quarantine_size_mb=16";
}
const char* __ubsan_default_options() {
  return "print_stacktrace=1:halt_on_error=1:abort_on_error=1";
}
}

int main(int count, char** arguments) {
  __sanitizer_set_death_callback(keepPresent);
  ::signal(SIGPROF, tooSlow);
  const fs::path first = count > 1 ? arguments[1] : "10";
  if (fs::is_regular_file(first)) {
    const std::string input = contentOf(first);
    feed(input);
    return 0;
  }

  const fs::path folder = count > 2 ? arguments[2] : "";
  std::vector<std::string> inputs = fuzz::examples();
  if (!folder.empty()) {
    fs::create_directories(folder);
    for (const auto& entry : fs::directory_iterator(folder)) inputs.push_back(contentOf(entry));
  }
  Ground ground;
  for (const std::string& input : inputs) {
    feed(input);
    (void)ground.grows();
  }
  fuzz::Mutation mutation(folder.empty() ? 1 : std::random_device()());
  const std::size_t examples = inputs.size();
  const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(std::stoi(first));
  std::size_t rounds = 0;
  for (; std::chrono::steady_clock::now() < end; ++rounds) {
    const auto any = [&]() -> const std::string& { return inputs[mutation.below(inputs.size())]; };
    std::string input = mutation.of(any(), any());
    feed(input);
    if (!ground.grows()) continue;
    if (!folder.empty()) {
      std::ofstream(folder / (std::to_string(::getpid()) + "-" + std::to_string(rounds)),
                    std::ios::binary)
          << input;
    }
    inputs.push_back(std::move(input));
  }
  std::printf("%zu inputs, %zu of them came further than those before\n", rounds,
              inputs.size() - examples);
  return examples > 0 && (rounds > 0 || first == "0") ? 0 : 1;
}
