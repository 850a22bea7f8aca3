// Numbers of 1 to 32 bits, one after the other.
#pragma once

#include <cstdint>
#include <string_view>

namespace foreign::pdf {

class Bits {
 public:
  explicit Bits(std::string_view bytes) : bytes_(bytes) {}

  /// Behind the end all bits are 0.
  std::uint32_t next(int count) {
    std::uint32_t number = 0;
    for (; count >= 8 && place_ % 8 == 0; count -= 8, place_ += 8) number = number << 8 | byte();
    for (; count > 0; --count, ++place_) number = number << 1 | (byte() >> (7 - place_ % 8) & 1);
    return number;
  }
  void toNextByte() { place_ = (place_ + 7) / 8 * 8; }
  bool hasRunOut() const { return place_ > bytes_.size() * 8; }

 private:
  std::uint32_t byte() const {
    return place_ / 8 < bytes_.size() ? static_cast<unsigned char>(bytes_[place_ / 8]) : 0;
  }

  std::string_view bytes_;
  std::size_t place_ = 0;
};

}  // namespace foreign::pdf
