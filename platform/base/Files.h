// Reading whole files, and replacing them so that nothing is ever lost.
#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "base/Result.h"

/// Takes the next bytes of a stream. A failure ends the writing.
using Sink = std::function<Result(std::string_view bytes)>;

/// Writes a file so that at every moment, also after a crash, either the old content or the new one
/// stands there whole. Success means that the new content is on the disk.
///
/// The content goes into a new file beside the old one, which then takes its place. Links are
/// followed, permissions stay. `expectedSize` is reserved beforehand, so that a full disk shows
/// early; less or more may be written. On failure the old file is as it was, and the reason says
/// what could not be done.
Result replaceFile(const std::filesystem::path& path, std::uint64_t expectedSize,
                   const std::function<Result(const Sink&)>& write);
Result replaceFile(const std::filesystem::path& path, std::string_view content);

/// Removes what writers that were killed left beside the files of a folder. Running ones are
/// spared.
void removeLeftovers(const std::filesystem::path& folder);

/// A file open for reading, at any place and from any thread.
class InputFile {
 public:
  static Outcome<InputFile> open(const std::filesystem::path& path);

  std::uint64_t size() const { return size_; }
  /// Reads exactly that many bytes; fewer are a failure.
  Outcome<std::string> read(std::uint64_t offset, std::size_t size) const;
  /// For a process that is to read the file, and no other. It stays open as long as this object.
  int descriptor() const;

 private:
  std::filesystem::path path_;
  std::shared_ptr<const void> file_;
  std::uint64_t size_ = 0;
};

/// Reads a whole file; one that is larger than `limit` is refused.
Outcome<std::string> readFile(const std::filesystem::path& path, std::uint64_t limit);

/// A file that nobody else can read and that vanishes with the last copy of this object; after a
/// crash, at the next start. Other programs may be given its path.
class TemporaryFile {
 public:
  /// `ending` is the end of its name, such as ".png".
  static Outcome<TemporaryFile> create(std::string_view ending = {});
  /// The same for a folder and all that will be in it.
  static Outcome<TemporaryFile> createFolder();

  const std::filesystem::path& path() const { return *path_; }

 private:
  explicit TemporaryFile(const std::filesystem::path& path);

  std::shared_ptr<const std::filesystem::path> path_;
};
