#include "filters/foreign/reader/Lock.h"

#include <seccomp.h>
#include <sys/resource.h>
#include <unistd.h>

#include <cerrno>
#include <cstdlib>
#include <initializer_list>

namespace foreign::apart {

namespace {

constexpr rlim_t mostMemory = rlim_t(4) << 30;
constexpr rlim_t mostSeconds = 120;

}  // namespace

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
#ifdef SANITIZED  // which asks by a pipe whether memory can be read
  allow({SCMP_SYS(pipe2)});
#endif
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

void sendToOutput(std::string_view bytes) {
  while (!bytes.empty()) {
    const auto sent = write(STDOUT_FILENO, bytes.data(), bytes.size());
    if (sent <= 0) _exit(EXIT_FAILURE);
    bytes.remove_prefix(static_cast<std::size_t>(sent));
  }
}

}  // namespace foreign::apart
