#include "display/SketchStore.h"

namespace display {

const Sketch* SketchStore::find(document::NodeId id) const {
  const Entry* const entry =
      (*pages_[id / pageSize])[id % pageSize].load(std::memory_order_acquire);
  if (!entry || !isGood(*entry)) return nullptr;
  // Written only once a picture, so that threads don't fight for the line.
  if (entry->usedIn.load(std::memory_order_relaxed) != picture_) {
    entry->usedIn.store(picture_, std::memory_order_relaxed);
  }
  return &entry->sketch;
}

const Sketch* SketchStore::keep(document::NodeId id, Sketch& sketch) {
  const std::size_t bytes = sketch.bytes();
  if (bytes_.load(std::memory_order_relaxed) + bytes > mostBytes_) return nullptr;

  auto entry = std::make_unique<Entry>();
  entry->sketch = std::move(sketch);
  entry->era = era_;
  entry->partsEra = partsEra_;
  entry->bytes = bytes;
  entry->usedIn = picture_;
  std::atomic<Entry*>& place = (*pages_[id / pageSize])[id % pageSize];
  Entry* present = place.load(std::memory_order_acquire);
  do {
    if (present && isGood(*present)) return &present->sketch;
  } while (!place.compare_exchange_weak(present, entry.get(), std::memory_order_acq_rel));
  bytes_ += bytes;
  // Nobody draws with sketches of another zoom.
  if (present) {
    bytes_ -= present->bytes;
    delete present;
  }
  return &entry.release()->sketch;
}

void SketchStore::reach(document::NodeId last) {
  while (pages_.size() <= last / pageSize) pages_.push_back(std::make_unique<Page>());
}

void SketchStore::drop(std::atomic<Entry*>& place) {
  if (const Entry* const entry = place.exchange(nullptr)) {
    bytes_ -= entry->bytes;
    delete entry;
  }
}

void SketchStore::forget(document::NodeId id) {
  if (id / pageSize < pages_.size()) drop((*pages_[id / pageSize])[id % pageSize]);
}

template <class Unwanted>
void SketchStore::dropIf(Unwanted&& unwanted) {
  for (const auto& page : pages_) {
    for (std::atomic<Entry*>& place : *page) {
      const Entry* const entry = place.load(std::memory_order_relaxed);
      if (entry && unwanted(*entry)) drop(place);
    }
  }
}

void SketchStore::begin() {
  // Slabs of which little is left in use take much more than that.
  if (bytes_ > mostBytes_ / 4 * 3 || sketchMemory::slabBytes() > 2 * mostBytes_) {
    dropIf([&](const Entry& entry) { return !isGood(entry) || entry.usedIn != picture_; });
  }
  ++picture_;
}

void SketchStore::clear() {
  dropIf([](const Entry&) { return true; });
}

}  // namespace display
