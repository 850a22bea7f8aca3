// The row of parts that a drawing consists of in its file. Each is compressed, carries its own
// checksum and can be read alone. docs/file-format.md tells every byte.
#pragma once

#include <atomic>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "base/Result.h"
#include "com/Storage.h"

namespace filters {

/// Tight packing takes several times as long as quick one.
enum class Packing { none, quick, tight };

/// Made by any thread, without regard to others.
class Chunk {
 public:
  /// `name` has four characters. `page` and `count` are for whoever looks for some of the objects:
  /// to which page they belong, and how many there are.
  Chunk(std::string_view name, std::string_view content, std::uint64_t page = 0,
        std::uint32_t count = 0, Packing packing = Packing::quick);

  std::string_view name() const { return std::string_view(bytes_).substr(0, 4); }

 private:
  friend class ChunkReader;
  friend com::Stream joined(std::vector<Chunk> chunks);
  Chunk() = default;

  std::string bytes_;  // as it stands in the file
  std::uint64_t page_ = 0;
  std::uint32_t count_ = 0;
};

/// The whole row, with the table of what is in it.
com::Stream joined(std::vector<Chunk> chunks);

/// How much memory the reading of a file may take in all, so that a small file cannot fill the
/// machine. For any number of threads.
class Allowance {
 public:
  explicit Allowance(std::uint64_t bytes) : left_(bytes) {}

  /// False when it is used up.
  bool take(std::uint64_t bytes) {
    std::uint64_t left = left_;
    while (bytes <= left) {
      if (left_.compare_exchange_weak(left, left - bytes)) return true;
    }
    return false;
  }

 private:
  std::atomic<std::uint64_t> left_;
};

/// Whether a stream begins as such a row does.
bool isRowOfChunks(const com::Stream& stream);

/// Reads any chunk at any time. Its members can be called by several threads at once.
class ChunkReader {
 public:
  struct Entry {
    std::string name;
    std::uint64_t page = 0;
    std::uint32_t count = 0;
    std::uint64_t offset = 0;
    std::uint64_t size = 0;
  };

  /// Refuses a row in which anything is missing, and one that only newer programs understand.
  static Outcome<ChunkReader> open(com::Stream stream);

  const std::vector<Entry>& entries() const { return entries_; }
  /// The content of a chunk, which is taken from the allowance.
  Outcome<std::string> read(const Entry& entry, Allowance& memory) const;
  /// What the chunks say of their length when they are unpacked; none is read or checked for it.
  std::uint64_t unpackedSize() const;
  /// A chunk as it came, to be written again unread.
  Outcome<Chunk> keep(const Entry& entry) const;

 private:
  com::Stream stream_;
  std::vector<Entry> entries_;
};

}  // namespace filters
