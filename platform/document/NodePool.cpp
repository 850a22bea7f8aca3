#include "document/NodePool.h"

#include <mutex>
#include <utility>
#include <vector>

#include "document/Node.h"

namespace document::nodePool {

namespace {

#ifdef __SANITIZE_ADDRESS__
/// The sanitizer has to see each node come and go.
constexpr bool isPooled = false;
#else
constexpr bool isPooled = true;
#endif

/// Threads exchange so many at once.
constexpr std::size_t batchSize = 512;

union Slot {
  Slot* next;
  alignas(Node) std::byte node[sizeof(Node)];
};

struct Batch {
  Slot* first = nullptr;
  std::size_t count = 0;

  void push(Slot* slot) {
    slot->next = std::exchange(first, slot);
    ++count;
  }
  Slot* pop() {
    --count;
    return std::exchange(first, first->next);
  }
};

class Store {
 public:
  /// Never ends: nodes are freed until the last moment of the program.
  static Store& ofProgram() {
    static Store& store = *new Store;
    return store;
  }

  Batch take() {
    if (const std::lock_guard lock(mutex_); !batches_.empty()) {
      const Batch batch = batches_.back();
      batches_.pop_back();
      return batch;
    }
    Batch batch;
    Slot* const slots = new Slot[batchSize];
    for (std::size_t i = batchSize; i-- > 0;) batch.push(slots + i);
    return batch;
  }

  void add(Batch batch) {
    const std::lock_guard lock(mutex_);
    if (batch.count > 0) batches_.push_back(batch);
  }

  std::size_t idleSlots() {
    const std::lock_guard lock(mutex_);
    std::size_t count = 0;
    for (const Batch& batch : batches_) count += batch.count;
    return count;
  }

 private:
  std::mutex mutex_;
  std::vector<Batch> batches_;
};

thread_local Batch own;

/// A thread that ends leaves its slots to the others.
void leaveAtEnd() {
  thread_local struct Will {
    ~Will() { Store::ofProgram().add(std::exchange(own, {})); }
  } will;
}

}  // namespace

void* take() {
  if (!isPooled) return ::operator new(sizeof(Node));
  if (own.count == 0) {
    leaveAtEnd();
    own = Store::ofProgram().take();
  }
  return own.pop();
}

void giveBack(void* memory) {
  if (!isPooled) return ::operator delete(memory);
  if (own.count == batchSize) Store::ofProgram().add(std::exchange(own, {}));
  if (own.count == 0) leaveAtEnd();
  own.push(static_cast<Slot*>(memory));
}

std::size_t idleBytes() {
  return Store::ofProgram().idleSlots() * sizeof(Slot);
}

}  // namespace document::nodePool
