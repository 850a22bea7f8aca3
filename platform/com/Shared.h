// A value that copies share until one of them is changed. Any thread may hold a copy.
#pragma once

#include <atomic>
#include <cstdint>
#include <utility>

namespace com {

template <class Content>
class Shared {
 public:
  struct Kept {
    std::atomic<std::uint32_t> references;
    Content content;
  };

  Shared() = default;
  explicit Shared(Content content) : kept_(new Kept{1, std::move(content)}) {}
  Shared(const Shared& other) : kept_(other.kept_) {
    if (kept_) addReference(kept_);
  }
  Shared(Shared&& other) noexcept : kept_(std::exchange(other.kept_, nullptr)) {}
  Shared& operator=(Shared other) noexcept {
    std::swap(kept_, other.kept_);
    return *this;
  }
  ~Shared() {
    if (kept_) letGo(kept_);
  }

  /// Null when nothing was ever put in.
  const Content* get() const { return kept_ ? &kept_->content : nullptr; }
  /// For a change that no other copy sees.
  Content& own() {
    if (!kept_) {
      *this = Shared(Content());
    } else if (kept_->references.load(std::memory_order_acquire) != 1) {
      *this = Shared(Content(kept_->content));
    }
    return kept_->content;
  }

  /// For who keeps the pointer and counts by himself.
  Kept* release() { return std::exchange(kept_, nullptr); }
  static Shared adopt(Kept* kept) {
    Shared taken;
    taken.kept_ = kept;
    return taken;
  }
  static void addReference(Kept* kept) { kept->references.fetch_add(1, std::memory_order_relaxed); }
  static void letGo(Kept* kept) {
    // The only owner need not ask the other processors.
    if (kept->references.load(std::memory_order_acquire) == 1 ||
        kept->references.fetch_sub(1, std::memory_order_acq_rel) == 1) {
      delete kept;
    }
  }

 private:
  Kept* kept_ = nullptr;
};

}  // namespace com
