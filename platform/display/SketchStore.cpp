#include "display/SketchStore.h"

#include <memory>
#include <utility>

namespace display {
namespace {

/// What a pointer leads to; made by whichever thread comes first.
template <class Made>
Made& madeAt(std::atomic<Made*>& pointer) {
  Made* present = pointer.load(std::memory_order_acquire);
  if (present) return *present;
  auto made = std::make_unique<Made>();
  if (!pointer.compare_exchange_strong(present, made.get())) return *present;
  return *made.release();
}

}  // namespace

SketchStore::~SketchStore() {
  clear();
  for (Shelf* const shelf : shelves_) {
    if (!shelf) continue;
    for (Page* const page : *shelf) delete page;
    delete shelf;
  }
}

SketchStore::Place* SketchStore::makePlace(document::NodeId id) {
  const std::size_t shelf = id / width / width;
  if (shelf >= mostShelves) return nullptr;
  return &madeAt(madeAt(shelves_[shelf])[id / width % width])[id % width];
}

const Sketch* SketchStore::find(document::NodeId id) const {
  const Place* const place = placeOf(id);
  if (!isPresent(place)) return nullptr;
  const Entry& entry = *place->entry;
  // Written only once a picture, so that threads don't fight for the line.
  if (entry.usedIn.load(std::memory_order_relaxed) != picture_) {
    entry.usedIn.store(picture_, std::memory_order_relaxed);
  }
  return &entry.sketch;
}

const Sketch* SketchStore::keep(document::NodeId id, Sketch& sketch) {
  const std::size_t bytes = sketch.bytes();
  if (bytes_.load(std::memory_order_relaxed) + bytes > mostBytes_) return nullptr;

  Place* const present = makePlace(id);
  if (!present) return nullptr;
  Place& place = *present;
  auto entry = std::make_unique<Entry>();
  std::uint64_t zoom = place.zoom.load(std::memory_order_acquire);
  if (isPresent(zoom)) return &place.entry->sketch;
  if (zoom == beingReplaced ||
      !place.zoom.compare_exchange_strong(zoom, beingReplaced, std::memory_order_acquire)) {
    return nullptr;
  }
  sketchMemory::keep();
  entry->sketch = std::move(sketch);
  entry->bytes = bytes;
  entry->usedIn = picture_;
  bytes_ += bytes;
  if (place.entry) {
    bytes_ -= place.entry->bytes;
    delete place.entry;
  }
  place.entry = entry.release();
  place.zoom.store(zoomOf(place.entry->sketch.isWhole), std::memory_order_release);
  return &place.entry->sketch;
}

void SketchStore::drop(Place& place) {
  if (!place.entry) return;
  bytes_ -= place.entry->bytes;
  delete std::exchange(place.entry, nullptr);
  place.zoom = noZoom;
}

void SketchStore::forget(document::NodeId id) {
  if (Place* const place = placeOf(id)) drop(*place);
}

template <class Unwanted>
void SketchStore::dropIf(Unwanted&& unwanted) {
  for (Shelf* const shelf : shelves_) {
    if (!shelf) continue;
    for (Page* const page : *shelf) {
      if (!page) continue;
      for (Place& place : *page) {
        if (place.entry && unwanted(place)) drop(place);
      }
    }
  }
}

void SketchStore::begin() {
  // Slabs of which little is left in use take much more than that.
  if (bytes_ > mostBytes_ / 4 * 3 || sketchMemory::slabBytes() > 2 * mostBytes_) {
    dropIf([&](const Place& place) {
      return !isPresent(place.zoom) || place.entry->usedIn != picture_;
    });
  }
  ++picture_;
}

void SketchStore::clear() {
  dropIf([](const Place&) { return true; });
}

}  // namespace display
