/*
 * Keeps the files of macros under their numbers and reads and writes them through C streams.
 * OpenFiles creates, finds and closes each OpenFile, which then works at the one position of its
 * stream. Lines and values are read byte by byte with a look at the next byte; read() and
 * readLetters() take a counted piece. These share `lacks`, which, once a Get has set it, answers
 * isAtEnd() in place of the stream. Failures of the system go through failWith(), which turns them
 * into error numbers of Basic.
 */
#include "macros/library/OpenFiles.h"

#include <sys/stat.h>

#include <algorithm>
#include <cerrno>

#include "base/Text.h"
#include "com/Dispatch.h"

namespace macros::library {
namespace {

constexpr int badNumber = 52, notFound = 53, badMode = 54, alreadyOpen = 55, pastEnd = 62;

[[noreturn]] void failAs(int number) {
  throw com::Error(com::basicError(number));
}

// Any failure of stat counts as absent, also a folder that may not be searched.
bool isThere(const std::filesystem::path& path) {
  struct stat status {};
  return ::stat(path.c_str(), &status) == 0;
}

}  // namespace

void failWith(int systemError) {
  // No case needs a break, because failAs() does not return.
  switch (systemError) {
    case ENOENT:
      failAs(notFound);
    case ENOTDIR:
      failAs(76);
    case EACCES:
    case EPERM:
    case EROFS:
      failAs(70);
    case EEXIST:
      failAs(58);
    case ENOSPC:
    case EDQUOT:
    case EFBIG:
      failAs(61);
    case ENAMETOOLONG:
    case EINVAL:
      failAs(badNumber);
    default:
      failAs(75);
  }
}

std::filesystem::path pathOf(std::string_view written) {
  std::string path(written);
  std::ranges::replace(path, '\\', '/');
  // A zero byte would end the path early in c_str(), and another file would be opened than the one
  // written.
  if (path.find('\0') != path.npos) failAs(badNumber);
  return path;
}

OpenFile::OpenFile(const std::filesystem::path& path, Mode mode, std::string_view access,
                   int recordLength)
    : mode_(mode), recordLength_(recordLength > 0 ? recordLength : 128) {
  const char* how = "rb";
  if (mode == Mode::output) how = "wb";
  if (mode == Mode::append) how = "ab";
  if (mode == Mode::binary || mode == Mode::random) {
    const bool onlyReads = com::sameName(access, "Read");
    // "w+b" empties a file, so it serves only to create one; a file that exists is opened with
    // "r+b" and keeps its contents.
    how = onlyReads ? "rb" : isThere(path) ? "r+b" : "w+b";
  }
  file_.reset(std::fopen(path.c_str(), how));
  // fopen reports ENOENT for a missing file and for a missing folder alike. Looking at the parent
  // tells them apart, so that the macro gets 76 and not 53.
  if (!file_ && errno == ENOENT && path.has_parent_path() && !isThere(path.parent_path()))
    failWith(ENOTDIR);
  if (!file_) failWith(errno);
  struct stat status {};
  // A folder can be opened for reading on some systems, so the kind is checked on the open stream.
  // If this throws, file_ closes the stream.
  if (::fstat(::fileno(file_.get()), &status) != 0 || !S_ISREG(status.st_mode)) failAs(75);
}

std::int64_t OpenFile::size() {
  // fstat does not see bytes that still wait in the buffer of the stream.
  std::fflush(file_.get());
  struct stat status {};
  if (::fstat(::fileno(file_.get()), &status) != 0) failWith(errno);
  return status.st_size;
}

std::int64_t OpenFile::position() {
  return ::ftello(file_.get());
}

void OpenFile::seek(std::int64_t position) {
  if (position < 0) failAs(63);
  if (::fseeko(file_.get(), position, SEEK_SET) != 0) failWith(errno);
}

int OpenFile::next() {
  return std::fgetc(file_.get());
}

int OpenFile::look() {
  const int c = next();
  if (c != EOF) std::ungetc(c, file_.get());
  return c;
}

// After a Get the answer is whether that Get ran short. A Get that takes exactly the last bytes
// therefore still leaves this false; the next one makes it true.
bool OpenFile::isAtEnd() {
  if (mode_ == Mode::output || mode_ == Mode::append) return true;
  return lacks ? *lacks : look() == EOF;
}

std::uint64_t OpenFile::left() {
  // seek() may go beyond the end, where the difference is negative and would become a huge
  // unsigned number.
  return std::uint64_t(std::max<std::int64_t>(size() - position(), 0));
}

void OpenFile::write(std::string_view bytes) {
  if (mode_ == Mode::input) failAs(badMode);
  // Between reading and writing the place has to be told.
  if (mode_ == Mode::binary || mode_ == Mode::random) ::fseeko(file_.get(), 0, SEEK_CUR);
  if (std::fwrite(bytes.data(), 1, bytes.size(), file_.get()) != bytes.size()) failWith(errno);
}

void OpenFile::flush() {
  if (mode_ != Mode::input && std::fflush(file_.get()) != 0) failWith(errno);
}

void OpenFile::close() {
  // The pointer is released first, since fclose ends the stream even when it fails and the deleter
  // must not close it again.
  if (std::fclose(file_.release()) != 0) failWith(errno);
}

std::string OpenFile::read(std::size_t count) {
  if (mode_ == Mode::output || mode_ == Mode::append) failAs(badMode);
  if (mode_ == Mode::binary || mode_ == Mode::random) ::fseeko(file_.get(), 0, SEEK_CUR);
  // What is asked for may be more than there is.
  std::string bytes(std::min<std::size_t>(count, left()), '\0');
  bytes.resize(std::fread(bytes.data(), 1, bytes.size(), file_.get()));
  // Only noted during a Get, which sets `lacks` to false beforehand; for other reads it stays
  // empty.
  if (lacks && bytes.size() < count) lacks = true;
  return bytes;
}

// Counts letters as UTF-16 does. It reads more bytes than may be needed, finds where the last
// wanted letter ends and seeks back to there. For 2 letters and the bytes C3 A9 61 62, `end` goes
// to 2 and then 3, so 62 is left for the next read.
std::string OpenFile::readLetters(std::size_t count) {
  // One UTF-16 unit takes at most three bytes in UTF-8; four bytes make two units.
  constexpr std::size_t most = 3;
  const std::int64_t begin = position();
  const std::optional<bool> lacked = lacks;
  std::string bytes = read(count * most);
  std::size_t end = 0;
  for (std::size_t letters = 0; letters < count && end < bytes.size(); ++letters) {
    const auto first = static_cast<unsigned char>(bytes[end]);
    end += first < 0x80 ? 1 : first < 0xE0 ? 2 : first < 0xF0 ? 3 : 4;
    // Two for those that take four bytes.
    if (first >= 0xF0) ++letters;
  }
  // Bytes that are no UTF-8, or stop within a letter, are taken as one byte for each letter.
  if (end > bytes.size() || !isUtf8(std::string_view(bytes).substr(0, end)))
    end = std::min(count, bytes.size());
  bytes.resize(end);
  seek(begin + std::int64_t(end));
  // The read above asked for up to three times too much and may have set `lacks` wrongly, so the
  // old value returns and is judged anew.
  lacks = lacked;
  if (lacks && end < count) lacks = true;
  return bytes;
}

std::string OpenFile::readLine() {
  if (mode_ == Mode::output || mode_ == Mode::append) failAs(badMode);
  // Otherwise isAtEnd() would answer for an earlier Get and not for the stream.
  lacks.reset();
  if (isAtEnd()) failAs(pastEnd);
  std::string line;
  for (int c = next(); c != EOF && c != '\n'; c = next()) {
    if (c == '\r') {
      // CR, LF and CR LF each end one line, and none of them gets into the result.
      if (look() == '\n') next();
      break;
    }
    line += char(c);
  }
  return line;
}

std::string OpenFile::readValue(bool& isQuoted) {
  if (mode_ == Mode::output || mode_ == Mode::append) failAs(badMode);
  while (look() == ' ' || look() == '\t') next();
  if (look() == EOF) failAs(pastEnd);
  std::string value;
  isQuoted = look() == '"';
  if (isQuoted) {
    next();
    // A doubled quotation mark stands for one: it is added once and its twin skipped, so "a""b" is
    // read as a"b. A single one ends the text.
    for (int c = next(); c != EOF && (c != '"' || look() == '"'); c = next()) {
      value += char(c);
      if (c == '"') next();
    }
    while (look() == ' ') next();
  } else {
    for (int c = look(); c != EOF && c != ',' && c != '\r' && c != '\n'; c = look())
      value += char(next());
    while (value.ends_with(' ')) value.pop_back();
  }
  // One separator belongs to the value.
  const int end = look();
  if (end == ',' || end == '\n') next();
  if (end == '\r') {
    next();
    if (look() == '\n') next();
  }
  return value;
}

OpenFile& OpenFiles::at(int number) {
  const auto found = files_.find(number);
  if (found == files_.end()) failAs(badNumber);
  return *found->second;
}

void OpenFiles::open(int number, const std::filesystem::path& path, OpenFile::Mode mode,
                     std::string_view access, int recordLength) {
  if (number < 1 || number > 511) failAs(badNumber);
  if (files_.contains(number)) failAs(alreadyOpen);
  // The file is opened before anything is entered, so the number stays free when that fails.
  files_.emplace(number, std::make_unique<OpenFile>(path, mode, access, recordLength));
}

void OpenFiles::close(int number) {
  // The entry leaves the map before closing, so the number is free even if closing fails. A number
  // that is not open is ignored.
  if (const auto file = files_.extract(number)) file.mapped()->close();
}

// The map is emptied first. When one close throws, the local map is destroyed, and the deleter
// closes the streams still open.
void OpenFiles::closeAll() {
  // After a failure the others are closed all the same.
  for (const auto files = std::exchange(files_, {}); const auto& [number, file] : files)
    file->close();
}

void OpenFiles::flushAll() {
  for (const auto& [number, file] : files_) file->flush();
}

int OpenFiles::firstFree(int from) const {
  while (files_.contains(from)) ++from;
  return from;
}

}  // namespace macros::library
