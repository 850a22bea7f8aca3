// Rows and tables of values. Numbers are packed; copies share the elements until one is changed.
#pragma once

#include <span>
#include <vector>

#include "com/Variant.h"

namespace com {

struct ArrayBound {
  std::int32_t lowest = 0;
  std::uint32_t count = 0;
};

struct ArrayContent {
  /// The elements begin as `initial`. Too many to be kept throw.
  explicit ArrayContent(VARTYPE elementType = VT_VARIANT, std::vector<ArrayBound> bounds = {},
                        VARIANT initial = {});

  std::size_t size() const { return count; }
  /// Indexes outside the bounds throw.
  std::size_t placeOf(std::span<const std::int32_t> indexes) const;
  std::size_t placeOf(std::int32_t index) const {
    const std::int64_t place = std::int64_t(index) - lowest;
    if (place < 0 || place >= std::int64_t(rowCount)) failIndex();
    return std::size_t(place);
  }
  VARIANT at(std::size_t place) const;
  /// The value is of the elements' type already.
  void set(std::size_t place, VARIANT value);
  template <Plain Type>
  Type* packedAs() {
    return reinterpret_cast<Type*>(packed.data());
  }
  template <Plain Type>
  const Type* packedAs() const {
    return reinterpret_cast<const Type*>(packed.data());
  }

  /// With other bounds; elements that stand at the same indexes in both are kept.
  ArrayContent resized(std::vector<ArrayBound> bounds) const;

  [[noreturn]] static void failIndex();

  VARTYPE elementType;
  std::vector<ArrayBound> bounds;
  VARIANT initial;
  std::size_t count = 0;
  // Of an array with one dimension, so that its elements are found quickly.
  std::int32_t lowest = 0;
  std::size_t rowCount = 0;
  std::vector<std::byte> packed;  // numbers
  std::vector<VARIANT> values;    // all else
};

/// The number of bytes of an element that is kept packed; 0 for others.
std::size_t packedSize(VARTYPE type);

}  // namespace com

class SAFEARRAY {
 public:
  using Bound = com::ArrayBound;

  explicit SAFEARRAY(std::vector<VARIANT> row = {}, VARTYPE elementType = VT_VARIANT);
  SAFEARRAY(std::vector<Bound> bounds, VARTYPE elementType);
  explicit SAFEARRAY(com::ArrayContent content) : shared_(std::move(content)) {}

  VARTYPE elementType() const { return content().elementType; }
  const std::vector<Bound>& bounds() const { return content().bounds; }
  /// The first dimension moves fastest.
  std::size_t size() const { return content().size(); }
  VARIANT operator[](std::size_t place) const { return content().at(place); }

  /// Indexes outside the bounds throw.
  VARIANT at(const std::vector<std::int32_t>& indexes) const;
  void set(const std::vector<std::int32_t>& indexes, const VARIANT& value);

  const com::ArrayContent& content() const { return *shared_.get(); }

 private:
  friend class VARIANT;
  explicit SAFEARRAY(com::Shared<com::ArrayContent> shared) : shared_(std::move(shared)) {}

  com::Shared<com::ArrayContent> shared_;
};
