// Interfaces that are asked for by identity, and the counted pointers that hold them.
#pragma once

#include <atomic>
#include <concepts>
#include <cstdint>
#include <utility>

#include "com/Guid.h"

using HRESULT = std::int32_t;

constexpr HRESULT S_OK = 0;
constexpr HRESULT S_FALSE = 1;
constexpr HRESULT E_NOTIMPL = static_cast<HRESULT>(0x80004001);
constexpr HRESULT E_NOINTERFACE = static_cast<HRESULT>(0x80004002);
constexpr HRESULT E_POINTER = static_cast<HRESULT>(0x80004003);
constexpr HRESULT E_ABORT = static_cast<HRESULT>(0x80004004);
constexpr HRESULT E_FAIL = static_cast<HRESULT>(0x80004005);
constexpr HRESULT E_UNEXPECTED = static_cast<HRESULT>(0x8000FFFF);
constexpr HRESULT E_ACCESSDENIED = static_cast<HRESULT>(0x80070005);
constexpr HRESULT E_OUTOFMEMORY = static_cast<HRESULT>(0x8007000E);
constexpr HRESULT E_INVALIDARG = static_cast<HRESULT>(0x80070057);

constexpr bool SUCCEEDED(HRESULT result) {
  return result >= 0;
}
constexpr bool FAILED(HRESULT result) {
  return result < 0;
}

/// The root of all interfaces. An interface names itself by a member `static constexpr IID iid`.
class IUnknown {
 public:
  static constexpr IID iid = "{00000000-0000-0000-C000-000000000046}"_guid;

  /// Gives the interface with a reference added, or null and E_NOINTERFACE.
  virtual HRESULT QueryInterface(const IID& iid, void** out) = 0;
  virtual std::uint32_t AddRef() = 0;
  virtual std::uint32_t Release() = 0;

 protected:
  ~IUnknown() = default;
};

/// Holds one reference to an interface.
template <class Interface>
class ComPtr {
 public:
  ComPtr() = default;
  ComPtr(std::nullptr_t) {}
  /// Adds a reference of its own.
  explicit ComPtr(Interface* pointer) : pointer_(pointer) {
    if (pointer_) pointer_->AddRef();
  }
  ComPtr(const ComPtr& other) : ComPtr(other.pointer_) {}
  ComPtr(ComPtr&& other) noexcept : pointer_(std::exchange(other.pointer_, nullptr)) {}
  template <std::derived_from<Interface> Derived>
  ComPtr(const ComPtr<Derived>& other) : ComPtr(other.get()) {}
  ~ComPtr() { reset(); }

  ComPtr& operator=(ComPtr other) noexcept {
    std::swap(pointer_, other.pointer_);
    return *this;
  }

  /// Takes over a reference that the caller owns.
  static ComPtr adopt(Interface* pointer) {
    ComPtr held;
    held.pointer_ = pointer;
    return held;
  }

  void reset() {
    if (auto* old = std::exchange(pointer_, nullptr)) old->Release();
  }

  Interface* get() const { return pointer_; }
  Interface* operator->() const { return pointer_; }
  Interface& operator*() const { return *pointer_; }
  explicit operator bool() const { return pointer_ != nullptr; }
  friend bool operator==(const ComPtr& a, const ComPtr& b) { return a.pointer_ == b.pointer_; }

  /// Gives the reference away.
  Interface* release() { return std::exchange(pointer_, nullptr); }

  /// For out parameters: whatever was held is let go first.
  Interface** out() {
    reset();
    return &pointer_;
  }

  template <class Other>
  ComPtr<Other> as() const {
    void* found = nullptr;
    if (!pointer_ || FAILED(pointer_->QueryInterface(Other::iid, &found))) return {};
    return ComPtr<Other>::adopt(static_cast<Other*>(found));
  }

 private:
  Interface* pointer_ = nullptr;
};

/// A counted object that offers the listed interfaces; the first stands for its identity.
/// The count begins at 1: whoever creates the object owns that reference (see makeCom).
template <class First, class... Others>
class Implements : public First, public Others... {
 public:
  HRESULT QueryInterface(const IID& iid, void** out) override {
    if (!out) return E_POINTER;
    *out = nullptr;
    if (iid == IUnknown::iid || iid == First::iid) {
      *out = static_cast<First*>(this);
    } else {
      ((iid == Others::iid && !*out ? void(*out = static_cast<Others*>(this)) : void()), ...);
    }
    if (!*out) return E_NOINTERFACE;
    AddRef();
    return S_OK;
  }

  std::uint32_t AddRef() override { return ++references_; }
  std::uint32_t Release() override {
    const auto left = --references_;
    if (left == 0) delete this;
    return left;
  }

 protected:
  virtual ~Implements() = default;

 private:
  std::atomic<std::uint32_t> references_ = 1;
};

template <class Class, class... Arguments>
ComPtr<Class> makeCom(Arguments&&... arguments) {
  return ComPtr<Class>::adopt(new Class(std::forward<Arguments>(arguments)...));
}
