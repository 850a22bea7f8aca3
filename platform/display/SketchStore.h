// Keeps the sketches of a drawing's objects, found by the object's number in a few nanoseconds.
#pragma once

#include <array>
#include <atomic>
#include <memory>
#include <vector>

#include "display/Sketch.h"
#include "document/NodeTypes.h"

namespace display {

/// find() and keep() are for any thread. The others are called while nobody draws.
class SketchStore {
 public:
  explicit SketchStore(std::size_t mostBytes) : mostBytes_(mostBytes) {}
  ~SketchStore() { clear(); }
  SketchStore(const SketchStore&) = delete;
  SketchStore& operator=(const SketchStore&) = delete;

  /// Null when there is none for the present zoom.
  const Sketch* find(document::NodeId id) const;
  /// The sketch that is kept, which may be that of another thread; or null when there is no room
  /// for it, and `sketch` stays as it is.
  const Sketch* keep(document::NodeId id, Sketch& sketch);

  /// Makes room for the numbers up to one.
  void reach(document::NodeId last);
  void forget(document::NodeId id);
  /// All sketches are out of date. They go when others take their place, not now.
  void outdate() { ++era_; }
  /// Only those that are not whole.
  void outdateParts() { ++partsEra_; }
  /// Before a picture is begun: frees what the last one did not need, when memory runs short.
  void begin();
  void clear();

  std::size_t bytes() const { return bytes_; }

 private:
  struct Entry {
    Sketch sketch;
    std::uint32_t era = 0;
    std::uint32_t partsEra = 0;
    std::size_t bytes = 0;
    mutable std::atomic<std::uint32_t> usedIn = 0;

    static void* operator new(std::size_t bytes) { return sketchMemory::allocate(bytes); }
    static void operator delete(void* entry, std::size_t bytes) {
      sketchMemory::deallocate(entry, bytes);
    }
  };
  static constexpr std::size_t pageSize = 1024;
  using Page = std::array<std::atomic<Entry*>, pageSize>;

  bool isGood(const Entry& entry) const {
    return entry.era == era_ && (entry.sketch.isWhole || entry.partsEra == partsEra_);
  }
  void drop(std::atomic<Entry*>& place);
  template <class Unwanted>
  void dropIf(Unwanted&& unwanted);

  std::vector<std::unique_ptr<Page>> pages_;
  std::size_t mostBytes_;
  std::atomic<std::size_t> bytes_ = 0;
  std::uint32_t era_ = 1;
  std::uint32_t partsEra_ = 1;
  std::uint32_t picture_ = 1;
};

}  // namespace display
