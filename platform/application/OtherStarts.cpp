#include "application/OtherStarts.h"

#include <QGuiApplication>
#include <QLocalServer>
#include <QLocalSocket>
#include <QPointer>
#include <QStandardPaths>
#include <deque>

#include "base/Log.h"
#include "base/Strings.h"
#include "names/texts/start.h"
#include "windows/Message.h"

namespace {

// A request is its length as a line of digits, then its bytes. The answer is empty for success and
// otherwise the reason, until the connection ends.
constexpr int longestHead = 8;
constexpr int patience = 3000;

/// On another screen the user would see nothing of it. Without one, each start works by itself.
QString screenOfUser() {
  const QString platform = QGuiApplication::platformName();
  if (platform.startsWith("wayland")) return qEnvironmentVariable("WAYLAND_DISPLAY");
  if (platform != "xcb") return QString::number(QCoreApplication::applicationPid());
  const QString display = qEnvironmentVariable("DISPLAY");
  return display.left(display.indexOf('.', display.indexOf(':')));
}

QString address() {
  return QStandardPaths::writableLocation(QStandardPaths::RuntimeLocation) + "/pelitrex-" +
         screenOfUser().replace('/', '-');
}

}  // namespace

bool isOnScreen() {
  const QString platform = QGuiApplication::platformName();
  return platform != "offscreen" && platform != "minimal";
}

std::optional<Result> sendToRunningProgram(const std::string& request,
                                           std::chrono::milliseconds patienceForAnswer) {
  if (request.size() > longestRequest) return Result::failure(texts::startRequestTooLong);
  QLocalSocket socket;
  socket.connectToServer(address());
  if (!socket.waitForConnected(patience)) return std::nullopt;
  socket.write(QByteArray::number(qsizetype(request.size())) + '\n' +
               QByteArray::fromStdString(request));
  QByteArray answer;
  while (socket.state() != QLocalSocket::UnconnectedState &&
         socket.waitForReadyRead(int(patienceForAnswer.count()))) {
    answer += socket.readAll();
  }
  answer += socket.readAll();
  if (!answer.endsWith('\n')) return Result::failure(texts::startNoAnswer);
  answer.chop(1);
  return answer.isEmpty() ? Result() : Result::failure(answer.toStdString());
}

class OtherStarts::Inside {
 public:
  explicit Inside(std::function<std::optional<Result>(const std::string&)> answerAtOnce)
      : answerAtOnce_(std::move(answerAtOnce)) {
    server_.setSocketOptions(QLocalServer::UserAccessOption);
    QObject::connect(&server_, &QLocalServer::newConnection, [this] { welcome(); });
    if (server_.listen(address())) return;
    // What a crashed program left behind is in the way; a running one answers.
    QLocalSocket probe;
    probe.connectToServer(address());
    if (probe.waitForConnected(patience)) return;
    QLocalServer::removeServer(address());
    if (!server_.listen(address())) {
      logWarning("later starts cannot reach this one: " + server_.errorString().toStdString());
    }
  }

  void carryOut(const std::function<Result(const std::string&)>& work) {
    while (!waiting_.empty()) {
      const Waiting next = std::move(waiting_.front());
      waiting_.pop_front();
      const Result result = work(next.request);
      // Whoever asked may have lost his patience.
      if (next.socket) answer(*next.socket, result);
    }
  }

 private:
  struct Waiting {
    QPointer<QLocalSocket> socket;
    std::string request;
  };

  void welcome() {
    while (QLocalSocket* socket = server_.nextPendingConnection()) {
      QObject::connect(socket, &QLocalSocket::disconnected, socket, &QObject::deleteLater);
      QObject::connect(socket, &QLocalSocket::readyRead, [this, socket] { listen(*socket); });
      if (socket->bytesAvailable() > 0) listen(*socket);
    }
  }

  void listen(QLocalSocket& socket) {
    const QByteArray waiting = socket.peek(longestHead + qsizetype(longestRequest));
    const qsizetype head = waiting.indexOf('\n');
    if (head < 0 && waiting.size() < longestHead) return;
    bool isNumber = false;
    const qulonglong size = waiting.first(std::max<qsizetype>(head, 0)).toULongLong(&isNumber);
    if (!isNumber || size > longestRequest) {
      return answer(socket, Result::failure(texts::startRequestTooLong));
    }
    if (waiting.size() < head + 1 + qsizetype(size)) return;
    socket.readAll();
    std::string request = waiting.mid(head + 1, qsizetype(size)).toStdString();
    if (const std::optional<Result> known = answerAtOnce_(request)) return answer(socket, *known);
    waiting_.push_back({&socket, std::move(request)});
    PostMessage({}, 0);  // the program comes to rest again
  }

  static void answer(QLocalSocket& socket, const Result& result) {
    socket.write(QByteArray::fromStdString(result.reason()) + '\n');
    socket.disconnectFromServer();
  }

  QLocalServer server_;
  std::function<std::optional<Result>(const std::string&)> answerAtOnce_;
  std::deque<Waiting> waiting_;
};

OtherStarts::OtherStarts(std::function<std::optional<Result>(const std::string&)> answerAtOnce)
    : inside_(std::make_unique<Inside>(std::move(answerAtOnce))) {}

OtherStarts::~OtherStarts() = default;

void OtherStarts::carryOut(const std::function<Result(const std::string&)>& work) {
  inside_->carryOut(work);
}
