// Counted pointers to the pages and states that versions of a document share.
//
// The count stands in the object itself, so that a pointer is one word and a writer can ask whether
// it is the only one that holds a page and may therefore change it in place.
#pragma once

#include <atomic>
#include <cstddef>
#include <cstdint>
#include <utility>

namespace document {

class Counted {
 public:
  Counted() = default;
  /// A copy is an object of its own that nobody holds yet.
  Counted(const Counted&) {}
  Counted& operator=(const Counted&) { return *this; }

 private:
  template <class>
  friend class Shared;
  mutable std::atomic<std::uint32_t> holders_ = 0;
};

/// T derives from Counted.
template <class T>
class Shared {
 public:
  Shared() = default;
  Shared(std::nullptr_t) {}
  explicit Shared(T* object) : object_(object) { hold(); }
  Shared(const Shared& other) : object_(other.object_) { hold(); }
  Shared(Shared&& other) noexcept : object_(std::exchange(other.object_, nullptr)) {}
  ~Shared() { letGo(); }

  Shared& operator=(Shared other) noexcept {
    std::swap(object_, other.object_);
    return *this;
  }

  T* get() const { return object_; }
  T& operator*() const { return *object_; }
  T* operator->() const { return object_; }
  explicit operator bool() const { return object_ != nullptr; }
  friend bool operator==(const Shared& a, const Shared& b) { return a.object_ == b.object_; }

  /// Nobody else can see the object: it may be changed.
  bool isSole() const { return object_ && object_->holders_.load(std::memory_order_acquire) == 1; }

 private:
  void hold() {
    if (object_) object_->holders_.fetch_add(1, std::memory_order_relaxed);
  }
  void letGo() {
    if (object_ && object_->holders_.fetch_sub(1, std::memory_order_acq_rel) == 1) delete object_;
  }

  T* object_ = nullptr;
};

template <class T, class... Arguments>
Shared<T> makeShared(Arguments&&... arguments) {
  return Shared<T>(new T(std::forward<Arguments>(arguments)...));
}

}  // namespace document
