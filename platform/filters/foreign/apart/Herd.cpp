#include "filters/foreign/apart/Herd.h"

#include <fcntl.h>
#include <poll.h>
#include <signal.h>
#include <sys/socket.h>
#include <unistd.h>

#include <cerrno>
#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <mutex>

#include "filters/foreign/apart/Child.h"

namespace foreign::apart {
namespace {

/// Input, output and leash of a reader.
constexpr int filesOfOrder = 3;

/// An order on its way, with its files.
struct Letter {
  Letter() {
    content = {&order, sizeof order};
    message.msg_iov = &content;
    message.msg_iovlen = 1;
    message.msg_control = files;
    message.msg_controllen = sizeof files;
  }
  Letter(const Letter&) = delete;
  Letter& operator=(const Letter&) = delete;

  Order order;
  iovec content{};
  alignas(cmsghdr) char files[CMSG_SPACE(filesOfOrder * sizeof(int))] = {};
  msghdr message{};
};

bool send(int socket, const Order& order, const int (&files)[filesOfOrder]) {
  Letter letter;
  letter.order = order;
  cmsghdr* const head = CMSG_FIRSTHDR(&letter.message);
  head->cmsg_level = SOL_SOCKET;
  head->cmsg_type = SCM_RIGHTS;
  head->cmsg_len = CMSG_LEN(sizeof files);
  std::memcpy(CMSG_DATA(head), files, sizeof files);
  ssize_t sent = 0;
  do {
    sent = ::sendmsg(socket, &letter.message, MSG_NOSIGNAL);
  } while (sent < 0 && errno == EINTR);
  return sent == sizeof order;
}

/// False when nobody will send any more.
bool receive(int socket, Order& order, int (&files)[filesOfOrder]) {
  while (true) {
    Letter letter;
    const ssize_t got = ::recvmsg(socket, &letter.message, MSG_CMSG_CLOEXEC);
    if (got < 0 && errno == EINTR) continue;
    if (got <= 0) return false;
    const cmsghdr* const head = CMSG_FIRSTHDR(&letter.message);
    if (got != sizeof order || !head || head->cmsg_len != CMSG_LEN(sizeof files)) continue;
    order = letter.order;
    std::memcpy(files, CMSG_DATA(head), sizeof files);
    return true;
  }
}

/// A reader is the program's own: it ends when the other end of the leash is closed, even if it
/// computes for ever.
void holdOnTo(int leash) {
  ::signal(SIGIO, SIG_DFL);
  ::fcntl(leash, F_SETOWN, ::getpid());
  ::fcntl(leash, F_SETFL, O_ASYNC);
  // It may have been closed before.
  pollfd state{leash, POLLIN, 0};
  if (::poll(&state, 1, 0) != 0) ::_exit(EXIT_FAILURE);
}

/// A fresh memory is filled by each reader, which is a fifth quicker in large pages; and what a
/// copy has to look up, its parent has found already.
std::vector<std::string> environmentOfHerd() {
  std::vector<std::string> settings{"GLIBC_TUNABLES=glibc.malloc.hugetlb=1", "LD_BIND_NOW=1"};
  for (char** setting = environ; *setting; ++setting) settings.emplace_back(*setting);
  return settings;
}

/// This program's side.
class Herd {
 public:
  bool send(const Order& order, const int (&files)[filesOfOrder]) {
    const std::lock_guard lock(mutex_);
    // One that has been killed is started again.
    return (process_ && apart::send(socket_, order, files)) ||
           (start() && apart::send(socket_, order, files));
  }

 private:
  bool start() {
    if (socket_ >= 0) ::close(std::exchange(socket_, -1));
    int ends[2];
    if (::socketpair(AF_UNIX, SOCK_SEQPACKET | SOCK_CLOEXEC, 0, ends) != 0) return false;
    // It stands beside the program, or beside the folder that a test runs in.
    std::error_code none;
    const auto here = std::filesystem::read_symlink("/proc/self/exe", none).parent_path();
    process_.emplace(std::vector<std::string>{here.parent_path() / "bin" / "pelitrex-reader"},
                     ends[1], STDERR_FILENO, environmentOfHerd());
    ::close(ends[1]);
    socket_ = ends[0];
    return process_->hasStarted();
  }

  std::mutex mutex_;
  std::optional<Child> process_;
  int socket_ = -1;
};

/// Never ends, since a thread may outlive everything else. The other process ends with the socket.
Herd& herd() {
  static Herd& all = *new Herd;
  return all;
}

}  // namespace

HerdReader::HerdReader(const Order& order, int input, int output) {
  int leash[2];
  if (::pipe2(leash, O_CLOEXEC) != 0) return;
  if (herd().send(order, {input, output, leash[0]})) {
    leash_ = leash[1];
  } else {
    ::close(leash[1]);
  }
  ::close(leash[0]);
}

HerdReader::~HerdReader() {
  if (leash_ >= 0) ::close(leash_);
}

Order keepHerd() {
  ::signal(SIGCHLD, SIG_IGN);  // nobody asks how they have ended
  Order order;
  int files[filesOfOrder];
  while (receive(STDIN_FILENO, order, files)) {
    if (::fork() == 0) {
      ::dup2(files[0], STDIN_FILENO);
      ::dup2(files[1], STDOUT_FILENO);
      ::close(files[0]);
      ::close(files[1]);
      holdOnTo(files[2]);
      return order;
    }
    // Also when there is no room for another process: then the program sees the end of its answer.
    for (const int file : files) ::close(file);
  }
  ::_exit(EXIT_SUCCESS);
}

}  // namespace foreign::apart
