#include "display/Renderer.h"

#include <algorithm>
#include <atomic>
#include <cmath>
#include <condition_variable>
#include <map>
#include <mutex>
#include <optional>

#include "base/Threads.h"
#include "display/ScenePainter.h"
#include "display/Tiles.h"
#include "display/ViewPicture.h"
#include "display/Workers.h"
#include "display/Zoom.h"

namespace display {
namespace {

/// A square of the drawing's pixels.
struct Tile {
  int column;
  int row;
  friend auto operator<=>(const Tile&, const Tile&) = default;

  PixelRect area() const {
    return {column * tileSide, row * tileSide, (column + 1) * tileSide, (row + 1) * tileSide};
  }
};

int tileOf(int place) {
  return place >= 0 ? place / tileSide : -((tileSide - 1 - place) / tileSide);
}

constexpr int thinnestStripe = 16;

}  // namespace

/// All members are guarded by the mutex but those of whoever draws: they change while nobody does.
class Renderer::Inside : public Job {
 public:
  explicit Inside(std::function<void(const PixelRect&)> ready) : ready_(std::move(ready)) {
    Workers::ofProgram().add(*this);
  }
  ~Inside() override {
    ++generation_;
    Workers::ofProgram().remove(*this);
  }

  bool doPiece() override;

  void requestUpdate() {
    isUpdateWanted_ = true;
    ++generation_;
  }
  bool isFinished() const { return !isUpdateWanted_ && drawing_ == 0 && stale_.empty(); }
  /// The part of the drawing that the view shows, in the drawing's pixels.
  PixelRect visible() const { return zoom_.visible(picture_.size()); }
  void addStale(const PixelRect& part);
  void scrollTo(const Zoom& next);
  void zoomTo(const Zoom& next, PixelSize size);
  void update(std::unique_lock<std::mutex>& lock);
  void drawTile(std::unique_lock<std::mutex>& lock);

  const std::function<void(const PixelRect&)> ready_;

  std::mutex mutex_;
  std::condition_variable finished_;
  /// Whoever draws stops when this grows.
  std::atomic<unsigned> generation_ = 0;
  int drawing_ = 0;

  /// There is something that the painter does not know yet.
  bool isUpdateWanted_ = false;
  bool isUpdating_ = false;
  std::optional<Scene> nextScene_;
  Zoom zoom_;
  /// Grows with every change that makes all pixels worthless.
  unsigned zoomNumber_ = 0;
  /// What lies near to this place of the view is drawn first.
  RealPoint first_;
  ViewPicture picture_;
  Pixel background_ = white;
  /// The part of the drawing that the painter knows of.
  PixelRect window_;
  /// What is to be drawn of each tile, in the drawing's pixels.
  std::map<Tile, PixelRect> stale_;

  /// Of whoever draws.
  ScenePainter painter_;
};

void Renderer::Inside::addStale(const PixelRect& part) {
  const PixelRect seen = part.intersected(visible());
  if (seen.isEmpty()) return;
  for (int row = tileOf(seen.top); row <= tileOf(seen.bottom - 1); ++row) {
    for (int column = tileOf(seen.left); column <= tileOf(seen.right - 1); ++column) {
      const Tile tile{column, row};
      PixelRect& stale = stale_[tile];
      stale = stale.united(seen.intersected(tile.area()));
    }
  }
}

void Renderer::Inside::scrollTo(const Zoom& next) {
  const PixelRect before = visible();
  picture_.scroll(next.shift.x - zoom_.shift.x, next.shift.y - zoom_.shift.y, background_);
  zoom_ = next;
  const PixelRect now = visible();
  // What has gone out of sight need not be drawn.
  for (const auto& [tile, part] : std::exchange(stale_, {})) addStale(part);
  addStale({now.left, now.top, before.left, now.bottom});
  addStale({before.right, now.top, now.right, now.bottom});
  addStale({now.left, now.top, now.right, before.top});
  addStale({now.left, before.bottom, now.right, now.bottom});
  if (ScenePainter::windowAround(now) != window_) requestUpdate();
}

void Renderer::Inside::zoomTo(const Zoom& next, PixelSize size) {
  const Matrix change = then(zoom_.toView().inverted(), next.toView());
  picture_.stretch(change, size, background_);
  // The place that did not move is the one that the user looks at.
  const bool isZoomed = std::abs(change.a - 1) > 1e-6 && std::abs(change.e - 1) > 1e-6;
  first_ = isZoomed ? RealPoint{change.c / (1 - change.a), change.f / (1 - change.e)}
                    : RealPoint{size.width / 2.0, size.height / 2.0};
  zoom_ = next;
  ++zoomNumber_;
  stale_.clear();
  addStale(visible());
  requestUpdate();
}

/// Tells the painter what it does not know yet. Nobody draws meanwhile.
void Renderer::Inside::update(std::unique_lock<std::mutex>& lock) {
  isUpdateWanted_ = false;
  std::optional<Scene> scene = std::exchange(nextScene_, std::nullopt);
  const Matrix toPixels = zoom_.toPixels;
  window_ = ScenePainter::windowAround(visible());
  const PixelRect window = window_;
  if (scene) background_ = scene->background;
  isUpdating_ = true;
  ++drawing_;
  lock.unlock();

  painter_.move(toPixels, window);
  std::vector<PixelRect> changed;
  if (scene) changed = painter_.show(std::move(*scene));

  lock.lock();
  isUpdating_ = false;
  --drawing_;
  for (const PixelRect& part : changed) addStale(part);
}

void Renderer::Inside::drawTile(std::unique_lock<std::mutex>& lock) {
  const auto distance = [&](const auto& entry) {
    const PixelRect area = entry.second.moved(zoom_.shift.x, zoom_.shift.y);
    const double x = (area.left + area.right) / 2.0 - first_.x;
    const double y = (area.top + area.bottom) / 2.0 - first_.y;
    return x * x + y * y;
  };
  const auto nearest = std::ranges::min_element(stale_, {}, distance);
  PixelRect part = nearest->second;
  // The last tiles are shared out in stripes, so that no thread is idle.
  if (part.height() >= 2 * thinnestStripe && stale_.size() < workerCount()) {
    part.bottom = part.top + thinnestStripe;
    nearest->second.top = part.bottom;
  } else {
    stale_.erase(nearest);
  }
  const unsigned generation = generation_;
  const unsigned zoomNumber = zoomNumber_;
  ++drawing_;
  lock.unlock();

  thread_local Canvas canvas;
  const bool isDrawn = painter_.draw(
      canvas, part, [&] { return generation_.load(std::memory_order_relaxed) != generation; });

  lock.lock();
  if (zoomNumber == zoomNumber_ && isDrawn) {
    picture_.put(canvas, zoom_.shift);
    const PixelRect shown = part.intersected(visible()).moved(zoom_.shift.x, zoom_.shift.y);
    if (ready_ && !shown.isEmpty()) {
      lock.unlock();
      ready_(shown);
      lock.lock();
    }
  } else if (zoomNumber == zoomNumber_) {
    addStale(part);
  }
  // Only now, so that whoever waits for the end has been told of all parts.
  --drawing_;
}

bool Renderer::Inside::doPiece() {
  std::unique_lock lock(mutex_);
  if (isUpdating_) return false;
  if (isUpdateWanted_) {
    // Whoever comes last to an end goes on here.
    if (drawing_ > 0) return false;
    update(lock);
  } else if (!stale_.empty()) {
    drawTile(lock);
  } else {
    return false;
  }
  const bool isDone = isFinished();
  const bool isLast = drawing_ == 0;
  lock.unlock();
  if (isDone) finished_.notify_all();
  // Others may have found nothing to do meanwhile.
  if (isLast && !isDone) Workers::ofProgram().wake(*this);
  return true;
}

Renderer::Renderer(std::function<void(const PixelRect&)> ready)
    : inside_(std::make_unique<Inside>(std::move(ready))) {}

Renderer::~Renderer() = default;

void Renderer::show(Scene scene) {
  {
    const std::lock_guard lock(inside_->mutex_);
    inside_->nextScene_ = std::move(scene);
    inside_->requestUpdate();
  }
  Workers::ofProgram().wake(*inside_);
}

void Renderer::move(const Matrix& toPixels, PixelSize size) {
  {
    const std::lock_guard lock(inside_->mutex_);
    const Zoom next(toPixels);
    if (next.toPixels == inside_->zoom_.toPixels && size == inside_->picture_.size()) {
      inside_->scrollTo(next);
    } else {
      inside_->zoomTo(next, size);
    }
  }
  Workers::ofProgram().wake(*inside_);
}

void Renderer::redraw(const PixelRect& part) {
  {
    const std::lock_guard lock(inside_->mutex_);
    inside_->addStale(part.moved(-inside_->zoom_.shift.x, -inside_->zoom_.shift.y));
    // So that no tile that is being drawn comes later, with the old look.
    inside_->requestUpdate();
  }
  Workers::ofProgram().wake(*inside_);
}

void Renderer::read(const std::function<void(const Pixels&)>& see) const {
  const std::lock_guard lock(inside_->mutex_);
  see({inside_->picture_.size(), inside_->picture_.pixels()});
}

bool Renderer::isFinished() const {
  const std::lock_guard lock(inside_->mutex_);
  return inside_->isFinished();
}

void Renderer::finish() {
  std::unique_lock lock(inside_->mutex_);
  inside_->finished_.wait(lock, [&] { return inside_->isFinished(); });
}

}  // namespace display
