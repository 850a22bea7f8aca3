// Values as bytes, as Put and Get keep them in files and LSet sees records.
#pragma once

#include <string>
#include <string_view>

#include "com/Variant.h"

namespace macros::library {

/// Where bytes are read from: a file, or the memory.
class ByteSource {
 public:
  /// Fewer at the end.
  virtual std::string read(std::size_t count) = 0;
  /// Some may take several bytes.
  virtual std::string readLetters(std::size_t count) { return read(count); }
  /// How many there are behind those that were read.
  virtual std::uint64_t left() = 0;

 protected:
  ~ByteSource() = default;
};

class BytesInMemory : public ByteSource {
 public:
  explicit BytesInMemory(std::string bytes) : bytes_(std::move(bytes)) {}
  std::string read(std::size_t count) override;
  std::uint64_t left() override { return bytes_.size() - at_; }

 private:
  std::string bytes_;
  std::size_t at_ = 0;
};

/// Texts have their length before them when `hasLengths`; in records they always have.
std::string bytesOf(const VARIANT& value, bool hasLengths);
/// With its type before it, so that any Variant can take it again.
std::string bytesOfVariant(const VARIANT& value, bool hasLengths);

/// Into a value of the type that is meant.
void readInto(VARIANT& value, ByteSource& source, bool hasLengths);
VARIANT readVariant(ByteSource& source);

}  // namespace macros::library
