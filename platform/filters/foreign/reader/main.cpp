// Reads files of other programs and tells what they draw, each in a process of its own: the file
// comes as the standard input, the records go to the standard output. See ReadApart.h,
// apart/Herd.h.
#include <seccomp.h>
#include <sys/mman.h>
#include <sys/resource.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <cstdlib>

#include "base/Strings.h"
#include "filters/foreign/Readers.h"
#include "filters/foreign/apart/Herd.h"
#include "filters/foreign/apart/Records.h"
#include "names/texts/drawing.h"

namespace {

constexpr rlim_t mostMemory = rlim_t(4) << 30;
constexpr rlim_t mostSeconds = 120;

/// From here on the process can compute, read its file and write its answer; no more.
bool lockUp() {
  const auto limit = [](auto resource, rlim_t most) {
    const rlimit value{most, most};
    return setrlimit(resource, &value) == 0;
  };
#ifndef SANITIZED  // which takes much more room than it uses
  if (!limit(RLIMIT_AS, mostMemory)) return false;
#endif
  if (!limit(RLIMIT_CPU, mostSeconds) || !limit(RLIMIT_CORE, 0) || !limit(RLIMIT_FSIZE, 0)) {
    return false;
  }
  // What is not listed fails, as it would for somebody without the right to do it.
  scmp_filter_ctx filter = seccomp_init(SCMP_ACT_ERRNO(EPERM));
  if (!filter) return false;
  bool isLocked = true;
  const auto allow = [&](std::initializer_list<int> calls) {
    for (const int call : calls) {
      isLocked = isLocked && seccomp_rule_add(filter, SCMP_ACT_ALLOW, call, 0) == 0;
    }
  };
  allow({SCMP_SYS(read), SCMP_SYS(pread64), SCMP_SYS(write), SCMP_SYS(lseek), SCMP_SYS(fstat),
         SCMP_SYS(newfstatat), SCMP_SYS(close), SCMP_SYS(exit), SCMP_SYS(exit_group),
         SCMP_SYS(rt_sigreturn), SCMP_SYS(rt_sigprocmask)});
  allow({SCMP_SYS(brk), SCMP_SYS(mmap), SCMP_SYS(munmap), SCMP_SYS(mremap), SCMP_SYS(mprotect),
         SCMP_SYS(madvise), SCMP_SYS(getrandom), SCMP_SYS(clock_gettime), SCMP_SYS(gettimeofday)});
  // Threads share the work on pictures.
  allow({SCMP_SYS(futex), SCMP_SYS(set_robust_list), SCMP_SYS(rseq), SCMP_SYS(sched_yield),
         SCMP_SYS(sched_getaffinity), SCMP_SYS(gettid), SCMP_SYS(clock_nanosleep)});
  constexpr scmp_datum_t thread = 0x00010000;  // CLONE_THREAD
  isLocked = isLocked &&
             seccomp_rule_add(filter, SCMP_ACT_ALLOW, SCMP_SYS(clone), 1,
                              SCMP_A0(SCMP_CMP_MASKED_EQ, thread, thread)) == 0 &&
             // Its arguments cannot be looked at, so that the older call is taken instead.
             seccomp_rule_add(filter, SCMP_ACT_ERRNO(ENOSYS), SCMP_SYS(clone3), 0) == 0 &&
             seccomp_load(filter) == 0;
  seccomp_release(filter);
  return isLocked;
}

/// Empty where it is no file.
std::string_view standardInput() {
  struct stat state {};
  if (fstat(STDIN_FILENO, &state) != 0 || state.st_size <= 0) return {};
  const auto size = static_cast<std::size_t>(state.st_size);
  void* const bytes = mmap(nullptr, size, PROT_READ, MAP_PRIVATE, STDIN_FILENO, 0);
  return bytes == MAP_FAILED ? std::string_view()
                             : std::string_view(static_cast<const char*>(bytes), size);
}

void send(std::string_view bytes) {
  while (!bytes.empty()) {
    const auto sent = write(STDOUT_FILENO, bytes.data(), bytes.size());
    // Nobody listens any more.
    if (sent <= 0) _exit(EXIT_FAILURE);
    bytes.remove_prefix(static_cast<std::size_t>(sent));
  }
}

}  // namespace

int main() {
  // Texts are loaded while files can still be opened.
  loadString(texts::importDamaged);
  const foreign::apart::Order order = foreign::apart::keepHerd();
  if (!lockUp()) return EXIT_FAILURE;
  if (order.format < 0 || order.format >= static_cast<int>(foreign::Format::count))
    return EXIT_FAILURE;
  foreign::apart::RecordWriter port(send);
  port.finish(foreign::read(static_cast<foreign::Format>(order.format), standardInput(), port,
                            {order.image, order.longestSide, order.worldScale}));
  // Nothing is left to be cleaned up, and large drawings take their time.
  _exit(EXIT_SUCCESS);
}
