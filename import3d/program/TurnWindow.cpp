/*
 * Lets the user turn a model in a window of its own and answers with the view that was chosen. The
 * widget keeps the current view and has the visible lines searched for in a thread, so that the
 * window stays responsive. Small models are redrawn with their lines at each step, while large
 * ones show plain edges until a search has ended. One search runs at a time for a window: if the
 * view changes meanwhile, its result is marked as outdated and a new search follows. One timer
 * serves both to wait for the hand to rest and to ask whether the search is done.
 */
#include "TurnWindow.h"

#include <QApplication>
#include <QCheckBox>
#include <QDialog>
#include <QDialogButtonBox>
#include <QLabel>
#include <QMouseEvent>
#include <QPainter>
#include <QPainterPath>
#include <QPushButton>
#include <QShortcut>
#include <QTimer>
#include <QVBoxLayout>
#include <QWindow>
#include <chrono>
#include <cmath>
#include <future>
#include <thread>

#include "base/Folders.h"
#include "base/Strings.h"
#include "framework/HelpWindow.h"
#include "framework/Look.h"
#include "geometry/Segment.h"

using import3d::View;

namespace {

QString text(std::string_view name) {
  return QString::fromStdString(loadString(name));
}

/// On a canvas where y grows downwards.
QPainterPath canvasPath(const geometry::Path& path, RealPoint middle, double scale) {
  // The middle of the model lands on the origin, which the painter has moved to the centre of the
  // widget.
  const auto at = [&](RealPoint place) {
    return QPointF((place.x - middle.x) * scale, (middle.y - place.y) * scale);
  };
  QPainterPath drawn;
  for (const geometry::SegmentPlace place : segmentsOf(path)) {
    const geometry::Segment s = place.segment();
    if (path.types[place.first()].isStart()) drawn.moveTo(at(s.start));
    s.isLine ? drawn.lineTo(at(s.end)) : drawn.cubicTo(at(s.control1), at(s.control2), at(s.end));
  }
  return drawn;
}

/// Shows the model. Dragging turns it, and so do the arrow keys anywhere in its window.
class Turntable : public QWidget {
 public:
  // The model is kept by reference and must outlive the widget. The timer is connected before the
  // first search, which may already start it.
  Turntable(const import3d::Preview& model, const View& view) : model_(model), view_(view) {
    setMinimumSize(420, 340);
    setFocusPolicy(Qt::StrongFocus);
    setCursor(Qt::OpenHandCursor);
    setAccessibleName(text("model.turn-hint"));
    rest_.setSingleShot(true);
    connect(&rest_, &QTimer::timeout, this, [this] { lookForLines(); });
    turnWith(Qt::Key_Left, -1, 0);
    turnWith(Qt::Key_Right, 1, 0);
    turnWith(Qt::Key_Up, 0, 1);
    turnWith(Qt::Key_Down, 0, -1);
    lookForLines();
  }

  TurnedModel chosen() const { return {view_, keepsSolidsWhole_}; }
  void keepSolidsWhole(bool on) {
    keepsSolidsWhole_ = on;
    // A search under way was begun with the old setting, so its result must not be the last word.
    // If none is under way, the call below begins one with the new setting at once.
    isOutdated_ = search_.valid();
    lookForLines();
  }

 protected:
  void paintEvent(QPaintEvent*) override {
    QPainter painter(this);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.fillRect(rect(), Qt::white);
    painter.translate(QRectF(rect()).center());
    constexpr double margin = 1.1;
    // The shorter side of the widget decides: at 340 pixels and a model size of 100 the scale is
    // 340 / 110, about 3.1 pixels per unit.
    const double scale = std::min(width(), height()) / (model_.size() * margin);
    const RealPoint middle = model_.middle(view_);
    const auto draw = [&](const geometry::Path& path, double pen) {
      painter.setPen(QPen(Qt::black, pen, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
      painter.drawPath(canvasPath(path, middle, scale));
    };
    if (!seen_) return draw(model_.edges(view_), 0.5);
    // Each solid's white area covers the lines drawn before it, so the solids have to come with
    // the hindmost first.
    for (const auto& solid : seen_->solids) {
      painter.fillPath(canvasPath(solid.area, middle, scale), Qt::white);
      draw(solid.edges, 0.8);
      draw(solid.silhouettes, 1.6);
    }
  }

  void mousePressEvent(QMouseEvent* event) override {
    grabbed_ = event->position();
    setCursor(Qt::ClosedHandCursor);
  }
  void mouseMoveEvent(QMouseEvent* event) override {
    const QPointF way = event->position() - grabbed_;
    // The grip moves along, so each event turns by the way since the last one and not since the
    // button was pressed.
    grabbed_ = event->position();
    constexpr double degreesPerPixel = 0.5;
    // The canvas counts downwards, hence the minus: 10 pixels up tilt by 5 degrees.
    turn(way.x() * degreesPerPixel, -way.y() * degreesPerPixel);
  }
  void mouseReleaseEvent(QMouseEvent*) override { setCursor(Qt::OpenHandCursor); }

 private:
  /// Buttons would take these keys to pass on the focus.
  void turnWith(Qt::Key key, int toTheRight, int upwards) {
    constexpr double step = 5;
    connect(new QShortcut(key, this), &QShortcut::activated, this,
            [=, this] { turn(toTheRight * step, upwards * step); });
  }

  void turn(double toTheRight, double upwards) {
    view_ = view_.turned(toTheRight);
    // Even a tilt by 0 degrees would make a slanting view rectangular, so turning sideways alone
    // leaves the slant as it is.
    if (upwards != 0) view_ = view_.tilted(upwards);
    isOutdated_ = search_.valid();
    if (!isLarge_) return lookForLines();
    constexpr int pause = 250;
    // The old lines belong to another view, so edges take their place at once. Each further step
    // starts the pause anew, and the search begins when the model has rested for 250 ms.
    seen_.reset();
    rest_.start(pause);
    update();
  }

  /// Of a large model all edges are shown until the lines that are seen have been found.
  void lookForLines() {
    constexpr std::chrono::milliseconds smooth(40);
    // The future is valid from the start of a search until its result is fetched, so it also tells
    // whether one is under way.
    const bool isNew = !search_.valid();
    if (isNew) {
      // The thread gets copies of the model and the choice, as it may still run after the widget
      // and its reference are gone.
      std::packaged_task<import3d::LineDrawing()> search([model = model_, chosen = chosen()] {
        return model.seen(chosen.view, chosen.keepsSolidsWhole);
      });
      // The future has to be taken before the task moves into the thread. Unlike one from
      // std::async, it does not wait for the task when it is destroyed.
      search_ = search.get_future();
      // Nobody waits for it when the window closes.
      std::thread(std::move(search)).detach();
    }
    // A new search gets 40 ms to end, in which case the lines appear without a detour over the
    // edges. A running one is just asked, without waiting.
    const bool isFound = search_.wait_for(isNew ? smooth : smooth * 0) == std::future_status::ready;
    // Judged at the beginning of a search only, since later calls do not wait and would tell
    // nothing about its length.
    if (isNew) isLarge_ = !isFound;
    if (isFound) {
      seen_ = search_.get();
      // The flag is cleared before the next search begins, which takes the view as it is now.
      // Fetching the result has emptied the future, so the call starts a new search.
      if (std::exchange(isOutdated_, false)) return lookForLines();
    } else {
      seen_.reset();
      // Asks again in 40 ms, and so on until the result is there.
      rest_.start(smooth);
    }
    update();
  }

  const import3d::Preview& model_;
  View view_;
  bool keepsSolidsWhole_ = false;
  /// None until they are found.
  std::optional<import3d::LineDrawing> seen_;
  std::future<import3d::LineDrawing> search_;
  /// The model has been turned since the search began.
  bool isOutdated_ = false;
  /// It took longer than a hand notices.
  bool isLarge_ = false;
  QTimer rest_;
  QPointF grabbed_;
};

}  // namespace

std::optional<TurnedModel> turnModel(const import3d::Preview& model, const View& view,
                                     std::uint64_t inFrontOf) {
  // QApplication refers to the count and the arguments for as long as it lives, so they are
  // declared before it and outlive it.
  int count = 1;
  char name[] = "import3d";
  char* arguments[] = {name, nullptr};
  const QApplication application(count, arguments);
  framework::applyLook();
  const std::filesystem::path icon = folders::program() / "icons/pelitrex.svg";
  QApplication::setWindowIcon(QIcon(QString::fromStdString(icon.string())));

  QDialog window;
  window.setWindowTitle(text("model.turn-title"));
  // It has no parent yet: the layout hands it to the window, which deletes it. The choice is
  // therefore read before the window goes out of scope.
  auto* const table = new Turntable(model, view);
  auto* const hint = new QLabel(text("model.turn-hint"));
  auto* const whole = new QCheckBox(text("model.whole"));
  QObject::connect(whole, &QCheckBox::toggled, table, &Turntable::keepSolidsWhole);
  auto* const buttons = new QDialogButtonBox(QDialogButtonBox::Cancel | QDialogButtonBox::Help);
  buttons->addButton(text("model.insert"), QDialogButtonBox::AcceptRole);
  QObject::connect(buttons, &QDialogButtonBox::accepted, &window, &QDialog::accept);
  QObject::connect(buttons, &QDialogButtonBox::rejected, &window, &QDialog::reject);
  const auto help = [] { ShowHelpPage(folders::program() / "manual/technical.md", "3D models"); };
  QObject::connect(buttons, &QDialogButtonBox::helpRequested, &window, help);
  QObject::connect(new QShortcut(QKeySequence::HelpContents, &window), &QShortcut::activated,
                   &window, help);
  auto* const layout = new QVBoxLayout(&window);
  layout->addWidget(table, 1);
  layout->addWidget(hint);
  layout->addWidget(whole);
  layout->addWidget(buttons);
  table->setFocus();
  if (inFrontOf != 0) {
    // Asking for the number creates the native window, without which there would be no window
    // handle to set an owner on.
    window.winId();
    // Not every desktop lets a program name another one's window.
    if (QWindow* const owner = QWindow::fromWinId(WId(inFrontOf))) {
      window.windowHandle()->setTransientParent(owner);
    } else {
      window.setWindowFlag(Qt::WindowStaysOnTopHint);
    }
  }
  // Not modal: the other program goes on.
  QObject::connect(&window, &QDialog::finished, &application, &QApplication::quit);
  window.show();
  QApplication::exec();
  // Closing the window or pressing Escape counts as rejected, like the Cancel button.
  if (window.result() != QDialog::Accepted) return std::nullopt;
  return table->chosen();
}
