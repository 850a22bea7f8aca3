// Bytes that were packed by zlib or gzip.
#pragma once

#include <array>
#include <future>
#include <memory>
#include <string>
#include <string_view>

#include "base/Memory.h"

namespace foreign {

/// Larger contents are damage, or were made to fill the memory.
constexpr std::size_t longestUnpacked = std::size_t(1) << 30;

inline bool isGzip(std::string_view bytes) {
  return bytes.starts_with("\x1F\x8B");
}

/// As far as they can be read, as everybody does with damaged files.
std::string unpacked(std::string_view bytes, std::size_t longest = longestUnpacked);

/// The same piece by piece: the next one is unpacked while somebody works on the last. So large
/// contents take little memory, and less time.
class Unpacking {
 public:
  /// The bytes have to stay.
  explicit Unpacking(std::string_view bytes);
  ~Unpacking();

  /// What is left of the content that was told last, with the next piece behind it. At the end it
  /// is what it was.
  std::string_view more(std::string_view rest);

 private:
  struct State;

  void start();

  const std::string_view bytes_;
  std::unique_ptr<State> state_;
  /// One is read while the other is filled.
  struct GiveBack {
    void operator()(void* page) const { giveBackLargePage(page); }
  };
  std::array<std::unique_ptr<char, GiveBack>, 2> pieces_;
  std::size_t filled_ = 0;
  /// Words that go on for longer than there is room before a piece.
  std::string joined_;
  std::future<std::size_t> next_;
};

}  // namespace foreign
