// Files and folders.
#include <fnmatch.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <ctime>

#include "base/Text.h"
#include "com/Automation.h"
#include "com/WrittenValues.h"
#include "macros/library/Library.h"

namespace macros::library {
namespace {

namespace fs = std::filesystem;

// Bits of one number: attributes() joins them with |, so a writable folder named ".x" gives 16 | 2
// = 18.
constexpr int readOnly = 1, hidden = 2, folder = 16;

struct stat statusOf(const fs::path& path) {
  struct stat status {};
  if (::stat(path.c_str(), &status) != 0) failWith(errno);
  return status;
}

void check(const std::error_code& error) {
  if (error) failWith(error.value());
}

// Macros ask here about open files by their number, through files_, and about others by path. The
// one state of its own is found_, the rest of a Dir search, which lives from call to call.
class FileSystem : public com::Object {
 public:
  explicit FileSystem(Context& context) : Object(type()), files_(context.files) {}
  static const com::Class& type();

  std::int32_t freeFile(std::int32_t range) { return files_.firstFree(range == 1 ? 256 : 1); }
  bool isAtEnd(std::int32_t file) { return files_.at(file).isAtEnd(); }
  std::int32_t length(std::int32_t file) { return within(files_.at(file).size()); }
  /// The record, or the byte, that comes next.
  std::int32_t position(std::int32_t number) {
    OpenFile& file = files_.at(number);
    const bool isRandom = file.mode() == OpenFile::Mode::random;
    // Random files count in records, the others in bytes, both from 1: a stored position of 256
    // with records of 128 gives 256 / 128 + 1 = 3.
    return within(file.position() / (isRandom ? file.recordLength() : 1) + 1);
  }
  std::int32_t location(std::int32_t number) {
    OpenFile& file = files_.at(number);
    // For random files this is one below position(). Binary files give the plain byte position,
    // other modes count blocks of 128: 300 gives 2.
    if (file.mode() == OpenFile::Mode::random) return position(number) - 1;
    return within(file.mode() == OpenFile::Mode::binary ? file.position() : file.position() / 128);
  }
  VARIANT inputBytes(std::int32_t count, std::int32_t number) {
    if (count < 0) com::fail(E_INVALIDARG);
    const std::string bytes = files_.at(number).read(std::size_t(count));
    if (bytes.size() < std::size_t(count)) throw com::Error(com::basicError(62));
    return bytesFrom(bytes);
  }
  std::int32_t fileMode(std::int32_t number, std::int32_t kind) {
    // There are no handles of another system.
    if (kind != 1) com::fail(E_INVALIDARG);
    // Indexed by the number behind OpenFile::Mode, so this order has to follow that of the
    // enumerators.
    constexpr std::int32_t modes[] = {1, 2, 8, 32, 4};
    return modes[int(files_.at(number).mode())];
  }
  std::string input(std::int32_t count, std::int32_t number) {
    if (count < 0) com::fail(E_INVALIDARG);
    files_.at(number).lacks.reset();
    std::string text = files_.at(number).readLetters(std::size_t(count));
    // Compared before readableText, which can change the length: a lone byte 0x80 becomes the
    // three UTF-8 bytes of the euro sign.
    if (text.size() < std::size_t(count)) throw com::Error(com::basicError(62));
    return readableText(std::move(text));
  }

  /// The first file that fits, then one more with each call without a pattern.
  std::string dir(const std::optional<std::string>& pattern, std::int32_t attributes) {
    // A pattern replaces what an earlier search left over, and `attributes` counts just then. A
    // search that is used up or found nothing gives an empty name, not an error.
    if (pattern) found_ = namesLike(pathOf(*pattern), attributes);
    if (found_.empty()) return {};
    const std::string name = found_.back();
    found_.pop_back();
    return name;
  }
  std::int32_t fileLength(const std::string& path) {
    return within(statusOf(pathOf(path)).st_size);
  }
  com::Date fileDateTime(const std::string& path) {
    return com::localDate(statusOf(pathOf(path)).st_mtime);
  }
  void copy(const std::string& from, const std::string& to) {
    std::error_code error;
    fs::copy_file(pathOf(from), pathOf(to), fs::copy_options::overwrite_existing, error);
    check(error);
  }
  std::int32_t attributes(const std::string& written) {
    const fs::path path = pathOf(written);
    const struct stat status = statusOf(path);
    return (S_ISDIR(status.st_mode) ? folder : 0) | (status.st_mode & S_IWUSR ? 0 : readOnly) |
           (path.filename().string().starts_with('.') ? hidden : 0);
  }
  void setAttributes(const std::string& written, std::int32_t wanted) {
    const fs::path path = pathOf(written);
    const mode_t mode = statusOf(path).st_mode & 07777;
    const mode_t writable = S_IWUSR | S_IWGRP | S_IWOTH;
    // Read-only takes the write bit from owner, group and others, but lifting it gives it back to
    // the owner alone: 0664 becomes 0444 and then 0644.
    if (::chmod(path.c_str(), wanted & readOnly ? mode & ~writable : mode | S_IWUSR) != 0)
      failWith(errno);
  }
  void kill(const std::string& pattern) {
    const fs::path path = pathOf(pattern);
    // Others than those that Dir goes through: it may be these that are deleted one by one.
    const std::vector<std::string> names = namesLike(path, 0);
    if (names.empty()) failWith(ENOENT);
    for (const std::string& name : names) {
      // The names come without their folder, so it is put in front again. A failure leaves the
      // files before it deleted.
      if (::unlink((path.parent_path() / name).c_str()) != 0) failWith(errno);
    }
  }
  void makeFolder(const std::string& path) {
    if (::mkdir(pathOf(path).c_str(), 0777) != 0) failWith(errno == EEXIST ? EIO : errno);
  }
  void removeFolder(const std::string& path) {
    // A missing folder is reported as ENOTDIR, the same number that changeFolder uses.
    if (::rmdir(pathOf(path).c_str()) != 0) failWith(errno == ENOENT ? ENOTDIR : errno);
  }
  std::string currentFolder(const std::optional<std::string>&) {
    std::error_code error;
    return fs::current_path(error).string();
  }
  void changeFolder(const std::string& path) {
    std::error_code error;
    // The working folder belongs to the whole process, so relative paths used elsewhere in it
    // change their meaning too.
    fs::current_path(pathOf(path), error);
    if (error) failWith(ENOTDIR);
  }
  /// There are no drives.
  void changeDrive(const std::string&) {}

 private:
  static std::int32_t within(std::int64_t number) {
    if (number > INT32_MAX) com::fail(DISP_E_OVERFLOW);
    return std::int32_t(number);
  }

  /// From the last to the first.
  static std::vector<std::string> namesLike(const fs::path& pattern, std::int32_t attributes) {
    std::vector<std::string> found;
    const std::string name = pattern.filename().string();
    // A bare "*.txt" has no parent and means the working folder; "docs/" has no name and means
    // whatever is in it.
    const fs::path parent = pattern.has_parent_path() ? pattern.parent_path() : fs::path(".");
    const std::string wanted = name.empty() ? "*" : name;
    std::error_code error;
    // Whoever looks whether a folder is there finds it by these, also when it is empty.
    if (attributes & folder && fs::is_directory(parent, error)) {
      // directory_iterator leaves these two out, so they are added by hand if the pattern fits
      // them.
      for (const char* const each : {".", ".."})
        if (isNameLike(each, wanted)) found.push_back(each);
    }
    // With `error` given, a folder that is missing or can't be opened makes an empty range, hence
    // an empty list and no exception.
    for (const auto& entry : fs::directory_iterator(parent, error)) {
      const std::string each = entry.path().filename().string();
      const bool isFolder = entry.is_directory(error);
      // The bits add to the result and don't narrow it: with `folder` set, plain files are still
      // listed.
      if (isFolder && !(attributes & folder)) continue;
      if (each.starts_with('.') && !(attributes & hidden) && !name.starts_with('.')) continue;
      if (isNameLike(each, wanted)) found.push_back(each);
    }
    // Descending, so that dir() can take names off the end and still hand them out in ascending
    // byte order, "B" before "a".
    std::ranges::sort(found, std::greater());
    return found;
  }

  // Refers to the list in the Context, which has to outlive this object.
  OpenFiles& files_;
  /// What Dir tells next stands last.
  std::vector<std::string> found_;
};

const com::Class& FileSystem::type() {
  using F = FileSystem;
  using com::method;
  static const com::Class type("FileSystem",
                               {
                                   method("FreeFile", &F::freeFile, "RangeNumber=0"),
                                   method("EOF", &F::isAtEnd, "FileNumber"),
                                   method("LOF", &F::length, "FileNumber"),
                                   method("Seek", &F::position, "FileNumber"),
                                   method("Loc", &F::location, "FileNumber"),
                                   method("Input", &F::input, "Number, FileNumber"),
                                   method("InputB", &F::inputBytes, "Number, FileNumber"),
                                   method("FileAttr", &F::fileMode, "FileNumber, ReturnType=1"),
                                   method("Dir", &F::dir, "PathName, Attributes=0"),
                                   method("FileLen", &F::fileLength, "PathName"),
                                   method("FileDateTime", &F::fileDateTime, "PathName"),
                                   method("FileCopy", &F::copy, "Source, Destination"),
                                   method("GetAttr", &F::attributes, "PathName"),
                                   method("SetAttr", &F::setAttributes, "PathName, Attributes"),
                                   method("Kill", &F::kill, "PathName"),
                                   method("MkDir", &F::makeFolder, "Path"),
                                   method("RmDir", &F::removeFolder, "Path"),
                                   method("CurDir", &F::currentFolder, "Drive"),
                                   method("ChDir", &F::changeFolder, "Path"),
                                   method("ChDrive", &F::changeDrive, "Drive"),
                               });
  return type;
}

}  // namespace

namespace {

/// Windows-1252 has letters where other tables have none.
constexpr std::u16string_view upper =
    u"\u20AC?\u201A\u0192\u201E\u2026\u2020\u2021\u02C6\u2030\u0160\u2039\u0152?\u017D?"
    u"?\u2018\u2019\u201C\u201D\u2022\u2013\u2014\u02DC\u2122\u0161\u203A\u0153?\u017E\u0178";

}  // namespace

std::string singleBytes(std::u16string_view text) {
  std::string bytes;
  for (const char16_t c : text) {
    // Characters below 0x100 skip the search, or a real "?" would be found in a gap of the table
    // and become 0x81. The euro sign stands at place 0 and gives 0x80.
    const std::size_t place = c < 0x100 ? upper.npos : upper.find(c);
    bytes += place != upper.npos ? char(0x80 + place) : c < 0x100 ? char(c) : '?';
  }
  return bytes;
}

// The way back from singleBytes. A gap in the table keeps its number: 0x81 becomes U+0081, which
// singleBytes turns into 0x81 again.
char16_t letterOf(unsigned char byte) {
  const char16_t letter = byte >= 0x80 && byte < 0xA0 ? upper[byte - 0x80] : u'?';
  return letter == u'?' ? char16_t(byte) : letter;
}

std::string readableText(std::string bytes) {
  // A single byte that breaks UTF-8 makes the whole text count as Windows-1252.
  if (isUtf8(bytes)) return bytes;
  std::u16string text;
  for (const char c : bytes) text += letterOf(static_cast<unsigned char>(c));
  return toUtf8(text);
}

bool isNameLike(const std::string& name, const std::string& pattern) {
  // Without wildcards the name has to be equal, case included; the match with wildcards below
  // ignores case.
  if (pattern.find_first_of("*?") == pattern.npos) return name == pattern;
  // Macros mean all names by this, also those without an ending.
  if (pattern == "*.*") return true;
  std::string plain;
  for (const char c : pattern) {
    // fnmatch gives "[" and the backslash a meaning of their own, so they are escaped: "a[1]*"
    // fits "a[1].txt".
    if (c == '[' || c == '\\') plain += '\\';
    plain += c;
  }
  return ::fnmatch(plain.c_str(), name.c_str(), FNM_CASEFOLD) == 0;
}

ComPtr<IDispatch> makeFileSystem(Context& context) {
  return makeCom<FileSystem>(context);
}

}  // namespace macros::library
