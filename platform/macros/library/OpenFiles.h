// The files that macros have opened, by their numbers.
#pragma once

#include <cstdio>
#include <filesystem>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "com/Variant.h"
#include "macros/library/Bytes.h"

namespace macros::library {

/// Macros write paths with "\" as well.
std::filesystem::path pathOf(std::string_view written);
/// Throws the error of Basic for a failure of the system.
[[noreturn]] void failWith(int systemError);

class OpenFile final : public ByteSource {
 public:
  enum class Mode { input, output, append, binary, random };

  OpenFile(const std::filesystem::path& path, Mode mode, std::string_view access, int recordLength);

  Mode mode() const { return mode_; }
  int recordLength() const { return recordLength_; }

  std::int64_t size();
  std::int64_t position();  // from 0 on
  void seek(std::int64_t position);
  bool isAtEnd();

  void write(std::string_view bytes);
  // What still waits is written now, and may find no room.
  void flush();
  void close();
  std::string read(std::size_t count) override;
  std::string readLetters(std::size_t count) override;
  std::uint64_t left() override;
  std::string readLine();
  /// One value as Write # or Print # has written it; texts may stand in quotation marks.
  std::string readValue(bool& isQuoted);

  /// For commas in Print #: columns of 14 letters.
  int column = 0;
  int width = 0;  // of its lines; 0: any
  /// Whether the last Get found too little, which is then the end of the file. Nothing when the
  /// file was read otherwise.
  std::optional<bool> lacks = {};

 private:
  int next();
  int look();

  struct Close {
    void operator()(std::FILE* file) const { std::fclose(file); }
  };
  std::unique_ptr<std::FILE, Close> file_;
  Mode mode_;
  int recordLength_;
};

class OpenFiles {
 public:
  OpenFile& at(int number);
  void open(int number, const std::filesystem::path& path, OpenFile::Mode mode,
            std::string_view access, int recordLength);
  void close(int number);
  void closeAll();
  /// For other programs: a macro that has ended may have left them open.
  void flushAll();
  int firstFree(int from) const;

 private:
  std::map<int, std::unique_ptr<OpenFile>> files_;
};

}  // namespace macros::library
