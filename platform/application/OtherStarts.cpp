#include "application/OtherStarts.h"

#include <sys/socket.h>
#include <sys/stat.h>
#include <sys/un.h>
#include <unistd.h>

#include <QGuiApplication>
#include <QSocketNotifier>
#include <QStandardPaths>
#include <charconv>
#include <cstring>
#include <deque>

#include "base/FileLock.h"
#include "base/Log.h"
#include "base/Strings.h"
#include "names/texts/start.h"
#include "windows/Message.h"

namespace {

// A request is its length as a line of digits, then its bytes. The answer is empty for success and
// otherwise the reason, as a line that ends with the connection.
constexpr std::size_t longestHead = 8;
constexpr std::chrono::seconds patience(3);

/// On another screen the user would see nothing of it. Without one, each start works by itself.
QString screenOfUser() {
  const QString platform = QGuiApplication::platformName();
  if (platform.startsWith("wayland")) return qEnvironmentVariable("WAYLAND_DISPLAY");
  if (platform != "xcb") return QString::number(QCoreApplication::applicationPid());
  const QString display = qEnvironmentVariable("DISPLAY");
  return display.left(display.indexOf('.', display.indexOf(':')));
}

std::string address() {
  return (QStandardPaths::writableLocation(QStandardPaths::RuntimeLocation) + "/pelitrex-" +
          screenOfUser().replace('/', '-'))
      .toStdString();
}

/// Between programs of one machine. Those of Qt would bring a library that speaks to all networks,
/// and make each start longer.
class Socket {
 public:
  explicit Socket(int handle) : handle_(handle) {}
  ~Socket() {
    if (isOpen()) ::close(handle_);
  }
  Socket(const Socket&) = delete;
  Socket& operator=(const Socket&) = delete;

  bool isOpen() const { return handle_ >= 0; }
  int handle() const { return handle_; }

  /// Calls ::bind or ::connect.
  template <class Call>
  bool at(const std::string& place, Call call) const {
    sockaddr_un address{.sun_family = AF_UNIX, .sun_path = {}};
    if (place.size() >= sizeof address.sun_path) {
      errno = ENAMETOOLONG;
      return false;
    }
    std::memcpy(address.sun_path, place.data(), place.size());
    return call(handle_, reinterpret_cast<const sockaddr*>(&address), sizeof address) == 0;
  }

  void wait(int direction, std::chrono::milliseconds longest) const {
    const timeval time{.tv_sec = longest.count() / 1000, .tv_usec = longest.count() % 1000 * 1000};
    ::setsockopt(handle_, SOL_SOCKET, direction, &time, sizeof time);
  }
  bool send(std::string_view bytes) const {
    while (!bytes.empty()) {
      const ssize_t sent = ::send(handle_, bytes.data(), bytes.size(), MSG_NOSIGNAL);
      if (sent < 0 && errno != EINTR) return false;
      if (sent > 0) bytes.remove_prefix(std::size_t(sent));
    }
    return true;
  }
  /// Adds what has come, at most that much. False at the end, and when nothing comes in time: then
  /// errno is EAGAIN.
  bool receive(std::string& bytes, std::size_t most) const {
    char buffer[4096];
    ssize_t got = 0;
    errno = 0;
    do {
      got = ::recv(handle_, buffer, std::min(most, sizeof buffer), 0);
    } while (got < 0 && errno == EINTR);
    if (got > 0) bytes.append(buffer, std::size_t(got));
    return got > 0;
  }

 private:
  const int handle_;
};

int newSocket(int kind = 0) {
  return ::socket(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC | kind, 0);
}

bool reaches(const Socket& socket) {
  socket.wait(SO_SNDTIMEO, patience);
  return socket.at(address(), ::connect);
}

}  // namespace

bool isOnScreen() {
  const QString platform = QGuiApplication::platformName();
  return platform != "offscreen" && platform != "minimal";
}

std::optional<Result> sendToRunningProgram(const std::string& request,
                                           std::chrono::milliseconds patienceForAnswer) {
  if (request.size() > longestRequest) return Result::failure(texts::startRequestTooLong);
  const Socket socket(newSocket());
  if (!reaches(socket)) return std::nullopt;
  socket.send(std::to_string(request.size()) + '\n' + request);
  socket.wait(SO_RCVTIMEO, patienceForAnswer);
  std::string answer;
  while (socket.receive(answer, longestRequest)) continue;
  if (!answer.ends_with('\n')) return Result::failure(texts::startNoAnswer);
  answer.pop_back();
  return answer.empty() ? Result() : Result::failure(answer);
}

class OtherStarts::Inside {
 public:
  explicit Inside(std::function<std::optional<Result>(const std::string&)> answerAtOnce)
      : answerAtOnce_(std::move(answerAtOnce)) {
    // Two that begin at once would each take the other for what a crashed program left behind.
    const FileLock turn(address_);
    if (!listens()) {
      // What a crashed program left behind is in the way; a running one answers.
      if (errno == EADDRINUSE) {
        if (reaches(Socket(newSocket()))) return;
        ::unlink(address_.c_str());
      }
      if (!listens()) {
        logWarning("later starts cannot reach this one: " + std::generic_category().message(errno));
        return;
      }
    }
    QObject::connect(&calls_.emplace(server_.handle(), QSocketNotifier::Read),
                     &QSocketNotifier::activated, [this] { welcome(); });
  }
  ~Inside() {
    if (calls_) ::unlink(address_.c_str());
  }

  void carryOut(const std::function<Result(const std::string&)>& work) {
    while (!waiting_.empty()) {
      const Waiting next = std::move(waiting_.front());
      waiting_.pop_front();
      const Result result = work(next.request);
      // Whoever asked may have lost his patience.
      answer(*next.socket, result);
    }
  }

 private:
  struct Waiting {
    std::shared_ptr<const Socket> socket;
    std::string request;
  };

  bool listens() const {
    // Nobody else may speak to it.
    return ::fchmod(server_.handle(), S_IRUSR | S_IWUSR) == 0 && server_.at(address_, ::bind) &&
           ::listen(server_.handle(), SOMAXCONN) == 0;
  }

  void welcome() {
    for (;;) {
      const auto socket = std::make_shared<const Socket>(
          ::accept4(server_.handle(), nullptr, nullptr, SOCK_NONBLOCK | SOCK_CLOEXEC));
      if (!socket->isOpen()) return;
      auto* const notifier = new QSocketNotifier(socket->handle(), QSocketNotifier::Read, &*calls_);
      QObject::connect(notifier, &QSocketNotifier::activated,
                       [this, socket, notifier, bytes = std::string()]() mutable {
                         if (listen(socket, bytes)) return;
                         notifier->setEnabled(false);
                         notifier->deleteLater();
                       });
    }
  }

  /// False when no more is to come.
  bool listen(const std::shared_ptr<const Socket>& socket, std::string& bytes) {
    const bool isOpen =
        socket->receive(bytes, longestHead + longestRequest - bytes.size()) || errno == EAGAIN;
    const std::size_t head = bytes.find('\n');
    if (head == bytes.npos && bytes.size() < longestHead) return isOpen;
    std::size_t size = 0;
    const char* const end = bytes.data() + std::min(head, bytes.size());
    const auto number = std::from_chars(bytes.data(), end, size);
    if (head == bytes.npos || number.ec != std::errc() || number.ptr != end ||
        size > longestRequest) {
      answer(*socket, Result::failure(texts::startRequestTooLong));
      return false;
    }
    if (bytes.size() < head + 1 + size) return isOpen;
    std::string request = bytes.substr(head + 1, size);
    if (const std::optional<Result> known = answerAtOnce_(request)) {
      answer(*socket, *known);
    } else {
      waiting_.push_back({socket, std::move(request)});
      PostMessage({}, 0);  // the program comes to rest again
    }
    return false;
  }

  static void answer(const Socket& socket, const Result& result) {
    socket.send(result.reason() + '\n');
    ::shutdown(socket.handle(), SHUT_RDWR);
  }

  const std::string address_ = address();
  const Socket server_{newSocket(SOCK_NONBLOCK)};
  /// None while another program listens.
  std::optional<QSocketNotifier> calls_;
  std::function<std::optional<Result>(const std::string&)> answerAtOnce_;
  std::deque<Waiting> waiting_;
};

OtherStarts::OtherStarts(std::function<std::optional<Result>(const std::string&)> answerAtOnce)
    : inside_(std::make_unique<Inside>(std::move(answerAtOnce))) {}

OtherStarts::~OtherStarts() = default;

void OtherStarts::carryOut(const std::function<Result(const std::string&)>& work) {
  inside_->carryOut(work);
}
