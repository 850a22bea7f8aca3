// Compound files: a tree of named streams in one file, as drawings, embedded objects and the
// clipboard use it.
#pragma once

#include <chrono>
#include <cstdint>
#include <map>
#include <memory>
#include <ratio>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "base/Files.h"
#include "com/Guid.h"

namespace com {

/// Bytes that don't change: in memory, or in a file from which they are read when they are wanted.
class Stream {
 public:
  Stream() = default;
  Stream(std::string bytes);
  /// Made of several pieces, so that large ones need not be copied together.
  explicit Stream(std::vector<std::string> pieces);

  std::uint64_t size() const { return size_; }
  Outcome<std::string> read(std::uint64_t offset, std::size_t size) const;
  /// All of it, unless it is longer than the limit.
  Outcome<std::string> readAll(std::uint64_t limit = 1 << 30) const;
  Result write(const Sink& sink) const;

 private:
  friend class StorageReader;
  using Source = std::variant<std::string, InputFile>;

  /// What lies side by side in one source.
  struct Piece {
    std::shared_ptr<const Source> source;
    std::uint64_t offset = 0;
    std::uint64_t size = 0;
  };

  void add(const Piece& piece);

  std::vector<Piece> pieces_;
  std::uint64_t size_ = 0;
};

/// Times as compound files and their summaries keep them: steps of 100 nanoseconds.
using FileTime =
    std::chrono::sys_time<std::chrono::duration<std::int64_t, std::ratio<1, 10'000'000>>>;
/// The number in a file; 0 stands for no time, which is FileTime() here.
std::uint64_t toNumber(FileTime time);
FileTime fileTimeFrom(std::uint64_t number);

/// A value: copies share the streams. Names have at most 31 characters and none of / \ : !
struct Storage {
  CLSID classId;
  FileTime created{};
  FileTime modified{};
  std::map<std::string, Stream, std::less<>> streams;
  std::map<std::string, Storage, std::less<>> storages;

  /// Reads the tree; the streams stay in the file until they are read themselves. Whatever does not
  /// fit together is refused.
  static Outcome<Storage> open(InputFile file);
  static Outcome<Storage> open(std::string bytes);

  Result write(const Sink& sink) const;
  /// How many bytes write() will make.
  std::uint64_t writtenSize() const;

  /// By a path such as "Objects/3"; null when there is none.
  const Stream* stream(std::string_view path) const;
  const Storage* storage(std::string_view path) const;
};

}  // namespace com
