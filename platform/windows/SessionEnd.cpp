#include "windows/SessionEnd.h"

#include <fcntl.h>
#include <unistd.h>

#include <QGuiApplication>
#include <QSessionManager>
#include <QSocketNotifier>
#include <csignal>

#include "windows/CWinApp.h"

namespace {

constexpr int endingSignals[] = {SIGTERM, SIGHUP, SIGINT};

/// Next to nothing may be done where a signal arrives: it is handed to the main loop.
int signalPipe[2] = {-1, -1};

void handOver(int signal) {
  const int error = errno;
  const char number = char(signal);
  if (::write(signalPipe[1], &number, 1) != 1) ::raise(signal);
  errno = error;
}

void askBeforeLogout(QSessionManager& session) {
  CWnd* window = AfxGetMainWnd();
  if (window && session.allowsInteraction() && !window->SendMessage(WM_QUERYENDSESSION).number()) {
    session.cancel();
  }
}

void endBySignal() {
  char signal = 0;
  if (::read(signalPipe[0], &signal, 1) != 1) return;
  if (CWnd* window = AfxGetMainWnd()) window->SendMessage(WM_ENDSESSION);
  ::raise(signal);
}

QtMessageHandler usualHandler;

/// Once the window system has gone, Qt says so and ends the process at once. By a crash what is
/// unsaved is kept.
void noticeLostWindowSystem(QtMsgType type, const QMessageLogContext& context,
                            const QString& text) {
  usualHandler(type, context, text);
  if (text.contains(QLatin1String("connection broke"))) std::abort();
}

}  // namespace

class SessionEnd::Inside : public QObject {};

SessionEnd::SessionEnd() : inside_(std::make_unique<Inside>()) {
  QObject::connect(qGuiApp, &QGuiApplication::commitDataRequest, inside_.get(), &askBeforeLogout);
  usualHandler = qInstallMessageHandler(&noticeLostWindowSystem);
  if (signalPipe[0] < 0 && ::pipe2(signalPipe, O_CLOEXEC | O_NONBLOCK) != 0) return;
  auto* notifier = new QSocketNotifier(signalPipe[0], QSocketNotifier::Read, inside_.get());
  QObject::connect(notifier, &QSocketNotifier::activated, &endBySignal);
  for (const int signal : endingSignals) {
    struct sigaction action {};
    // Who has started the program may want it to outlive the terminal.
    if (::sigaction(signal, nullptr, &action) != 0 || action.sa_handler == SIG_IGN) continue;
    action.sa_handler = &handOver;
    action.sa_flags = SA_RESETHAND | SA_RESTART;
    ::sigaction(signal, &action, nullptr);
  }
}

SessionEnd::~SessionEnd() {
  qInstallMessageHandler(usualHandler);
  for (const int signal : endingSignals) {
    if (std::signal(signal, SIG_DFL) == SIG_IGN) std::signal(signal, SIG_IGN);
  }
}
